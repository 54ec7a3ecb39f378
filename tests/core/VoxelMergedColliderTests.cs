/*
 * Checks that occupied cells are covered by few boxes, which split when a cell is emptied and join
 * again when it is filled.
 */
using QuillfenVR;

namespace Tidewick.Tests.Core;

public sealed class VoxelMergedColliderTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void BoxesMergeAndFallApart()
    {
        var grid = world.Make<VoxelMergedCollider>();
        // x runs fastest, then y, then z, so the 27 numbers fill a cube of 3 * 3 * 3 cells.
        for (int i = 0; i < 27; i++) grid.SetCellOccupied(i % 3, i / 3 % 3, i / 9, true);
        var box = Assert.Single(grid.DeployedColliders);
        Assert.Equal((new(0, 0, 0), new Vector3Int(3, 3, 3)), (grid.GetColliderGridSpaceMin(box), grid.GetColliderGridSpaceSize(box)));

        grid.SetCellOccupied(1, 1, 1, false);
        Assert.Equal(6, grid.DeployedColliders.Count);
        // From within the hole upwards, a hit nearer than 0.04 would mean that a box still covers
        // the emptied cell.
        Assert.False(Physics.Raycast(new(0.15f, 0.15f, 0.15f), Vector3.Up, out var hit) && hit.Distance < 0.04f);
        // 13 = 1 + 1 * 3 + 1 * 9 is the middle cell.
        for (int i = 0; i < 27; i++) Assert.Equal(i != 13, grid.IsCellOccupied(i % 3, i / 3 % 3, i / 9));

        grid.SetCellOccupied(1, 1, 1, true);
        Assert.Single(grid.DeployedColliders);
        // Neither a cell at x 9 nor one that is already filled may change the boxes.
        grid.SetCellOccupied(9, 0, 0, true);
        grid.SetCellOccupied(0, 0, 0, true);
        Assert.Single(grid.DeployedColliders);
    }
}
