/*
 * Follows things that are thrown, carried, frozen, destroyed or supplied without end, and checks
 * what the retrieval manager and the home points make of them. The constructor opens the resort
 * and subscribes to the manager; its handlers write short texts to a shared list, which some tests
 * compare and others ignore. The rest look at positions, parents, counts or the manager's states.
 * Many checks depend on how long the world has run, so times and distances belong together.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;
using static QuillfenVR.TrackedRetrievableItem;

namespace Tidewick.Tests.Retrieval;

/// <summary>What becomes of things that leave the player's reach on the terrace.</summary>
public sealed class RetrievalTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly List<string> events = [];

    public RetrievalTests()
    {
        Resort.Open("Resort");
        // The steps come before the handlers are added, so what the manager reports while the
        // place settles is not in the list.
        world.Step(30);
        var manager = ItemRetrievalManager.Instance;
        manager.OnItemBecameDropped += t => events.Add($"{t.Item.Name} dropped");
        manager.OnItemEnteredPlayspace += (item, playspace) => Note(item, "entered", playspace);
        manager.OnItemExitedPlayspace += (item, playspace) => Note(item, "left", playspace);
    }

    /// <summary>Other zones reach over the same table.</summary>
    private void Note(WorldItem item, string what, ItemRetrievalPlayspace playspace)
    {
        // Without this choice the overlapping zones would add their own entries, and the exact
        // lists in the tests would not match.
        if (playspace.AssociatedTeleportZone.Name is "AtTheTable" or "AtTheRailing" or "BesideThePalm")
            events.Add($"{item.Name} {what} {playspace.AssociatedTeleportZone.Name}");
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void WhatFallsOffTheTerraceComesBack()
    {
        var lemon = Find<PickupableItem>("Lemon");
        lemon.Rigidbody.Position = new Vector3(-1f, 1.6f, 2.5f);
        // At 4 forward the lemon flies over the edge. The check after one second makes sure that
        // it really fell, or the events would prove nothing.
        lemon.Rigidbody.Velocity = new Vector3(0f, 1f, 4f);
        world.Run(1f);
        Assert.True(lemon.Transform.Position.y < 0f, $"{lemon.Transform.Position} {string.Join(", ", events)}");
        world.Run(10f); // first it floats for a while
        // The order counts: it is dropped, then leaves the playspace, and enters it again when it
        // is brought back.
        Assert.Equal(["Lemon dropped", "Lemon left AtTheRailing", "Lemon entered AtTheRailing"], events);
        Assert.True(lemon.Transform.Position is { y: > 0.6f and < 0.9f }, $"The lemon is at {lemon.Transform.Position}");
    }

    [Fact]
    public void AHeldThingGoesAlongToTheNextPlace()
    {
        var (mug, teleports) = (Find<PickupableItem>("Mug"), TeleportManager.Instance);
        var hand = Rig.Hands[1].InteractionHandController;
        var place = teleports.RegisteredNetworks.SelectMany(static n => n.Zones).Single(static z => z.Name == "BesideThePalm");
        // Brought to the hand before the grab. What the move and the grab raise is cleared below,
        // so that only the teleport is judged.
        mug.Transform.Position = hand.Transform.Position;
        hand.GrabGrabbable(mug);
        events.Clear();
        teleports.Teleport(place.TeleportZoneData, instant: true);
        world.Step(5);
        // Sorted by name, so the order in which the events come is left open.
        Assert.Equal(["Mug dropped", "Mug entered BesideThePalm", "Mug left AtTheTable"], events.Order());
        // A drop is reported on the way, but it must not last: after five steps no mug may be in
        // that state.
        Assert.False(ItemRetrievalManager.DoesAnyInstanceOfItemDataMatchState(null, mug.WorldItem.Data, PositionStates.Dropped));
        Assert.Contains(mug, ItemRetrievalManager.Instance.GetPlayspaceByTeleportZone(place).ItemsInPlayspace);
    }

    [Fact]
    public void WhatLiesInAHeldBowlStaysInItOnTheWay()
    {
        var bowl = Find<PickupableItem>("Bowl");
        var fruit = bowl.PhysicsItem.FindLoad().First().PickupableItem;
        HostedContentsMover.TakeUp(bowl.WorldItem);
        bowl.Transform.SetParent(null); // it belongs to no place yet
        // Entering a playspace could give the fruit to that place. As part of the bowl's load it
        // has to stay the bowl's child.
        ItemRetrievalManager.Instance.GetPlayspaceByTeleportZone(TeleportManager.Instance.CurrentZone).ForceItemEnter(fruit);
        Assert.Equal(bowl.Transform, fruit.Transform.Parent);
    }

    [Fact]
    public void AToolOnTheHandStaysThereWhenItReachesIntoAPlaceThatSleeps()
    {
        // The guest goes there only to get hold of the playspace by way of CurrentZone, and then
        // leaves it to sleep.
        world.GoTo("GuestRoom/AtMyMirror");
        var asleep = ItemRetrievalManager.Instance.GetPlayspaceByTeleportZone(TeleportManager.Instance.CurrentZone);
        world.GoTo("Resort/AtTheTable");
        var hand = Rig.Hands[1].InteractionHandController;
        var glove = Assets.Load<PickupableItem>("Photos/BoomerangGlove").Copy(hand.Transform.Position, Quaternion.Identity);
        hand.GrabGrabbable(glove);
        world.Run(0.2f);
        // Only the glove is moved over, while the hand stays at the table. Entering a sleeping
        // place must not switch off what is held.
        glove.Transform.Position = asleep.AssociatedTeleportZone.Position + Vector3.Up;
        asleep.ForceItemEnter(glove);
        Assert.True(glove.SceneObject.ActiveInHierarchy);
    }

    [Fact]
    public void AHomeMakesANewItemWhenTheLastOneIsGone()
    {
        var banana = Find<PickupableItem>("Banana");
        var home = new SceneObject("Home", null, banana.Transform.Position + Vector3.Up);
        // Switched off while it is being built, so that the home point starts only when its
        // checker, its data and its replacement are set.
        home.SetActive(false);
        var point = home.Add<ItemHomePoint>();
        point.SetClearAreaChecker(home.Add<ClearAreaChecker>());
        point.SetWorldItemDataToMonitor(banana.WorldItem.Data);
        point.SetPrefabToSpawnAsReplacement([Assets.Load<SceneObject>("Items/Banana")]);
        home.SetActive(true);
        world.Run(0.5f);
        // While the first banana is there, half a second must not bring a second.
        Assert.Equal(1, Count("Banana"));

        EngineObject.DestroyNow(banana.SceneObject);
        // Nothing yet after 0.13 seconds, but one after 0.18: the replacement has to come between
        // the two. Changing the home's delay or its rate of checking can break this.
        world.Run(0.13f);
        Assert.Equal(0, Count("Banana"));
        world.Run(0.05f);
        Assert.Equal(1, Count("Banana"));
    }

    /// <summary>
    /// The last two numbers are the speed to the right and ahead with which the thing is thrown
    /// from 1.7 above the zone.
    /// </summary>
    [Theory] // also where another place is nearer to where it fell
    [InlineData("Studio/AtTheEasel", "PaintBrush", -5f, 0f)]
    [InlineData("Lounge/AtTheDecks", "SurfDisc", 0f, 8f)]
    [InlineData("Sports/AtTheBasket", "Basketball", 0f, 8f)] // one of several
    [InlineData("Sports/AtThePool", "Netball", 0f, 8f)] // another place makes new ones
    [InlineData("Market/AtTheScales", "Starfish", 0f, 8f)] // from between counters
    [InlineData("Galley/AtTheGrill", "SyrupBottle", 0f, 8f)]
    public void WhatAGuestWouldMissIsBackAfterAWalk(string place, string name, float right, float ahead)
    {
        TeleportManager.Instance.Teleport(Assets.Load<TeleportZoneData>(place), instant: true);
        world.Run(1f);
        var middle = TeleportManager.Instance.CurrentZone.Position;
        // Where there are several of a kind, the one nearest to the zone is taken. Items without
        // data are passed over.
        var thing = World.Current.Scenes.FindAll<PickupableItem>().Where(i => i.WorldItem.Data?.Name == name).MinBy(i => Vector3.Distance(middle, i.Transform.Position));
        if (thing.TryGet(out ComesBack own)) EngineObject.DestroyNow(own); // it would be back before the walk
        // Taken up and let go first, so that it is a thing the guest handled before it flies.
        TrackedPlayer.Hold(thing);
        thing.LeaveHand();
        (thing.Rigidbody.Position, thing.Rigidbody.Velocity) = (middle + new Vector3(0f, 1.7f, 0f), new Vector3(right, 2f, ahead));
        world.Run(12f);
        // It must still be more than 3.5 away after twelve seconds; otherwise the check below
        // could pass without its having been fetched.
        Assert.True(Vector3.Distance(middle, thing.Transform.Position) > 3.5f, $"{thing.Transform.Position - middle}");
        TeleportManager.Instance.Teleport(Assets.Load<TeleportZoneData>("Resort/AtTheRailing"), instant: true);
        world.Run(0.2f);
        // Measured from the old zone while the guest is at the railing, so it must be back before
        // the guest is.
        Assert.InRange(Vector3.Distance(middle, thing.Transform.Position), 0f, 1.5f);
    }

    [Fact]
    public void OfWhatIsSuppliedWithoutEndOnlySoMuchLiesAbout()
    {
        int before = Count("Lemon");
        var lemon = Assets.Load<SceneObject>("Items/Lemon");
        // The supplier is what makes lemons a thing without end to the manager. It has to be
        // registered before the eight are spawned.
        ItemRetrievalManager.Instance.RegisterContinuousItemSupplier(new Tree(lemon.Get<WorldItem>().Data));
        PickupableItem[] lost = [.. Enumerable.Range(0, 8).Select(i => SpawnUtils.SpawnFromTemplateWithCreator(lemon, null, new Vector3(40f, 0f, i)).Get<PickupableItem>())];
        world.RunUntil(() => lost[1] == null, seconds: 60f); // the first to go
        // Held once the second lemon is gone. The first is as old as any, and being held is what
        // keeps it.
        TrackedPlayer.Hold(lost[0]); // so it is spared
        world.Run(4f);
        // Two of the eight go, the second and the third, and the held one counts among the six
        // that stay. Hence also before + 6 below.
        Assert.Equal([true, false, false, true, true, true, true, true], lost.Select(static l => l != null));
        Assert.Equal(before + 6, Count("Lemon"));
        // The spared one must also be at full size, not left part of the way to vanishing.
        Assert.Equal(1f, lost[0].Transform.LocalScale.x);
    }

    [Fact]
    public void WhatThawsOutOfReachIsMissed()
    {
        world.TravelTo("Beach");
        var middle = World.Current.Scenes.FindAll<TeleportZone>().Single(static z => z.Name == "AtTheWater").Position + Vector3.Up;
        var plate = SpawnUtils.SpawnFromTemplateWithCreator(Assets.Load<SceneObject>("Items/Plate"), null, middle).Get<PickupableItem>();
        var block = SpawnUtils.SpawnFromTemplate<IceBlockWithItem>(Assets.Load<SceneObject>("Items/IceBlockWithItem"), middle);
        block.Encase(plate.WorldItem);
        world.Step(2);
        // Carried far from the zone while the plate is still inside. As long as it is encased it
        // must not count as dropped.
        block.Get<Body>().Position += new Vector3(-20f, 2f, 20f);
        world.Step(2);
        Assert.False(IsDropped());
        // No step of the world follows, so the plate must be freed and marked as dropped within
        // this call.
        block.Get<MeltableItem>().Melt(immediate: true);
        Assert.True(IsDropped());

        bool IsDropped() => ItemRetrievalManager.DoesAnyInstanceOfItemDataMatchState(null, plate.WorldItem.Data, PositionStates.Dropped);
    }

    [Fact]
    public void WhatSleepsWithItsPlaceIsNotMissed()
    {
        world.TravelTo("Mountain");
        world.GoTo("Mountain/AtTheSnowBar");
        // Only what the journey to the next scene raises is to be judged.
        events.Clear();
        world.TravelTo("Summit");
        Assert.DoesNotContain("Cinnamon dropped", events);
    }

    /// <summary>
    /// Compares whole names, so Lemonade is no Lemon.
    /// </summary>
    private static int Count(string name) => World.Current.Scenes.FindAll<PickupableItem>().Count(i => i.Name == name);

    /// <summary>
    /// The least a supplier can be: one set with a single kind of item that never changes. The
    /// interface demands both events, but as nothing raises them their accessors keep no handlers.
    /// </summary>
    private sealed class Tree(WorldItemData fruit) : IContinuousItemSupplier
    {
        private readonly ContinuouslySuppliedItemSetDefinition[] sets = [new(fruit, cleanupWithChildren: false, cleanupWithParent: false)];

        event Action<IContinuousItemSupplier> IContinuousItemSupplier.OnSuppliedItemsWillChange { add { } remove { } }
        event Action<IContinuousItemSupplier> IContinuousItemSupplier.OnSuppliedItemsFinishedChanging { add { } remove { } }

        public ContinuouslySuppliedItemSetDefinition[] GetSuppliedItems() => sets;
    }

    [Fact]
    public void WhatLiesOutOfReachAtTheWaterHopsCloser()
    {
        world.TravelTo("Beach");
        var place = Assets.Load<TeleportZoneData>("Beach/AtTheWater");
        var zone = World.Current.Scenes.FindAll<TeleportZone>().Single(z => z.TeleportZoneData == place).Position;
        // Dropped 1.95 to the side of the zone. The range checked below makes sure that it came to
        // rest near there, at the margin of reach.
        var plate = SpawnUtils.SpawnFromTemplate<PickupableItem>(Assets.Load<SceneObject>("Items/Plate"), zone + new Vector3(-1.95f, 0.5f, 0f));
        world.Run(1.5f);
        float before = MathUtils.SetY(plate.Transform.Position - zone, 0f).Length;
        Assert.InRange(before, 1.8f, 2.3f);
        TeleportManager.Instance.Teleport(place, instant: true);
        world.Run(1.5f);
        // It has to come at least 0.25 closer: from 2.0 away to 1.75 or less.
        Assert.InRange(MathUtils.SetY(plate.Transform.Position - zone, 0f).Length, 0f, before - 0.25f);
    }
}
