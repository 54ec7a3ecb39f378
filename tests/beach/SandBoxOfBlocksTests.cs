/*
 * Lets a developer key fill the sand table with a block of cubes and checks that their colliders
 * are merged into one, and split again once a cube is missing.
 */
using QuillfenVR;

namespace Tidewick.Tests.Beach;

/// <summary>Many cubes at once, as developers have them.</summary>
public sealed class SandBoxOfBlocksTests
{
    [Fact]
    public void ABlockOfCubesIsOneCollider()
    {
        using var world = new TestWorld();
        Resort.Open("DevTools");
        world.Run(seconds: 1);
        var table = Find<SandBoxController>();
        Play("0: { keys: { Semicolon: tap } }");
        world.Run(seconds: 1);
        var merged = table.GetBelow<VoxelMergedCollider>();
        Assert.Equal((27, 1), (table.NumAttachedCubes, merged.DeployedColliders.Count));
        var bounds = merged.DeployedColliders.Single().Bounds;
        // The 27 cubes are 3 by 3 by 3, so the merged box is centred on the middle cell.
        Assert.True(Vector3.Distance(table.GetSandCubeCell(3, 4, 1).Transform.Position, bounds.center) < 0.001f, $"{bounds.center}");

        // Without this corner the rest is no longer a box, so one collider can't cover it.
        table.GetSandCubeCell(2, 3, 2).Clear(playEffects: false);
        Assert.Equal((26, true), (table.NumAttachedCubes, merged.DeployedColliders.Count > 1));
    }
}
