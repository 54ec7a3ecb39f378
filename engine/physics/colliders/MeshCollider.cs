using System.Runtime.InteropServices;
using Jitter2.Collision.Shapes;
using Jitter2.LinearMath;

namespace Tidewick.Engine;

/// <summary>A collider in the shape of a mesh: its very triangles while it stands still, their convex hull on a body or as a trigger.</summary>
public sealed class MeshCollider : Collider
{
    /// <summary>The solver refuses triangles that have next to no area. This is four times its square.</summary>
    private const float LeastArea = 1.01e-12f;

    [Authored] private Mesh? mesh;
    [Authored] private bool isConvex;
    [Authored] private bool isGround;

    /// <summary>Set it again when the mesh itself has changed.</summary>
    public Mesh? Mesh
    {
        get => mesh;
        set
        {
            mesh = value;
            Rebuild();
        }
    }

    /// <summary>The triangles are the top of something solid, through which nothing slips, however thin.</summary>
    public bool IsGround
    {
        get => isGround;
        set
        {
            isGround = value;
            Rebuild();
        }
    }

    public override Bounds LocalBounds => mesh == null ? default : mesh.Bounds;

    private protected override RigidBodyShape? MakeForm() => mesh == null || mesh.VertexCount == 0 ? null : Hulls.Of(mesh);

    private protected override void Fit(SolidPart part, in FormPlace place) => part.Put(place.Point(default), place.Turn, place.Scale);

    private protected override RigidBodyShape[]? MakeTriangles(Vector3 scale)
    {
        if (isConvex || mesh == null) return null;

        var points = new JVector[mesh.VertexCount];
        for (int i = 0; i < points.Length; i++) points[i] = Vector3.Scale(mesh.Positions[i], scale).ToSolver();

        // A mirror turns the triangles' backs out, unless they run the other way round.
        bool isMirrored = scale.x * scale.y * scale.z < 0;
        var corners = new List<int>();
        for (int part = 0; part < mesh.SubMeshCount; part++)
        {
            var triangles = mesh.Triangles(part);
            for (int i = 0; i + 2 < triangles.Length; i += 3)
            {
                var (a, b, c) = (triangles[i], triangles[isMirrored ? i + 2 : i + 1], triangles[isMirrored ? i + 1 : i + 2]);
                if (((points[b] - points[a]) % (points[c] - points[a])).LengthSquared() > LeastArea) corners.AddRange(a, b, c);
            }
        }
        if (corners.Count == 0) return null;

        var soup = new TriangleMesh(points, CollectionsMarshal.AsSpan(corners));
        var parts = new RigidBodyShape[corners.Count / 3];
        for (int i = 0; i < parts.Length; i++)
            parts[i] = new TrianglePart(this, soup, i, (corners[3 * i], corners[(3 * i) + 1], corners[(3 * i) + 2]));
        return parts;
    }
}
