using System.Text;
using QuillfenVR;

/// <summary>The board of the number game: four rows of four cells.</summary>
public class VozaRGrid : Component
{
    public const int Size = 4;
    private const float TILE_GROW_DURATION = 0.33f, TILE_LENGTH = 0.592f;

    /// <summary>The gap between two tiles.</summary>
    [Authored] private Vector2 tileOffset;
    [Authored] private VozaRTile tilePrefab;

    private ObjectPool<VozaRTile> tilePool;

    /// <summary>The tiles by row from the top and column from the left.</summary>
    public VozaRTile[,] Tiles { get; } = new VozaRTile[Size, Size];

    /// <summary>All that are seen, with those that are just being merged away.</summary>
    public List<VozaRTile> ActiveTiles { get; } = [];

    public bool AreCellsAvailable => GetEmptyGridLocations().Count > 0;

    protected override void OnCreated() => tilePool = new(tilePrefab, Size * Size, Transform);

    // ---- tiles ----
    public void InsertTileWithValue(int x, int y, int value)
    {
        if (x is < 0 or >= Size || y is < 0 or >= Size)
        {
            Log.Error($"Cannot generate tile at position {x},{y} -- Out of range", this);
            return;
        }
        if (Tiles[x, y] is not null)
        {
            Log.Error($"Cannot generate tile at position {x},{y} -- Cell occupied", this);
            return;
        }
        var tile = Tiles[x, y] = tilePool.Fetch();
        ActiveTiles.Add(tile);
        (tile.Value, tile.GridPosition) = (value, new(x, y));
        tile.SetSprite();
        tile.Transform.StopTweens();
        tile.Transform.LocalPosition = GetTilePosition(tile.GridPosition);
        tile.Transform.LocalScale = Vector3.Zero;
        tile.Transform.ScaleTo(1f, TILE_GROW_DURATION).Ease(Easing.BackOut);
    }

    public void DeleteTile(VozaRTile tile)
    {
        ActiveTiles.Remove(tile);
        tilePool.Release(tile);
    }

    public void ResetGrid()
    {
        while (ActiveTiles.Count > 0) DeleteTile(ActiveTiles[^1]);
        Array.Clear(Tiles);
    }

    public Vector2 GetTilePosition(Vector2Int cell) => new(cell.y * (TILE_LENGTH + tileOffset.y), -cell.x * (TILE_LENGTH + tileOffset.x));

    /// <summary>Row by row, from the upper left.</summary>
    public List<Vector2Int> GetEmptyGridLocations()
    {
        var empty = new List<Vector2Int>();
        for (int x = 0; x < Size; x++)
            for (int y = 0; y < Size; y++)
                if (Tiles[x, y] is null) empty.Add(new(x, y));
        return empty;
    }

    public bool MovesAvailable()
    {
        if (ActiveTiles.Count < Size * Size) return true;

        for (int x = 0; x < Size; x++)
            for (int y = 0; y < Size; y++)
                if ((x + 1 < Size && Tiles[x, y].Value == Tiles[x + 1, y].Value) || (y + 1 < Size && Tiles[x, y].Value == Tiles[x, y + 1].Value)) return true;
        return false;
    }

    // ---- moves ----

    /// <summary>Decides where all tiles go, and which merge. The board itself changes with <see cref="UpdateGridPositions"/>.</summary>
    /// <param name="move">One step: x to the right, y up.</param>
    /// <returns>Whether any tile can move.</returns>
    public bool Slide(Vector2Int move)
    {
        if (move == default)
        {
            Log.Error($"Move not logged magnitude is not >= 1 in any direction :: {move}", this);
            return false;
        }
        bool hasChanged = false;
        for (int lane = 0; lane < Size; lane++)
        {
            VozaRTile[] row = [.. Enumerable.Range(0, Size).Select(i => CellOf(lane, i, move)).Select(c => Tiles[c.x, c.y]).Where(static t => t is not null)];
            MergeFromBehind(row);
            int place = Size - 1;
            foreach (var tile in row.Reverse())
            {
                if (tile.IsMerged && tile.ComboTile is null) continue; // it goes with the one that takes it in

                var cell = CellOf(lane, place--, move);
                hasChanged |= tile.GridPosition != cell || tile.ComboTile is not null;
                tile.GridPosition = cell;
                if (tile.ComboTile is { } merging) merging.GridPosition = cell;
            }
        }
        return hasChanged;
    }

    /// <summary>A lane runs the way of the move.</summary>
    private static Vector2Int CellOf(int lane, int place, Vector2Int move) => move switch
    {
        { x: > 0 } => new(lane, place),
        { x: < 0 } => new(lane, Size - 1 - place),
        { y: > 0 } => new(Size - 1 - place, lane),
        _ => new(place, lane),
    };

    /// <summary>The last two push first: three equal tiles leave a large one behind a small one.</summary>
    private static void MergeFromBehind(VozaRTile[] row)
    {
        for (int i = 0; i + 1 < row.Length; i++)
        {
            var (tile, next) = (row[i], row[i + 1]);
            if (tile.IsMerged || tile.Value != next.Value) continue;

            next.Value *= 2;
            next.ComboTile = tile;
            tile.IsMerged = next.IsMerged = true;
        }
    }

    /// <summary>All tiles have arrived.</summary>
    public void UpdateGridPositions()
    {
        Array.Clear(Tiles);
        foreach (var tile in ActiveTiles.ToArray())
        {
            if (tile.IsMerged && tile.ComboTile is null)
            {
                DeleteTile(tile);
                continue;
            }
            Tiles[tile.GridPosition.x, tile.GridPosition.y] = tile;
            tile.SetSprite();
        }
        foreach (var tile in ActiveTiles) (tile.ComboTile, tile.IsMerged) = (null, false);
    }

    public override string ToString()
    {
        var text = new StringBuilder();
        for (int x = 0; x < Size; x++)
        {
            for (int y = 0; y < Size; y++)
                text.Append(Tiles[x, y] is { } tile ? $"{tile.Value}-({tile.GridPosition.x}:{tile.GridPosition.y}),\t\t" : "0,\t\t");
            text.Append('\n');
        }
        return text.ToString();
    }
}
