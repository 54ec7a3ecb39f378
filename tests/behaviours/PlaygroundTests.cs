using QuillfenVR;
using QuillfenVR.Teleportation;

namespace Tidewick.Tests.Behaviours;

/// <summary>What a guest does with the toys of the playground, with a headset's hands.</summary>
public sealed class PlaygroundTests : IDisposable
{
    private readonly TestWorld world = new();

    public PlaygroundTests()
    {
        Resort.Open("Playground");
        world.Step(10);
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void ABallGoesFromTheMachineIntoTheWhaleAndBack()
    {
        Play("""
            0:   { left: { at: [-.43 .95 .3] } right: { at: [.4 1 .3] } }
            20:  { left: { at: [-.43 .85 .47] in: 20 } }
            +30: { left: { grip: down } }
            +15: { left: { at: [-.3 1.1 .4] in: 20 } }
            +25: { left: { at: [.1 1.2 .66] in: 30 } }
            +40: { left: { grip: up } }
            +20: { left: { at: [-.5 1 .2] in: 20 } right: { at: [.22 1.05 .56] in: 20 } }
            +30: { right: { grip: down } }
            +10: { right: { at: [.22 .78 .56] in: 30 } }
            +45: { right: { grip: up } }
            """);
        world.Step(200);
        var ball = Find("BouncyBall");
        Assert.Equal("Launcher", ball.Get<AttachItem>().ParentItem?.Name);
        world.Run(5.5f);
        var fromBowl = ball.Transform.Position - Bowl;
        Assert.True(new Vector2(fromBowl.x, fromBowl.z).Length < 0.2f && fromBowl.y is > 0.6f and < 0.9f, $"The ball is at {ball.Transform.Position}");
        Assert.True(ball.Enabled && ball.Transform.LocalScale == Vector3.One);
    }

    [Fact]
    public void ABrushPaintsWhatItsTipTouches()
    {
        var (brush, fish) = (Find("LagoonBrush"), Find("WoodFish"));
        var wood = fish.Get<ColorableItem>();
        GoTo("AtTheHats");
        Take(brush);
        MoveHeld(new(0, 0.2f, 0));
        var toFish = fish.Transform.Position + new Vector3(0, 0.08f, 0) - brush.Transform.Find("Tip/End").Position;
        MoveHeld(new(toFish.x, 0, toFish.z));
        Assert.Equal(Color.White, wood.CurrentColor);
        MoveHeld(new(0, toFish.y, 0));
        Assert.Equal(brush.Get<ColorPickerItem>().CurrentColor, wood.CurrentColor);
    }

    [Fact]
    public void AShakenGlobeSlowsTheWorldDownForAWhile()
    {
        var globe = Find("SlowGlobe");
        GoTo("AtTheChimes");
        Take(globe);
        MoveHeld(new(0, 0.15f, 0));
        Assert.Equal(1f, Time.Scale);
        for (int i = 0; i < 12; i++) MoveHeld(new(0, 0, i % 2 == 0 ? 0.14f : -0.14f), frames: 12);
        Assert.Equal(SimulationTimeManager.SLOMO_FACTOR, Time.Scale);
        float step = Time.StepLength;

        SimulationTimeManager.Instance.SetTimeIsSlowed(true, 1f); // makes it no shorter
        world.Run(5f);
        Assert.True(SimulationTimeManager.Instance.IsTimeSlowed);
        world.Run(4f);
        Assert.Equal(1f, Time.Scale);
        Assert.Equal(step, Time.StepLength * SimulationTimeManager.SLOMO_FACTOR, 6);

        // It doesn't leave the playground.
        var cushion = globe.Get<AttachItem>();
        GoTo("AtTheHats");
        Assert.False(globe.IsCurrInHand);
        Assert.Equal("GlobeCushion", cushion.ParentItem?.Name);
    }

    [Fact]
    public void ACrankTurnsTheGearsAndPlaysATune()
    {
        GoTo("AtTheGears");
        var gears = World.Current.Scenes.FindAll<GearController>().ToDictionary(static g => g.Name);
        float small = 0, large = 0;
        int notes = 0;
        gears["G1"].OnTurned += (_, degrees) => small += degrees;
        gears["G2"].OnTurned += (_, degrees) => large += degrees;
        gears["G1"].GetAbove<PlayNoteInPitch>().onNotePlayed += _ => notes++;
        var grip = gears["G1"].Transform.Find("Grip");
        Reach(grip.Position);
        Grip(true);
        var hub = gears["G1"].Transform.Position;
        for (int i = 1; i <= 12; i++) ReachFor(hub + (Quaternion.Euler(0, 0, i * -30) * new Vector3(0, 0.11f, -0.085f)), frames: 10);
        Assert.InRange(MathF.Abs(small), 250f, 400f);
        Assert.Equal(-small * 0.073f / 0.16f, large, 1f);
        Assert.True(notes > 3);
    }

    // ---- the guest ----
    private static HandController Hand => QuillfenVRStorage.Instance.MasterHMDAndInputController.Hands[1];
    private static Transform PlaySpace => QuillfenVRStorage.Instance.MasterHMDAndInputController.Origin;

    private void GoTo(string zone)
    {
        var there = World.Current.Scenes.FindAll<TeleportZone>().Single(z => z.Name == zone);
        TeleportManager.Instance.Teleport(there, instant: true);
        world.Step(60);
    }

    private void Take(PickupableItem item)
    {
        Reach(item.PhysicsItem.Transform.ToWorldPoint(item.PhysicsItem.LocalBounds.center));
        Grip(true);
        Assert.True(item.IsCurrInHand, $"{item.Name} was not taken");
    }

    /// <summary>The middle of the grip goes there.</summary>
    private void Reach(Vector3 place) => ReachFor(place, frames: 30);

    private void ReachFor(Vector3 place, int frames) => MoveHeld(place - Hand.InteractionHandController.GetGrabPointPos(), frames);

    private void MoveHeld(Vector3 way, int frames = 40)
    {
        var to = PlaySpace.ToLocalPoint(Hand.Transform.Position + way);
        Play(FormattableString.Invariant($"0: {{ right: {{ at: [{to.x} {to.y} {to.z}] in: {frames} }} }}"));
        world.Step(frames + 4);
    }

    private void Grip(bool closed)
    {
        Play($"0: {{ right: {{ grip: {(closed ? "down" : "up")} }} }}");
        world.Step(5);
    }

    private static Vector3 Bowl => World.Current.Scenes.Active.Roots[0].Transform.Find("CatchBowl").Position;
    private static PickupableItem Find(string name) => World.Current.Scenes.FindAll<PickupableItem>().Single(i => i.Name == name);
    private static void Play(string script) => _ = new InputScript(script, World.Current);
}
