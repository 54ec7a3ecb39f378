using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Food;

/// <summary>A guest with a mouse at cupboards that hold two sets.</summary>
public sealed class SnackCupboardTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Theory] // where it stands, where its open door ends, and what lies behind it
    [InlineData("Lounge", "AtTheDecks", -0.5f, -0.6f, "Cookie Cupcake LemonCupcake", "Corn Cracker Sausage")]
    [InlineData("Studio", "AtTheEasel", 0.6f, -0.3f, "Banana Lemon Orange", "Duck Mug Shell")]
    public void BehindItsDoorIsWhatTheBarSays(string place, string zone, float aside, float ahead, string first, string second)
    {
        Resort.Open(place);
        world.GoTo($"{place}/{zone}");
        world.Run(3f);
        var cupboard = Find<LooseContentsSwitcher_HandDoor>();
        var (door, bar) = (cupboard.Transform.Find("Door").Get<GrabbableItem>(), cupboard.Transform.Find("Picker").Get<GrabbableSlider>());
        string Snacks() =>
            string.Join(' ', cupboard.Transform.Find("Shelf/Above").Get<PickupableItemCollectionZone>().CollectionList.Select(static i => i.Name).Order());
        Assert.Equal("", Snacks());

        world.Take(door);
        world.Run(1f); // holds it for a while before it moves
        world.PointAt(cupboard.Transform.ToWorldPoint(new(aside, 0.66f, ahead)), 90);
        world.HoldButton(false);
        world.Run(0.5f);
        Assert.Equal(first, Snacks());

        world.Take(bar);
        world.PointAt(cupboard.Transform.ToWorldPoint(new(0.1f, 0.4f, -0.21f)), 60);
        world.HoldButton(false);
        world.Run(4f);
        Assert.Equal(second, Snacks());
    }
}
