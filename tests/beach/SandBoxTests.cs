/*
 * Builds on the sand table and checks what holds a castle up, how a block is placed with the
 * mouse, and what the sea does to sand. The constructor opens the beach at the table and lets it
 * settle for 30 steps; tests that need bare ground call Clear, then place cubes with Put, which
 * attaches them directly to a cell.
 */
using QuillfenVR;

namespace Tidewick.Tests.Beach;

/// <summary>Castles on the sand table.</summary>
public sealed class SandBoxTests : IDisposable
{
    private readonly TestWorld world = new();

    public SandBoxTests()
    {
        Resort.Open("Beach/AtTheSandTable");
        world.Step(30);
    }

    public void Dispose() => world.Dispose();

    private SandBoxController Table => Find<SandBoxController>();

    private void Clear()
    {
        // Only the lowest layer is cleared. What stood on it loses its ground and crumbles within
        // the two seconds, which the count of zero confirms.
        for (int row = 0; row < SandBoxController.NUM_ROWS; row++)
            for (int column = 0; column < SandBoxController.NUM_COLUMNS; column++) Table.GetSandCubeCell(row, column, 0).Clear(playEffects: true);
        world.Run(seconds: 2);
        Assert.Equal(0, Table.NumAttachedCubes);
    }

    private SandCubeController Put(int row, int column, int layer, string kind = "SandBlock")
    {
        var cube = SpawnUtils.SpawnFromTemplate<SandCubeController>(Assets.Load<SceneObject>("Beach/" + kind));
        cube.Get<AttachItem>().ForceAttachTo(Table.GetSandCubeCell(row, column, layer).AttachPoint, playEffects: false, mute: true);
        return cube;
    }

    [Fact]
    public void WhatLosesItsGroundCrumblesAndWhatLeansOnOthersStays()
    {
        Clear();
        for (int layer = 0; layer < 5; layer++) Put(3, 4, layer);
        // Height is the index of the top layer, so five cubes on layers 0 to 4 give 4.
        Assert.Equal((5, 4), (Table.NumAttachedCubes, Table.GetSerializedSandcastle().Height));
        // As long as nothing changes, the same serialized object is handed out again.
        Assert.Same(Table.GetSerializedSandcastle(), Table.GetSerializedSandcastle());

        Put(3, 5, 0);
        Put(3, 5, 1);
        Table.GetSandCubeCell(3, 4, 0).Clear(playEffects: true);
        world.Run(seconds: 2);
        // Seven cubes less the one removed: the tower has no ground of its own now, but its cube
        // on layer 1 leans on the neighbour at (3, 5, 1).
        Assert.Equal(6, Table.NumAttachedCubes);

        Table.GetSandCubeCell(3, 5, 0).Clear(playEffects: true);
        world.Run(seconds: 0.2f);
        // Five are left without any ground. After 0.2 seconds some have gone but not all, so they
        // crumble one after another.
        Assert.InRange(Table.NumAttachedCubes, 1, 4);
        world.Run(seconds: 2);
        Assert.Equal(0, Table.NumAttachedCubes);
        Assert.False(Table.GetSandCubeCell(3, 4, 1).SceneObject.ActiveSelf);
    }

    [Fact]
    public void ACastleIsBuiltWithTheMouse()
    {
        // One points at the sand, and the block comes to stand there.
        _ = new SceneObject("AimedSand", null, Table.GetSandCubeCell(1, 1, 0).Transform.ToWorldPoint(new(0f, -0.04f, 0f)));
        int before = Table.NumAttachedCubes;
        Play("0: { mouse: { aim: Blocks in: 40 } } 90: { mouse: { left: down } } 110: { mouse: { aim: AimedSand in: 50 } } 260: { mouse: { left: up } }");
        world.Step(340);
        Assert.Equal(before + 1, Table.NumAttachedCubes);
        // The newest cube is the last in the list.
        Assert.Equal(new(1, 1, 0), Table.GetSerializedSandcastle().SandCubes[^1].coordinates);
    }

    [Fact]
    public void TheSeaTakesItsSandBack()
    {
        var kind = Assets.Load<SceneObject>("Beach/SandBlock");
        var lost = SpawnUtils.SpawnFromTemplate<SandCubeController>(kind, new Vector3(7f, 0.3f, -3f));
        var asleep = SpawnUtils.SpawnFromTemplate<SandCubeController>(kind, new Vector3(7f, 0.3f, -2f));
        bool isWet = false;
        asleep.Get<BuoyancyBodyController>().OnUnderwaterStateChange += _ => isWet = true;
        // Waits at most 180 steps for the water; the final assertion on isWet tells whether it
        // came in time.
        for (int i = 0; i < 180 && !isWet; i++) world.Step();
        asleep.SceneObject.SetActive(false); // as when the guest leaves
        world.Run(seconds: 1);
        // The cube that stayed active is destroyed once it has been in the sea for a while.
        Assert.True(lost == null);
        Assert.True(isWet);
    }
}
