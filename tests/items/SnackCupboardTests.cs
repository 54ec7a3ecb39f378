/*
 * Opens the cupboard's door and then slides its picker with the mouse, and after each compares the
 * names of what lies in the zone above the shelf, which is empty while the door is shut.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Items;

/// <summary>A guest with a mouse at the cupboard beside the decks.</summary>
public sealed class SnackCupboardTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void BehindItsDoorIsWhatTheBarSays()
    {
        Resort.Open("Lounge");
        world.GoTo("Lounge/AtTheDecks");
        world.Run(3f);
        var cupboard = World.Current.Scenes.FindAll<LooseContentsSwitcher_HingeDoor>().Single();
        var (door, bar) = (cupboard.Transform.Find("Door").Get<GrabbableHinge>(), cupboard.Transform.Find("Picker").Get<GrabbableSlider>());
        // Names are sorted, since the order in which items enter the zone is not what is tested.
        string Snacks() => string.Join(' ', cupboard.Transform.Find("Shelf/Above").Get<PickupableItemCollectionZone>().CollectionList.Select(static i => i.Name).Order());
        Assert.Equal("", Snacks());

        world.Take(door);
        // The point is given in the cupboard's own space, so it holds wherever the Lounge places
        // it.
        world.PointAt(cupboard.Transform.ToWorldPoint(new(-0.5f, 0.66f, -0.6f)), 90);
        world.HoldButton(false);
        world.Run(0.5f);
        Assert.Equal("Cookie Cupcake LemonCupcake", Snacks());

        world.Take(bar);
        world.PointAt(cupboard.Transform.ToWorldPoint(new(0.1f, 0.4f, -0.21f)), 60);
        world.HoldButton(false);
        world.Run(4f);
        Assert.Equal("Corn Cracker Sausage", Snacks());
    }
}
