/*
 * Drops a lemon from the desktop player's hand into something hollow and checks that it comes to
 * rest inside. The theory opens a scene, fills the hand, aims and lets go; BoundsOf gives the box
 * that serves both for the aim and for the final check.
 */
using QuillfenVR;

namespace Tidewick.Tests.Interaction;

/// <summary>With a thing in the hand, the mouse points into something hollow and lets go.</summary>
public sealed class FillingTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    private static InteractionHandController Hand => Rig.Hands[1].InteractionHandController;

    [Theory]
    [InlineData("Resort/AtTheTable", "Bowl")] // on top of the fruit
    [InlineData("Galley/AtTheBlender", "Blender")]
    [InlineData("Playground/AtTheLauncher", "CatchBowl")]
    public void LiesInWhatThePlayerPointsInto(string place, string hollow)
    {
        Resort.Open(place.Split('/')[0]);
        world.GoTo(place);
        foreach (var host in World.Current.Scenes.FindAll<BotInventoryController>()) host.Enabled = false;
        var thing = Assets.Load<PickupableItem>("Items/Lemon").Copy(Hand.GetGrabPointPos(), Quaternion.Identity);
        world.HoldButton(true);
        // Closing the hand may already have caught the lemon; it is put there directly only if
        // that didn't happen.
        if (Hand.CurrGrabbedItem != thing) Hand.GrabGrabbable(thing);

        var inside = BoundsOf(World.Current.Scenes.FindAll<Collider>().First(c => c.Name == hollow && !c.IsTrigger).SceneObject);
        world.PointAt(new(inside.center.x, inside.Max.y, inside.center.z), 200);
        world.HoldButton(false);
        world.Run(1f);
        var at = thing.Transform.Position;
        Assert.True(inside.Grown(0.05f).Contains(at), $"{at - inside.center} from the middle of {hollow}, which is {inside.Size}");
    }

    private static Bounds BoundsOf(SceneObject thing)
    {
        var walls = thing.AllBelow<Collider>().Where(static c => !c.IsTrigger).ToArray();
        // Starting from the first wall instead of an empty box keeps the world's origin out of the
        // result. Without a solid collider this line throws.
        var bounds = walls[0].Bounds;
        foreach (var wall in walls) bounds.Encapsulate(wall.Bounds);
        return bounds;
    }
}
