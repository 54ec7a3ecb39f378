using System.Runtime.CompilerServices;
using Vector3D = System.Numerics.Vector3;

namespace Tidewick.Engine;

/// <summary>The soft darkness in folds and corners, painted into the mesh.</summary>
internal static class Shade
{
    /// <summary>Darkens corners that look at nearby surfaces: every triangle counts as a small disc.</summary>
    /// <param name="stands">The model has a floor under it, which takes light from its foot.</param>
    public static void Bake(Mesh mesh, float strength, bool stands)
    {
        var discs = Discs(mesh);
        var positions = mesh.Positions.ToArray();
        var normals = mesh.Normals.ToArray();
        var colors = mesh.Colors.ToArray();
        float low = mesh.Bounds.Min.y, height = MathF.Max(0.02f, mesh.Bounds.Size.y);
        Parallel.For(0, colors.Length, i =>
        {
            float floor = stands ? 0.2f * (1 - normals[i].y) * MathF.Exp(-4 * (positions[i].y - low) / height) : 0;
            colors[i].a = MathF.Exp(-1.6f * strength * Closed(positions[i], normals[i], discs)) * (1 - floor);
        });
        mesh.Colors = colors;
    }

    /// <summary>How much of the view from a point is taken.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)] // a few calls in, it has looked at a million discs
    private static float Closed(Vector3D at, Vector3D normal, Disc[] discs)
    {
        float closed = 0;
        foreach (ref readonly var disc in discs.AsSpan())
        {
            var way = disc.At - at;
            float seen = Vector3D.Dot(normal, way), faced = -Vector3D.Dot(disc.Normal, way);
            if (seen <= 0 || faced <= 0) continue;

            float far = way.LengthSquared() + 1e-8f;
            closed += seen * faced / far * disc.Area / (disc.Area + (far * MathF.PI));
        }
        return closed;
    }

    private static Disc[] Discs(Mesh mesh)
    {
        var points = mesh.Positions;
        var corners = mesh.Triangles();
        var discs = new Disc[corners.Length / 3];
        for (int i = 0; i < discs.Length; i++)
        {
            Vector3D a = points[corners[3 * i]], b = points[corners[(3 * i) + 1]], c = points[corners[(3 * i) + 2]];
            var normal = Vector3D.Cross(b - a, c - a);
            discs[i] = new((a + b + c) / 3, Vector3D.Normalize(normal), normal.Length() / 2);
        }
        return discs;
    }

    private readonly record struct Disc(Vector3D At, Vector3D Normal, float Area);
}
