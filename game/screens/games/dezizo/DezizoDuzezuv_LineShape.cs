/// <summary>Three in a row, which turns around the middle one.</summary>
public class DezizoDuzezuv_LineShape : DezizoDuzezuv_Shape
{
    public override bool Init(DezizoDuzezuv_Grid grid, Vector2Int gridPos) =>
        AddBlocks(grid, gridPos - new Vector2Int(1, 0), gridPos, gridPos + new Vector2Int(1, 0));

    public override bool Rotate(DezizoDuzezuv_Grid grid)
    {
        // From lying, the first block goes above the middle and the last below; from standing,
        // they go right and left. With the middle at (4, 13) in 14 rows, (4, 14) is outside, so
        // the turn is refused.
        var way = RotateStep == 0 ? new Vector2Int(0, 1) : new Vector2Int(1, 0);
        var (first, last) = (Blocks[1].GridPos + way, Blocks[1].GridPos - way);
        if (!grid.IsCellOpen(first) || !grid.IsCellOpen(last)) return false;

        Blocks[0].SetGridPos(grid, first);
        Blocks[2].SetGridPos(grid, last);
        RotateStep = 1 - RotateStep;
        return true;
    }
}
