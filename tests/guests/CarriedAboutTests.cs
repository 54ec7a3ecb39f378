/*
 * Opens a scene, notes where loose things lie around its teleport zones, then carries one thing
 * through the same zones to see that the hand keeps it and nothing else is displaced. The first
 * round fills a map of resting places, the second compares with it. Between the two the thing is
 * taken, and what that disturbed is struck from the map, so that only the journey is judged.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Guests;

/// <summary>Whoever goes about with something in the hand still has it at the end, and has swept nothing off the tables.</summary>
public sealed class CarriedAboutTests
{
    private const float Unmoved = 0.06f, Near = 2f; // metres; a cookie may slide on its plate

    [Theory]
    [InlineData("Resort", "Conch", "Resort/InTheCabin")]
    [InlineData("Mountain", "Mug", "Mountain/Mountain_LodgeFireplace")]
    [InlineData("Overlook", "Apple", "Lookout/OnTheDeck")]
    public void AllLiesWhereItLay(string scene, string thing, string takenAt)
    {
        using var world = new TestWorld();
        Resort.Open(scene);
        world.Run(1f);
        var zones = world.Scenes.Active.Roots[0].AllBelow<TeleportZone>(includeInactive: true)
            .Where(static z => z.PointType != TeleportZone.TeleportPointTypes.SceneLink && z.GenerateRoomTrigger)
            .Select(static z => z.TeleportZoneData)
            .ToArray();
        var places = new Dictionary<PickupableItem, Vector3>();
        foreach (var zone in zones)
        {
            world.GoTo(zone);
            world.Run(0.3f);
            // An item seen from two zones keeps the place noted at the later one.
            foreach (var item in world.Scenes.FindAll<PickupableItem>())
                if (item.Rigidbody is { IsKinematic: false, IsAsleep: true } && Vector3.Distance(item.Transform.Position, Rig.Head.Transform.Position) < Near)
                    places[item] = item.Transform.Position;
        }
        world.GoTo(takenAt);
        world.Take(Find<PickupableItem>(thing));
        world.Run(1f); // its neighbours may lean on it
        var held = Rig.Hands[1].InteractionHandController.CurrGrabbedItem;
        // ToArray ends the query before the map that it reads is changed. The thing taken drops
        // out here too, once the hand has moved it more than 6 cm.
        foreach (var item in places.Keys.Where(i => Vector3.Distance(i.Transform.Position, places[i]) > Unmoved).ToArray()) places.Remove(item);

        var moved = new List<string>();
        foreach (var zone in zones)
        {
            world.GoTo(zone);
            world.Run(0.3f);
            Assert.True(held.IsCurrInHand, $"{thing} was lost on the way to {zone.UniqueName}");
            // Dictionary allows Remove during its own enumeration in current .NET. It makes an
            // item count once, at the first zone where it is found displaced.
            foreach (var (item, place) in places)
                if (item && Vector3.Distance(item.Transform.Position, place) > Unmoved && places.Remove(item))
                    moved.Add($"{zone.UniqueName}: {item.Name} from {place} to {item.Transform.Position}");
        }
        Assert.True(moved.Count == 0, string.Join('\n', moved));
    }
}
