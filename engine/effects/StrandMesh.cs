using System.Runtime.InteropServices;

namespace Tidewick.Engine;

/// <summary>Particles as a liquid: neighbours in time hang together in one strand, which grows thin where they part and breaks up into drops.</summary>
internal sealed class StrandMesh
{
    private const int Sides = 7;

    /// <summary>Neighbours farther apart than so many times their size are drops of their own.</summary>
    private const float TearsAt = 3.5f;

    // A rounded end: how far out, and how wide, as parts of the radius.
    private static readonly (float Out, float Wide)[] End = [(1f, 0f), (0.75f, 0.66f)];

    private readonly Vector2[] around = new Vector2[Sides];
    private readonly List<Vector3> positions = [], normals = [];
    private readonly List<Color> colors = [];
    private readonly List<int> triangles = [];
    private Vector3 side;

    public StrandMesh()
    {
        for (int i = 0; i < Sides; i++)
        {
            var (sin, cos) = MathF.SinCos(MathF.Tau * i / Sides);
            around[i] = new Vector2(cos, sin);
        }
    }

    public Mesh Mesh { get; } = new("Strand");

    public void Clear()
    {
        positions.Clear();
        normals.Clear();
        colors.Clear();
        triangles.Clear();
    }

    /// <summary>Adds a strand through beads, each a place and a size in metres, oldest first.</summary>
    public void Add(ReadOnlySpan<StrandBead> beads)
    {
        for (int first = 0; first < beads.Length;)
        {
            int last = first;
            while (last + 1 < beads.Length && Vector3.Distance(beads[last].At, beads[last + 1].At) < beads[last].Size * TearsAt) last++;
            AddPiece(beads[first..(last + 1)]);
            first = last + 1;
        }
    }

    public void Finish(Bounds bounds)
    {
        Mesh.Positions = CollectionsMarshal.AsSpan(positions);
        Mesh.Normals = CollectionsMarshal.AsSpan(normals);
        Mesh.Colors = CollectionsMarshal.AsSpan(colors);
        Mesh.SetTriangles(CollectionsMarshal.AsSpan(triangles));
        Mesh.Bounds = bounds;
    }

    private void AddPiece(ReadOnlySpan<StrandBead> beads)
    {
        var way = (beads[^1].At - beads[0].At).Normalized;
        if (way == Vector3.Zero) way = Vector3.Up;
        side = Vector3.Cross(way, MathF.Abs(way.x) < 0.9f ? Vector3.Right : Vector3.Forward).Normalized;

        for (int i = 0; i < beads.Length; i++)
        {
            var bead = beads[i];
            var (before, after) = (beads[Math.Max(i - 1, 0)].At, beads[Math.Min(i + 1, beads.Length - 1)].At);
            if (after != before) way = (after - before).Normalized;
            float radius = bead.Size * 0.5f;
            if (beads.Length > 1)
            {
                // Each bead fills its part of the strand with the same amount of liquid.
                float length = Vector3.Distance(before, after) / (i == 0 || i == beads.Length - 1 ? 1f : 2f);
                radius = MathF.Min(radius, MathF.Sqrt(bead.Size * bead.Size * bead.Size / (6f * MathF.Max(length, 1e-4f))));
            }
            if (i == 0)
                foreach (var (outwards, wide) in End)
                    AddRing(bead.At - (way * (radius * outwards)), way, radius * wide, -way * outwards, bead.Color, joins: wide > 0f);
            AddRing(bead.At, way, radius, Vector3.Zero, bead.Color, joins: true);
            if (i == beads.Length - 1)
                for (int k = End.Length - 1; k >= 0; k--)
                    AddRing(bead.At + (way * (radius * End[k].Out)), way, radius * End[k].Wide, way * End[k].Out, bead.Color, joins: true);
        }
    }

    private void AddRing(Vector3 middle, Vector3 way, float radius, Vector3 lean, Color color, bool joins)
    {
        side = (side - (way * Vector3.Dot(side, way))).Normalized;
        var other = Vector3.Cross(way, side);
        int first = positions.Count;
        foreach (var (x, y) in around)
        {
            var outwards = (side * x) + (other * y);
            positions.Add(middle + (outwards * radius));
            normals.Add((outwards + lean).Normalized);
            colors.Add(color);
        }
        for (int i = 0; i < Sides && joins; i++)
        {
            int next = (i + 1) % Sides, a = first + i, b = first + next;
            triangles.Add(a - Sides);
            triangles.Add(b);
            triangles.Add(a);
            triangles.Add(a - Sides);
            triangles.Add(b - Sides);
            triangles.Add(b);
        }
    }
}

/// <summary>One portion of a strand.</summary>
internal readonly record struct StrandBead(Vector3 At, float Size, Color Color);
