using System.Globalization;
using QuillfenVR;

namespace Tidewick.Tests.Interaction;

/// <summary>Somebody who wears a headset.</summary>
public static class TrackedPlayer
{
    /// <summary>Has the right hand's grab point go to a place in the world, turned by so many degrees about y and its own forward axis.</summary>
    public static void Reach(Vector3 place, int frames, bool grip, float turn = 0f, float roll = 0f)
    {
        var rig = Rig;
        var grabPoint = rig.Hands[1].Transform.ToLocalPoint(rig.Hands[1].InteractionHandController.GetGrabPointPos());
        var at = rig.Origin.ToLocalPoint(place) - (Quaternion.Euler(0f, turn, roll) * grabPoint);
        string pose = string.Create(CultureInfo.InvariantCulture, $"at: [{at.x} {at.y} {at.z}] turn: [0 {turn} {roll}]");
        Play($$"""0: { right: { {{pose}} in: {{frames}} grip: {{(grip ? "down" : "up")}} } }""");
    }

    /// <summary>The same, until the hand is there.</summary>
    public static void Reach(this TestWorld world, Vector3 place, int frames, bool grip, float turn = 0f, int wait = 2)
    {
        Reach(place, frames, grip, turn);
        world.Step(frames + wait);
    }

    /// <summary>Has the right hand come from before and above a thing, and close around a spot of it.</summary>
    public static void Grasp(this TestWorld world, Component thing, Vector3 spot = default, float turn = 0f)
    {
        var hand = Rig.Hands[1].InteractionHandController;
        var place = thing.Transform.ToWorldPoint(spot);
        world.Reach(place + (Quaternion.Euler(0f, turn, 0f) * new Vector3(0f, 0.15f, -0.1f)), 1, grip: false, turn);
        world.Reach(place, 15, grip: false, turn);
        world.Reach(place, 1, grip: true, turn);
        Assert.True(
            thing.Get<GrabbableItem>() == hand.CurrGrabbedItem,
            $"The hand is {hand.GetGrabPointPos() - place} beside {thing}, which is at {place}; closest {hand.CurrClosestGrabbableItem}");
    }

    /// <summary>Has the right hand close around an item, before the chest.</summary>
    public static void Hold(PickupableItem item)
    {
        Input.Headset.Mover = static headset =>
        {
            headset.Head.Report(new(0f, 1.6f, 0f), Quaternion.Identity);
            headset.RightHand.Report(new(0.15f, 1.2f, 0.4f), Quaternion.Identity);
            headset.RightHand.Controls.Report(HandControl.Grip, true);
        };
        var hand = Rig.Hands[1].InteractionHandController;
        for (int i = 0; i < 5; i++) World.Current.Step(TestWorld.Frame);
        item.Rigidbody.Position = hand.GetGrabPointPos();
        World.Current.Step(TestWorld.Frame);
        hand.ReGrabGrabbable(item);
        for (int i = 0; i < 30; i++) World.Current.Step(TestWorld.Frame);
        Assert.True(item.IsCurrInHand);
    }
}
