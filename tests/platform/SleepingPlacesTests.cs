/*
 * Checks that things which were handled, carried or thrown are neither lost, moved nor doubled
 * when places sleep, wake, are saved and are loaded. Tests over several days save to one slot,
 * dispose the world and put the one that SavedGame.Open returns into the same field, so objects of
 * an earlier day can't be used later. Throw puts a named conch at a zone, and FindThrown looks for
 * it in sleeping places too. The last two tests cover trips to other scenes and the reach of the
 * memories.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Platform;

/// <summary>Places of one scene sleep while the guest is in another of them.</summary>
public sealed class SleepingPlacesTests : IDisposable
{
    private const int Slot = 6;

    /// <summary>
    /// Replaced whenever a test begins a new day, so Dispose ends the latest one.
    /// </summary>
    private TestWorld world = new();

    public void Dispose()
    {
        world.Dispose();
        // The slot is shared by the tests here, so a save left in it could reach the next one.
        SaveLoadHelper.DeleteSaveState(Slot);
    }

    [Theory]
    [InlineData("Resort", "AtTheFountain")]
    [InlineData("Square", "AtTheTable")]
    [InlineData("Stage", "AtTheTable")]
    public void WhatWasHandledStaysWhereItLies(string place, string elsewhere)
    {
        Resort.Open(place);
        world.Run(3f);
        var home = TeleportManager.Instance.CurrentZone;
        // Takes only what can fall: bodies that physics moves, that aren't fixed to a parent, and
        // that lie within five metres of the zone.
        PickupableItem[] things = [.. World.Current.Scenes.FindAll<PickupableItem>().Where(i =>
            i.Rigidbody is { IsKinematic: false }
                && !AttachItem.IsItemAttachedToParent(i.WorldItem)
                && Vector3.Distance(i.Transform.Position, home.Transform.Position) < 5f)];
        // With no things, the checks below would pass without testing anything.
        Assert.NotEmpty(things);
        foreach (var thing in things) thing.Transform.SetParent(thing.GetSceneController().TransientRoot); // as if the guest had brought it from elsewhere
        var before = Array.ConvertAll(things, static t => t.Transform.Position);

        TeleportManager.Instance.Teleport(World.Current.Scenes.FindAll<TeleportZone>().Single(z => z.Name == elsewhere), instant: true);
        world.Run(2f);
        // Shows that the place really went to sleep; without that, finding the things in place on
        // return would prove little.
        Assert.DoesNotContain(things, static t => t.IsActive);
        TeleportManager.Instance.Teleport(home, instant: true);
        world.Run(1f);
        for (int i = 0; i < things.Length; i++) Assert.True(Vector3.Distance(things[i].Transform.Position, before[i]) < 0.3f, // some float in the fountain
                $"{things[i].Name} fell from {before[i]} to {things[i].Transform.Position}");
    }

    [Theory]
    [InlineData("Hiking/AtTheGate", "Hiking/OnTheTrail")]
    [InlineData("Mountain/AtTheIceTable", "Mountain/AtTheSnowBar")]
    [InlineData("Resort/AtTheRailing", "Square/AtTheFountain")]
    public void WhatIsCarriedIsInEverySaveOnTheWay(string from, string to)
    {
        Resort.Open(from);
        world.Run(1f);
        TrackedPlayer.Hold(Assets.Load<PickupableItem>("Items/Conch").Copy());
        // Counted before setting out, as the least that each later frame has to show.
        int count = CountSaved();
        var zone = Assets.Load<TeleportZoneData>(to);
        // Not instant, so the steps below pass through the middle of the trip, where the conch
        // changes from one place to the other.
        Assert.NotNull(TeleportManager.Instance.Teleport(zone, instant: false));
        for (int i = 0; i < 60; i++)
        {
            world.Step();
            Assert.True(CountSaved() >= count, $"Who quits {i} frames after setting out from {from} loses it"); // a place that wakes may have another
        }
        // The 60 frames must include the arrival, or the riskiest moment would go unchecked.
        Assert.Equal(zone, TeleportManager.Instance.CurrentZoneData);

        // Adds up the loose conches in the memories of all scenes; persistent items without a
        // memory count as 0.
        static int CountSaved() =>
            SaveStateManager.Instance.ScenePersistentItems.Values.SelectMany(static i => i)
                .Sum(static i => i.Get<PlaceMemory>()?.LooseItems.Count(static l => l.Item.ID.EndsWith("Conch", StringComparison.Ordinal)) ?? 0);
    }

    [Theory]
    [InlineData("Hiking/AtTheGate", "Hiking/OnTheTrail")]
    [InlineData("Mountain/AtTheIceTable", "Mountain/AtTheSnowBar")]
    [InlineData("Resort/AtTheRailing", "Square/AtTheFountain")]
    public void WhatIsCarriedStaysInTheHandWhereOneWasTheDayBefore(string from, string to)
    {
        Resort.Open(from);
        // The visit puts a state of this place into the save. When it wakes the next day, that
        // older state knows nothing of the conch and must not take it away.
        world.Travel(to);
        SavedGame.Save(Slot);
        world.Dispose();

        world = SavedGame.Open(from, Slot, day: 1, seconds: 1f);
        var conch = Assets.Load<PickupableItem>("Items/Conch").Copy();
        TrackedPlayer.Hold(conch);
        world.Travel(to);
        // The first half is false if the conch has been destroyed, and keeps the second from being
        // asked then.
        Assert.True(conch && conch.IsCurrInHand);
    }

    [Theory]
    [InlineData("Square", "Stage/InTheFrontRow", 0f)]
    [InlineData("Square", "Stage/InTheFrontRow", 2f)]
    [InlineData("Hiking/AtTheGate", "Hiking/OnTheTrail", 0f)]
    [InlineData("Hiking/AtTheGate", "Hiking/OnTheTrail", 2f)]
    public void WhatIsThrownToWhereOneWasTheDayBeforeLiesThere(string from, string to, float seconds)
    {
        Resort.Open(from);
        world.GoTo(to);
        // Noted while the guest stands there, half a metre up so that the conch has room to fall.
        var place = TeleportManager.Instance.CurrentZone.Position + (0.5f * Vector3.Up);
        SavedGame.Save(Slot);
        world.Dispose();

        world = SavedGame.Open(from, Slot, day: 1, seconds: 1f);
        // It lies at the far zone but has the root of the near one as its parent, as after a
        // throw. With 0 seconds the guest sets out before it has fallen.
        var conch = SpawnUtils.SpawnFromTemplate<PickupableItem>(Assets.Load<SceneObject>("Items/Conch"), place, parent: TeleportManager.Instance.CurrentZone.GetTransientSceneRoot());
        world.Run(seconds);
        world.GoTo(to);
        Assert.True(conch && conch.IsActive);
    }

    [Theory]
    [InlineData("Hiking/AtTheGate", "Hiking/OnTheTrail")]
    [InlineData("Square", "Stage/InTheFrontRow")] // places that are built when somebody comes
    [InlineData("Resort", "Square/AtTheFountain")]
    [InlineData("Playground", "Stage/InTheFrontRow")]
    public void WhoQuitsFindsWhatTheyThrewToANeighbour(string from, string to)
    {
        // The first day leaves a saved state of the neighbour, the second throws something there
        // and saves without going, and the third goes to look.
        Resort.Open(from);
        world.GoTo(to);
        var place = TeleportManager.Instance.CurrentZone.Position;
        SavedGame.Save(Slot);
        world.Dispose();

        world = SavedGame.Open(from, Slot, day: 1, seconds: 1f);
        // Only the kind is kept, because the object itself ends with this day's world.
        var kind = SpawnUtils.SpawnFromTemplate<PickupableItem>(Assets.Load<SceneObject>("Items/Conch"), place + (0.5f * Vector3.Up), parent: TeleportManager.Instance.CurrentZone.GetTransientSceneRoot()).WorldItem.Data;
        world.Run(2f);
        SavedGame.Save(Slot);
        world.Dispose();

        world = SavedGame.Open(from, Slot, day: 2, seconds: 1f);
        world.GoTo(to);
        // Searches by kind and nearness, since the loaded conch is another object, and others of
        // its kind may exist elsewhere.
        Assert.Contains(WorldItemTrackingManager.Instance.AllWorldItems, i => i.Data == kind && i.SceneObject.ActiveInHierarchy && Vector3.Distance(i.Transform.Position, place) < 0.5f);
    }

    [Theory]
    [InlineData("Forest/AtTheFire", "Forest/AtTheTargets", 1f)]
    [InlineData("Forest/AtTheTargets", "Forest/InTheCanoe", 1f)]
    [InlineData("Resort", "Square/ToTheBeach", 10f)] // within reach of nobody: it is brought to where one can stand
    public void WhoQuitsFindsWhatTheyThrewToWhereNobodyHasBeen(string from, string to, float seconds)
    {
        Resort.Open(from);
        // Unlike in the test above, nobody visits the target first, so the save has no earlier
        // state of it.
        Throw(to);
        world.Run(seconds);
        SavedGame.Save(Slot);
        world.Dispose();

        world = SavedGame.Open(from, Slot, day: 1, seconds: 1f);
        // Only the number is checked, not the position, because a conch out of reach is brought
        // elsewhere.
        Assert.Single(FindThrown());
    }

    /// <summary>Each place is saved on its own.</summary>
    [Theory]
    [InlineData("Resort", "Stage/InTheFrontRow", "Galley/AtTheGrill")] // built when somebody comes
    [InlineData("Hiking", "Hiking/OnTheTrail", "Hiking/InTheLostWoods")]
    public void WhatWasThrownFarLiesThereOnceForWhoNeverGoesBack(string scene, string from, string to)
    {
        Resort.Open(scene);
        world.GoTo(from);
        // Thrown from a place that is itself saved, so both that place and the target could claim
        // the conch.
        var place = Throw(to);
        world.Run(2f);
        SavedGame.Save(Slot);
        world.Dispose();

        world = SavedGame.Open(scene, Slot, day: 1, seconds: 1f);
        world.GoTo(to);
        var thrown = Assert.Single(FindThrown());
        Assert.True(thrown.IsActive && Vector3.Distance(thrown.Transform.Position, place) < 0.5f);
        // Waking the place it was thrown from must not bring back a second one.
        world.GoTo(from);
        Assert.Single(FindThrown());
        // Destroyed at once, so that the save on the next line no longer has it. On the third day
        // neither place may bring it back.
        EngineObject.DestroyNow(thrown.SceneObject);
        SavedGame.Save(Slot);
        world.Dispose();

        world = SavedGame.Open(scene, Slot, day: 2, seconds: 1f);
        world.GoTo(from);
        world.GoTo(to);
        Assert.Empty(FindThrown());
    }

    /// <summary>The right hand lets go of a thing there.</summary>
    private static Vector3 Throw(string to)
    {
        var kind = Assets.Load<TeleportZoneData>(to);
        // The target may be asleep, hence the search among inactive zones as well.
        var place = World.Current.Scenes.FindAll<TeleportZone>(includeInactive: true).Single(z => z.TeleportZoneData == kind).Position;
        var conch = Assets.Load<PickupableItem>("Items/Conch").Copy();
        // FindThrown goes by this name, also in a world loaded from the save.
        conch.Name = "Thrown";
        var hand = Rig.Hands[1].InteractionHandController;
        // Grabbing and letting go takes the conch through the hand's own handling of a release.
        // Its pose is set only afterwards, so where the hand was doesn't matter.
        hand.GrabGrabbable(conch);
        hand.TryRelease(applyReleaseForces: false, forced: true);
        conch.Rigidbody.SetPose(place + (0.5f * Vector3.Up), Quaternion.Identity);
        // This is the zone's own position, half a metre below where the conch starts to fall, and
        // callers measure from here.
        return place;
    }

    /// <summary>
    /// Inactive ones count too, so a double in a sleeping place can't go unnoticed.
    /// </summary>
    private static IEnumerable<PickupableItem> FindThrown() =>
        World.Current.Scenes.FindAll<PickupableItem>(includeInactive: true).Where(static i => i.Name == "Thrown");

    [Fact]
    public void WhatIsRareDoesNotFollowToOtherScenes()
    {
        Resort.Open("Resort");
        world.TravelTo("Mountain");
        PickupableItem[] mills = [.. World.Current.Scenes.FindAll<PickupableItem>().Where(static i => i.Name is "Cinnamon" or "Vanilla")];
        // Exactly two are expected before the trip; fewer would weaken the loop at the end.
        Assert.Equal(2, mills.Length);
        var before = Array.ConvertAll(mills, static m => m.Transform.Position);
        foreach (string scene in (string[])["Void", "Summit", "Mountain"]) world.TravelTo(scene);
        // Looks at the same objects as before the trip, not at new ones with the same names.
        for (int i = 0; i < mills.Length; i++)
            Assert.True(
                mills[i].IsActive && Vector3.Distance(mills[i].Transform.Position, before[i]) < 0.1f,
                $"{mills[i].Name} went from {before[i]} to {mills[i].Transform.Position}");
    }

    /// <summary>Without one, a saved game washes up elsewhere what lay on the tables there.</summary>
    [Theory]
    [InlineData("Resort")]
    [InlineData("Beach")]
    [InlineData("DiveSite")]
    [InlineData("Forest")]
    [InlineData("Geyser")]
    [InlineData("Mountain")]
    [InlineData("Overlook")]
    [InlineData("Summit")]
    [InlineData("SunkenShip")]
    [InlineData("Void")]
    public void EveryZoneIsWithinAMemory(string scene)
    {
        Resort.Open(scene);
        // Some places are built only when somebody comes. They are completed here, so that their
        // zones and memories can be found.
        foreach (var place in World.Current.Scenes.FindAll<ScenePlace>(includeInactive: true)) place.Near?.BuildRest();
        PlaceMemory[] memories = [.. World.Current.Scenes.FindAll<PlaceMemory>(includeInactive: true)];
        // Tests a point one unit above each zone, and one memory that covers it is enough. Those
        // left over are listed as place and zone, so a failure names them.
        Assert.Empty(World.Current.Scenes.FindAll<TeleportZone>(includeInactive: true)
            .Where(z => !Array.Exists(memories, m => m.Covers(z.Transform.Position + Vector3.Up)))
            .Select(static z => $"{z.GetAbove<ScenePlace>(includeInactive: true)?.Name}/{z.Name}"));
    }
}
