/*
 * Tests convex shapes against each other and against rays for the flat physics. Overlaps compares
 * shadows along an axis per edge, or for a circle one towards the other shape's nearest corner;
 * the first gap ends the test, else the axis of least overlap gives the push. Raycast clips the
 * ray by each edge, or solves a circle directly. Out values count only when the result is true.
 */
namespace Tidewick.Engine;

/// <summary>A convex shape in the plane: its corners, and how far it reaches beyond them. One corner makes a circle.</summary>
internal readonly ref struct Outline2D(ReadOnlySpan<Vector2> corners, float radius)
{
    /// <summary>
    /// A view, not a copy: a collider refills its array when its pose changes, so take a fresh
    /// outline after a body moves.
    /// </summary>
    private readonly ReadOnlySpan<Vector2> corners = corners;

    /// <summary>The shortest way for this shape out of another; false when they don't overlap.</summary>
    public bool Overlaps(Outline2D other, out Vector2 wayOut)
    {
        // Two convex shapes are apart when there is a direction in which their shadows are.
        wayOut = default;
        float least = float.PositiveInfinity;
        return Tell(this, other, this, ref least, ref wayOut) && Tell(this, other, other, ref least, ref wayOut);

        static bool Tell(Outline2D a, Outline2D b, Outline2D edges, ref float least, ref Vector2 wayOut)
        {
            if (edges.corners.Length == 1)
            {
                var middle = edges.corners[0];
                // Comparing spans compares where they point and their length, not the corners'
                // values; this picks the shape that isn't the circle at hand.
                var nearest = (edges.corners == a.corners ? b : a).NearestCorner(middle);
                return Try(a, b, nearest - middle, ref least, ref wayOut);
            }
            for (int i = 0; i < edges.corners.Length; i++)
            {
                var edge = edges.corners[(i + 1) % edges.corners.Length] - edges.corners[i];
                if (!Try(a, b, new(-edge.y, edge.x), ref least, ref wayOut)) return false;
            }
            return true;
        }

        static bool Try(Outline2D a, Outline2D b, Vector2 axis, ref float least, ref Vector2 wayOut)
        {
            axis = axis.Normalized;
            if (axis == Vector2.Zero) axis = Vector2.Up;
            var (startA, endA) = a.Shadow(axis);
            var (startB, endB) = b.Shadow(axis);
            // With a from 0 to 2 and b from 1.5 to 5, forward is 5 and back 0.5, so a moves 0.5
            // against the axis. Shapes that only touch count as apart.
            float forward = endB - startA, back = endA - startB;
            if (forward <= 0f || back <= 0f) return false;

            if (MathF.Min(forward, back) < least)
            {
                least = MathF.Min(forward, back);
                wayOut = forward < back ? axis * forward : axis * -back;
            }
            return true;
        }
    }

    /// <summary>How far along a ray of length 1 direction this shape begins; 0 when it starts inside.</summary>
    public bool Raycast(Vector2 origin, Vector2 direction, out float distance)
    {
        distance = 0f;
        if (corners.Length == 1)
        {
            var toMiddle = corners[0] - origin;
            // With the middle 5 ahead and a radius of 1, rest is 1 - 25 + 25 = 1, so the ray is
            // inside from 4 to 6.
            float along = Vector2.Dot(toMiddle, direction), rest = (radius * radius) - toMiddle.LengthSquared + (along * along);
            if (rest < 0f || along + MathF.Sqrt(rest) < 0f) return false;

            distance = MathF.Max(0f, along - MathF.Sqrt(rest));
            return true;
        }
        float leave = float.PositiveInfinity, turn = Turn;
        for (int i = 0; i < corners.Length; i++)
        {
            var edge = corners[(i + 1) % corners.Length] - corners[i];
            var outwards = new Vector2(edge.y, -edge.x) * turn;
            // A negative height means the origin lies beyond this edge. The ray is inside from the
            // last edge it enters to the first it leaves; the length of outwards cancels in the
            // division.
            float height = Vector2.Dot(corners[i] - origin, outwards), approach = Vector2.Dot(direction, outwards);
            if (approach == 0f)
            {
                if (height < 0f) return false;
            }
            else if (approach < 0f) distance = MathF.Max(distance, height / approach);
            else leave = MathF.Min(leave, height / approach);
        }
        return distance <= leave;
    }

    /// <summary>1 when the corners run anticlockwise, else -1.</summary>
    private float Turn
    {
        // The sum is twice the signed area. A mirroring scale reverses the corners' order, and
        // without this sign Raycast would take inside for outside.
        get
        {
            float area = 0f;
            for (int i = 0; i < corners.Length; i++)
            {
                var (a, b) = (corners[i], corners[(i + 1) % corners.Length]);
                area += (a.x * b.y) - (a.y * b.x);
            }
            return area < 0f ? -1f : 1f;
        }
    }

    private (float Start, float End) Shadow(Vector2 axis)
    {
        float start = float.PositiveInfinity, end = float.NegativeInfinity;
        foreach (var corner in corners)
        {
            float at = Vector2.Dot(corner, axis);
            (start, end) = (MathF.Min(start, at), MathF.Max(end, at));
        }
        // The radius can be added as it is only because Try passes an axis of length 1.
        return (start - radius, end + radius);
    }

    private Vector2 NearestCorner(Vector2 to)
    {
        var nearest = corners[0];
        foreach (var corner in corners)
            if ((corner - to).LengthSquared < (nearest - to).LengthSquared) nearest = corner;
        return nearest;
    }
}
