namespace Tidewick.Engine;

/// <summary>The lowest part of a mesh: its outline along x and z, and how much of that really touches the ground (0 to 1).</summary>
internal readonly record struct Footprint(Rect Outline, float Fullness)
{
    public static Footprint Of(Mesh mesh)
    {
        float upTo = mesh.Bounds.Min.y + MathF.Max(0.004f, 0.12f * mesh.Bounds.Size.y);
        var places = mesh.Positions;
        var (min, max) = (new Vector2(float.MaxValue, float.MaxValue), new Vector2(float.MinValue, float.MinValue));
        foreach (var p in places)
        {
            if (p.y > upTo) continue;

            min = Vector2.Min(min, new Vector2(p.x, p.z));
            max = Vector2.Max(max, new Vector2(p.x, p.z));
        }
        if (min.x > max.x) return default;

        float area = 0;
        for (int part = 0; part < mesh.SubMeshCount; part++)
        {
            var corners = mesh.Triangles(part);
            for (int i = 0; i + 2 < corners.Length; i += 3)
            {
                var (a, b, c) = (places[corners[i]], places[corners[i + 1]], places[corners[i + 2]]);
                // Half the cross product's y is the area seen from above; downward faces count.
                if (MathF.Max(a.y, MathF.Max(b.y, c.y)) <= upTo) area += MathF.Max(-Vector3.Cross(b - a, c - a).y * 0.5f, 0);
            }
        }
        var outline = Rect.FromMinMax(min, max);
        return new Footprint(outline, Math.Clamp(area / MathF.Max(outline.width * outline.height, 1e-6f), 0, 1));
    }
}
