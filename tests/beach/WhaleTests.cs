/*
 * Tests the whale at the dive site: how it is summoned, how one gets in, and how its water, air
 * and sun are mended in turn. The constructor opens the resort beside it and keeps its controller
 * for all tests. Most of them skip the song with DemoSummon and go inside by teleport. Time passes
 * only when the world is run, so each wait is part of what is tested. One test saves and goes on
 * in a second world, which is why the world can be replaced and the save slot is cleared at the
 * end.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Beach;

/// <summary>The whale of machines comes to its song, and can be mended from inside.</summary>
public sealed class WhaleTests : IDisposable
{
    private const int Slot = 3;

    /// <summary>
    /// Not readonly: the overnight test disposes it and puts the reopened one here, so Dispose ends
    /// whichever is current.
    /// </summary>
    private TestWorld world = new();
    private readonly WhaleController whale;

    public WhaleTests()
    {
        Resort.Open("DiveSite/AtTheWhale");
        world.Run(seconds: 1);
        whale = Find<WhaleController>();
    }

    public void Dispose()
    {
        world.Dispose();
        SaveLoadHelper.DeleteSaveState(Slot);
    }

    /// <summary>
    /// Looks among the zones that can be reached at this moment, so the answer depends on where the
    /// guest stands and on what has been mended.
    /// </summary>
    private static bool CanGoTo(string zone) => TeleportManager.Instance.GetReachableZones().Any(z => z.Name == zone);
    private string Status => whale.Transform.Find("Inside/Head/Panel/Status").Get<Engine.Text>().Value;

    /// <summary>
    /// Turns the gun straight at the octopus instead of working the cranks, then draws the pull to
    /// its lower end. The water must be on before this, by TurnOnWaterPower or by the mended pipe.
    /// </summary>
    private void ShootAtOctopus()
    {
        var gun = whale.Transform.Find("Inside/Head/Gun");
        gun.Rotation = Quaternion.LookRotation(Find<PickupableItem>("VentOctopus").Transform.Position - gun.Position);
        Find<GrabbableSlider>("Pull").LockLower();
        world.Run(1f);
    }

    [Fact]
    public void ItsSongCallsIt()
    {
        var piano = Find<PianoController>().Get<PlayNoteInPitch>();
        Assert.False(CanGoTo("InTheWhale"));
        foreach (int note in (int[])[0, 2, 3, 2, 1, 0, 0]) // once too often: it doesn't start anew
        {
            piano.PlayNote(note, piano.Transform);
            world.Run(0.4f);
        }
        // Four seconds after the tune it can be seen but not entered, and twelve seconds later it
        // can. A song begun anew by the extra note would upset these times.
        world.Run(4f);
        Assert.True(whale.Transform.Find("Outside").SceneObject.ActiveSelf);
        Assert.False(CanGoTo("InTheWhale"));
        world.Run(12f);
        Assert.True(CanGoTo("InTheWhale"));
        Assert.False(CanGoTo("InItsTail"));
    }

    [Fact]
    public void AClickOnItLeadsInAlsoTheSecondTime()
    {
        whale.DemoSummon(instant: true);
        world.Run(0.5f);
        // The second round starts from outside again, after the guest has been in and left.
        for (int visit = 0; visit < 2; visit++)
        {
            world.Click(whale.Transform.Find("Outside/Skin").Position + (Vector3.Up * 1.6f));
            world.Run(2f);
            Assert.Equal("InTheWhale", TeleportManager.Instance.CurrentZone.Name);
            // Up.y above 0.9 means that the handle leans less than about 26 degrees.
            Assert.True(Find<PickupableItem>("Handle1").Transform.Up.y > 0.9f, "It fell behind the crank");

            world.GoTo("DiveSite/AtTheWhale");
            world.Run(0.5f);
        }
    }

    /// <summary>They have played its song once more, though it was there.</summary>
    [Fact]
    public void NobodyInsideIsTurnedAwayFromItsDesk()
    {
        whale.DemoSummon(instant: true);
        world.Run(0.5f);
        // This summons is not instant, so it is still under way when the guest steps in. The view
        // is then compared over 15 seconds, with 5 degrees allowed.
        whale.DemoSummon(instant: false);
        world.Run(1f);
        world.GoTo("DiveSite/InTheWhale");
        world.Run(1f);
        var ahead = Rig.Head.Transform.Forward;
        world.Run(15f);
        Assert.InRange(Vector3.Angle(ahead, Rig.Head.Transform.Forward), 0f, 5f);
    }

    [Fact]
    public void WhoComesFromFarAwayFindsItFurnished()
    {
        whale.DemoSummon(instant: true);
        world.Run(0.5f);
        // From the boatyard the inside must be inactive, and active again on arrival.
        foreach (string zone in new[] { "Boatyard/AtTheCube", "DiveSite/InTheWhale" })
        {
            world.GoTo(zone);
            world.Run(1f);
            Assert.Equal(zone == "DiveSite/InTheWhale", whale.Transform.Find("Inside").SceneObject.ActiveInHierarchy);
        }
    }

    [Fact]
    public void ItTakesItsThingsAlongOvernight()
    {
        whale.DemoSummon(instant: true);
        world.Run(0.5f);
        world.GoTo("DiveSite/InTheWhale");
        world.Run(1f);
        whale.TurnOnWaterPower();
        ShootAtOctopus();
        // Makes sure the octopus was really shot loose before the save, or the check of the next
        // day would prove less.
        Assert.False(Find<PickupableItem>("VentOctopus").Get<AttachItem>().HasParent);
        SavedGame.Save(Slot);

        world.Dispose();
        world = SavedGame.Open("DiveSite/AtTheWhale", Slot, day: 1, seconds: 1f);
        // The search goes through the current world, as the whale field still holds the one from
        // the world just disposed.
        Assert.DoesNotContain(World.Current.Scenes.FindAll<WorldItem>(), static i => i.Name is "Segment" or "PipeSegment" or "VentOctopus");
    }

    [Fact]
    public void WaterThenAirThenSunWakeIt()
    {
        whale.DemoSummon(instant: true);
        world.Run(0.5f);
        world.GoTo("DiveSite/InTheWhale");
        world.Run(1f);

        var pull = Find<GrabbableSlider>("Pull");
        // A pull on a dry gun must do nothing: the octopus is still expected on its vent further
        // down.
        pull.LockLower(); // without water
        world.Run(1f);

        world.Take(Find<PickupableItem>("Segment"));
        world.PutOn(whale.Transform.Find("Inside/Head/Pipe/Gap").Position + (Vector3.Up * 0.1f));
        world.Run(0.5f);
        Assert.StartsWith("WATER: <color=green>", Status);

        var octopus = Find<PickupableItem>("VentOctopus");
        // Each handle makes its own crank grabbable, and one click then turns it by a quarter,
        // either way round. The panel stays silent, as cranks alone mend nothing.
        foreach (var (handle, crank) in (ReadOnlySpan<(string, string)>)[("Handle1", "Yaw"), ("Handle2", "Pitch")])
        {
            world.Take(Find<PickupableItem>(handle));
            world.PutOn(Find<GrabbableHinge>(crank).Transform.Find("Socket").Position);
            Assert.True(Find<GrabbableHinge>(crank).Grabbable.Enabled, crank);
            world.Click(Find<GrabbableHinge>(crank).Transform.Position); // its hub
            Assert.Equal(90f, MathF.Abs(Find<GrabbableHinge>(crank).CurrentAxisValue), 5f);
            Assert.False(whale.Transform.Find("Inside/Head/Panel").Get<AudioSourceHelper>().IsPlaying, "Nothing has come online");
        }
        Assert.False(octopus.Enabled, "It clings to its vent");
        ShootAtOctopus();
        Assert.Contains("AIR: <color=green>", Status);
        Assert.Equal((false, true), (octopus.Get<AttachItem>().HasParent, octopus.Enabled));
        world.Run(3f);
        world.Take(octopus);
        Assert.Same(octopus, Rig.Hands[1].InteractionHandController.CurrGrabbedItem); // it lies where one needn't walk for it
        world.HoldButton(false);
        world.Run(1f);

        // Right after the song the tail was out of reach. With water and air on, and from inside,
        // it can be reached.
        Assert.True(CanGoTo("InItsTail"));
        world.GoTo("DiveSite/InItsTail");
        var cell = Find<PickupableItem>("Cell");
        var lever = whale.Transform.Find("Inside/Tail/Lever").Get<GrabbableSlider>();
        // The order matters from here: the lever at 1 frees the tray, the cell is washed under the
        // shower, laid in, and the lever goes back to 0 before the sun counts as mended.
        Assert.False(whale.Transform.Find("Inside/Tail/Box/Tray").Get<AttachPoint>().IsFreeToBeParent, "Nothing gets through its lid");
        lever.SetNormalizedAxisValue(1f);
        world.Run(1f);
        world.Take(cell);
        world.PointAt(whale.Transform.Find("Inside/Tail/Shower/Under").Position, 140);
        Assert.True(cell.Get<WhaleSolarCellController>().IsClean, $"{cell.IsCurrInHand} {cell.Transform.Position}");
        world.PutOn(whale.Transform.Find("Inside/Tail/Box/Tray").Position);
        Assert.True(cell.Get<AttachItem>().HasParent);
        lever.SetNormalizedAxisValue(0f);
        world.Run(1f);
        Assert.Contains("SOLAR: <color=green>", Status);
        Assert.Equal("WhaleMended", World.Current.Scenes.FindAll<MemoryTrophy>().Single().GoalData.Name); // in sight, not on the reef

        world.GoTo("DiveSite/AtTheWhale");
        world.Run(0.5f);
        world.GoTo("DiveSite/InTheWhale");
        Assert.True(whale.Transform.Find("Inside/Head/Pipe").Get<AudioSourceHelper>().IsPlaying, "It still flows for who comes back");
    }
}
