/*
 * Checks that things left at the spots of the trail survive a saved game, that thrown pebbles
 * return, and that a moved pin keeps its label. The saving tests use two worlds, one after the
 * other: the first is saved and disposed of, then the second is opened from the slot. Go changes
 * the spot and Lying lists what is active there, so a list belongs to the spot where it was taken.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Forest;

/// <summary>What lies at the spots of the trail is there in the next game, too.</summary>
public sealed class TrailMemoryTests : IDisposable
{
    /// <summary>
    /// Shared by the saving tests, which works because xUnit runs the tests of one class in turn
    /// and Dispose deletes the state after each.
    /// </summary>
    private const int Slot = 4;

    public void Dispose()
    {
        // Static, so it would otherwise outlive this test and reach the next.
        ContinueSavedGame.Slot = -1;
        SaveLoadHelper.DeleteSaveState(Slot);
    }

    /// <summary>
    /// The teleport is not instant; the two seconds let the guest arrive before the caller looks
    /// around.
    /// </summary>
    private static void Go(TestWorld world, string zone)
    {
        TeleportManager.Instance.Teleport(Assets.Load<TeleportZoneData>($"Hiking/{zone}"), instant: false);
        world.Run(seconds: 2);
    }

    /// <summary>
    /// The "or" names form one pattern, so both activity checks apply to each of them, and an item
    /// without data matches none. Sorting makes the result independent of search order, while
    /// duplicates stay, so two pebbles count as two.
    /// </summary>
    private static string[] Lying() =>
        [.. World.Current.Scenes.FindAll<PickupableItem>()
            .Where(static i => i.IsActive && i.WorldItem.Data?.Name is "Pebble" or "Duck" or "Raspberry" or "SunStone" && i.SceneObject.ActiveInHierarchy)
            .Select(static i => i.WorldItem.Data.Name)
            .Order()];

    [Theory]
    [InlineData("OnTheTrail", "TrailSouth")]
    [InlineData("OnTheTrail", null)] // at the pond
    [InlineData("AtTheGate", "TrailSouth")]
    public void SpotsKeepTheirThings(string start, string back)
    {
        string[] crossroads, pond;
        using (var world = new TestWorld())
        {
            Resort.Open("Hiking/OnTheTrail");
            world.Run(1f);
            crossroads = Lying();
            Go(world, "TrailNorth");
            // Dropped from a little above the ground, hence the two seconds before the list for
            // the pond is taken; that list then includes the duck.
            Assets.Load<WorldItem>("Items/Duck").Copy(TeleportManager.Instance.CurrentZone.Position + new Vector3(0.4f, 0.3f, 0.3f), Quaternion.Identity);
            world.Run(2f);
            pond = Lying();
            // With no way back, the game is saved at the pond itself. For "AtTheGate" the guest
            // passes TrailSouth and then goes on to the gate.
            if (back is not null) Go(world, back);
            if (start != "OnTheTrail") Go(world, start);
            SaveStateManager.Instance.SetSaveStateIndex(Slot);
            // Saved synchronously, so it is complete before the world is disposed of. The slot is
            // set just for this call and then put back to -1.
            SaveStateManager.Instance.SaveFullSaveState(allowAsync: false);
            SaveStateManager.Instance.SetSaveStateIndex(-1);
        }
        using (var world = SavedGame.Open($"Hiking/{start}", Slot, day: 1, seconds: 1f))
        {
            if (start != "OnTheTrail") Go(world, "OnTheTrail");
            if (back is null) Go(world, "TrailSouth"); // the game goes on at the pond
            // Must be listed before going north, where other things are active.
            string a = string.Join(" ", Lying());
            Go(world, "TrailNorth");
            Assert.Equal($"{string.Join(" ", crossroads)} | {string.Join(" ", pond)}", $"{a} | {string.Join(" ", Lying())}");
        }
    }

    [Fact]
    public void ThrownPebblesLieBeforeTheGuestAgain()
    {
        using var world = new TestWorld();
        Resort.Open("Hiking/OnTheTrail");
        world.Run(1f);
        Go(world, "TrailNorth");
        var (pebble, middle) = (Find<PickupableItem>("Pebble1"), TeleportManager.Instance.CurrentZone.Position);
        Assert.InRange(Throw(ahead: 3f), 3f, 8f); // onto the grass, towards the next spot
        // The guest stays where he is: the pebble has to come back by itself within ten seconds.
        world.Run(10f);
        Assert.InRange(Distance(), 0f, 1.5f);

        Assert.InRange(Throw(ahead: -8f), 8f, 100f); // down the mountain
        // This time the pebble returns by way of leaving and coming back, and it must not turn up
        // at the other spot in between.
        Go(world, "TrailSouth");
        Assert.DoesNotContain("Pebble", Lying());
        Go(world, "TrailNorth");
        Assert.InRange(Distance(), 0f, 1.5f);

        float Throw(float ahead)
        {
            (pebble.Rigidbody.Position, pebble.Rigidbody.Velocity) = (middle + new Vector3(0f, 1.7f, 0f), new Vector3(0f, 2f, ahead));
            world.Run(5f);
            return Distance();
        }
        float Distance() => Vector3.Distance(middle, pebble.Transform.Position);
    }

    [Fact]
    public void APinKeepsWhatIsWrittenOnIt()
    {
        using (var world = new TestWorld())
        {
            Resort.Open("Hiking/AtTheGate");
            world.Run(1f);
            // The pin from "Here" is moved to "River", so after loading its label shows that the
            // pin itself was kept and not merely some pin at that place.
            var pin = HeldBy("Here");
            pin.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
            pin.AttachPoints[0].ForceAttachTo(PlaceFor("River"), playEffects: false, mute: true);
            SavedGame.Save(Slot);
        }
        using (var world = SavedGame.Open("Hiking/AtTheGate", Slot, day: 1, seconds: 1f))
        {
            Assert.NotNull(HeldBy("River").Transform.Find("HereLabel"));
        }

        static AttachPoint PlaceFor(string pin) => Find<HikingMapController>().Transform.Find(pin).Get<AttachItem>().AttachPoints[0];
        static AttachItem HeldBy(string place) => PlaceFor(place).FirstAttachedItem;
    }
}
