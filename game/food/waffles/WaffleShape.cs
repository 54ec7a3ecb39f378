/// <summary>Bakes a grid of cells into the skin of a waffle: a pocket in every whole block of four, cut corners, and a rim that bulges.</summary>
/// <remarks>
/// Pure computation, for any thread. Cells are measured in half cells, seen from -z: x to the right, y up. A block is two by two cells;
/// what is said of its upper left cell holds for the others in the mirror.
/// </remarks>
public sealed class WaffleShape
{
    // Corners of a cell, in half cells: bottom, middle and top row, then left, centre and right.
    private static readonly (int X, int Y) BL = (0, 0), BC = (1, 0), BR = (2, 0), MC = (1, 1), MR = (2, 1), TL = (0, 2), TR = (2, 2);

    private readonly bool[,] solid, isCut;
    private readonly int width, height;
    private readonly float half, inset;
    private readonly Color outer, inner;
    private readonly List<Vector3> surface = [], rim = [], rimWays = [];

    /// <summary>Corners, with the sides that were open before.</summary>
    private readonly Dictionary<(int X, int Y), (bool OuterX, bool OuterY, bool InnerX, bool InnerY)> cellsToRemove = [];

    private WaffleShape(bool[,] solid, float cellSize, float inset, Color outer, Color inner)
    {
        (this.solid, half, this.inset, this.outer, this.inner) = ((bool[,])solid.Clone(), cellSize * 0.5f, inset, outer, inner);
        (width, height) = (solid.GetLength(0), solid.GetLength(1));
        isCut = new bool[width, height];
    }

    /// <summary>What the mesh is made of. Every four corners are a quad.</summary>
    public sealed record Skin(Vector3[] Positions, Color[] Colors, Vector2[] Uv, int[] Quads, bool[,] Solid);

    /// <param name="solid">Which cells there are; x first.</param>
    /// <param name="cellSize">Metres.</param>
    /// <param name="inset">How much smaller a pocket's floor is than its mouth.</param>
    /// <param name="outer">Of the ridges.</param>
    /// <param name="inner">Of all that lies deeper.</param>
    public static Skin Bake(bool[,] solid, float cellSize, float inset, Color outer, Color inner)
    {
        var shape = new WaffleShape(solid, cellSize, inset, outer, inner);
        shape.MarkCornerRemovals();
        shape.RemoveMarkedCorners();
        shape.AddRoundedCorners();
        shape.AddNonCorners();
        shape.ProcessNormals();
        return shape.Finish();
    }

    private bool IsSolid(int x, int y) => x >= 0 && y >= 0 && x < width && y < height && solid[x, y];

    // ---- corners ----

    /// <summary>Whether a cell's two sides away from its block's middle are open, and the two towards it.</summary>
    private (bool OuterX, bool OuterY, bool InnerX, bool InnerY) OpenSides(int x, int y)
    {
        var (outX, outY) = (x % 2 == 0 ? -1 : 1, y % 2 == 0 ? -1 : 1);
        return (!IsSolid(x + outX, y), !IsSolid(x, y + outY), !IsSolid(x - outX, y), !IsSolid(x, y - outY));
    }

    /// <summary>Outward corners will lose half a cell, inward ones gain it.</summary>
    private void MarkCornerRemovals()
    {
        for (int x = 0; x < width; x++)
            for (int y = 0; y < height; y++)
                if (solid[x, y] && OpenSides(x, y) is (true, true, false, false) or (false, false, true, true)) cellsToRemove[(x, y)] = OpenSides(x, y);
    }

    private void RemoveMarkedCorners()
    {
        foreach (var (x, y) in cellsToRemove.Keys) solid[x, y] = false;
    }

    private void AddRoundedCorners()
    {
        for (int y = 0; y < height; y++)
        {
            for (int x = 0; x < width; x++)
            {
                if (solid[x, y]) continue;

                // Those cut before count as solid again.
                var open = cellsToRemove.TryGetValue((x, y), out var before) ? before : OpenSides(x, y);
                if (open is (true, true, false, false)) AddPocketCorner(x, y);
                else if (open is (false, false, true, true)) AddFlatCorner(x, y);
                else continue;

                solid[x, y] = isCut[x, y] = true;
            }
        }
    }

    private void AddPocketCorner(int x, int y)
    {
        Add(x, y, Floor(BC), Floor(MR), Deep(BR), Deep(BR));
        Add(x, y, At(BC), At(MR), Floor(MR), Floor(BC));
        Add(x, y, At(BL), At(TR), At(MR), At(BC));
        AddEdge(x, y, new Vector3(-1f, 1f, 0f), At(BL), Deep(BL), Deep(TR), At(TR));
    }

    private void AddFlatCorner(int x, int y)
    {
        Add(x, y, At(BL), At(TL), At(TR), At(TR));
        AddEdge(x, y, new Vector3(1f, -1f, 0f), At(BL), At(TR), Deep(TR), Deep(BL));
    }

    // ---- all other cells ----
    private void AddNonCorners()
    {
        for (int x = 0; x < width; x++)
        {
            for (int y = 0; y < height; y++)
            {
                if (!solid[x, y] || isCut[x, y]) continue;

                var (inX, inY) = (x % 2 == 0 ? x + 1 : x - 1, y % 2 == 0 ? y + 1 : y - 1);
                if (IsSolid(inX, y) && IsSolid(x, inY) && IsSolid(inX, inY)) AddPocketQuarter(x, y);
                else Add(x, y, At(BL), At(TL), At(TR), At(BR));

                // The upper left cell's own sides: in the mirror they are the others.
                var open = OpenSides(x, y);
                if (open.OuterX) AddEdge(x, y, Vector3.Left, Deep(TL), At(TL), At(BL), Deep(BL));
                if (open.OuterY) AddEdge(x, y, Vector3.Up, Deep(TL), Deep(TR), At(TR), At(TL));
                if (open.InnerX) AddEdge(x, y, Vector3.Right, At(BR), At(TR), Deep(TR), Deep(BR));
                if (open.InnerY) AddEdge(x, y, Vector3.Down, At(BL), At(BR), Deep(BR), Deep(BL));
            }
        }
    }

