/*
 * Works the geyser scene's controls from code and checks that they wake the geyser: the machine
 * with its seven panels, the hand pump and the tank's controls. The constructor hooks a list to
 * the world's events, and tests look there for ACTIVATED and DEACTIVATED names. Set moves a
 * control through normalized values and steps the world after each; Panel first gives a panel time
 * to open. Order matters in the long test, as a panel is shut until the one before it is solved.
 * Fuses are dragged with the mouse in one test and attached directly in another.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Geyser;

/// <summary>The machine and the pump that wake the geyser.</summary>
public sealed class GeyserMachineTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly List<string> events = [];

    public GeyserMachineTests()
    {
        Resort.Open("Geyser");
        // What the scene raises in these first steps is not recorded, as the list is only hooked
        // up afterwards.
        world.Step(30);
        WorldEventsManager.Instance.OnEventOccurred += events.Add;
    }

    public void Dispose() => world.Dispose();

    private static T At<T>(string path) where T : Component => World.Current.Scenes.Active.Roots[0].Transform.Find($"Fountain/Near/{path}").Get<T>();

    /// <summary>
    /// Waits a second so that a panel set off by the one before has time to open. IsActive says
    /// that it is open, Active that it is solved, and the tests need the two apart.
    /// </summary>
    private T Panel<T>(int number) where T : GeyserControlSection
    {
        world.Run(seconds: 1);
        var panel = At<T>($"Machine/P{number}/Face/Works");
        Assert.True(panel.IsActive, $"Panel {number} is shut");
        return panel;
    }

    /// <summary>
    /// Steps after each value, so that the panel sees the way and not just the end: a wheel's turns
    /// can only be told from the values between.
    /// </summary>
    private void Set(Component panel, string part, params float[] values)
    {
        foreach (float value in values)
        {
            panel.Transform.Find(part).Get<LimitedIndirectGrabbableController>().SetNormalizedAxisValue(value);
            world.Step(3);
        }
    }

    /// <summary>In eighths; a wheel begins in the middle of its range.</summary>
    private static float[] Round(float turns, float from = 0.5f) => [.. Enumerable.Range(1, (int)(turns * 8f)).Select(i => (from + (i / 8f)) % 1f)];

    [Fact]
    public void AFuseIsDraggedStraightIntoAnotherSocket()
    {
        world.GoTo("Geyser/AtTheMachine");
        var face = At<Transform>("Machine/P4/Face");
        face.Find("Lid").SceneObject.SetActive(false);
        face.Find("Works").SceneObject.SetActive(true);
        world.Run(seconds: 1);
        foreach (char row in "AB")
        {
            var sockets = Enumerable.Range(1, 3).Select(i => face.Find($"Works/{row}{i}").Get<AttachPoint>()).ToArray();
            var fuse = sockets.Single(static s => s.HasChildren).FirstAttachedItem;
            // ToArray fixes the two empty sockets beforehand. A lazy query would ask HasChildren
            // again while the fuse moves from one to the next.
            foreach (var socket in sockets.Where(static s => !s.HasChildren).ToArray())
            {
                world.Take(fuse);
                for (int left = 40; left > 0; left--) // without haste
                {
                    // Goes a share of what is left: 1/40 at first, the whole rest at the last
                    // step. So the pointer arrives even if the aim shifts on the way.
                    Input.Mouse.ReportMove(default, Input.Mouse.PushTo(socket.Transform.Position) / left);
                    world.Step();
                }
                world.HoldButton(false);
                world.Run(seconds: 1);
                Assert.Equal(fuse, socket.FirstAttachedItem);
            }
        }
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void OnlyForAFuseThatWasLeftInAnotherPlaceThereIsANewOne(bool isBroughtBack)
    {
        world.GoTo("Geyser/AtTheMachine");
        At<Transform>("Machine/P4/Face/Works").SceneObject.SetActive(true);
        world.Run(seconds: 1);
        var fuse = Enumerable.Range(1, 3).Select(static i => At<AttachPoint>($"Machine/P4/Face/Works/A{i}").FirstAttachedItem).Single(static f => f is not null);
        fuse.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        TrackedPlayer.Hold(fuse.PickupableItem);
        world.TravelTo("Forest");
        if (!isBroughtBack) Rig.Hands[1].InteractionHandController.CurrGrabbedItem.LeaveHand();
        world.TravelTo("Geyser", Assets.Load<QuillfenVR.Teleportation.TeleportZoneData>("Geyser/AtTheMachine"));
        world.Run(seconds: 6);
        // A fuse in the guest's hand is not lost, so its row stays empty; one left behind in the
        // Forest is replaced within the six seconds.
        Assert.Equal(isBroughtBack ? 0 : 1, Enumerable.Range(1, 3).Count(static i => At<AttachPoint>($"Machine/P4/Face/Works/A{i}").HasChildren));
        if (!isBroughtBack) return;

        Rig.Hands[1].InteractionHandController.CurrGrabbedItem.LeaveHand(); // lost here, it is replaced as ever
        world.Run(seconds: 6);
        Assert.Single(Enumerable.Range(1, 3), static i => At<AttachPoint>($"Machine/P4/Face/Works/A{i}").HasChildren);
    }

    [Fact]
    public void OnePanelOpensTheNextAndTheLastOneWakesTheGeyser()
    {
        var lever = Panel<GeyserControlSection_Lever>(1);
        Assert.False(At<GeyserControlSection>("Machine/P2/Face/Works").IsActive);
        Set(lever, "Lever", 0f);
        Assert.True(lever.Active);

        var switches = Panel<GeyserControlSection_Switches>(2);
        Set(switches, "S1", 0f);
        Set(switches, "S2", 1f);
        Assert.False(switches.Active);
        Set(switches, "S3", 0f);
        Assert.True(switches.Active);

        var sliders = Panel<GeyserControlSection_Sliders>(3);
        Set(sliders, "S1", 0.28f);
        Set(sliders, "S2", 0.75f, 0.85f);
        Set(sliders, "S3", 0.1f);
        Assert.True(sliders.Active);
        Set(switches, "S3", 0.5f);
        Assert.False(switches.Active); // and what is open stays open

        var fuses = Panel<GeyserControlSection_Fuses>(4);
        foreach (char row in "AB")
        {
            var points = Enumerable.Range(1, 3).Select(i => fuses.Transform.Find($"{row}{i}").Get<AttachPoint>()).ToArray();
            var start = points.Single(static p => p.FirstAttachedItem != null);
            var fuse = start.FirstAttachedItem;
            // The fuse ends in one of the first two sockets: from the first it goes to the second,
            // from the second to the first, and from the third by way of the first to the second.
            foreach (var point in points.Where(p => p != start && p != points[2]))
            {
                fuse.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
                fuse.ForceAttachTo(point, playEffects: false, mute: true);
            }
        }
        Assert.True(fuses.Active);

        var valves = Panel<GeyserControlSection_MultipleWheels>(5);
        Set(valves, "V1", Round(0.5f));
        Assert.False(valves.Active);
        Set(valves, "V2", Round(0.5f));
        Assert.True(valves.Active);

        var valve = Panel<GeyserControlSection_Wheel>(6);
        // Twelve eighths from 0.5 end at 0, and the next call goes on from there, so the wheel
        // doesn't jump. One and a half turns are not enough, two are.
        Set(valve, "Valve", Round(1.5f));
        Assert.False(valve.Active);
        Set(valve, "Valve", Round(0.5f, from: 0f));
        Assert.True(valve.Active);

        var button = Panel<GeyserControlSection_Button>(7).Transform.Find("Push/Button").Get<PushableButton>();
        button.LockUpper();
        world.Step(5);
        Assert.Contains("ACTIVATED:GeyserMachine", events);
        world.Run(seconds: 8.5f);
        Assert.True(World.Current.Scenes.Active.Roots[0].Transform.Find("Fountain/Fountain/High").SceneObject.ActiveSelf, "The geyser doesn't play");
        world.Run(seconds: 17);
        Assert.Single(events, "DEACTIVATED:GeyserMachine");
        Assert.True(IsDone("GeyserWoken"));
    }

    [Fact]
    public void PanelsThatWereOpenedOnAnotherDayAreDone()
    {
        world.GoTo("Geyser/AtTheMachine");
        world.Run(seconds: 1);
        events.Clear();
        // Six sevenths stand for six solved panels of seven: the last must be open but unsolved,
        // and restoring may not set the machine off.
        At<GeyserControllerV3>("Machine").Restore(6f / 7f);
        Assert.All(Enumerable.Range(1, 6), i => Assert.True(Panel<GeyserControlSection>(i).Active, $"Panel {i}"));
        Assert.False(Panel<GeyserControlSection>(7).Active);
        Assert.DoesNotContain("ACTIVATED:GeyserMachine", events);
        Assert.All(At<Transform>("Machine").AllBelow<MeshRenderer>().Where(static r => r.Name is "Lamp" or "L1" or "L2" or "L3"),
            static r => Assert.Equal(r.Transform.IsBelow(At<Transform>("Machine/P7")) ? "MachineLampOff" : "MachineLampOn", r.SharedMaterial.Name.Split('/')[^1]));

        var whistle = Find<GeyserControllerV2>();
        whistle.Restore(1f);
        Assert.Equal(3, whistle.Transform.AllBelow<GeyserControlSection>().Count(static c => c.IsActive && c.Active));
    }

    [Fact]
    public void WhoPumpsFastEnoughWakesTheGeyserOnceUntilItIsReset()
    {
        var geyser = At<GeyserController>("Pump");
        int sprays = 0;
        geyser.OnPumpComplete += () => sprays++;
        void Pump(int strokes, int frames)
        {
            for (int i = 0; i < strokes; i++)
            {
                Set(geyser, "Handle", 0.5f, 0f, 0.5f, 1f);
                world.Step(frames);
            }
        }
        // A slow stroke takes 12 steps for its four values and 270 of waiting, 282 in all. The
        // twelve fast ones below take 17 each, 204 together, so they leave the pump less time to
        // leak than a single slow one.
        Pump(6, frames: 270); // it leaks away
        Assert.Equal(0, sprays);
        Pump(12, frames: 5);
        Assert.Equal(1, sprays);
        // Euler angles may read 250 where -110 is meant; DeltaAngle brings both to -110.
        Assert.Equal(-110f, Maths.DeltaAngle(0f, geyser.Transform.Find("Arm/Gauge/Needle").LocalEulerAngles.z), 0.1f);
        // Switching the pump off and on must not make it ready again; that takes
        // ResetPumpController.
        geyser.SceneObject.SetActive(false);
        geyser.SceneObject.SetActive(true);
        Pump(12, frames: 5);
        Assert.Equal(1, sprays);
        geyser.ResetPumpController();
        Pump(12, frames: 5);
        Assert.Equal(2, sprays);
        Assert.Contains("DEACTIVATED:GeyserPump", events);
    }

    [Fact]
    public void TheTanksControlsComeOneAfterTheOther()
    {
        var controls = World.Current.Scenes.Active.Roots[0].Transform.Find("Waterworks/Near/TankControls");
        bool[] Shown() => [.. new[] { "First", "Second", "Third" }.Select(n => controls.Find(n).SceneObject.ActiveSelf)];
        Assert.Equal([true, false, false], Shown());
        Set(controls.Find("First/Face/Works").Get<GeyserControlSection>(), "Lever", 0f);
        Assert.Equal([true, true, false], Shown());
        Set(controls.Find("First/Face/Works").Get<GeyserControlSection>(), "Lever", 1f, 0f); // undone, but what has come stays
        Assert.Equal([true, true, false], Shown());
        Set(controls.Find("Second/Face/Works").Get<GeyserControlSection>(), "Valve", Round(1f));
        Assert.Equal([true, true, false], Shown()); // the first one first
        // The second pull had undone the first section, so the valve alone showed nothing. This
        // third pull does it again, and the last controls come without another turn of the valve.
        Set(controls.Find("First/Face/Works").Get<GeyserControlSection>(), "Lever", 1f, 0f);
        Assert.Equal([true, true, true], Shown());
    }
}
