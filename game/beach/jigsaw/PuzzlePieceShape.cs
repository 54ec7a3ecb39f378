/// <summary>A piece of cardboard with a part of a picture on its front, and waves at its sides that fit into each other.</summary>
/// <remarks>It faces -z. Its edges and its back show the picture's lower left corner.</remarks>
[Order(Wake = OrderAttribute.Spawners)] // the ghost of a held thing is made of the meshes that are there when it wakes
public class PuzzlePieceShape : MeshRenderer
{
    private const int StepsPerSide = 16;
    private const float WaveWidth = 0.52f, WaveDepth = 0.15f; // of a side

    /// <summary>Its column and row, counted from the lower left, among so many.</summary>
    [Authored] private Vector2Int cell, cells = new(1, 1);

    /// <summary>The size of its cell, in metres.</summary>
    [Authored] private Vector3 size = new(0.1f, 0.1f, 0.012f);

    // 1 where it bulges, -1 where its neighbour does.
    [Authored] private int below, right, above, left;

    protected override void OnCreated() => Mesh = MakeMesh();

    private Mesh MakeMesh()
    {
        var outline = Outline().ToArray();
        int n = outline.Length;
        var positions = new List<Vector3>();
        var uv = new List<Vector2>();
        var triangles = new List<int>();
        float front = -size.z / 2f, back = size.z / 2f;

        // The front: a fan around its middle.
        Add(Vector2.Zero, front, isPicture: true);
        foreach (var point in outline) Add(point, front, isPicture: true);
        for (int i = 0; i < n; i++) triangles.AddRange([0, 1 + ((i + 1) % n), 1 + i]);

        int middle = positions.Count;
        Add(Vector2.Zero, back, isPicture: false);
        foreach (var point in outline) Add(point, back, isPicture: false);
        for (int i = 0; i < n; i++) triangles.AddRange([middle, middle + 1 + i, middle + 1 + ((i + 1) % n)]);

        for (int i = 0; i < n; i++)
        {
            int at = positions.Count;
            var (a, b) = (outline[i], outline[(i + 1) % n]);
            Add(a, front, isPicture: false);
            Add(b, front, isPicture: false);
            Add(b, back, isPicture: false);
            Add(a, back, isPicture: false);
            triangles.AddRange([at, at + 1, at + 2, at, at + 2, at + 3]);
        }
        var mesh = new Mesh("PuzzlePiece") { Positions = positions.ToArray(), Uv = uv.ToArray() };
        mesh.SetTriangles(triangles.ToArray());
        mesh.ComputeNormals();
        return mesh;

        void Add(Vector2 point, float z, bool isPicture)
        {
            positions.Add(new(point.x, point.y, z));
            uv.Add(isPicture ? new((cell.x + 0.5f + (point.x / size.x)) / cells.x, (cell.y + 0.5f + (point.y / size.y)) / cells.y) : Vector2.Zero);
        }
    }

    /// <summary>Anticlockwise for who looks at the picture, from the lower left corner.</summary>
    private IEnumerable<Vector2> Outline()
    {
        float x = size.x / 2f, y = size.y / 2f;
        return Side(new(-x, -y), new(x, -y), below)
            .Concat(Side(new(x, -y), new(x, y), right))
            .Concat(Side(new(x, y), new(-x, y), above))
            .Concat(Side(new(-x, y), new(-x, -y), left));
    }

    private static IEnumerable<Vector2> Side(Vector2 from, Vector2 to, int bulge)
    {
        var way = to - from;
        var outwards = new Vector2(way.y, -way.x);
        for (int i = 0; i < StepsPerSide; i++)
        {
            float share = (float)i / StepsPerSide, beside = Math.Clamp((share - 0.5f) / (WaveWidth / 2f), -1f, 1f);
            yield return from + (way * share) + (outwards * (bulge * WaveDepth * 0.5f * (1f + MathF.Cos(MathF.PI * beside))));
        }
    }
}