    private void AddPocketQuarter(int x, int y)
    {
        Add(x, y, At(TL), At(MC), At(BC), At(BL));
        Add(x, y, At(MC), Floor(MC), Floor(BC), At(BC));
        Add(x, y, Floor(MC), Floor(MR), Deep(BR), Floor(BC));
        Add(x, y, At(MC), At(MR), Floor(MR), Floor(MC));
        Add(x, y, At(TL), At(TR), At(MR), At(MC));
    }

    // ---- faces: points of the upper left cell, in half cells ----
    private static Vector3 At((int X, int Y) corner) => new(corner.X, corner.Y, 0f);
    private static Vector3 Deep((int X, int Y) corner) => new(corner.X, corner.Y, 1f);

    /// <summary>Drawn in towards the block's middle.</summary>
    private Vector3 Floor((int X, int Y) corner) => Vector3.Lerp(Deep(corner), Deep(BR), inset);

    private void Add(int x, int y, params ReadOnlySpan<Vector3> quad)
    {
        bool isMirrored = (x + y) % 2 == 0;
        for (int i = 0; i < 4; i++) surface.Add(Place(x, y, quad[isMirrored ? 3 - i : i]));
    }

    /// <summary>The wall down to half the thickness, and the rim's band beyond it.</summary>
    private void AddEdge(int x, int y, Vector3 outwards, params ReadOnlySpan<Vector3> quad)
    {
        Add(x, y, quad);
        var way = new Vector3(x % 2 == 0 ? outwards.x : -outwards.x, y % 2 == 0 ? -outwards.y : outwards.y, 0f);
        for (int i = surface.Count - 4; i < surface.Count; i++)
        {
            rim.Add(surface[i] + new Vector3(0f, 0f, half));
            rimWays.Add(way);
        }
    }

    private Vector3 Place(int x, int y, Vector3 point)
    {
        var (px, py) = (x % 2 == 0 ? point.x : 2f - point.x, y % 2 == 0 ? 2f - point.y : point.y);
        return half * new Vector3((2 * x) + px - width, (2 * y) + py - height, point.z);
    }

    /// <summary>Moves the rim out by half a cell, corners along their diagonal. What lies in one place stays together.</summary>
    private void ProcessNormals()
    {
        var ways = new Dictionary<(int, int, int), (Vector3 Sum, int Count)>();
        for (int i = 0; i < rim.Count; i++)
        {
            var (sum, count) = ways.GetValueOrDefault(Key(rim[i]));
            ways[Key(rim[i])] = (sum + rimWays[i], count + 1);
        }
        Move(rim);
        Move(surface);

        void Move(List<Vector3> points)
        {
            for (int i = 0; i < points.Count; i++)
                if (ways.TryGetValue(Key(points[i]), out var way)) points[i] += (way.Sum / way.Count).Normalized * half;
        }

        (int, int, int) Key(Vector3 p) => ((int)MathF.Round(p.x / half * 64f), (int)MathF.Round(p.y / half * 64f), (int)MathF.Round(p.z / half * 64f));
    }

    /// <summary>The front, the rim, and the front once more in the mirror as the back. Each side
    /// shows its own half of the picture, and reads rightly.</summary>
    private Skin Finish()
    {
        int count = surface.Count;
        var (positions, colors, uv) = (new Vector3[(2 * count) + rim.Count], new Color[(2 * count) + rim.Count], new Vector2[(2 * count) + rim.Count]);
        var quads = new int[positions.Length];
        for (int i = 0; i < count; i++)
        {
            var point = surface[i];
            float across = Maths.Clamp01((point.x / (2f * half * width)) + 0.5f) * 0.5f, up = Maths.Clamp01((point.y / (2f * half * height)) + 0.5f);
            (positions[i], uv[i], quads[i]) = (point, new Vector2(0.5f + across, up), i);
            (positions[count + i], uv[count + i]) = (new Vector3(point.x, point.y, (3f * half) - point.z), new Vector2(0.5f - across, up));
            quads[count + i] = count + (i / 4 * 4) + 3 - (i % 4);
            colors[i] = colors[count + i] = point.z > 0f ? inner : outer;
        }
        for (int i = 0, at = 2 * count; i < rim.Count; i++, at++) (positions[at], colors[at], quads[at]) = (rim[i], inner, at);
        return new Skin(positions, colors, uv, quads, solid);
    }

    /// <summary>The cells that a picture covers. Of a picture that holds two, the left one counts, as
    /// it is seen from behind. Nothing at all gives everything.</summary>
    public static bool[,] CellsOf(ReadOnlySpan<byte> rgba, int pictureWidth, int pictureHeight, int columns, int rows)
    {
        var cells = new bool[columns, rows];
        bool isAny = false;
        for (int x = 0; x < columns && rgba.Length > 0; x++)
        {
            for (int y = 0; y < rows; y++)
            {
                int px = (int)((1f - ((x + 0.5f) / columns)) * pictureWidth) / 2, py = (int)((y + 0.5f) / rows * pictureHeight);
                cells[x, y] = rgba.Slice(((py * pictureWidth) + px) * 4, 4).ContainsAnyExcept((byte)0);
                isAny |= cells[x, y];
            }
        }
        if (!isAny)
            for (int i = 0; i < cells.Length; i++) cells[i % columns, i / columns] = true;
        return cells;
    }
}
