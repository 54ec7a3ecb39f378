/*
 * Starts from a full cube of cells, then flips one cell picked at random after each wait, and
 * draws the grid's deployed boxes every frame.
 */
using QuillfenVR;

/// <summary>Fills and empties cells by chance, and shows the boxes that cover them.</summary>
public class VoxelColliderTest : Component
{
    private const int Side = 5;

    [Authored] private VoxelMergedCollider grid;
    [Authored] private float secondsPerCell = 0.15f;

    private float wait;

    protected override void OnStarted()
    {
        // One counter is split into three coordinates, as digits in base 5: 38 gives 3, 2 and 1,
        // since 38 = 3 + 2 * 5 + 1 * 25.
        for (int i = 0; i < Side * Side * Side; i++) grid.SetCellOccupied(i % Side, i / Side % Side, i / (Side * Side), true);
    }

    protected override void OnFrame()
    {
        wait -= Time.Delta;
        if (wait <= 0f)
        {
            wait = secondsPerCell;
            var cell = new Vector3Int(SharedRandom.Range(0, Side), SharedRandom.Range(0, Side), SharedRandom.Range(0, Side));
            grid.SetCellOccupied(cell, !grid.IsCellOccupied(cell));
        }
        foreach (var box in grid.DeployedColliders) DebugGraphics.DrawBox(box.Transform.ToWorldPoint(box.Center), box.Size, box.Transform.Rotation, 0.004f);
    }
}
