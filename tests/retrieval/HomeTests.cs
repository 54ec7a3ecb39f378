/*
 * Checks that places keep themselves in order: home points replace or take in their items, and the
 * floor holds only so many loose things. Each test opens a place, gives it a second to settle,
 * disturbs it, lets time pass or travels, and then searches the scenes again. The world is a
 * field, so it exists before a test opens a place and is disposed of after each case.
 */
using QuillfenVR;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Retrieval;

/// <summary>Places that always have what their games need.</summary>
public sealed class HomeTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Theory]
    [InlineData("Beach")]
    [InlineData("Forest/AtTheRiver")]
    [InlineData("Overlook")]
    [InlineData("VEROdirav")]
    public void WhatIsGoneForGoodIsReplaced(string place)
    {
        Resort.Open(place);
        world.Run(seconds: 1);
        // Only homes that require a unique item and know which data to watch can be judged here.
        // The list must not be empty, or the search for missing items would pass with nothing to
        // look for.
        var homes = world.Scenes.FindAll<ItemHomePoint>().Where(static h => h.HomeItemRule == ItemHomePoint.ItemRule.RequiredUnique && h.WorldItemDataToMonitor != null).ToArray();
        Assert.NotEmpty(homes);
        // ToArray ends the search before the first item is destroyed, so the scenes don't change
        // while they are being searched.
        foreach (var item in world.Scenes.FindAll<PickupableItem>().Where(i => Array.Exists(homes, h => h.WorldItemDataToMonitor == i.WorldItem.Data)).ToArray())
            SceneObject.Destroy(item.SceneObject);
        world.Run(seconds: 2);
        // The query runs only when the assertion below reads it. It gives the homes themselves, so
        // a failure lists their names.
        var missing = homes.Where(h => !world.Scenes.FindAll<PickupableItem>().Any(i => i.WorldItem.Data == h.WorldItemDataToMonitor));
        Assert.Empty(missing.Select(static h => h.Name));
    }

    [Theory]
    [InlineData("Resort", 8)]
    [InlineData("VEROdirav", 6)] // where one works
    public void OnlySoMuchMayLieOnTheFloor(string place, int left)
    {
        Resort.Open(place);
        world.Run(seconds: 1);
        var zone = TeleportManager.Instance.CurrentZone;
        var dropped = new PickupableItem[8];
        for (int i = 0; i < dropped.Length; i++)
        {
            // Two rows of four, 0.2 apart. For i = 5 the remainder 1 gives x = -0.1 and the whole
            // quotient 1 gives z = 0.1.
            var spot = zone.Position + new Vector3((i % 4 * 0.2f) - 0.3f, 0.1f, (i / 4 * 0.2f) - 0.1f);
            dropped[i] = SpawnUtils.SpawnFromTemplate<PickupableItem>(Assets.Load<SceneObject>("Items/Conch"), spot, parent: zone.GetTransientSceneRoot());
        }
        world.Run(seconds: 8);
        // A destroyed item compares equal to null, so this counts the survivors of the eight.
        Assert.Equal(left, dropped.Count(static i => i != null));
    }

    [Fact]
    public void AHomeThatFallsAsleepAsTheGuestGoesByMakesNothing()
    {
        Resort.Open("Resort");
        world.Run(seconds: 1);
        world.TravelTo("DiveSite", Assets.Load<TeleportZoneData>("DiveSite/OnTheSeaBed"));
        // Inactive things are searched too, since the place left behind may be asleep. Only fruit
        // directly under a TransientRoot counts; what lies elsewhere doesn't matter here.
        var fruit = world.Scenes.FindAll<PickupableItem>(includeInactive: true).Where(static i => i.Name is "Lemon" or "Apple" && i.Transform.Parent.Name == "TransientRoot");
        Assert.Empty(fruit.Select(static i => $"{i.Name} at {i.Transform.Position}"));
    }

    [Fact]
    public void WhatComesHomeFindsAPlaceBesideTheOthers()
    {
        Resort.Open("DiveSite");
        world.Run(seconds: 1);
        var bench = Find<ItemHomePoint>("NextBall").Transform.Position;
        var ball = Find<PickupableItem>("TableBall");
        // The ball starts 0.7 below the bench point and to one side of it. It can end within 0.03
        // of that height only if it was brought up.
        ball.Rigidbody.SetPose(bench + new Vector3(0.6f, -0.7f, -0.3f), Quaternion.Identity);
        world.Run(seconds: 1);
        world.GoTo("Boatyard/AtTheCannon");
        world.Run(seconds: 2);
        Assert.InRange(ball.Transform.Position.y - bench.y, -0.03f, 0.03f);
    }
}
