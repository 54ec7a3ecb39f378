using QuillfenVR;

namespace Tidewick.Tests.Interaction;

/// <summary>The player's hands on the terrace, moved as a headset would move them.</summary>
public sealed class GrabTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly List<string> events = [];
    private readonly MasterHMDAndInputController rig;

    public GrabTests()
    {
        Resort.Open("Terrace");
        rig = QuillfenVRStorage.Instance.MasterHMDAndInputController;
        WorldEventsManager.Instance.OnEventOccurred += events.Add;
        world.Step(30); // everything has come to rest
    }

    public void Dispose() => world.Dispose();

    private static PickupableItem Find(string name) => World.Current.Scenes.FindAll<PickupableItem>().Single(i => i.Name == name);

    [Fact]
    public void AHeldThingGoesWithTheHand()
    {
        var mug = Find("Mug");
        Play("""
            0:  { right: { at: [.19 .8 .49] } }
            30: { right: { grip: down } }
            40: { right: { at: [.19 1.2 .4] in: 40 } }
            """);
        world.Step(35);
        Assert.Equal(["GRABBED:Mug"], events);
        var hand = rig.Hands[1].Transform;
        var held = hand.ToLocalPoint(mug.Transform.Position);
        world.Step(60);
        Assert.InRange(Vector3.Distance(held, hand.ToLocalPoint(mug.Transform.Position)), 0f, 0.002f);
    }

    private static void Play(string script) => _ = new InputScript(script, World.Current);
}
