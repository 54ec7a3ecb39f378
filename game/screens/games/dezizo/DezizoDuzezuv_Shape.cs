using QuillfenVR;

/// <summary>Three blocks that fall together.</summary>
public abstract class DezizoDuzezuv_Shape : Component
{
    [Authored] private Color[] colorOptions = [Color.White];
    [Authored] private DezizoDuzezuv_Block blockPrefab;

    private readonly List<DezizoDuzezuv_Block> blocks = [];

    protected int RotateStep { get; set; }

    public IReadOnlyList<DezizoDuzezuv_Block> Blocks => blocks;

    /// <summary>Lies down around a cell; false, without blocks, if something is in the way.</summary>
    public abstract bool Init(DezizoDuzezuv_Grid grid, Vector2Int gridPos);

    /// <summary>A quarter turn; false if something is in the way.</summary>
    public abstract bool Rotate(DezizoDuzezuv_Grid grid);

    /// <summary>All blocks a step on; false if something is in the way of one.</summary>
    public bool Move(DezizoDuzezuv_Grid grid, Vector2Int step)
    {
        foreach (var block in blocks)
            if (!IsFree(grid, block.GridPos + step)) return false;
        foreach (var block in blocks) block.SetGridPos(grid, block.GridPos + step);
        return true;
    }

    /// <summary>How many rows it can fall.</summary>
    public int GetFreeFall(DezizoDuzezuv_Grid grid)
    {
        int rows = grid.Height;
        foreach (var block in blocks)
        {
            int fall = 0;
            while (IsFree(grid, block.GridPos - new Vector2Int(0, fall + 1))) fall++;
            rows = Math.Min(rows, fall);
        }
        return rows;
    }

    protected bool AddBlocks(DezizoDuzezuv_Grid grid, params ReadOnlySpan<Vector2Int> cells)
    {
        foreach (var cell in cells)
            if (!grid.IsCellOpen(cell)) return false;
        var color = MathUtils.Random(colorOptions);
        foreach (var cell in cells) AddShape(grid, cell, color);
        return true;
    }

    private void AddShape(DezizoDuzezuv_Grid grid, Vector2Int pos, Color color)
    {
        var block = SpawnUtils.SpawnFromTemplate(blockPrefab, parent: Transform);
        block.SetGridPos(grid, pos);
        block.SetColor(color);
        blocks.Add(block);
    }

    private bool IsFree(DezizoDuzezuv_Grid grid, Vector2Int cell) =>
        grid.IsInside(cell)
        && (grid.GetBlockAtCell(cell) is not { } there || there == null || blocks.Contains(there));
}
