using QuillfenVR;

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

    private static Vector3 Bowl => World.Current.Scenes.Active.Roots[0].Transform.Find("CatchBowl").Position;
    private static PickupableItem Find(string name) => World.Current.Scenes.FindAll<PickupableItem>().Single(i => i.Name == name);
    private static void Play(string script) => _ = new InputScript(script, World.Current);
}
