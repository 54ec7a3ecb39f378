namespace Tidewick.Engine;

/// <summary>A flat line of points, some of them corners to be rounded.</summary>
internal static class Outline
{
    /// <summary>Points are [x y] or [x y radius]; a radius turns the corner into a short curve.</summary>
    public static List<Vector2> Read(Sheet points, bool isClosed)
    {
        var corners = points.Items.Select(p => (At: new Vector2(p.At(0), p.At(1)), Radius: p.Items.Count > 2 ? p.At(2) : 0)).ToArray();
        if (corners.Length < (isClosed ? 3 : 2)) throw new SheetException(points.Line, $"'{points}' has too few points for an outline");

        var line = new List<Vector2>();
        float extent = corners.Max(c => c.At.Length);
        for (int i = 0; i < corners.Length; i++)
        {
            var (at, radius) = corners[i];
            if (radius <= 0 || (!isClosed && (i == 0 || i == corners.Length - 1)))
            {
                line.Add(at);
                continue;
            }
            var before = corners[(i + corners.Length - 1) % corners.Length].At - at;
            var after = corners[(i + 1) % corners.Length].At - at;
            var from = at + (before * MathF.Min(0.49f, radius / before.Length));
            var to = at + (after * MathF.Min(0.49f, radius / after.Length));
            int steps = radius > 0.18f * extent ? 4 : 2;
            for (int k = 0; k <= steps; k++)
            {
                float t = k / (float)steps;
                line.Add(Vector2.Lerp(Vector2.Lerp(from, at, t), Vector2.Lerp(at, to, t), t));
            }
        }
        return line;
    }

    /// <summary>Adds points to an open line so that equal parts of its length end at one. Returns the place of each point, 0 to 1.</summary>
    public static float[] CutEvenly(List<Vector2> line, float parts)
    {
        float whole = 0;
        for (int i = 1; i < line.Count; i++) whole += (line[i] - line[i - 1]).Length;
        var places = new List<float> { 0 };
        for (int i = 1; i < line.Count; i++)
        {
            float from = places[^1], to = from + ((line[i] - line[i - 1]).Length / whole), border = (MathF.Floor((from * parts) + 1.001f)) / parts;
            if (border < to - 0.001f)
            {
                line.Insert(i, Vector2.Lerp(line[i - 1], line[i], (border - from) / (to - from)));
                to = border;
            }
            places.Add(to);
        }
        return [.. places];
    }

    /// <summary>Moves a closed line, whose inside lies to its left, inwards.</summary>
    public static List<Vector2> Inset(List<Vector2> line, float width)
    {
        var inset = new List<Vector2>(line.Count);
        for (int i = 0; i < line.Count; i++)
        {
            var coming = (line[i] - line[(i + line.Count - 1) % line.Count]).Normalized;
            var going = (line[(i + 1) % line.Count] - line[i]).Normalized;
            var inwards = new Vector2(-coming.y - going.y, coming.x + going.x);
            inset.Add(line[i] + (inwards * (width / MathF.Max(0.5f, 1 + Vector2.Dot(coming, going)))));
        }
        return inset;
    }

    /// <summary>Twice the area; negative when the inside lies to the right.</summary>
    public static float Area(List<Vector2> line)
    {
        float area = 0;
        for (int i = 0; i < line.Count; i++)
        {
            var (p, next) = (line[i], line[(i + 1) % line.Count]);
            area += (p.x * next.y) - (next.x * p.y);
        }
        return area;
    }

    /// <summary>Whether triangles leave no hole in a closed line.</summary>
    public static bool AreFilling(List<Vector2> line, List<(int A, int B, int C)> triangles) =>
        triangles.Sum(t => Area([line[t.A], line[t.B], line[t.C]])) > 0.99f * Area(line);

    /// <summary>Cuts a closed line, whose inside lies to its left, into triangles: one free corner at a time.</summary>
    public static List<(int A, int B, int C)> Triangulate(List<Vector2> line)
    {
        var ears = new List<(int, int, int)>();
        var left = Enumerable.Range(0, line.Count).ToList();
        for (int i = 0; left.Count > 2 && i < 50 * line.Count; i++)
        {
            int at = i % left.Count, a = left[(at + left.Count - 1) % left.Count], b = left[at], c = left[(at + 1) % left.Count];
            if (Turn(a, b, c) < 0 || left.Exists(k => Covers(a, b, c, k))) continue;

            ears.Add((a, b, c));
            left.RemoveAt(at);
        }
        return ears;

        float Turn(int a, int b, int c) =>
            ((line[b].x - line[a].x) * (line[c].y - line[a].y)) - ((line[b].y - line[a].y) * (line[c].x - line[a].x));

        bool Covers(int a, int b, int c, int k) =>
            k != a && k != b && k != c && Turn(a, b, k) > 0 && Turn(b, c, k) > 0 && Turn(c, a, k) > 0;
    }
}
