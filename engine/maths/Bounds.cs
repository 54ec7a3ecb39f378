namespace Tidewick.Engine;

/// <summary>A box along the axes, from <c>center - extents</c> to <c>center + extents</c>.</summary>
public struct Bounds(Vector3 center, Vector3 extents) : IEquatable<Bounds>
{
    public Vector3 center = center, extents = extents;

    public readonly Vector3 Min => center - extents;
    public readonly Vector3 Max => center + extents;
    public readonly Vector3 Size => extents * 2f;

    /// <summary>The corners by number, 0 to 7: (+,+,+), (-,+,+), (+,-,+), (-,-,+), then the same with z at minus.</summary>
    public readonly Vector3 Corner(int i) => center + Vector3.Scale(extents, new((i & 1) == 0 ? 1 : -1, (i & 2) == 0 ? 1 : -1, (i & 4) == 0 ? 1 : -1));

    public static Bounds FromMinMax(Vector3 min, Vector3 max) => new((min + max) * 0.5f, (max - min) * 0.5f);

    /// <summary>The smallest box that holds all points; empty at the origin for none.</summary>
    public static Bounds Around(ReadOnlySpan<Vector3> points)
    {
        if (points.IsEmpty) return default;

        var (min, max) = (points[0], points[0]);
        foreach (var point in points) (min, max) = (Vector3.Min(min, point), Vector3.Max(max, point));
        return FromMinMax(min, max);
    }

    /// <summary>The smallest box that holds all of them; empty at the origin for none.</summary>
    public static Bounds Around(IEnumerable<Bounds> boxes)
    {
        Bounds? whole = null;
        foreach (var box in boxes) whole = whole is { } all ? FromMinMax(Vector3.Min(all.Min, box.Min), Vector3.Max(all.Max, box.Max)) : box;
        return whole ?? default;
    }

    /// <summary>Grows to hold a point.</summary>
    public void Encapsulate(Vector3 point) => this = FromMinMax(Vector3.Min(Min, point), Vector3.Max(Max, point));

    /// <summary>Grows to hold another box.</summary>
    public void Encapsulate(Bounds other) => this = FromMinMax(Vector3.Min(Min, other.Min), Vector3.Max(Max, other.Max));

    /// <summary>Moves each side outwards by so much.</summary>
    public readonly Bounds Grown(float margin) => new(center, extents + new Vector3(margin, margin, margin));

    public readonly bool Contains(Vector3 p)
    {
        var away = p - center;
        return MathF.Abs(away.x) <= extents.x && MathF.Abs(away.y) <= extents.y && MathF.Abs(away.z) <= extents.z;
    }

    public readonly bool Intersects(Bounds other)
    {
        var (away, reach) = (center - other.center, extents + other.extents);
        return MathF.Abs(away.x) <= reach.x && MathF.Abs(away.y) <= reach.y && MathF.Abs(away.z) <= reach.z;
    }

    /// <summary>The nearest point of the box; the point itself when inside.</summary>
    public readonly Vector3 ClosestPoint(Vector3 p) => Vector3.Min(Vector3.Max(p, Min), Max);
    public readonly float DistanceSquared(Vector3 p) => (ClosestPoint(p) - p).LengthSquared;

    /// <summary>Whether it looks smaller from there than a thing of this half size from one metre away.</summary>
    public readonly bool IsSmallerThan(float halfSize, Vector3 eye) => extents.LengthSquared < halfSize * halfSize * DistanceSquared(eye);

    /// <summary>Whether a ray meets the box, and how far along; 0 when it starts inside.</summary>
    public readonly bool Intersects(Ray ray, out float distance)
    {
        float enter = 0, leave = float.PositiveInfinity;
        distance = 0;
        for (int axis = 0; axis < 3; axis++)
        {
            float start = ray.origin[axis] - center[axis], way = ray.direction[axis], reach = extents[axis];
            if (way == 0)
            {
                if (MathF.Abs(start) > reach) return false;
                continue;
            }
            float near = (-reach - start) / way, far = (reach - start) / way;
            if (near > far) (near, far) = (far, near);
            enter = MathF.Max(enter, near);
            leave = MathF.Min(leave, far);
            if (enter > leave) return false;
        }
        distance = enter;
        return true;
    }

    /// <summary>The box along the axes that holds this one after it was moved, turned and scaled.</summary>
    public readonly Bounds Transformed(in Matrix4x4 m)
    {
        var (x, y, z) = (m.Vector(new(extents.x, 0, 0)), m.Vector(new(0, extents.y, 0)), m.Vector(new(0, 0, extents.z)));
        return new(m.Point(center), Vector3.Abs(x) + Vector3.Abs(y) + Vector3.Abs(z));
    }

    public static bool operator ==(Bounds a, Bounds b) => a.center == b.center && a.extents == b.extents;
    public static bool operator !=(Bounds a, Bounds b) => !(a == b);

    public readonly bool Equals(Bounds other) => center.Equals(other.center) && extents.Equals(other.extents);
    public override readonly bool Equals(object? other) => other is Bounds b && Equals(b);
    public override readonly int GetHashCode() => HashCode.Combine(center, extents);
    public override readonly string ToString() => $"center {center}, extents {extents}";
}
