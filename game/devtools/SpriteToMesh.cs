/// <summary>Makes a flat mesh of an outline: points that lie too close together go, and slender triangles are turned into better ones.</summary>
public class SpriteToMesh : Component
{
    private const int MostRounds = 100;

    /// <summary>The outline, in metres, in either direction.</summary>
    [Authored] private Vector2[] points = [];

    /// <summary>Degrees: triangles with a smaller corner are changed, if that makes it larger.</summary>
    [Authored] private float angle = 20f;

    /// <summary>Hundredths of a metre: of two points that are nearer to each other, one goes.</summary>
    [Authored] private float threshold = 1.5f;
    [Authored] private Material material;

    protected override void OnStarted() => ConvertToMesh();

    public void ConvertToMesh()
    {
        if (Transform.Find("Mesh") is { } before) DestroyNow(before.SceneObject);
        var outline = Thin();
        if (outline.Count <= 2) return;

        var triangles = Cut(outline);
        Improve(outline, triangles);
        var mesh = new Mesh("Mesh") { Positions = [.. outline.Select(static p => new Vector3(p.x, p.y, 0f))] };
        mesh.SetTriangles([.. triangles.SelectMany(static t => (int[])[t.A, t.B, t.C])]);
        mesh.ComputeNormals();
        var renderer = new SceneObject("Mesh", Transform).Add<MeshRenderer>();
        (renderer.Mesh, renderer.SharedMaterial) = (mesh, material);
    }

    /// <summary>Runs clockwise, as fronts do.</summary>
    private List<Vector2> Thin()
    {
        var outline = new List<Vector2>();
        foreach (var point in points)
            if (outline.Count == 0 || (point - outline[^1]).Length >= threshold / 100f) outline.Add(point);
        while (outline.Count > 1 && (outline[^1] - outline[0]).Length < threshold / 100f) outline.RemoveAt(outline.Count - 1);
        float area = 0f;
        for (int i = 0; i < outline.Count; i++) area += Cross(outline[i], outline[(i + 1) % outline.Count]);
        if (area > 0f) outline.Reverse();
        return outline;
    }

    private static float Cross(Vector2 a, Vector2 b) => (a.x * b.y) - (a.y * b.x);
    private static float Turn(Vector2 a, Vector2 b, Vector2 c) => -Cross(b - a, c - b); // above 0 to the right

    /// <summary>Takes one corner after the other off the outline.</summary>
    private static List<(int A, int B, int C)> Cut(List<Vector2> outline)
    {
        var (left, triangles) = (Enumerable.Range(0, outline.Count).ToList(), new List<(int A, int B, int C)>());
        while (left.Count > 2)
        {
            int ear = Enumerable.Range(0, left.Count).Where(IsEar).DefaultIfEmpty(0).First();
            triangles.Add((left[(ear + left.Count - 1) % left.Count], left[ear], left[(ear + 1) % left.Count]));
            left.RemoveAt(ear);
        }
        return triangles;

        bool IsEar(int i)
        {
            var (a, b, c) = (outline[left[(i + left.Count - 1) % left.Count]], outline[left[i]], outline[left[(i + 1) % left.Count]]);
            return Turn(a, b, c) > 0f
                && !left.Exists(k => outline[k] is var p && p != a && p != b && p != c && Turn(a, b, p) >= 0f && Turn(b, c, p) >= 0f && Turn(c, a, p) >= 0f);
        }
    }

    /// <summary>Two triangles share a side: the other diagonal of the four points may make them less slender.</summary>
    private void Improve(List<Vector2> outline, List<(int A, int B, int C)> triangles)
    {
        for (int round = 0; round < MostRounds; round++)
        {
            bool hasChanged = false;
            for (int i = 0; i < triangles.Count; i++)
            {
                for (int k = i + 1; k < triangles.Count; k++)
                {
                    if (Share(triangles[i], triangles[k]) is not var (tip, from, to, other)) continue;

                    var (first, second) = ((tip, from, other), (tip, other, to));
                    float now = MathF.Min(Sharpest(triangles[i]), Sharpest(triangles[k]));
                    if (now >= angle || !(MathF.Min(Sharpest(first), Sharpest(second)) > now + 0.01f)) continue;

                    (triangles[i], triangles[k], hasChanged) = (first, second, true);
                }
            }
            if (!hasChanged) return;
        }

        // 0 for one that would lie the wrong way round.
        float Sharpest((int A, int B, int C) t)
        {
            var (a, b, c) = (outline[t.A], outline[t.B], outline[t.C]);
            return Turn(a, b, c) <= 0f ? 0f : MathF.Min(Corner(a, b, c), MathF.Min(Corner(b, c, a), Corner(c, a, b)));
        }

        static float Corner(Vector2 at, Vector2 one, Vector2 other) =>
            MathF.Acos(Math.Clamp(Vector2.Dot((one - at).Normalized, (other - at).Normalized), -1f, 1f)) / Maths.ToRadians;
    }

    /// <summary>The first triangle's third corner, the side that both have, and the second one's third corner.</summary>
    private static (int Tip, int From, int To, int Other)? Share((int A, int B, int C) one, (int A, int B, int C) two)
    {
        foreach (var (tip, from, to) in ((int, int, int)[])[one, (one.B, one.C, one.A), (one.C, one.A, one.B)])
            foreach (var (other, start, end) in ((int, int, int)[])[two, (two.B, two.C, two.A), (two.C, two.A, two.B)])
                if ((from, to) == (end, start)) return (tip, from, to, other);
        return null;
    }
}
