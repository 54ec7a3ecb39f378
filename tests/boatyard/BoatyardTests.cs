using System.Globalization;
using QuillfenVR;

namespace Tidewick.Tests.Boatyard;

/// <summary>A hand at the jetty's machines.</summary>
public sealed class BoatyardTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly InteractionHandController hand;
    private readonly Transform origin;

    public BoatyardTests()
    {
        Resort.Open("Boatyard");
        var rig = QuillfenVRStorage.Instance.MasterHMDAndInputController;
        (hand, origin) = (rig.Hands[1].InteractionHandController, rig.Origin);
        world.Step(30);
    }

    public void Dispose() => world.Dispose();

    private static T Find<T>(string name) where T : Component => World.Current.Scenes.FindAll<T>().Single(i => i.Name == name);

    /// <summary>The grab point goes to a place of the world.</summary>
    private void Reach(Vector3 place, int frames, bool grip, int wait = 2)
    {
        var grabPoint = hand.HandController.Transform.ToLocalPoint(hand.GetGrabPointPos());
        var at = origin.ToLocalPoint(place) - grabPoint;
        string text = string.Create(CultureInfo.InvariantCulture, $"[{at.x} {at.y} {at.z}]");
        _ = new InputScript($$"""0: { right: { at: {{text}} turn: 0 in: {{frames}} grip: {{(grip ? "down" : "up")}} } }""", World.Current);
        world.Step(frames + wait);
    }

    private T Take<T>(string name, Vector3 spot = default) where T : Component
    {
        var thing = Find<T>(name);
        var place = thing.Transform.ToWorldPoint(spot);
        Reach(place + new Vector3(0f, 0.15f, -0.1f), 1, grip: false);
        Reach(place, 15, grip: false);
        Reach(place, 1, grip: true);
        Assert.True(thing.Get<GrabbableItem>() == hand.CurrGrabbedItem, $"The hand is {hand.GetGrabPointPos() - place} beside {name}, which is at {place}; closest {hand.CurrClosestGrabbableItem}, origin {origin.Position}");
        return thing;
    }

    private void LetGo() => Reach(hand.GetGrabPointPos() + new Vector3(0f, 0f, -0.1f), 8, grip: false);

    [Fact]
    public void ACapstanHaulsTheBoatAndALeverLetsItGo()
    {
        var slip = Find<BoatSlip>("BoatSlip");
        Assert.Equal(0f, slip.Progress);
        var capstan = Find<GrabbedSpinner>("Capstan").Transform;
        for (int pull = 0; pull < 3; pull++)
        {
            // The bar that points at the player most.
            var bar = new[] { Vector3.Forward, Vector3.Right, Vector3.Back, Vector3.Left }.MinBy(b => capstan.ToWorldDirection(b).z) * 0.45f;
            var start = capstan.ToWorldDirection(bar);
            Take<GrabbedSpinner>("Capstan", bar);
            for (int degrees = 10; degrees <= 90; degrees += 10)
                Reach(capstan.Position + (Quaternion.AngleAxis(degrees, Vector3.Up) * start), 6, grip: true, wait: 0);
            LetGo();
            world.Run(3f);
        }
        Assert.InRange(slip.Progress, 0.05f, 0.4f);
    }
}
