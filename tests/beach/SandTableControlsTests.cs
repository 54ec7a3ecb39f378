/*
 * Plays with the sand table in a simulated world: its clearing bar, its lift, the colour dial, the
 * chest of shells, the rack and the paints. The constructor opens the scene with a castle already
 * standing, and xUnit makes a new instance for each test, so tests share no state. A test acts
 * either through a timed mouse script or straight on cells and attach points, then lets the world
 * run before it looks at the result. Where a script is cut off before its release, the button is
 * still held during the next assertions.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Beach;

/// <summary>What else one can move at the sand table, with the mouse.</summary>
public sealed class SandTableControlsTests : IDisposable
{
    /// <summary>
    /// Set before the constructor's body runs, as opening the scene there needs a world.
    /// </summary>
    private readonly TestWorld world = new();

    public SandTableControlsTests()
    {
        Resort.Open("Beach/AtTheSandTable");
        world.Step(60);
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Searched anew at each use, so it holds no stale reference.
    /// </summary>
    private SandBoxController Table => Find<SandBoxController>();

    [Fact]
    public void TheBarWipesWhatItPassesAndGoesBack()
    {
        // Without a castle at the start, the zero after the sweep would prove nothing.
        Assert.True(Table.NumAttachedCubes > 10);
        int hints = 0;
        WorldEventsManager.Instance.OnEventOccurred += happened => hints += happened == "USED_PARTIALLY:SandTable" ? 1 : 0;
        var bar = Table.GetBelow<SandBoxClearBarController>().GetBelow<GrabbableSlider>();
        // Played for 235 steps, five short of the release at 240, so the next line sees the bar
        // still in the hand. The release comes during the two seconds after it.
        Play("0: { mouse: { aim: Bar in: 40 } } 80: { mouse: { left: down } } 100: { mouse: { push: [420 0] in: 90 } } 240: { mouse: { left: up } }", 235);
        Assert.InRange(bar.NormalizedAxisValue, 0.6f, 1f);
        world.Run(seconds: 2);
        Assert.Equal((0, 0f), (Table.NumAttachedCubes, bar.NormalizedAxisValue));

        // The castle that stood there has taught the guest nothing: the hint comes with the fifth cube of their own.
        for (int cube = 1; cube <= 5; cube++)
        {
            // Checked before each cube, so four cubes must leave the count at 0 and only the fifth
            // may raise it to 1.
            Assert.Equal(0, hints);
            // Cube 1 goes to column 8 and cube 5 to column 4, all in row 3 on the ground.
            SpawnUtils.SpawnFromTemplate<AttachItem>(Assets.Load<SceneObject>("Beach/SandGate"))
                .ForceAttachTo(Table.GetSandCubeCell(3, 9 - cube, 0).AttachPoint, playEffects: false, mute: true);
            Assert.Equal(cube, Table.NumAttachedCubes);
        }
        Assert.Equal(1, hints);
        Table.GetBelow<SandBoxClearBarController>().FullClear();
        world.Run(seconds: 0.5f);
        // While the table clears itself the bar can't be grabbed; two seconds later it is back at
        // 0 and can be.
        Assert.False(bar.Grabbable.Enabled);
        world.Run(seconds: 2);
        Assert.Equal((0, 0f, true), (Table.NumAttachedCubes, bar.NormalizedAxisValue, bar.Grabbable.Enabled));
    }

    [Fact]
    public void AFullSweepTakesTheBarOutOfTheHandAndGoesStraightToTheEnd()
    {
        var bar = Table.GetBelow<SandBoxClearBarController>().GetBelow<GrabbableSlider>();
        // The push is under half of that in the test above and has no release, so the hand still
        // holds the bar midway when the full sweep begins.
        Play("0: { mouse: { aim: Bar in: 40 } } 80: { mouse: { left: down } } 100: { mouse: { push: [200 0] in: 60 } }", 200);
        Assert.True(bar.Grabbable.IsCurrInHand);

        var way = new List<float> { bar.NormalizedAxisValue };
        Table.GetBelow<SandBoxClearBarController>().FullClear();
        for (int i = 0; i < 30; i++)
        {
            world.Step();
            way.Add(bar.NormalizedAxisValue);
        }
        Assert.False(bar.Grabbable.IsCurrInHand);
        // A list equal to its sorted self never falls: the bar may pause but not slip back in
        // these 30 steps.
        Assert.Equal(way.Order(), way);
        // A bar that stood still would pass the check above, so it must also get on by at least
        // 0.2.
        Assert.InRange(way[^1] - way[0], 0.2f, 1f);
        // The button was down until now, though the bar had already left the hand.
        Play("0: { mouse: { left: up } }", 240);
        Assert.Equal((0f, true), (bar.NormalizedAxisValue, bar.Grabbable.Enabled));
    }

    [Fact]
    public void TheTableIsLoweredWithAllThatStandsOnIt()
    {
        var cube = Table.GetSandCubeCell(2, 3, 0).AttachedSandCube;
        float table = Table.Transform.Position.y, above = cube.Transform.Position.y - table;
        // Stops at step 290, before the release at 300, to see that the bar is locked while the
        // lift is held. The 60 steps that follow bring the release.
        Play("0: { mouse: { aim: Lift in: 40 } } 80: { mouse: { left: down } } 100: { mouse: { push: [0 -70] in: 60 } } 300: { mouse: { left: up } }", 290);
        Assert.False(Table.GetBelow<SandBoxClearBarController>().GetBelow<GrabbableSlider>().Grabbable.Enabled);
        world.Step(60);
        Assert.InRange(Table.Transform.Position.y, table - 0.17f, table - 0.05f);
        Assert.Equal(above, cube.Transform.Position.y - Table.Transform.Position.y, 0.001f);
        // The physics body is measured as well as the transform, as one could stay behind while
        // the other moves.
        Assert.Equal(above, cube.PickupableItem.Rigidbody.Position.y - Table.Transform.Position.y, 0.001f);
        Assert.True(Table.GetBelow<SandBoxClearBarController>().GetBelow<GrabbableSlider>().Grabbable.Enabled);
    }

    [Fact]
    public void TheDialColoursTheShellsThatLieThere()
    {
        var dial = Find<SandBoxRotatingColorPicker>();
        var shells = world.Scenes.FindAll<PalletteColoredItem>();
        Assert.Equal([0, 0, 0], shells.Select(static s => s.PaletteIndex));
        Play("0: { mouse: { aim: Dial in: 60 } } 100: { mouse: { left: down } } 120: { mouse: { push: [60 0] in: 60 } } 220: { mouse: { left: up } }", 280);
        int color = shells[0].PaletteIndex;
        Assert.NotEqual(0, color);

        var taken = shells[0];
        // Once detached, this shell must keep its colour when the dial goes back to 0, while those
        // still lying there follow the dial.
        taken.Get<AttachItem>().ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        dial.SetMaterialIndex(0);
        world.Run(seconds: 2);
        Assert.Equal((color, 0), (taken.PaletteIndex, shells[1].PaletteIndex));
        // Three before and four now: the place of the taken shell has been filled again.
        Assert.Equal(4, world.Scenes.FindAll<PalletteColoredItem>().Length);
    }

    [Fact]
    public void WhoBringsSeaGlassHasAnyAmountOfIt()
    {
        var found = Find<UnlockableDecorationItem>("SeaGlass");
        var chest = Find<SandboxShellDrawerController>();
        found.PickupableItem.Rigidbody.SetPose(chest.Transform.ToWorldPoint(new(0f, 0.9f, 0f)), Quaternion.Identity);
        world.Run(seconds: 2);
        // The variable is never reassigned, so this holds only because the engine's == treats a
        // destroyed object as null. Assert.Null would look at the reference and fail.
        Assert.True(found == null);
        var place = chest.Transform.Find("Glass").Get<AttachPoint>();
        Assert.Equal("SeaGlass", place.FirstAttachedItem.Name);

        // One goes onto the castle, and the next takes its place.
        var glass = place.FirstAttachedItem;
        glass.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        var cube = Table.GetSandCubeCell(4, 3, 0).AttachedSandCube;
        Assert.NotNull(glass.ForceAttachTo(cube.Transform.Find("SandFace_Top").Get<AttachPoint>(), playEffects: false, mute: true));
        world.Run(seconds: 2);
        Assert.True(place.HasChildren);

        // It comes along when the castle is built anew, and makes room for whatever is put there.
        var castle = Table.GetSerializedSandcastle();
        Assert.Equal("SeaGlass", castle.SandCubes.Single(static c => c.coordinates == new Vector3Int(4, 3, 0)).decorationsDataNames[0]);
        // The cell is emptied first, so that the glass found afterwards can only come from the
        // serialized castle.
        Table.GetSandCubeCell(4, 3, 0).Clear(playEffects: false);
        Table.LoadCastleFromSerializable(castle);
        // Looked up again, because the cube held until now went with the clearing.
        cube = Table.GetSandCubeCell(4, 3, 0).AttachedSandCube;
        Assert.Equal("SeaGlass", cube.Transform.Find("SandFace_Top").Get<AttachPoint>().FirstAttachedItem.Name);
        SpawnUtils.SpawnFromTemplate<AttachItem>(Assets.Load<SceneObject>("Beach/SandRoof"))
            .ForceAttachTo(Table.GetSandCubeCell(4, 3, 1).AttachPoint, playEffects: false, mute: true);
        // A roof in the cell above switches off the face under it, and the glass is no longer
        // attached to the cube.
        Assert.False(cube.Transform.Find("SandFace_Top").SceneObject.ActiveSelf);
        Assert.False(cube.Get<AttachItem>().HasChildren);
    }

    [Fact]
    public void TheChestHasAlsoWhatWasEarnedWhileItSlept()
    {
        var chest = Find<SandboxShellDrawerController>();
        chest.SceneObject.SetActive(false);
        // Completed while the chest is inactive, so it has to catch up when it wakes.
        Complete("FeatherFound");
        chest.SceneObject.SetActive(true);
        world.Run(seconds: 1);
        Assert.True(chest.Transform.Find("Feathers").Get<AttachPoint>().HasChildren);
    }

    [Fact]
    public void ARoofGoesOntoTheTowerUnderThePointer()
    {
        Table.GetBelow<SandBoxClearBarController>().FullClear();
        world.Run(seconds: 3);
        // The index is also the height: the block stands in cell (3, 4, 0) and the turret in (3,
        // 4, 1), which leaves (3, 4, 2) for the roof.
        string[] tower = ["SandBlock", "SandTurret"];
        for (int i = 0; i < tower.Length; i++)
            SpawnUtils.SpawnFromTemplate<AttachItem>(Assets.Load<SceneObject>($"Beach/{tower[i]}"))
                .ForceAttachTo(Table.GetSandCubeCell(3, 4, i).AttachPoint, playEffects: false, mute: true);

        var roof = Table.Transform.Find("Rack/Roofs").Get<AttachPoint>().FirstAttachedItem;
        world.Take(roof);
        // Aims at the turret's own cell, slightly above its middle, and expects the roof one cell
        // higher.
        world.PutOn(Table.GetSandCubeCell(3, 4, 1).Transform.Position + new Vector3(0f, 0.035f, -0.01f));
        Assert.Equal(roof.Get<SandCubeController>(), Table.GetSandCubeCell(3, 4, 2).AttachedSandCube);
    }

    /// <summary>The line of sight goes on to the ground a row behind.</summary>
    [Fact]
    public void ABlockGoesIntoTheGapUnderThePointerAndNotOntoTheGroundBehind()
    {
        Table.GetBelow<SandBoxClearBarController>().FullClear();
        world.Run(seconds: 3);
        // Leaves out each cube whose y is 4, which opens a gap through the castle at column 4. The
        // list is a new one, so the loaded asset keeps its cubes.
        Table.LoadCastleFromSerializable(new() { SandCubes = [.. Assets.Load<SandcastleData>("Beach/CrabBridgeCastle").CastleSerializable.SandCubes.Where(static c => c.coordinates is not { y: 4 })] });
        world.Run(seconds: 1);

        world.Take(Table.Transform.Find("Rack/Blocks").Get<AttachPoint>().FirstAttachedItem);
        world.PutOn(Table.GetSandCubeCell(3, 4, 1).Transform.Position + new Vector3(0f, 0.028f, 0f));
        Assert.True(Table.GetSandCubeCell(3, 4, 1).IsOccupied);
    }

    [Fact]
    public void ACubeTakesTheColourOfThePaintItIsHeldOver()
    {
        Play("0: { mouse: { aim: Blocks in: 50 } } 100: { mouse: { left: down } } 120: { mouse: { aim: LagoonDip in: 50 } }", 260);
        var lagoon = Assets.Load<ColorPalette>("Beach/SandPaints").Colors[4];
        // Single fails unless exactly one cube has the paint's colour, so this both finds the held
        // block and shows that no other was painted. The button is still down here.
        var cube = world.Scenes.FindAll<SandCubeController>().Single(c => c.Colorable.CurrentColor == lagoon);
        Play("0: { mouse: { left: up } }", 40);
        Assert.Equal("LagoonDip", cube.CellAttachPoint.ParentPoint.Name);
    }
}
