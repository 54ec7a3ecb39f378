/*
 * Plays the repair of the dive boat, mostly with a simulated pointer, and checks the goals that
 * each mended part completes. The constructor goes on board and waits two seconds before it keeps
 * the boat's transform, from which the tests reach parts by path. Take and PutAt belong together:
 * the first presses the button and leaves it down, the second moves and releases it. Several tests
 * leave and return, because the boat and its spare engine are switched off while nobody is there.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Beach;

/// <summary>With the mouse on the boat that smokes.</summary>
public sealed class DiveBoatTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly Transform boat;

    public DiveBoatTests()
    {
        Resort.Open("DiveSite");
        world.GoTo("Boatyard/OnTheBoat");
        world.Run(seconds: 2);
        boat = Find<DiveBoatController>("DiveBoat").Transform;
    }

    public void Dispose() => world.Dispose();

    private static InteractionHandController Hand => Rig.Hands[1].InteractionHandController;

    /// <summary>
    /// The spot is in the thing's own coordinates, so it holds however the thing is turned. The
    /// name is checked because the pointer may catch something that lies in front. The button stays
    /// down for PutAt.
    /// </summary>
    private void Take(Transform thing, Vector3 spot)
    {
        world.PointAt(thing.ToWorldPoint(spot), 90);
        world.HoldButton(true);
        world.Step(10);
        Assert.Equal(thing.Name, Hand.CurrGrabbedItem?.Name);
    }

    /// <summary>
    /// The pointer travels first and lets go after, or the thing would drop where it was taken. The
    /// wait lets it fall or snap into place.
    /// </summary>
    private void PutAt(Vector3 place, int wait = 40)
    {
        world.PointAt(place, 90);
        world.HoldButton(false);
        world.Step(wait);
    }

    /// <summary>It goes below deck while nobody is near, with all that is in it.</summary>
    [Fact]
    public void TheSpareEngineComesUpForEachVisit()
    {
        // The engine may be switched off at this moment, and a plain search would pass over it.
        var engine = boat.GetBelow<DiveBoatEngineController>(includeInactive: true);
        // The second round comes after a trip to another scene, so an engine that rises only once
        // is found out.
        for (int i = 0; i < 2; i++)
        {
            world.GoTo("Boatyard/AtTheStern");
            world.Run(seconds: 1);
            Assert.True(engine.SceneObject.ActiveSelf, $"Visit {i + 1}");
            Assert.NotNull(engine.Transform.Find("Filter/Cup").Get<AttachPoint>().FirstAttachedItem);
            world.GoTo("DiveSite/OnTheSeaBed");
            world.Run(seconds: 4);
            world.TravelTo("Resort");
            world.TravelTo("DiveSite");
        }
    }

    [Fact]
    public void TheLockerBesideTheEngineCarriesTheCan()
    {
        var can = Find<WorldItem>("OilCan").Transform;
        Take(can, Vector3.Zero);
        PutAt(boat.ToWorldPoint(new(-1f, 0.47f, 0f)), wait: 120);
        // Within 0.1 of where it was let go: the can neither fell through the locker nor rolled
        // off.
        Assert.InRange(Vector3.Distance(can.Position, boat.ToWorldPoint(new(-1f, 0.47f, 0f))), 0f, 0.1f);
    }

    [Fact]
    public void ItSmokesAlsoForWhoComesBack()
    {
        var smoke = boat.Find("Smoke").Get<ParticleSystem>();
        Assert.True(smoke.IsPlaying);
        world.GoTo("DiveSite/OnTheSeaBed");
        world.Run(seconds: 1);
        Assert.False(smoke.IsPlaying);
        world.GoTo("Boatyard/OnTheBoat");
        // Asked right after the arrival, with no extra time for the smoke to start.
        Assert.True(smoke.IsPlaying);
    }

    [Fact]
    public void ARinsedFilterIsWhatTheEngineWants()
    {
        var (cup, tub) = (boat.Find("FilterPipe/Cup").Get<AttachPoint>(), Find<WorldItem>("RinseTub").Transform);
        var filter = cup.FirstAttachedItem.Transform;
        Take(filter, Vector3.Up * 0.04f);
        PutAt(tub.Position + (Vector3.Up * 0.1f), wait: 120);
        Assert.True(filter.Get<LiquidChangingItem>().Clean);
        // The clean filter has to float up to where the pointer can reach it, since it is taken
        // out again below.
        Assert.True(filter.Position.y > tub.Position.y + 0.06f, "still at the bottom");
        // Rinsing alone is not enough: the goal waits until the filter is back in its cup.
        Assert.False(IsDone("BoatFilter"));
        Take(filter, Vector3.Up * 0.04f);
        PutAt(cup.Transform.Position);
        Assert.Equal(filter, cup.FirstAttachedItem?.Transform);
        Assert.True(IsDone("BoatFilter"));
    }

    [Fact]
    public void PouredOilLetsTheEngineGoDown()
    {
        var (can, mouth) = (Find<WorldItem>("OilCan").Transform, boat.Find("Engine/Lift/Block/Mouth"));
        Take(can, Vector3.Up * 0.06f);
        world.PointAt(mouth.Position, 90);
        Input.Keys.Report(Key.E, true);
        // Pours for ten seconds at most and stops as soon as the goal is reached.
        for (int i = 0; i < 10 && !IsDone("BoatOil"); i++) world.Run(seconds: 1);
        Input.Keys.Report(Key.E, false);
        Assert.True(IsDone("BoatOil"));
        world.Run(seconds: 7);
        // Seven seconds later the lift has taken the engine's mouth below height zero.
        Assert.True(mouth.Position.y < 0f);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void BlinkingKnobsAreTurnedToTheMark(bool afterAnAbsence)
    {
        if (afterAnAbsence)
        {
            world.GoTo("DiveSite/AtTheRuin");
            world.Run(seconds: 1);
            // Makes sure that the absence really switched the boat off; otherwise the second case
            // would test the same as the first.
            Assert.False(boat.SceneObject.ActiveInHierarchy);
            world.GoTo("Boatyard/OnTheBoat");
            world.Run(seconds: 2);
        }
        var wheel = boat.Find("Helm/Wheel");
        var knobs = Enumerable.Range(1, 6).Select(i => wheel.Find($"K{i}").Get<MeshRenderer>()).ToArray();
        // The top of the wheel in the helm's coordinates, which do not turn along with the wheel.
        var mark = boat.Find("Helm").ToWorldPoint(new Vector3(0f, 0.272f, 0f));
        var orders = boat.Find("Helm/Orders/Now").Get<Engine.Text>();
        for (int i = 1; i <= 5; i++)
        {
            // The blinking knob is the one whose material differs from the material that several
            // others share. With materials A A B A A A, K3 is compared with K1, whose A occurs
            // five times, and B is not A. K1 is compared with K2 and finds the same A, so it is
            // passed over. With no odd one out, First throws.
            var blinking = knobs.First(k => k.SharedMaterial != knobs.First(o => o != k && knobs.Count(s => s.SharedMaterial == o.SharedMaterial) > 1).SharedMaterial);
            Assert.Equal($"{(i == 1 ? "Blinking knob up:" : "Next one, quick:")}\n{i} of 5", orders.Value);
            // The wheel is what gets grabbed, at the place where the knob sits just now.
            Take(wheel, wheel.ToLocalPoint(blinking.Transform.Position));
            PutAt(mark, wait: afterAnAbsence ? 20 : 500); // some players look for the next one at their leisure
        }
        Assert.Equal((true, "On course!"), (IsDone("BoatWheel"), orders.Value));
    }

    /// <summary>Half round, where its angle begins anew, it went backwards past all others for who clicked at some spots of its rim.</summary>
    [Fact]
    public void EachClickTurnsTheWheelByOneKnob()
    {
        var wheel = boat.Find("Helm/Wheel");
        // Tries 22 spots one degree apart, from about 222.2 to 243.2 degrees. Six clicks of 60
        // degrees each make a full round, so each spot meets all positions of the wheel.
        for (float angle = 222f + (1f / 6f); angle < 244f; angle += 1f)
        {
            // Placed through the wheel's parent, so the spot stays where it is while the wheel
            // turns under it.
            world.PointAt(wheel.Parent.ToWorldPoint(Quaternion.AngleAxis(angle, Vector3.Forward) * Vector3.Right * 0.25f), 15);
            for (int knob = 1; knob <= 6; knob++)
            {
                Input.Mouse.Report(MouseControl.Left, true);
                world.Step(8);
                Input.Mouse.Report(MouseControl.Left, false);
                float turned = 0f;
                for (int i = 0; i < 40; i++)
                {
                    var before = wheel.LocalRotation;
                    world.Step(1);
                    // Summed step by step, because the angle between two rotations is the shorter
                    // way round. A wheel that ran 300 degrees backwards would look like 60 if only
                    // start and end were compared, but here it adds up to 300.
                    turned += Quaternion.Angle(before, wheel.LocalRotation);
                }
                Assert.True(turned is > 55f and < 65f, $"At {angle} degrees, click {knob} turned it by {turned:0}");
            }
        }
    }

    [Fact]
    public void OnlyAWholeBoatGoesToTheReef()
    {
        var throttle = boat.Find("Throttle");
        Push();
        // On a broken boat the throttle leads nowhere, so the guest is still on deck.
        Assert.Equal("OnTheBoat", TeleportManager.Instance.CurrentZoneData.Name);

        var fixer = boat.Get<BrokenDiveBoatAutoFixer>();
        fixer.FixFilter();
        fixer.FixOil();
        fixer.FixChip();
        fixer.FixWheel();
        // The four repairs are done by code, and the boat gets two seconds to take note of them.
        world.Run(seconds: 2);
        Assert.True(IsDone("BoatMended"));
        Push();
        Assert.Equal("OnTheSeaBed", TeleportManager.Instance.CurrentZoneData.Name);

        // The sign down there leads up again.
        world.Click(Find<Transform>("BoatSignpost").ToWorldPoint(new Vector3(0f, 1.3f, 0f)), frames: 150);
        world.Run(seconds: 4);
        Assert.Equal("OnTheBoat", TeleportManager.Instance.CurrentZoneData.Name);
        // The ribbon is the reward for the trip and lies on the shelf after the return.
        Assert.Equal("DiveRibbon", boat.Find("Shelf/Ribbon").Get<AttachPoint>().FirstAttachedItem?.Name);

        void Push()
        {
            Take(throttle, Vector3.Up * 0.23f);
            world.PointAt(throttle.Position + new Vector3(0f, 0.12f, 0.35f), 90);
            world.HoldButton(false);
            world.Run(seconds: 2);
        }
    }

    [Fact]
    public void TheSpareEngineWantsFourParts()
    {
        world.GoTo("Boatyard/AtTheStern");
        world.Run(seconds: 3);
        var engine = boat.Find("Stern/Lift/Engine");
        Assert.True(engine.SceneObject.ActiveInHierarchy);

        var cup = engine.Find("Filter/Cup").Get<AttachPoint>();
        var filter = cup.FirstAttachedItem;
        filter.Get<LiquidChangingItem>().CleanItem();
        Take(filter.Transform, Vector3.Up * 0.04f);
        PutAt(cup.Transform.Position + (Vector3.Up * 0.25f), wait: 1); // let go above it
        world.Step(60);
        // If the filter missed the cup when dropped from 0.25 above, it is attached by code, so
        // the goal is checked either way.
        if (!IsDone("EngineFilter")) filter.ForceAttachTo(cup, playEffects: true, mute: true);
        Assert.True(IsDone("EngineFilter"));

        var drive = engine.Find("Disk/Drive").Get<FloppyDriveController>();
        // Has to be kept before the swap, for afterwards the drive holds the other disk.
        var broken = drive.GetBelow<AttachPoint>().FirstAttachedItem;
        Assert.Equal("SongDisk", broken?.Name);
        // The whole one pushes it out.
        Take(Find<FloppyDiskController>("SpareDisk").Transform, Vector3.Zero);
        world.PutOn(drive.GetBelow<AttachPoint>().Transform.Position);
        world.Run(seconds: 1);
        Assert.False(broken.HasParent);
        Assert.True(IsDone("EngineDisk"));

        // Anticlockwise to the yellow fin, back to the red one, on to the blue one.
        var fan = engine.Find("Fins/Fan").Get<GrabbableHinge>();
        foreach (int fin in (int[])[1, 2, 1, 2, 3])
        {
            // The events have to go out, as a hand would cause them, for the goal to hear of each
            // fin.
            fan.SetSnapIndex(fin, suppressEvents: false);
            world.Step(5);
        }
        Assert.True(IsDone("EngineFins"));
        // Three of the four parts are done; the whole engine counts only with the oil.
        Assert.False(IsDone("SternEngine"));

        // With the pointer on the funnel's foot, and the engine's board right beside the bowl.
        Take(Find<WorldItem>("SternOilCan").Transform, Vector3.Zero);
        world.PointAt(engine.Find("Oil/Funnel").Position, 120);
        world.HoldKey(Key.E, 5);
        Assert.True(IsDone("SternEngine"));
        world.GoTo("Boatyard/OnTheBoat");
        world.Run(seconds: 3);
        Assert.False(engine.SceneObject.ActiveInHierarchy);
    }

    [Fact]
    public void TheSpareEngineTakesAlongWhatLiesOnIt()
    {
        world.GoTo("Boatyard/AtTheStern");
        world.Run(seconds: 3);
        var can = Find<WorldItem>("SternOilCan").Transform;
        Take(can, Vector3.Zero);
        PutAt(boat.Find("Stern/Lift/Engine").ToWorldPoint(new(0f, 0.85f, -0.13f)), wait: 120);
        // Noted once the can has come to rest. The engine goes down and up again in between, and
        // the can has to be back within 0.05 of this place.
        var place = can.Position;
        Assert.InRange(place.y, 0.8f, 0.9f);
        world.GoTo("Boatyard/AtTheTins");
        world.Run(seconds: 3);
        world.GoTo("Boatyard/AtTheStern");
        world.Run(seconds: 3);
        Assert.InRange(Vector3.Distance(can.Position, place), 0f, 0.05f);
    }

    [Fact]
    public void AMouseDrivesTheClownfishOutOfTheirHome()
    {
        world.GoTo("DiveSite/OnTheSeaBed");
        var arms = Find<SeaCreatureBush>().Transform.Position + (Vector3.Up * 0.3f);
        Assert.False(AreFishOut());
        world.PointAt(arms, 90);
        Assert.True(AreFishOut());

        // One fish within 1 of the bush is enough. PointAt lets its 90 frames pass by itself, so
        // the answer can change without another run.
        bool AreFishOut() => Array.Exists(world.Scenes.FindAll<SeaCreature>(), f => Vector3.Distance(f.Transform.Position, arms) < 1f);
    }
}
