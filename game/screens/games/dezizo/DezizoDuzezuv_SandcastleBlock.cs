/// <summary>A part of the castle that a level begins with, and that has to go.</summary>
public class DezizoDuzezuv_SandcastleBlock : DezizoDuzezuv_Block
{
    /// <summary>Takes the open cell that is nearest to where the block was placed.</summary>
    public void SnapToGrid(DezizoDuzezuv_Grid grid)
    {
        Vector2Int? nearest = null;
        float least = float.PositiveInfinity;
        for (int x = 0; x < grid.Width; x++)
        {
            for (int y = 0; y < grid.Height; y++)
            {
                var cell = new Vector2Int(x, y);
                float distance = (grid.PointOf(cell) - Transform.Position).LengthSquared;
                if (distance < least && grid.IsCellOpen(cell)) (nearest, least) = (cell, distance);
            }
        }
        if (nearest is { } free) SetGridPos(grid, free);
        else Log.Error($"The level {Transform.Root.Name} has more blocks than cells", this);
    }
}
