using System.Runtime.CompilerServices;
using Jitter2.Collision.Shapes;
using Jitter2.LinearMath;

namespace Tidewick.Engine;

/// <summary>The convex hulls of meshes, made once for all colliders that use them.</summary>
internal static class Hulls
{
    private static readonly ConditionalWeakTable<Mesh, Hull> Known = new();

    public static RigidBodyShape Of(Mesh mesh)
    {
        if (Known.TryGetValue(mesh, out var hull) && hull.ShapeVersion == mesh.ShapeVersion) return hull.Form;

        hull = new Hull(mesh.ShapeVersion, Make(mesh.Positions));
        Known.AddOrUpdate(mesh, hull);
        return hull.Form;
    }

    private static PointCloudShape Make(ReadOnlySpan<Vector3> corners)
    {
        var points = new List<JVector>(corners.Length * 2);
        foreach (var corner in corners) points.Add(corner.ToSolver());
        ShapeHelper.CalculateMassInertia(new VertexSupportMap([.. points]), out _, out _, out float volume);
        if (!(volume > 1e-10f))
        {
            // A sheet, a line or a point gets a millimetre of body, or the solver would find no inside.
            foreach (var corner in corners)
                foreach (var axis in (ReadOnlySpan<Vector3>)[Vector3.Right, Vector3.Up, Vector3.Forward]) points.Add((corner + (axis * 0.001f)).ToSolver());
        }
        return new PointCloudShape(ShapeHelper.SampleHull(points));
    }

    private sealed record Hull(int ShapeVersion, PointCloudShape Form);
}
