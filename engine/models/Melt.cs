using System.Runtime.CompilerServices;

namespace Tidewick.Engine;

/// <summary>Strands of beads melted into one skin without seams: hands, clouds, pebbles, creatures.</summary>
internal sealed class Melt
{
    private const float MostCells = 20e6f;

    private readonly Bead[][] strands;
    private readonly float soft, cell;
    private readonly Vector3 low, size; // of the grid; the size in cells

    public Melt(Bead[][] strands, float soft, float cell)
    {
        (this.strands, this.soft, this.cell) = (strands, soft, cell);
        var beads = strands.SelectMany(s => s).ToArray();
        low = beads.Select(b => b.At - (Vector3.One * (b.Radius + soft + cell))).Aggregate(Vector3.Min);
        size = (beads.Select(b => b.At + (Vector3.One * (b.Radius + soft + cell))).Aggregate(Vector3.Max) - low) / cell;
    }

    public readonly record struct Bead(Vector3 At, float Radius);

    /// <summary>So many cells would take minutes, or all memory.</summary>
    public bool IsTooFine => !(size.x * size.y * size.z < MostCells);

    public BareShape Build()
    {
        int nx = (int)size.x + 2, ny = (int)size.y + 2, nz = (int)size.z + 2;
        int[] strides = [1, nx, nx * ny];

        bool[] inside = new bool[nx * ny * nz];
        Parallel.For(0, nz, z =>
        {
            for (int i = z * strides[2]; i < (z + 1) * strides[2]; i++) inside[i] = Distance(Corner(i)) < 0;
        });

        // One point for each grid cell that the skin passes through, pulled onto the skin; one quad for each grid edge that it crosses.
        var surface = new BareShape();
        surface.Strands.AddRange(strands.Select(s => s.Select(b => b.At).ToArray()));
        var cells = new List<int>();
        var points = new Dictionary<int, int>();
        for (int k = 0; k < 3 * (inside.Length - strides[2]); k++)
        {
            int i = k / 3, along = strides[k % 3], u = strides[(k + 1) % 3], v = strides[(k + 2) % 3];
            if (inside[i] == inside[i + along]) continue;

            if (inside[i]) surface.AddQuad(PointIn(i), PointIn(i - u), PointIn(i - u - v), PointIn(i - v));
            else surface.AddQuad(PointIn(i), PointIn(i - v), PointIn(i - u - v), PointIn(i - u));
        }
        var (pulled, normals, shares) = (new Vector3[cells.Count], new Vector3[cells.Count], new StrandShare[cells.Count][]);
        Parallel.For(0, cells.Count, i =>
        {
            var p = Corner(cells[i]) + (Vector3.One * (cell / 2));
            for (int pull = 0; pull < 3; pull++) p -= Outwards(p) * Distance(p);
            (pulled[i], normals[i], shares[i]) = (p, Outwards(p), Shares(p));
        });
        surface.Points.AddRange(pulled);
        surface.Normals.AddRange(normals);
        surface.Shares.AddRange(shares);
        surface.Grades.AddRange(shares.Select(s => s[0].Along));
        return surface;

        Vector3 Corner(int i) => low + (new Vector3(i % nx, i / nx % ny, i / strides[2]) * cell);

        int PointIn(int i)
        {
            if (points.TryGetValue(i, out int known)) return known;

            cells.Add(i);
            return points[i] = cells.Count - 1;
        }
    }

    /// <summary>How far it is to the skin; negative inside.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)] // a few calls in, it has run a million times
    private float Distance(Vector3 p)
    {
        float all = float.MaxValue;
        foreach (var strand in strands)
        {
            float one = float.MaxValue;
            for (int i = 0; i < Links(strand); i++) one = Join(one, ToLink(strand, i, p, out _), soft * 0.4f);
            all = Join(all, one, soft);
        }
        return all;
    }

    private Vector3 Outwards(Vector3 p)
    {
        float step = cell * 0.2f;
        return new Vector3(Slope(new(step, 0, 0)), Slope(new(0, step, 0)), Slope(new(0, 0, step))).Normalized;

        // Scaled up: for small cells the differences alone are too short to have a direction.
        float Slope(Vector3 way) => (Distance(p + way) - Distance(p - way)) / step;
    }

    /// <summary>Which strands make the skin here, the nearest first.</summary>
    private StrandShare[] Shares(Vector3 p)
    {
        var near = new (float Distance, float Along)[strands.Length];
        for (int s = 0; s < strands.Length; s++)
        {
            near[s].Distance = float.MaxValue;
            for (int i = 0; i < Links(strands[s]); i++)
            {
                float distance = ToLink(strands[s], i, p, out float t);
                if (distance < near[s].Distance) near[s] = (distance, (i + t) / Links(strands[s]));
            }
        }
        float nearest = near.Min(n => n.Distance), reach = MathF.Max(soft, 1e-4f);
        var shares = near.Select((n, s) => new StrandShare(s, n.Along, MathF.Max(0, 1 - ((n.Distance - nearest) / reach))))
            .Where(s => s.Share > 0).OrderByDescending(s => s.Share).ToArray();
        float sum = shares.Sum(s => s.Share);
        return [.. shares.Select(s => s with { Share = s.Share / sum })];
    }

    private static int Links(Bead[] strand) => Math.Max(1, strand.Length - 1);

    private static float ToLink(Bead[] strand, int link, Vector3 p, out float t)
    {
        var a = strand[link];
        if (strand.Length == 1)
        {
            // A bead alone counts from low to high.
            t = Math.Clamp(0.5f + ((p.y - a.At.y) / (2 * a.Radius)), 0, 1);
            return (p - a.At).Length - a.Radius;
        }
        var b = strand[link + 1];
        var way = b.At - a.At;
        t = Math.Clamp(Vector3.Dot(p - a.At, way) / MathF.Max(1e-9f, way.LengthSquared), 0, 1);
        return (p - a.At - (way * t)).Length - (a.Radius + ((b.Radius - a.Radius) * t));
    }

    /// <summary>The nearer of two skins, filleted where they come within the width of each other.</summary>
    private static float Join(float a, float b, float width)
    {
        float near = MathF.Max(0, 1 - (MathF.Abs(a - b) / width));
        return MathF.Min(a, b) - (near * near * width / 4);
    }
}
