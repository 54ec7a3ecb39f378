namespace Tidewick.Engine;

/// <summary>A soft pipe through points.</summary>
internal sealed class Tube
{
    public required Vector3[] Knots { get; init; }

    /// <summary>One for each knot, or one for all.</summary>
    public required float[] Radii { get; init; }
    public int Sides { get; init; } = 8;

    /// <summary>Rings from one knot to the next.</summary>
    public int Steps { get; init; } = 3;
    public bool IsLoop { get; init; }

    /// <summary>Makes it thinner (below 1) or thicker towards <see cref="Up"/>.</summary>
    public float Flat { get; init; } = 1;
    public Vector3 Up { get; init; } = Vector3.Up;

    /// <summary>How round the ends are. 0 closes them flat, with fewer triangles.</summary>
    public float Cap { get; init; } = 1;

    public BareShape Build()
    {
        var line = Line();
        var surface = new BareShape();
        surface.Strands.Add(Knots);
        var rings = new List<int[]>();
        var (up, side) = (Up, Vector3.Zero);
        for (int i = 0; i < line.Count; i++)
        {
            var along = (Near(i + 1) - Near(i - 1)).Normalized;
            if (i == 0)
            {
                if (MathF.Abs(Vector3.Dot(along, up)) > 0.95f) up = MathF.Abs(along.z) > 0.9f ? Vector3.Right : Vector3.Forward;
                side = Vector3.Cross(along, up);
            }
            side = (side - (along * Vector3.Dot(side, along))).Normalized;
            var thin = Vector3.Cross(side, along) * Flat;
            if (!IsLoop && i == 0) AddRings(i, -along, side, thin, Cap > 0 ? [1, 0.55f, 0] : [1, 0]);
            else if (!IsLoop && i == line.Count - 1) AddRings(i, along, side, thin, Cap > 0 ? [0, 0.55f, 1] : [0, 1]);
            else AddRings(i, along, side, thin, 0);
        }
        surface.AddSleeve(rings, IsLoop);
        return surface;

        Vector3 Near(int i) => line[IsLoop ? (i + line.Count) % line.Count : Math.Clamp(i, 0, line.Count - 1)].At;

        // Ends: 0 on the line itself, up to 1 at the tip of a rounded end.
        void AddRings(int i, Vector3 outwards, Vector3 side, Vector3 thin, params ReadOnlySpan<float> ends)
        {
            var (at, radius) = line[i];
            foreach (float end in ends)
            {
                var (sin, cos) = MathF.SinCos(end * MathF.PI / 2);
                var centre = at + (outwards * (radius * Cap * Flat * sin));
                int[] ring = new int[Sides];
                for (int k = 0; k < Sides; k++)
                {
                    var (y, x) = MathF.SinCos(MathF.Tau * k / Sides);
                    ring[k] = surface.Add(centre + (((side * x) + (thin * y)) * (radius * cos)), i / (line.Count - 1f));
                }
                rings.Add(ring);
            }
        }
    }

    private List<(Vector3 At, float Radius)> Line()
    {
        int spans = IsLoop ? Knots.Length : Knots.Length - 1, count = (spans * Steps) + (IsLoop ? 0 : 1);
        var line = new List<(Vector3, float)>(count);
        // Points evenly around a circle give that circle, however few they are.
        float corner = MathF.Tau / spans, pull = IsLoop ? 2 * MathF.Tan(corner / 4) / MathF.Sin(corner) : 0.5f;
        for (int i = 0; i < count; i++)
        {
            int knot = i / Steps;
            float t = i % Steps / (float)Steps;
            var at = Spline(Knot(knot - 1), Knot(knot), Knot(knot + 1), Knot(knot + 2), t, pull);
            float radius = Spline(Radius(knot - 1), Radius(knot), Radius(knot + 1), Radius(knot + 2), t, 0.5f).x;
            line.Add((at, MathF.Max(0.0005f, radius)));
        }
        return line;

        Vector3 Radius(int i) => new(Radii[Math.Clamp(i, 0, Radii.Length - 1)], 0, 0);
        Vector3 Knot(int i) =>
            IsLoop ? Knots[(i + Knots.Length) % Knots.Length]
            : i < 0 ? (Knots[0] * 2) - Knots[1]
            : i >= Knots.Length ? (Knots[^1] * 2) - Knots[^2]
            : Knots[i];
    }

    /// <summary>A smooth way from b (t = 0) to c (t = 1). There it runs along their neighbours, for as much as "pull" of the way between these.</summary>
    private static Vector3 Spline(Vector3 a, Vector3 b, Vector3 c, Vector3 d, float t, float pull) =>
        b + ((c - b) * (t * t * (3 - (2 * t)))) + (((c - a) * (t * (1 - t) * (1 - t))) - ((d - b) * (t * t * (1 - t)))) * pull;
}
