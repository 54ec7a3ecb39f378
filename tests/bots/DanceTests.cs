/*
 * Checks the pair of statues in the lounge, where a small one that can be picked up leads a large
 * one. Taking the small one gives the large one its costume and makes it follow the hand; after
 * letting go, the large one repeats the movement alone. Each test has a world of its own and must
 * go to the lounge before it looks for the statues.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Bots;

/// <summary>Little hosts lead a large one.</summary>
public sealed class DanceTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void AHostRepeatsWhatTheLittleOneDid()
    {
        Resort.Open("Lounge");
        world.GoTo("Lounge/InTheLounge");
        // The little one is the only statue that can also be picked up.
        var little = world.FindAt<BotStatueController>("Lounge").Single(static s => s.TryGet(out PickupableItem _));
        var large = world.FindAt<FakeBot>("Lounge").Single().Get<BotStatueController>();
        var home = large.Transform.Position;
        Assert.NotEqual(little.CostumeData, large.CostumeData);

        world.Take(little);
        Assert.True(little.PickupableItem.IsCurrInHand, World.Current.Scenes.FindAll<PickupableItem>().First(static i => i.IsCurrInHand).Name);
        Assert.Equal(little.CostumeData, large.CostumeData);
        world.PointAt(home + (Vector3.Up * 0.4f), 110);
        float highest = large.Transform.Position.y;
        Assert.True(highest > home.y + 0.1f);

        // On its own, there and back again.
        world.HoldButton(false);
        // The extremes over 300 frames show the whole repetition: the lowest point must be home,
        // the highest where the hand had lifted it.
        float low = float.MaxValue, high = float.MinValue;
        for (int i = 0; i < 300; i++)
        {
            world.Step();
            (low, high) = (MathF.Min(low, large.Transform.Position.y), MathF.Max(high, large.Transform.Position.y));
        }
        Assert.Equal(home.y, low, 0.03f);
        Assert.Equal(highest, high, 0.03f);
    }

    [Fact]
    public void InNewClothesItMissesNoneOfTheOld()
    {
        Resort.Open("Lounge");
        world.GoTo("Lounge/InTheLounge");
        world.Take(world.FindAt<BotStatueController>("Lounge").Single(static s => s.TryGet(out PickupableItem _)));
        world.GoTo("Resort/AtTheTable");
        world.GoTo("Lounge/InTheLounge");
        world.Run(1f);
        // Inactive pieces are included, so an old hat that was only hidden would be found.
        Assert.Equal(["CaptainHat"], world.FindAt<FakeBot>("Lounge").Single().AllBelow<PickupableItem>(includeInactive: true).Select(static i => i.WorldItem.Data.Name));
    }
}
