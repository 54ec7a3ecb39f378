/*
 * Builds a closed-bottomed skin from a radius and a height for each ring. Build empties the lists,
 * lays the floor, then stacks the rings from the lowest up and hands everything to the one Mesh,
 * which keeps its identity from one build to the next. The floor has to come first, because its
 * triangles count from vertex 0.
 */
using System.Runtime.InteropServices;

/// <summary>The skin of what was turned: a ring for each height, closed below.</summary>
public sealed class ClayMesh
{
    private readonly List<Vector3> positions = [], normals = [];
    private readonly List<Vector2> uvs = [];
    private readonly List<int> corners = [];

    public Mesh Mesh { get; } = new("Clay");

    /// <summary>Metres, from the lowest ring up.</summary>
    public void Build(IReadOnlyList<float> radii, IReadOnlyList<float> heights, int segments)
    {
        positions.Clear();
        normals.Clear();
        uvs.Clear();
        corners.Clear();
        AddFloor(radii[0], segments);
        for (int i = 0; i < radii.Count; i++) AddRing(radii, heights, i, segments);
        Mesh.Positions = CollectionsMarshal.AsSpan(positions);
        Mesh.Normals = CollectionsMarshal.AsSpan(normals);
        Mesh.Uv = CollectionsMarshal.AsSpan(uvs);
        // The corners depend only on the number of rings and segments, not on the shape, so
        // pressing the clay moves vertices and leaves the triangles alone. 16 segments and 8 rings
        // make 48 + 7 * 96 = 720 corners.
        if (Mesh.Triangles().Length != corners.Count) Mesh.SetTriangles(CollectionsMarshal.AsSpan(corners));
    }

    private void AddFloor(float radius, int segments)
    {
        // The middle is vertex 0 and rim point i is vertex i + 1, so triangle (0, i, i + 1) joins
        // the middle to rim points i - 1 and i.
        Add(Vector3.Zero, Vector3.Down, new(0.5f, 0.5f));
        for (int i = 0; i <= segments; i++)
        {
            var (sin, cos) = MathF.SinCos(MathF.Tau * i / segments);
            Add(new(radius * cos, 0f, radius * sin), Vector3.Down, new((cos + 1f) / 2f, (sin + 1f) / 2f));
            if (i > 0) AddTriangle(0, i, i + 1);
        }
    }

    private void AddRing(IReadOnlyList<float> radii, IReadOnlyList<float> heights, int ring, int segments)
    {
        int below = Math.Max(ring - 1, 0), above = Math.Min(ring + 1, radii.Count - 1);
        // Square to the line between the neighbouring rings; an end ring stands in for its missing
        // neighbour. Equal radii give (1, 0), straight outwards; a wall that narrows by as much as
        // it rises points halfway up.
        var slope = new Vector2(heights[above] - heights[below], radii[below] - radii[above]).Normalized; // outwards, upwards
        // The last point lies on the first, but has u = 1 instead of 0, so the texture closes
        // without running backwards.
        for (int i = 0; i <= segments; i++)
        {
            var (sin, cos) = MathF.SinCos(MathF.Tau * i / segments);
            Add(new(radii[ring] * cos, heights[ring], radii[ring] * sin), new(cos * slope.x, slope.y, sin * slope.x), new((float)i / segments, (float)ring / radii.Count));
            if (ring == 0 || i == 0) continue;

            // Each ring has segments + 1 vertices, so the one right below is that many back: 17
            // for 16 segments.
            int here = positions.Count - 1, under = here - segments - 1;
            AddTriangle(here, under, here - 1);
            AddTriangle(under, under - 1, here - 1);
        }
    }

    private void AddTriangle(int a, int b, int c)
    {
        corners.Add(a);
        corners.Add(b);
        corners.Add(c);
    }

    private void Add(Vector3 position, Vector3 normal, Vector2 uv)
    {
        positions.Add(position);
        normals.Add(normal);
        uvs.Add(uv);
    }
}
