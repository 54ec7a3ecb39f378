/// <summary>The cells in which blocks lie, one a metre, counted from the lower left one, which is where this object stands.</summary>
public class DezizoDuzezuv_Grid : Component
{
    [Authored] private int width = 10, height = 20;

    private DezizoDuzezuv_Block[,] gridCells;

    public int Width => width;
    public int Height => height;

    protected override void OnCreated() => SetupCells();

    public void SetSize(int inWidth, int inHeight)
    {
        (width, height) = (inWidth, inHeight);
        SetupCells();
    }

    /// <summary>Forgets all blocks.</summary>
    public void SetupCells() => gridCells = new DezizoDuzezuv_Block[width, height];

    public bool IsCellOpen(Vector2Int pos) => IsInside(pos) && GetBlockAtCell(pos) == null;
    public bool IsInside(Vector2Int pos) => pos.x >= 0 && pos.y >= 0 && pos.x < width && pos.y < height;

    public DezizoDuzezuv_Block GetBlockAtCell(Vector2Int pos) => gridCells[pos.x, pos.y];
    public void SetGridCell(Vector2Int pos, DezizoDuzezuv_Block block) => gridCells[pos.x, pos.y] = block;

    public Vector3 PointOf(Vector2 pos) => Transform.ToWorldPoint(pos);
}
