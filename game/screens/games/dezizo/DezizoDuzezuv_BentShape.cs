/// <summary>Three in a box of four cells, which turns by filling the empty one.</summary>
public class DezizoDuzezuv_BentShape : DezizoDuzezuv_Shape
{
    public override bool Init(DezizoDuzezuv_Grid grid, Vector2Int gridPos) =>
        AddBlocks(grid, gridPos - new Vector2Int(0, 1), gridPos, gridPos + new Vector2Int(1, 0));

    public override bool Rotate(DezizoDuzezuv_Grid grid)
    {
        var (first, second, third) = (Blocks[0].GridPos, Blocks[1].GridPos, Blocks[2].GridPos);
        var gap = RotateStep switch
        {
            0 => third - new Vector2Int(0, 1),
            1 => first - new Vector2Int(1, 0),
            2 => second + new Vector2Int(0, 1),
            _ => first + new Vector2Int(0, 1),
        };
        if (!grid.IsCellOpen(gap)) return false;

        if (RotateStep < 3)
        {
            Blocks[RotateStep].SetGridPos(grid, gap);
        }
        else
        {
            // All three move up by one place, so that each is again where it began.
            Blocks[2].SetGridPos(grid, gap);
            Blocks[1].SetGridPos(grid, third);
            Blocks[0].SetGridPos(grid, second);
        }
        RotateStep = (RotateStep + 1) % 4;
        return true;
    }
}
