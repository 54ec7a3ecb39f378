/*
 * Plays the puzzle cube through its two phases: first the right plates go on the right faces, then
 * the parts on the plates are set as the solution data asks. The constructor opens the place at
 * the cube and Dispose ends the world, and since xUnit builds a new instance for a test, no cube
 * state carries over between tests. Put attaches parts, Tap strikes them with a mallet, and Check
 * pushes the cube's button and returns the verdict. The other tests set up single kinds of plate
 * and ask their Matches directly, without the button.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Boatyard;

/// <summary>The cube in the boat shed.</summary>
public sealed class PuzzleCubeTests : IDisposable
{
    private readonly TestWorld world = new();

    public PuzzleCubeTests()
    {
        Resort.Open("DiveSite/AtTheCube");
        world.Run(1f);
    }

    public void Dispose() => world.Dispose();

    private static PuzzleCubeSolutionData Harbour => Assets.Load<PuzzleCubeSolutionData>("Boatyard/HarbourAtNight");

    /// <summary>
    /// Makes a copy in mid-air and then forces its "Foot" onto the named point, so no aiming or
    /// falling is involved. Pass the plate as "on" for sockets: several plates use names such as
    /// "Socket1", and only the search below that plate picks the right one. The short run at the
    /// end lets the attachment settle before the caller looks.
    /// </summary>
    private WorldItem Put(string kind, string place, Component on = null)
    {
        var point = on == null ? Find<AttachPoint>(place) : on.AllBelow<AttachPoint>().First(p => p.Name == place);
        var thing = Assets.Load<WorldItem>($"Boatyard/{kind}").Copy(new Vector3(0f, 3f, 0f), Quaternion.Identity);
        thing.Get<AttachItem>().AttachPoints.First(static p => p.Name == "Foot").ForceAttachTo(point, playEffects: false, mute: true);
        world.Run(0.3f);
        return thing;
    }

    /// <summary>Of the button and the lamps.</summary>
    private static Color[] Shown() =>
        [.. Find<PuzzleCubeStasisChecker>().AllBelow<MeshRenderer>().Where(static r => r.Name is "CheckCube" || r.Name.StartsWith("Light")).Select(static r => r.Tint).Distinct()];

    /// <summary>
    /// Not a mere query: the push can move the cube to its second phase or finish it, so the order
    /// of calls within a test matters.
    /// </summary>
    private string Check()
    {
        world.PushIn(Find<PushableButton>("CheckCube"));
        return Find<PuzzleCubeStasisChecker>().Transform.Find("Name").Get<Engine.Text>().Value;
    }

    /// <summary>
    /// A mallet that stays on a part counts as one tap, so a new copy is made for each and
    /// destroyed before the next. With times at 0 nothing happens.
    /// </summary>
    private void Tap(Transform part, int times)
    {
        for (int i = 0; i < times; i++)
        {
            var mallet = Assets.Load<WorldItem>("Boatyard/CubeMallet").Copy(part.Position, Quaternion.Identity);
            world.Run(0.3f);
            EngineObject.DestroyNow(mallet.SceneObject);
            world.Step(2);
        }
    }

    [Fact]
    public void FirstThePlatesThenWhatIsOnThem()
    {
        var cube = Find<PuzzleCube>();
        Assert.Equal("Try Again!", Check());
        Assert.Equal((3, 0), (cube.Correct, cube.Semi)); // three sides are to stay empty
        Put("LampPlate", "TopFace"); // on the wrong side
        Assert.False(cube.CheckFaces(Harbour));
        Find<AttachPoint>("TopFace").DestroyChildren(playEffects: false);
        var pegs = Put("PegPlate", "TopFace");
        var lamps = Put("LampPlate", "FrontFace");
        // Tuple items are evaluated from left to right, so Check has pushed the button before
        // Phase1 and Enabled are read. Phase1 is then over and the plate can no longer be picked
        // up.
        Assert.Equal(("Next Phase!", false, false), (Check(), cube.Phase1, lamps.PickupableItem.Enabled));
        // Shown drops duplicates, so a single entry means that button and lamps have the same
        // tint. It is kept to compare with the finished cube.
        var success = Assert.Single(Shown());

        Assert.Equal("Try Again!", Check());
        Tap(lamps.Transform.Find("Lamp1"), times: 1);
        // A second cube built from the saved state has to keep the phase, the one tap on the first
        // lamp and the locked plate.
        var tomorrow = cube.WorldItem.BuildWorldItemState(representsInstance: true).InstantiateItemFromSerializedInfo(new Vector3(0f, 5f, 0f), Quaternion.Identity);
        world.Step(3);
        var lampsThen = tomorrow.AllBelow<PuzzleCube_Lights>().Single();
        Assert.Equal((false, 1, false), (tomorrow.Get<PuzzleCube>().Phase1, lampsThen.Colors[0], lampsThen.PickupableItem.Enabled));
        // The copy has to go, because the Single() near the end accepts one cube only.
        EngineObject.DestroyNow(tomorrow.SceneObject);

        Put("StarPeg", "Socket1", pegs);
        Put("MoonPeg", "Socket2", pegs);
        // Integer division gives lamp 1 no tap, as it had one before, and lamp 3 one tap. With
        // three for lamp 2 the totals are 1, 3, 1.
        for (int lamp = 1; lamp <= 3; lamp++) Tap(lamps.Transform.Find($"Lamp{lamp}"), times: lamp == 2 ? 3 : lamp / 3);
        Assert.Equal("Cube Complete!", Check());
        Assert.Equal([success], Shown());

        // What is left can't be taken apart, and knows what it is. Who takes it away finds a new one.
        var finished = Find<CompletedPuzzleCubeItem>();
        Assert.True(finished.DoesMatchSolutionData(Harbour) && !cube);
        finished.Get<AttachItem>().ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        world.Run(2f);
        Assert.True(World.Current.Scenes.FindAll<PuzzleCube>().Single().Phase1);

        string[] looks = Looks(finished.WorldItem);
        // Guards the comparison below, which two empty lists would pass as well.
        Assert.True(looks.Length > 5);
        Assert.Equal(looks, Looks(finished.WorldItem.CloneFromState()));
        finished.Add<ShrubItem>(); // in the forest

        // Turns an item into sorted lines of mesh, place and colour. Places are relative to the
        // item, so a clone standing elsewhere gives the same lines, and sorting makes the order of
        // the renderers irrelevant.
        static string[] Looks(WorldItem item)
        {
            var worn = new PropertyBlock();
            return [.. item.AllBelow<MeshRenderer>().Where(static r => r.IsActive).Select(Look).Order()];

            string Look(MeshRenderer renderer)
            {
                renderer.GetPropertyBlock(worn);
                // A tiny negative such as -0.001 would be written as "-0.00" and differ from
                // "0.00" in the text alone.
                return $"{renderer.Mesh.Name} {item.Transform.ToLocalPoint(renderer.Transform.Position):F2} {worn.GetColor(PropertyName.Color)}".Replace("-0.00", "0.00");
            }
        }
    }

    [Fact]
    public void TheMousePutsPlatesWhereItPointsAndTapsOneLampAtATime()
    {
        world.GoTo("Boatyard/AtTheCube");
        foreach (var (kind, side) in new[] { ("PegPlate", "TopFace"), ("LampPlate", "FrontFace") })
        {
            var place = Find<AttachPoint>(side);
            world.Take(Find<PickupableItem>(kind));
            world.PutOn(place.Transform.Position);
            // The side stands in both tuples only so that a failure tells which face it was.
            Assert.Equal((side, kind), (side, place.FirstAttachedItem?.Name));
        }
        Assert.Equal("Next Phase!", Check());

        var lamps = Find<AttachPoint>("FrontFace").FirstAttachedItem.Get<PuzzleCube_Lights>();
        world.Take(Find<PickupableItem>("CubeMallet"));
        // Lamp 1 gets one tap, lamp 2 two and lamp 3 three. The different counts would reveal a
        // tap that also reached a neighbour.
        for (int lamp = 1; lamp <= 3; lamp++)
        {
            world.PointAt(lamps.Transform.Find($"Lamp{lamp}").Position, 90);
            for (int tap = 0; tap < lamp; tap++)
            {
                world.Press(Key.E);
                world.Run(0.7f);
            }
        }
        Assert.Equal([1, 2, 3], lamps.Colors);
    }

    [Fact]
    public void PipesAreTurnedRightAndScrewsGetNuts()
    {
        var across = Assets.Load<PuzzleCube_Pipes_SolutionData>("Boatyard/AcrossAndUp");
        var plate = Put("PipePlate", "FrontFace");
        var pipes = plate.Get<PuzzleCube_Pipes>();
        var straight = Put("StraightPipe", "Socket1", plate);
        Assert.False(pipes.Matches(across));
        var bent = Put("BentPipe", "Socket2", plate);
        Assert.True(pipes.Matches(across));
        Tap(straight.Transform.Find("Tap"), times: 2); // looks the same
        Assert.True(pipes.Matches(across));
        Tap(bent.Transform.Find("Tap"), times: 1);
        Assert.False(pipes.Matches(across));
        // With the tap before, these make four, which bring the bent pipe back to where it began.
        Tap(bent.Transform.Find("Tap"), times: 3);
        Assert.True(pipes.Matches(across));

        var withWings = Assets.Load<PuzzleCube_Nuts_SolutionData>("Boatyard/WithWings");
        var screws = Put("ScrewPlate", "TopFace").Get<PuzzleCube_Nuts>();
        Assert.False(screws.Matches(withWings));
        Put("CapNut", "Tip", screws);
        Assert.False(screws.Matches(withWings));
        // The wrong nut has to come off first, to free the point for the right one.
        screws.AllBelow<AttachPoint>().First(static p => p.Name == "Tip").DestroyChildren(playEffects: false);
        Put("WingNut", "Tip", screws);
        // Solution data for another kind of plate has to be refused, not just wrong values of its
        // own kind.
        Assert.True(screws.Matches(withWings) && !screws.Matches(across));
    }

    [Fact]
    public void APlainPlateKeepsItsColourAndIsNeverWanted()
    {
        var plate = Put("PlainPlate", "TopFace");
        var color = plate.Get<ColorableItem>().CurrentColor;
        // The first two colours of the palette are left out: a plain plate must not have one of
        // them.
        Assert.Contains(color, Assets.Load<ColorPalette>("Boatyard/PlateColors").Colors[2..]);
        var tomorrow = plate.BuildWorldItemState(representsInstance: true).InstantiateItemFromSerializedInfo(new Vector3(0f, 5f, 0f), Quaternion.Identity);
        Assert.Equal(color, tomorrow.Get<ColorableItem>().CurrentColor);
        var cube = Find<PuzzleCube>();
        cube.CheckParts(Harbour);
        Assert.Equal(3, cube.Correct); // the sides that are to stay empty
    }

    [Fact]
    public void PilesAreKnockedDownToSize()
    {
        var wanted = Assets.Load<PuzzleCube_Blocks_SolutionData>("Boatyard/TallAndSmall");
        var plate = Put("PuckPlate", "FrontFace").Get<PuzzleCube_Blocks>();
        var small = plate.Transform.Find("Stack2");
        // Taps on an empty place must not be stored up, or the pile put there next would already
        // be too low.
        Tap(small, times: 2); // there is nothing yet
        for (int i = 1; i <= 2; i++) Put("PuckStack", $"Socket{i}", plate);
        Assert.False(plate.Matches(wanted));
        Tap(small, times: 2);
        Assert.True(plate.Matches(wanted));
        var tomorrow = plate.WorldItem.BuildWorldItemState(representsInstance: true).InstantiateItemFromSerializedInfo(new Vector3(0f, 5f, 0f), Quaternion.Identity);
        world.Step(3);
        Assert.True(tomorrow.Get<PuzzleCube_Blocks>().Matches(wanted));
        // The pile is gone with the third tap: two made it as small as wanted, one more leaves its
        // socket unfilled.
        Tap(small, times: 1);
        Assert.Equal((false, false), (plate.Matches(wanted), plate.AllBelow<PuzzleCubeSocket>()[1].IsFilled));
    }

    [Fact]
    public void AMalletLeftOnALampTapsItOnlyOnce()
    {
        var lamps = Find<PuzzleCube_Lights>();
        // Kinematic, so that the mallet doesn't fall off the lamp and the contact lasts.
        Assets.Load<WorldItem>("Boatyard/CubeMallet").Copy(lamps.Transform.Find("Lamp2").Position, Quaternion.Identity).Get<Body>().IsKinematic = true;
        world.Run(1f);
        Assert.Equal([0, 1, 0], lamps.Colors);
        // Going away and coming back must neither lose the tap nor count the lasting contact
        // again.
        world.TravelTo("Beach");
        world.TravelTo("DiveSite", Assets.Load<TeleportZoneData>("Boatyard/AtTheCube"));
        Assert.Equal([0, 1, 0], lamps.Colors);
    }

    [Fact]
    public void LeversArePutInAndThrownOnTheCube()
    {
        var wanted = Assets.Load<PuzzleCube_Levers_SolutionData>("Boatyard/UpAndDown");
        var plate = Put("LeverPlate", "FrontFace").Get<PuzzleCube_Levers>();
        var levers = plate.AllBelow<GrabbableHinge>();
        // Without handles there is nothing to grab, so the hinge's collider is off until they are
        // in.
        Assert.Equal((false, false), (plate.Matches(wanted), levers[0].Get<Collider>().Enabled));
        for (int i = 1; i <= 2; i++) Put("CubeHandle", $"Socket{i}", plate);
        Assert.Equal((false, true), (plate.Matches(wanted), levers[0].Get<Collider>().Enabled));
        // The two levers go to different stops, 0 and 2, so a plate that mixed them up would not
        // match.
        levers[0].SetSnapIndex(0, suppressEvents: false);
        levers[1].SetSnapIndex(2, suppressEvents: false);
        world.Run(0.3f);
        Assert.True(plate.Matches(wanted));
        Assert.True(levers[0].Transform.Forward.y < -0.5f); // its knob points up
    }
}
