using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;
using Eight = System.Runtime.Intrinsics.Vector256;
using Eights = System.Runtime.Intrinsics.Vector256<float>;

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
    private static float Closed(Vector3 at, Vector3 normal, EightDiscs[] discs)
    {
        Eights atX = Eight.Create(at.x), atY = Eight.Create(at.y), atZ = Eight.Create(at.z);
        Eights normalX = Eight.Create(normal.x), normalY = Eight.Create(normal.y), normalZ = Eight.Create(normal.z);
        var closed = Eights.Zero;
        foreach (ref readonly var disc in discs.AsSpan())
        {
            Eights x = disc.X - atX, y = disc.Y - atY, z = disc.Z - atZ;
            var seen = (normalX * x) + (normalY * y) + (normalZ * z);
            var faced = -((disc.NormalX * x) + (disc.NormalY * y) + (disc.NormalZ * z));
            var far = (x * x) + (y * y) + (z * z) + Eight.Create(1e-8f);
            var taken = seen * faced * disc.Area / (far * (disc.Area + (far * MathF.PI)));
            closed += taken & Eight.GreaterThan(seen, Eights.Zero) & Eight.GreaterThan(faced, Eights.Zero);
        }
        return Eight.Sum(closed);
    }

    /// <summary>The last ones may have no area, and take nothing.</summary>
    private static EightDiscs[] Discs(Mesh mesh)
    {
        var points = mesh.Positions;
        var corners = mesh.Triangles();
        var discs = new EightDiscs[((corners.Length / 3) + 7) / 8];
        for (int i = 0; i < corners.Length / 3; i++)
        {
            Vector3 a = points[corners[3 * i]], b = points[corners[(3 * i) + 1]], c = points[corners[(3 * i) + 2]];
            var (middle, normal) = ((a + b + c) / 3f, Vector3.Cross(b - a, c - a));
            float size = normal.Length;
            if (size > 0f) discs[i / 8].Set(i % 8, middle, normal / size, size / 2f);
        }
        return discs;
    }

    /// <summary>Side by side, so that one step works on all.</summary>
    private struct EightDiscs
    {
        public Eights X, Y, Z, NormalX, NormalY, NormalZ, Area;

        public void Set(int i, Vector3 at, Vector3 normal, float area)
        {
            (X, Y, Z) = (X.WithElement(i, at.x), Y.WithElement(i, at.y), Z.WithElement(i, at.z));
            (NormalX, NormalY, NormalZ) = (NormalX.WithElement(i, normal.x), NormalY.WithElement(i, normal.y), NormalZ.WithElement(i, normal.z));
            Area = Area.WithElement(i, area);
        }
    }
}
