using Jitter2.Collision.Shapes;
using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Tidewick.Engine;

/// <summary>What the solver knows of a collider: one part, or one for each triangle of a mesh that stands still.</summary>
internal interface IColliderPart
{
    Collider Collider { get; }
    RigidBody RigidBody { get; }

    /// <summary>Its collider is gone or has other parts by now: the solver drops this one in one of the next frames.</summary>
    bool IsLeftBehind => !ReferenceEquals(RigidBody, Collider.Carrier);
}

/// <summary>A convex form in its place on a carrier.</summary>
internal sealed class SolidPart(Collider collider, RigidBodyShape form, bool isTrigger)
    : TransformedShape(form, in JVector.Zero, in JMatrix.Identity), IColliderPart
{
    private JVector middle;

    /// <summary>The form's own size is not the one that it has here.</summary>
    public bool IsStretched { get; private set; }

    public Collider Collider => collider;
    public bool IsTrigger => isTrigger;

    public void Put(Vector3 at, Quaternion turn)
    {
        middle = at.ToSolver();
        IsStretched = false;
        Transformation = JMatrix.CreateFromQuaternion(turn.ToSolver());
    }

    /// <summary>Puts a form whose own size doesn't follow the scale.</summary>
    public void Put(Vector3 at, Quaternion turn, Vector3 scale)
    {
        Put(at, turn);
        IsStretched = true;
        var t = Transformation;
        Transformation = JMatrix.FromColumns(t.GetColumn(0) * scale.x, t.GetColumn(1) * scale.y, t.GetColumn(2) * scale.z);
    }

    /// <summary>The solver counts places from the carrier's center of mass.</summary>
    public void Shift(JVector centerOfMass) => Translation = middle - centerOfMass;

    public override bool LocalRayCast(in JVector origin, in JVector direction, out JVector normal, out float lambda)
    {
        if (IsStretched) return base.LocalRayCast(in origin, in direction, out normal, out lambda);

        // Boxes and spheres know a quicker way of their own.
        bool hit = OriginalShape.LocalRayCast(JVector.TransposedTransform(origin - Translation, Transformation),
            JVector.TransposedTransform(direction, Transformation), out normal, out lambda);
        normal = JVector.Transform(normal, Transformation);
        return hit;
    }
}

internal sealed class TrianglePart(MeshCollider collider, TriangleMesh mesh, int index, (int A, int B, int C) corners)
    : TriangleShape(mesh, index), IColliderPart
{
    private const float GroundDepth = 0.3f; // metres

    public Collider Collider => collider;

    /// <summary>The way from the triangle to the bottom of what it covers.</summary>
    private JVector Depth => collider.IsGround ? Mesh.Indices[Index].Normal * (-GroundDepth * SolverValues.Scale) : default;

    public override void SupportMap(in JVector direction, out JVector result)
    {
        base.SupportMap(in direction, out result);
        var depth = Depth;
        if (depth * direction > 0f) result += depth;
    }

    public override void GetCenter(out JVector point)
    {
        base.GetCenter(out point);
        point += Depth * 0.5f;
    }

    public override void CalculateBoundingBox(in JQuaternion orientation, in JVector position, out JBoundingBox box)
    {
        base.CalculateBoundingBox(in orientation, in position, out box);
        var depth = JVector.Transform(Depth, orientation);
        box = new JBoundingBox(JVector.Min(box.Min, box.Min + depth), JVector.Max(box.Max, box.Max + depth));
    }

    /// <summary>The place in the picture that a point of this triangle shows.</summary>
    public Vector2 UvAt(Vector3 point)
    {
        var uv = collider.Mesh == null ? default : collider.Mesh.Uv;
        if (uv.Length <= Math.Max(corners.A, Math.Max(corners.B, corners.C))) return default;

        GetWorldVertices(out var a, out var b, out var c);
        var p = point.ToSolver();
        var whole = (b - a) % (c - a);
        float size = whole.LengthSquared();
        float shareB = ((p - a) % (c - a)) * whole / size, shareC = ((b - a) % (p - a)) * whole / size;
        return (uv[corners.A] * (1f - shareB - shareC)) + (uv[corners.B] * shareB) + (uv[corners.C] * shareC);
    }
}

/// <summary>A map from a collider's space to its carrier's, taken apart.</summary>
internal readonly struct FormPlace
{
    /// <summary>Thinner than this, a form has no inside that the solver could find.</summary>
    public const float Thinnest = 1e-4f;

    private readonly Matrix4x4 map;

    public readonly Quaternion Turn;

    /// <summary>Never zero. One axis is negative when the map mirrors.</summary>
    public readonly Vector3 Scale;

    public FormPlace(in Matrix4x4 map)
    {
        this.map = map;
        Vector3 x = map.Vector(Vector3.Right), y = map.Vector(Vector3.Up), z = map.Vector(Vector3.Forward);
        // A shear, left by uneven scales above a turned object, is evened out.
        var forward = z.Length > Thinnest ? z : Vector3.Cross(x, y);
        Turn = Quaternion.LookRotation(forward, y.Length > Thinnest ? y : Vector3.Cross(forward, x));
        float side = Vector3.Dot(Turn * Vector3.Right, x) < 0 ? -1f : 1f;
        Scale = new(side * MathF.Max(x.Length, Thinnest), MathF.Max(y.Length, Thinnest), MathF.Max(z.Length, Thinnest));
    }

    public Vector3 Point(Vector3 p) => map.Point(p);

    /// <summary>The size of something that measures so much along the collider's axes.</summary>
    public Vector3 Size(Vector3 size) => Vector3.Max(Vector3.Abs(Vector3.Scale(size, Scale)), Vector3.One * Thinnest);
}
