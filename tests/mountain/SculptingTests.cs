/*
 * Carves, breaks, pours on and decorates the ice block at the sculpting table, and checks both the
 * cells of the voxel model and what the station shows. The constructor opens the place and keeps
 * the one station, through which the helpers reach the ice and the named parts. Tests shape the
 * block directly with SetCellFilled, or strike it with Break, BreakBlock or the mouse; Judge then
 * pulls the rope to have it compared with the pictures. The block fills x and z 1 to 4 and y 0 to
 * 3, inside a grid scanned from 0 to 5. Time must run after an action before its outcome is read.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using Tidewick.Tests.Bots;
using Tidewick.Tests.Interaction;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Mountain;

/// <summary>A block of ice becomes what the pictures show.</summary>
public sealed class SculptingTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly IceSculptingStationController station;

    public SculptingTests()
    {
        Resort.Open("Mountain/AtTheIceTable");
        world.Run(seconds: 2f);
        station = World.Current.Scenes.FindAll<IceSculptingStationController>().Single();
    }

    public void Dispose() => world.Dispose();

    private VoxelModel Ice => station.Model;
    /// <summary>
    /// Looks only below the station, inactive parts included, and throws if no component of that
    /// type has the name.
    /// </summary>
    private T Find<T>(string name) where T : Component => station.AllBelow<T>(includeInactive: true).First(c => c.Name == name);
    private bool IsFilled(int x, int y, int z) => Ice.GetCellData(x, y, z).IsFilled;

    /// <summary>
    /// Strikes the cell's centre in world space, then waits long enough for cubes that lost their
    /// support to land.
    /// </summary>
    private void Break(int x, int y, int z)
    {
        station.BreakBlock(Ice.Transform.ToWorldPoint(Ice.GetCellLocalPosition(x, y, z)), playEffects: true);
        world.Run(seconds: 0.6f);
    }

    /// <summary>
    /// Hits the cell's own liquid trigger five times. On a filled cell cold liquid grows a cube
    /// above it, on an empty one it fills the cell itself, and hot liquid melts the cube it hits.
    /// </summary>
    private void Pour(int x, int y, int z, float celsius)
    {
        var trigger = Ice.GetCellData(x, y, z).LiquidTrigger;
        var liquid = new FluidImpactParticleManager.FluidImpactDetails { temperatureCelsius = celsius, particleColor = Color.Red };
        liquid.Add(Assets.Load<WorldItemData>("Mountain/RedColdWater"), Color.White, 5f);
        for (int i = 0; i < 5; i++) trigger.Get<ParticleImpactZone>().ApplyFluidImpact(liquid);
        world.Run(seconds: 0.6f);
    }

    [Fact]
    public void TheHostExplainsOnlyToWhoIsThere()
    {
        world.GoTo("Mountain/Mountain_GamesRoom");
        // Listens every half second for 6 s, so that words which come and go in between are
        // noticed too.
        for (int i = 0; i < 12; i++)
        {
            world.Run(0.5f);
            Assert.DoesNotContain("dot", HostTests.Words);
        }
        world.GoTo("Mountain/AtTheIceTable");
        world.Run(2f);
        Assert.Contains("dot", HostTests.Words);
    }

    [Fact]
    public void ALighthouseIsCarvedAndJudged()
    {
        Assert.Equal((64, "CHIPS\n1/2"), (Ice.NumFilled(), Find<Engine.Text>("Level").Value));
        // Rows 1 to 3 lose their 12 outer cubes each and keep a core of 2 by 2, so 64 - 36 = 28
        // cubes are left: a tower on a full base.
        for (int y = 3; y >= 1; y--)
            for (int x = 1; x <= 4; x++)
                for (int z = 1; z <= 4; z++)
                    if (x is 1 or 4 || z is 1 or 4) Ice.SetCellFilled(x, y, z, false);
        // One cube too few in the tower: the puzzle must not advance, and the single gap costs two
        // marks.
        Ice.SetCellFilled(2, 3, 2, false);
        Judge();
        Assert.Equal((false, true, 2), (Find<SpriteRenderer>("Front").Sprite.Name.EndsWith("stairs"), Find<SpriteRenderer>("FrontFrame").Enabled, Marks));

        Ice.SetCellFilled(2, 3, 2, true);
        // No rope is pulled after this blow, so the marks have to follow the broken cube by
        // themselves.
        Break(1, 0, 1);
        Assert.Equal(2, Marks); // where another cube lacks now
        Ice.SetCellFilled(1, 0, 1, true);
        Judge();
        Assert.True(IsDone("IceLighthouse"));
        // The count of 64 shows that a solved puzzle brings a whole new block along with the next
        // picture.
        Assert.Equal((64, "CHIPS\n2/2", "Stairs"), (Ice.NumFilled(), Find<Engine.Text>("Level").Value, Find<Engine.Text>("Name").Value));
    }

    /// <summary>On what is wrong in the pictures.</summary>
    private int Marks => station.AllBelow<SpriteRenderer>().Count(static s => s.Enabled && s.Name.StartsWith("WrongIceCell"));

    [Fact]
    public void WhatIsCarvedFromAnotherSideOfTheTableIsRight()
    {
        Judge(); // marks, for a block
        // The lighthouse wants 0, 2, 2, 0 cubes along each of the rows 1 to 3, where a full block
        // has 4. That makes 12 wrong cells in a picture and 24 in the two.
        Assert.Equal(24, Marks);
        for (int y = 1; y <= 3; y++)
            for (int x = 1; x <= 4; x++)
                for (int z = 1; z <= 4; z++)
                    if (x is 1 or 4 || z is 1 or 4) Ice.SetCellFilled(x, y, z, false);
        Judge();
        Assert.Equal("Stairs", Find<Engine.Text>("Name").Value);
        // Row 1 loses z 4, row 2 loses z 3 and 4, and row 3 loses z 2 to 4, so the top step
        // remains only at z 1, the front.
        for (int y = 1; y <= 3; y++)
            for (int x = 1; x <= 4; x++)
                for (int z = 5 - y; z <= 4; z++) Ice.SetCellFilled(x, y, z, false); // they rise towards the front
        Judge();
        Assert.Equal("Throne", Find<Engine.Text>("Name").Value);
    }

    [Fact]
    public void AfterTheLastPuzzleOneCarvesForPleasure()
    {
        while (Find<Engine.Text>("Level").Value != "COMPLETE!")
        {
            Judge(); // marks, for a block
            // Read before the rope is pulled, as solving moves the station on. The comparison
            // below also ends the test at a puzzle that doesn't advance, where the loop would
            // otherwise run forever.
            string puzzle = station.CurrentPuzzleData.PuzzleName;
            Carve(station.CurrentPuzzleData);
            Judge();
            Assert.NotEqual(puzzle, Find<Engine.Text>("Name").Value);
        }
        // With all puzzles done there is no picture left to differ from, so a broken cube leaves
        // no mark.
        Break(1, 0, 2);
        Assert.Equal(0, Marks);
    }

    /// <summary>Fills each column's cells where the side still lacks most.</summary>
    private void Carve(PicrossSolutionData wanted)
    {
        for (int y = 0; y < 4; y++)
        {
            // Slicing an array copies it, so counting down here leaves the puzzle's own numbers
            // alone. Both sides hold four counts per row, starting at y 0.
            int[] lacking = wanted.RightSide[(4 * y)..(4 * y + 4)];
            for (int x = 0; x < 4; x++)
            {
                // Serving the neediest z first keeps the later columns solvable. With 0, 2, 2, 0
                // wanted on both sides, x 0 takes none, x 1 takes z 1 and 2, which leaves 0, 1, 1,
                // 0, and x 2 takes the same two.
                int[] filled = [.. Enumerable.Range(0, 4).OrderByDescending(z => lacking[z]).Take(wanted.FrontSide[(4 * y) + x])];
                for (int z = 0; z < 4; z++) Ice.SetCellFilled(x + 1, y, z + 1, filled.Contains(z));
                foreach (int z in filled) lacking[z]--;
            }
        }
    }

    /// <summary>
    /// Sets the rope's slider straight to 0 instead of dragging it, then gives the station 1.5 s to
    /// judge and, if solved, to change the block.
    /// </summary>
    private void Judge()
    {
        Find<GrabbableSlider>("Rope").SetNormalizedAxisValue(0f);
        world.Run(seconds: 1.5f);
    }

    [Fact]
    public void WhoQuitsWithThePickInHandHasOneTheNextDay()
    {
        const int Slot = 961;
        world.Take(Pick.Get<PickupableItem>());
        world.PushMouse(new(6f, 4f), 30); // out of its holder
        world.Run(1f);
        SavedGame.Save(Slot);
        // The first world has to end before the saved one opens. Dispose runs again after the
        // test, so ending a world twice must do no harm.
        world.Dispose();

        using (var next = SavedGame.Open("Mountain/AtTheIceTable", Slot, day: 1, seconds: 3f))
        {
            Assert.True(Pick.Get<AttachItem>().IsAttached);
            Pick.Get<AttachItem>().ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
            // The pick was just taken out of its holder by force; resetting the sculpture must put
            // it back.
            World.Current.Scenes.FindAll<IceSculptingStationController>().Single().ResetIceSculpture();
            next.Run(1f);
            Assert.True(Pick.Get<AttachItem>().IsAttached);

            next.Take(Pick.Get<PickupableItem>());
            next.GoTo("Mountain/AtTheHotTub");
            next.HoldButton(false);
            next.Run(1f);
            next.GoTo("Mountain/AtTheIceTable");
            next.Run(3f);
            // The pick dropped at the hot tub may exist beside the one in the holder, so this asks
            // for one attached pick among however many there are.
            var picks = World.Current.Scenes.FindAll<IcePickController>();
            Assert.Equal(1, picks.Count(static p => p.Get<AttachItem>().IsAttached));

            // With no pick left at all, the station must supply a new one by itself.
            foreach (var pick in picks) EngineObject.DestroyNow(pick.SceneObject);
            next.Run(3f);
            Assert.True(Pick.Get<AttachItem>().IsAttached);
        }
        SaveLoadHelper.DeleteSaveState(Slot);
    }

    /// <summary>
    /// Searches the current world at each use, so it also serves after a saved game is opened. It
    /// throws unless exactly one pick exists.
    /// </summary>
    private static IcePickController Pick => World.Current.Scenes.FindAll<IcePickController>().Single();

    [Fact]
    public void CubesFallGrowAndMelt()
    {
        // Under an overhang of two cubes the last support goes.
        for (int x = 1; x <= 4; x++)
            for (int z = 1; z <= 4; z++)
                for (int y = 0; y < 4; y++)
                    if ((x, z) is not ((1, 1) or (2, 1)) || (x == 2 && y < 2)) Ice.SetCellFilled(x, y, z, false);
        Ice.Rebuild();
        Assert.Equal(6, Ice.NumFilled());
        Break(1, 3, 1);
        Assert.Equal(5, Ice.NumFilled()); // it still hangs on its neighbour
        Break(1, 2, 1);
        // Without (1, 2, 1) nothing holds the pair, which drops two rows, from 2 and 3 to 0 and 1.
        Assert.Equal((true, true, false, false), (IsFilled(2, 0, 1), IsFilled(2, 1, 1), IsFilled(2, 2, 1), IsFilled(2, 3, 1)));

        Pour(2, 1, 1, celsius: 4f);
        Assert.True(IsFilled(2, 2, 1));
        Assert.True(Ice.GetCellData(2, 2, 1).Color.r > Ice.GetCellData(2, 2, 1).Color.b);
        Pour(2, 2, 1, celsius: 85f);
        Assert.False(IsFilled(2, 2, 1));
        Pour(3, 0, 1, celsius: 4f);
        Assert.True(IsFilled(3, 0, 1));
    }

    [Fact]
    public void BlowsInQuickSuccessionAreDrawnTogether()
    {
        for (int x = 1; x <= 3; x++)
        {
            station.BreakBlock(Ice.Transform.ToWorldPoint(Ice.GetCellLocalPosition(x, 3, 1)), playEffects: false);
            world.Step();
        }
        // The collider tells whether the blow has reached the built block. The first does so at
        // once, and the next two wait and appear together within 0.15 s.
        bool IsGone(int x) => Ice.GetCellData(x, 3, 1).Collider is null;
        Assert.Equal((true, false, false), (IsGone(1), IsGone(2), IsGone(3)));
        world.Run(seconds: 0.15f);
        Assert.Equal((true, true), (IsGone(2), IsGone(3)));
    }

    [Fact]
    public void WhoLeavesWhileCubesFallFindsThemLanded()
    {
        for (int y = 0; y < 3; y++) Ice.SetCellFilled(1, y, 1, y == 0);
        Ice.SetCellFilled(2, 3, 1, false);
        Ice.SetCellFilled(1, 3, 2, false);
        // The struck cell is already empty, and (1, 3, 1) above it has lost its neighbours, so
        // that cube is the one to fall. Its landing place is (1, 1, 1), on the cube left in row 0.
        station.BreakBlock(Ice.Transform.ToWorldPoint(Ice.GetCellLocalPosition(1, 2, 1)), playEffects: false);
        world.Step(3);
        Assert.False(IsFilled(1, 3, 1));
        station.SceneObject.SetActive(false);
        world.Step(3);
        station.SceneObject.SetActive(true);
        world.Step(3);
        Assert.True(IsFilled(1, 1, 1));
        Assert.DoesNotContain(Ice.Transform.Children.ToArray(), static c => c.Name.StartsWith("LooseIce"));
    }

    [Fact]
    public void TheMouseBreaksTheCubesItPointsAtAndNoOther()
    {
        world.Take(Pick.Get<PickupableItem>());
        var wrong = new List<string>();
        // Here y 4 stands for the top face of row 3, with all 16 cubes, while 3 to 1 stand for the
        // front faces at z 1: 28 blows in all.
        for (int y = 4; y >= 1; y--)
            for (int x = 1; x <= 4; x++)
                for (int z = 1; z <= (y == 4 ? 4 : 1); z++)
                {
                    var face = y == 4 ? Vector3.Up : Vector3.Back;
                    int row = Math.Min(y, 3);
                    world.PointAt(Ice.Transform.ToWorldPoint(Ice.GetCellLocalPosition(x, row, z) + (face * Ice.CellSize / 2f)), 40);
                    world.Run(seconds: 0.3f);
                    int before = Ice.NumFilled();
                    Play("0: { keys: { E: down } } +4: { keys: { E: up } }");
                    world.Run(seconds: 1f);
                    string broken = "";
                    // Lists each cube missing from the block and puts it back, so that the next
                    // blow meets 64 cubes again. Anything but the one aimed at counts as wrong.
                    for (int i = 0; i < 6; i++) for (int j = 0; j < 6; j++) for (int k = 0; k < 6; k++)
                        if (!IsFilled(i, j, k)
                            && i is >= 1 and <= 4
                            && k is >= 1 and <= 4
                            && j < 4) { broken += $" {i},{j},{k}"; Ice.SetCellFilled(i, j, k, true); }
                    Ice.Rebuild();
                    if (before != 64 || broken != $" {x},{row},{z}") wrong.Add($"{(y == 4 ? "top" : "front")} {x},{row},{z}: {before},{broken}");
                }
        Assert.True(wrong.Count == 0, string.Join("\n", wrong));
    }

    [Fact]
    public void BesideAWallOfIceThePickStillHitsWhatTheMouseMeans()
    {
        // Opens the top row so that (2, 3, 3) can be hit from the front, two cells deep, while the
        // cubes at x 4 still stand as a wall beside the way.
        for (int x = 1; x <= 3; x++)
            for (int z = 1; z <= (x == 1 ? 3 : 2); z++) Ice.SetCellFilled(x, 3, z, false);
        Ice.Rebuild();
        world.Take(Pick.Get<PickupableItem>());
        Assert.Equal((2, 3, 3), StrikeFront(2, 3, 3));
    }

    [Fact]
    public void WhoCrouchesCarvesThroughUnderAThrone()
    {
        world.Take(Pick.Get<PickupableItem>());
        Input.Keys.Report(Key.LeftShift, true);
        // Goes from front to back, because a cube's front is only open once the one before it is
        // gone.
        for (int z = 1; z <= 3; z++)
            for (int x = 2; x <= 3; x++) Assert.Equal((x, 0, z), StrikeFront(x, 0, z));
    }

    /// <summary>Points at a cube's front, near its lower edge, strikes once, and tells which one that broke.</summary>
    private (int, int, int)? StrikeFront(int x, int y, int z)
    {
        var before = Filled();
        world.PointAt(Ice.Transform.ToWorldPoint(Ice.GetCellLocalPosition(x, y, z) + (new Vector3(0f, -0.35f, -0.5f) * Ice.CellSize)), 60);
        Play("0: { keys: { E: down } } +4: { keys: { E: up } }");
        world.Run(seconds: 1f);
        // The cast to a nullable makes "none broke" null rather than (0, 0, 0), which is a cell
        // too. More than one broken cube throws.
        return before.Except(Filled()).Cast<(int, int, int)?>().SingleOrDefault();
    }

    private List<(int, int, int)> Filled()
    {
        List<(int, int, int)> filled = [];
        for (int x = 0; x < 6; x++)
            for (int y = 0; y < 6; y++)
                for (int z = 0; z < 6; z++)
                    if (IsFilled(x, y, z)) filled.Add((x, y, z));
        return filled;
    }

    [Fact]
    public void FourClicksOnTheTurntableBringItRound()
    {
        var table = Find<GrabbableHinge>("Turntable");
        var rim = table.Transform.ToWorldPoint(new Vector3(0f, 0.03f, -0.21f));
        for (int i = 0; i < 4; i++)
        {
            world.Click(rim);
            world.Run(seconds: 1f);
        }
        // Four clicks make a whole turn, so the hinge must read about 0 again, give or take 2.
        Assert.InRange(table.CurrentAxisValue, -2f, 2f);
    }

    [Fact]
    public void AClickOnTheHandleBringsANewBlock()
    {
        // One cube is taken away first, so that a full 64 afterwards proves the block is new.
        Ice.SetCellFilled(2, 3, 2, false);
        world.Click(Find<GrabbableHinge>("Handle").Get<Collider>().Bounds.center);
        world.Run(seconds: 2f);
        Assert.Equal(64, Ice.NumFilled());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void DevelopersSeeADecorationOnEachFace(bool isRandom)
    {
        station.Debug_SpawnDecosOnExposedFaces(isRandom, index: 4);
        // The block has an AttachItem of its own, which must not be counted as a decoration. Five
        // open faces of 16 cells give the 80.
        var decorations = Ice.AllBelow<AttachItem>().Where(i => i != Ice.Get<AttachItem>()).ToArray();
        Assert.Equal(80, decorations.Length); // four sides and the top
        Assert.Equal(isRandom ? 3 : 1, decorations.DistinctBy(static d => d.Name).Count());
    }

    [Fact]
    public void ADecorationIsntPartOfTheNextDaysBlock()
    {
        var eye = Assets.Load<AttachItem>("Mountain/CoalEye").Copy();
        Assert.NotNull(eye.ForceAttachTo(Ice.GetCellData(1, 2, 1).AttachPoints[0], playEffects: false, mute: true));
        // The eye hangs on the ice but must not be saved as part of it; the place remembers it as
        // a loose item instead.
        Assert.Empty(Ice.Get<AttachItem>().SerializedChildAttachments);
        Assert.Contains(World.Current.Scenes.FindAll<PlaceMemory>().SelectMany(static m => m.LooseItems), static i => i.Name == "CoalEye");
    }
}
