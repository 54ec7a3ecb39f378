using System.Globalization;
using QuillfenVR;
using QuillfenVR.Brain;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

namespace Tidewick.Tests.Guests;

/// <summary>Rules that hold whatever a guest does. With GUEST_FRAMES set, the guest stays that long, and GUEST_DAY frames of it without a restart;
/// GUEST_SEED chooses another one, GUEST_START where the game begins, GUEST_ZONES among which zones of a new place it stays.</summary>
public sealed class RandomGuestTests(Xunit.Abstractions.ITestOutputHelper output)
{
    private const int UsualFrames = 900, UsualDay = 4000, MostFound = 40;
    private const int FramesToWake = 60; // a place, once its guest has arrived
    private const int LongestTalk = 3600; // of a host to nobody
    private const int PiecesOfPuzzle = 6;

    private const float FarFromThere = 0.3f; // metres: it may have rolled a little
    private const float HighestGround = 0.3f, AroundHand = 0.12f;
    private const float LowestSea = -90f; // seen from the peak

    private readonly Dictionary<string, string> found = [];
    private readonly HashSet<string> usual = [], known = []; // what is wrong with items by design; the kinds of all that were seen
    private readonly HashSet<TeleportZone> zones = [];
    private HashSet<PickupableItem> strays = []; // out of reach when the guest last looked
    private int framesUntilNote;
    private readonly Dictionary<string, int> objects = []; // by place
    private RandomPlayer guest;

    public enum Hands { Controllers, Bare, Mouse, Pad }

    private static string Place => MultiSceneController.Instance.CurrentSceneGroup?.Name;

    private static int Setting(string name, int otherwise) =>
        int.TryParse(System.Environment.GetEnvironmentVariable(name), NumberStyles.None, CultureInfo.InvariantCulture, out int n) ? n : otherwise;

    [Theory]
    [InlineData(1, "Resort", Hands.Controllers)]
    [InlineData(2, "DiveSite", Hands.Controllers)]
    [InlineData(3, "Resort", Hands.Mouse)]
    [InlineData(4, "Resort", Hands.Pad)]
    [InlineData(5, "Resort", Hands.Bare)]
    public void AGuestLeavesNothingBroken(int seed, string start, Hands hands)
    {
        seed = Setting("GUEST_SEED", seed);
        int frames = Setting("GUEST_FRAMES", UsualFrames);
        var world = new World();
        Log.OnMessage += Hear;
        try
        {
            SharedRandom.Seed(seed);
            Resort.Open(System.Environment.GetEnvironmentVariable("GUEST_START") ?? start);
            var random = new Random(seed);
            for (int played = 0, days = 0; played < frames; days++)
            {
                zones.Clear(); // each day builds its places anew
                Step(100);
                TakeNote();
                TeleportManager.Instance.OnTeleport += (to, _) => framesUntilNote = to && !zones.Contains(to) ? FramesToWake : framesUntilNote;
                guest = hands is Hands.Mouse or Hands.Pad
                    ? new RandomClicker(seed + days, hasPad: hands == Hands.Pad)
                    : new RandomGuest(seed + days, hasBareHands: hands == Hands.Bare);
                int left = Math.Min(frames - played, Setting("GUEST_DAY", UsualDay));
                while (Time.FrameCount < left && !World.Current.IsQuitting) WalkAbout(random);
                if (!World.Current.IsQuitting) Step(random.Next(400)); // not only once all is done
                played += Time.FrameCount;
                CompareWithSave(ref world);
                output.WriteLine($"{played} frames");
            }
        }
        finally
        {
            Log.OnMessage -= Hear;
            world.Dispose();
            SaveLoadHelper.DeleteSaveState(3);
        }
        Assert.True(found.Count == 0, string.Join("\n\n", found.Values.Take(MostFound)));
    }

    private void WalkAbout(Random random)
    {
        Step(random.Next(60, 600));
        for (int i = 0; i < 50 && !guest.Travel(far: random.Next(4) != 0); i++) Step(10);
        Step(random.Next(400)); // still busy on the way
        Rest();
        if (!World.Current.IsQuitting) Look(); // the guest may have pressed the button for that
        guest.IsResting = false;
    }

    private void Step(int frames)
    {
        for (int i = 0; i < frames; i++)
        {
            World.Current.Step(TestWorld.Frame);
            if ((framesUntilNote > 0 && --framesUntilNote == 0) || (Place is { } place && !objects.ContainsKey(place))) TakeNote();
        }
    }

    /// <summary>Lets everything that was begun come to its end.</summary>
    private void Rest()
    {
        guest.IsResting = true;
        for (int i = 0, arrived = 0; i < 1500 && arrived < 60 && !World.Current.IsQuitting; i++)
        {
            Step(1);
            arrived = Resort.IsOpen && !TeleportManager.Instance.IsTeleporting ? arrived + 1 : 0;
        }
        Step(200);
    }

    /// <summary>Some things are meant to hang in the air, or not to be taken: those that do when the guest first comes near.</summary>
    private void TakeNote()
    {
        if (TeleportManager.Instance.CurrentZone.Alive is { } zone) zones.Add(zone); // not where the guest has only passed through
        objects[Place] = CountObjects(); // it grows when the guest comes to a part for the first time
        var items = World.Current.Scenes.FindAll<PickupableItem>().Where(static i => i.WorldItem != null).ToArray();
        foreach (var item in items)
            if (!known.Contains(KindOf(item))) usual.Add(KindOf(item) + WhatIsWrongWith(item));
        known.UnionWith(items.Select(KindOf));
    }

    /// <summary>What hangs in a rack is another kind than the same thing on a table.</summary>
    private static string KindOf(PickupableItem item) =>
        (item.WorldItem.Data is { } kind ? kind.Name : item.Name) + (item.Transform.Parent is { Name: not ("TransientRoot" or "Near") } rack ? $" in {rack.Name} " : "");

    private static int CountObjects() => World.Current.Scenes.Active.Roots.Sum(static r => r.AllBelow<Transform>(includeInactive: true).Length);

    /// <summary>A climber hangs on, a skier keeps the poles, and a tool is kept until it is put away.</summary>
    private static bool StaysInHand(GrabbableItem held) =>
        held is PositionalGrabbableController or PickupableTool || held.Get<IHoldsOn>() is not null || held.Get<ISteersInPairs>() is not null
            || held.TryGet(out Dumbbell _); // for as long as the class, and until the next click

    private void Look()
    {
        for (int i = 0; i < 400 && !Resort.IsOpen && !World.Current.IsQuitting; i++) Step(1); // a button may have led on at the last moment
        if (World.Current.IsQuitting) return; // or home

        if (!Resort.IsOpen || !Rig.HMDCamera.Enabled) Report($"the view is dark: {Rig.ScreenFader.CurrentAlpha}");
        for (int i = 0; i < 900 && Time.Scale != 1f; i++) Step(1); // a sleepy globe was shaken
        if (Time.Scale != 1f) Report($"time runs at {Time.Scale}");
        if (TeleportManager.Instance.CurrentZone.Alive is not { } zone || !zone.SceneObject.ActiveInHierarchy) Report("the guest stands nowhere");
        if (Rig.Hands.Any(IsBusy)) Step(420); // it has yet to put down what the other one left it
        foreach (var hand in Rig.Hands)
            if (IsBusy(hand)) Report($"the {hand.Handedness} hand is off, or doesn't let go of {hand.InteractionHandController.CurrGrabbedItem}");
        var hosts = World.Current.Scenes.FindAll<BotInventoryController>();
        if (Array.Exists(hosts, IsTaking)) Step(120); // that takes half a second
        foreach (var host in hosts)
            if (host && IsTaking(host)) Report($"{host.Transform.Parent?.Name} takes something for ever");
        var talking = Array.FindAll(World.Current.Scenes.FindAll<Bot>(), IsBusyWithGuest);
        for (int i = 0; i < LongestTalk && Array.Exists(talking, IsBusyWithGuest); i++) Step(1);
        foreach (var host in talking)
            if (IsBusyWithGuest(host)) Report($"{host.Name} hears no guest any more");
        string[] hanging = [.. HangingBrains.Find()];
        if (hanging.Length > 0) Step(600); // what it waits for may be on its way: cannons fire one after the other
        foreach (string brain in hanging.Intersect(HangingBrains.Find())) Report(brain);
        if (CountObjects() is var count && count > (objects[Place] * 1.5f) + 300)
            Report($"{Place} grows without end", $"from {objects[Place]} objects to {count}");
        PickupableItem[] odd = [.. World.Current.Scenes.FindAll<PickupableItem>().Where(IsOdd)];
        if (odd.Length > 0) Step(300); // a host may just be giving it back
        foreach (var item in odd)
            if (item && IsOdd(item))
                Report(
                    $"{item.Name} is{WhatIsWrongWith(item)}",
                    $"at {item.Transform.Position} under {item.Transform.Parent?.Name}, near {NearestHost(hosts, item.Transform.Position)}");
        strays = [.. World.Current.Scenes.FindAll<PickupableItem>().Where(IsOutOfReach)];

        static bool IsBusy(HandController hand) => hand.InteractionHandController is { } i
            && ((!i.IsInteractionActive && !IsATool(i)) || i.IsPausedState || (i.CurrGrabbedItem.Alive is { } held && !StaysInHand(held)));
        static bool IsBusyWithGuest(Bot host) => host && host.IsActive && host.CurrentInteractionState == Bot.InteractionStates.OccupiedByInteraction;
        static bool IsTaking(BotInventoryController host) => host.CallbackState == BrainCallback_BotInventoryState.States.TweeningItems;

        // The next journey brings it back, if there are few of its kind.
        bool IsOnItsWayBack(PickupableItem item) =>
            IsOutOfReach(item)
                && (!strays.Contains(item)
                || WorldItemTrackingManager.Instance.GetCurrentNumberOfItems(item.WorldItem.Data, includeDisabled: true) > 3
                || item.TryGet<ItemRetrievalSettings>(out _));

        // What has a home sits there, flies about, or has fled; and some things hang wherever they are let go.
        bool IsOdd(PickupableItem item)
        {
            if (item.SceneObject.IsDoomed
                || item.IsCurrInHand
                || item.WorldItem == null
                || AttachItem.IsItemAttachedToParent(item.WorldItem)
                || item.Transform.Parent?.GetAbove<WorldItem>(includeInactive: true) != null)
            {
                return false;
            }

            if (item.Get<HandTool>() is { CurrentUser: not null }) return false; // worn
            if (item.TryGet<HoverOnRelease>(out _)
                || item.TryGet<ChangeKinematicWhenGrabbed>(out _)
                || (Rig.IsUsingHandTracking && item.TryGet<SlingshotController>(out _)) // let go of, it waits in the air to be loaded
                || item.TryGet<MemoryTrophy>(out _)
                || item.TryGet<CameraTool>(out _)
                || item.TryGet<SpectatorMonitorController>(out _)
                || item.TryGet<SpectatorDroneController>(out _))
            {
                return false;
            }

            if (item.Get<CritterController>() is { HasHome: true } || item.Get<KiteController>() is { IsFlying: true }) return false;

            var at = item.Transform.Position;
            bool isOffered = Array.Exists(hosts, h => h.IsHoldingOut(item.WorldItem)), sitsForPortrait = at.y is > 900f and < 1100f;
            bool isGoing = item.TryGet<DestroyOnRelease>(out _), isPrize = item.Transform.Parent?.Name == "Locked" || item.TryGet<FixedJoint>(out _); // in a case, or in stone
            if (item.Transform.Parent?.Get<ContentsMover>() is not null) return false; // on a door that stands open for who points at it
            bool isCarried = item.Transform.Parent?.Get<BotInventoryFlyoutItem>() is not null; // by what a host sent to the guest: it hovers there until somebody takes it
            // Made where it stands, or first in a row, it stays there until somebody takes it.
            bool isOnShow = item.TryGet<WaffleItem>(out _) || item.TryGet<IceBlockWithItem>(out _) || item.Transform.Parent?.Get<AutoStockingItemRespawner>() is not null;
            // under its lid
            bool isInJar = Array.Exists(
                World.Current.Scenes.FindAll<CappedContainer>(),
                j => Array.Exists(j.AllBelow<AttachPoint>(), static p => p.HasChildren)
                    && j.Get<PhysicsItem>().LocalBounds.Contains(j.Transform.ToLocalPoint(at)));
            return !isInJar
                && !isOffered
                && !isCarried
                && !sitsForPortrait
                && !isGoing
                && !isPrize
                && !isOnShow
                && !IsOnItsWayBack(item)
                && WhatIsWrongWith(item) is { Length: > 0 } wrong
                && !usual.Contains(KindOf(item) + wrong);
        }
    }

    /// <summary>A tool may have taken the hand's place.</summary>
    private static bool IsATool(InteractionHandController hand) =>
        World.Current.Scenes.FindAll<HandTool>().Any(t => t.CurrentUser && t.CurrentUser.InteractionHandController == hand);

    private static string NearestHost(BotInventoryController[] hosts, Vector3 at) =>
        hosts.MinBy(h => Vector3.Distance(h.Transform.Position, at)) is { } host
            ? $"{host.Transform.Parent?.Name} ({host.CallbackState}, hands it over at {host.HandOverLocation})"
            : "nobody";

    private static string WhatIsWrongWith(PickupableItem item)
    {
        string wrong = "";
        if (item.Rigidbody == null) wrong += " without a body";
        else if (item.Rigidbody.IsKinematic) wrong += " stuck in the air";
        else if (!item.Rigidbody.UseGravity
            && !item.PhysicsItem.IsWeightless
            && item.Get<KiteController>() is not { IsFlying: true }
            && item.WorldItem.GetPropertyItem<BuoyancyBodyController>() is not { IsAnyPercentageUnderwater: true })
        {
            wrong += " weightless";
        }
        if (!item.Enabled) wrong += " not to be grabbed";
        if (MathF.Abs(item.Transform.WorldScale.x) < 0.1f) wrong += " shrunken";
        if (!item.AllBelow<Renderer>().Any(static r => r.IsActive)) wrong += " hidden";
        if (IsOutOfReach(item)) wrong += " out of reach";
        return wrong;
    }

    private static bool IsOutOfReach(PickupableItem item) => !(item.Transform.Position.Length < 150f) || item.Transform.Position.y < LowestSea;

    /// <summary>The next start of the program finds the same things.</summary>
    private void CompareWithSave(ref World world)
    {
        string place = Place;
        var zone = TeleportManager.Instance.CurrentZoneData;
        ContinueSavedGame.Choose(3); // the guest may have taken another pass at the museum
        if (world.IsQuitting) SaveStateManager.Instance.SaveFullSaveState(allowAsync: false); // the guest has found the button for that
        else world.Quit();
        int sandwiches = Things(9f).GetValueOrDefault("Sandwich");
        // Nobody takes another thing, and no host puts one on, of which the save knows nothing.
        guest.Leave();
        BrainManager.Instance.CancelAllExecution();
        Step(5); // for the save, cupboards show what is in them
        var (before, anywhere) = (Things(9f), Things(float.PositiveInfinity));
        before["Sandwich"] = sandwiches; // a slice that was just put onto another is one only now
        // They may be gone by the time we look: melted, flown past, or eaten by a host.
        WorldItem[] held = [.. World.Current.Scenes.FindAll<BotInventoryController>().SelectMany(static h => h.GetCurrentContentsItems())];
        var fleeting = World.Current.Scenes.FindAll<PickupableItem>()
            .Where(i => i.WorldItem != null && i.WorldItem.Data != null
                && (i.TryGet<MeltableItem>(out _) || i.Rigidbody is { Velocity.Length: > 3f } || Array.Exists(held, h => i.Transform.IsBelow(h.Transform))))
            .Select(static i => i.WorldItem.Data.Name).ToHashSet();
        var aroundBefore = World.Current.Scenes.FindAll<PickupableItem>(includeInactive: true).Where(static i => i.WorldItem != null && i.WorldItem.Data != null)
            .Select(static i => i.WorldItem.Data.Name).Distinct().ToDictionary(static n => n, CountAround);
        var placesBefore = World.Current.Scenes.FindAll<PickupableItem>()
            .Where(static i => i.WorldItem != null && i.WorldItem.Data != null)
            .Select(static i => i.WorldItem.Data.Name)
            .Distinct()
            .ToDictionary(static n => n, PlacesOf);
        foreach (var turning in World.Current.Scenes.FindAll<IBecomesAnother>()) // the place had woken a moment ago
            if (SpawnUtils.GetComponentOnBaseTemplate<WorldItem>(turning.Becomes) is { Data.Name: var kind })
                aroundBefore[kind] = aroundBefore.GetValueOrDefault(kind) + 1;
        var lying = FindLying();
        var origins = World.Current.Scenes.FindAll<WorldItem>(includeInactive: true).Select(Origin.Of).ToHashSet();
        SaveStateManager.Instance.SetSaveStateIndex(-1);
        world.Dispose();

        world = new World();
        ContinueSavedGame.Slot = 3;
        Resort.Open(place);
        TeleportManager.Instance.Teleport(zone, instant: true);
        Step(300); // where tools are chosen, they come up now, and short piles grow
        var (after, kept) = (Things(9f), Things(float.PositiveInfinity));
        SaveStateManager.Instance.SetSaveStateIndex(-1);
        if (place == Scenes.TRAVEL_MUSEUM || Place != place) return; // there nothing is kept; or the guest had quit on the way elsewhere, and went on

        var there = World.Current.Scenes.FindAll<PickupableItem>(includeInactive: true)
            .Where(static i => i.WorldItem != null && i.WorldItem.Data != null)
            .ToLookup(static i => i.WorldItem.Data.Name, PlaceOf);
        foreach (var (name, at) in lying)
            if (there.Contains(name) && there[name].All(p => Vector3.Distance(p, at) > FarFromThere && !(IsOnGround(at) && IsBelowSpotForLost(p))))
                Report($"{place}: {name} lies elsewhere the next day", $"it lay at {at}: {PlacesOf(name)}");

        foreach (string name in before.Keys.Union(after.Keys))
        {
            // Slices in a heap may have become a sandwich. What had got away is washed up again, a hat goes
            // about on its wearer, and some places replace what was carried off.
            int least = before.GetValueOrDefault(name), now = after.GetValueOrDefault(name);
            int most = Math.Max(anywhere.GetValueOrDefault(name), aroundBefore.GetValueOrDefault(name)) + ReplacedOnes(name) + ReturnedOnes(name, origins);
            if (name == "PuzzlePiece") most = Math.Max(most, PiecesOfPuzzle); // the mill makes up those that were lost, or still to come out
            if ((kept.GetValueOrDefault(name) < least && CountAround(name) < aroundBefore.GetValueOrDefault(name) && !fleeting.Contains(name))
                || (now > most && name != "Sandwich"))
            {
                Report($"{place} was saved with {least} {name}, and came back with {now}", $"{placesBefore.GetValueOrDefault(name)} -> {PlacesOf(name)}");
            }
        }
    }

    /// <summary>What lies still or hangs in the guest's reach, and where. What stocks itself may put its things elsewhere, hosts go about,
    /// puppets dance, a fish that lies still is about to swim or hop on, what rolled out of every place is brought back, and an open book
    /// comes back shut, also where only its cover lay on a shelf.</summary>
    private static (string Kind, Vector3 Place)[] FindLying() =>
    [
        .. World.Current.Scenes.FindAll<PickupableItem>()
            .Where(static i => i.WorldItem != null
                && i.WorldItem.Data != null
                && i.SceneObject.Scene == World.Current.Scenes.Active
                && ((i.Rigidbody is { IsAsleep: true, IsKinematic: false } && !i.TryGet<FishController>(out _))
                    || (AttachItem.IsItemAttachedToParent(i.WorldItem) && !IsOnOffer(i) && !IsFalling(i)))
                && !ComesAnew(i)
                && i.Get<BookController>() is not { Openness: > 0f }
                && i.GetAbove<IStocksItself>() is null
                && i.GetAbove<Bot>() is null
                && i.GetAbove<FakeBot>() is null
                && !IsAtHand(i)
                && ItemRetrievalManager.Instance.FindPlayspaceLeft(i) is null
                && Vector3.Distance(i.Transform.Position, Rig.Head.Transform.Position) < 3f)
            .Select(static i => (i.WorldItem.Data.Name, i.Transform.Position)),
    ];

    /// <summary>It may lean on that, which the next day is elsewhere.</summary>
    private static bool IsAtHand(PickupableItem item) =>
        Rig.Hands.Any(h => item.PhysicsItem.AllColliders.Any(c => c.Bounds.DistanceSquared(h.Transform.Position) < AroundHand * AroundHand));

    private static bool IsOnGround(Vector3 place) => place.y < Rig.Origin.Position.y + HighestGround;

    /// <summary>What fell out of sight comes there, as its place wakes.</summary>
    private static bool IsBelowSpotForLost(Vector3 place) =>
        World.Current.Scenes.FindAll<ItemRetrievalSpotDefinition>().Any(s => MathUtils.SetY(s.Transform.Position - place, 0f).Length < FarFromThere);

    /// <summary>With what it hangs on, which may have been let go at the last moment.</summary>
    private static bool IsFalling(PickupableItem item) => item.GetAbove<Body>() is { IsAsleep: false, IsKinematic: false };

    /// <summary>What was eaten, broken or lost lies there again, each once.</summary>
    private static int ReturnedOnes(string kind, HashSet<string> before) => World.Current.Scenes.FindAll<WorldItem>(includeInactive: true)
        .Where(i => i.Data != null && i.Data.Name == kind).Select(Origin.Of).Distinct().Count(o => !before.Contains(o));

    /// <summary>Homes, cupboards, flower boxes and heads get one anew when they are found empty, and so do hosts when their play begins.</summary>
    private static int ReplacedOnes(string kind)
    {
        var scenes = World.Current.Scenes;
        return scenes.FindAll<ItemHomePoint>().Count(h => h.WorldItemDataToMonitor?.Name == kind)
            + scenes.FindAll<BaseTemplateSpawner>().Count(s => IsOfKind(s.LastSpawnedObject) || IsOfKind(s.Template))
            + scenes.FindAll<AttachPoint>().Count(p => p.ChildPrefabs.Exists(IsOfKind))
            + scenes.FindAll<BotInventoryController>().SelectMany(static h => h.GetCurrentContentsItems()).Count(i => i.Data?.Name == kind && Origin.Of(i) is null);

        bool IsOfKind(SceneObject thing) => SpawnUtils.GetComponentOnBaseTemplate<WorldItem>(thing) is { } item && item.Data != null && item.Data.Name == kind;
    }

    /// <summary>Counts what waits behind a curtain for its act, what a host got back onto his own head, and what is in the backpack, too.</summary>
    private static int CountAround(string kind) => World.Current.Scenes.FindAll<PickupableItem>(includeInactive: true)
        .Count(i =>
            i.WorldItem != null
                && i.WorldItem.Data != null
                && i.WorldItem.Data.Name == kind
                && (i.SceneObject.Scene.BuildIndex < 0 || Vector3.Distance(PlaceOf(i), Rig.Head.Transform.Position) < 9f));

    /// <summary>Lies on a tray that never runs out, as it came.</summary>
    private static bool IsOnOffer(PickupableItem item) =>
        item.WorldItem.GetPropertyItem<AttachItem>() is { ParentPoint: { SerializeChildAttachments: false } tray }
            && tray.ChildPrefabs.Exists(p => SpawnUtils.GetComponentOnBaseTemplate<WorldItem>(p) is { } kind && kind.Data == item.WorldItem.Data);

    private static string PlacesOf(string kind) => string.Join(", ", World.Current.Scenes.FindAll<PickupableItem>(includeInactive: true)
        .Where(i => i.WorldItem != null && i.WorldItem.Data != null && i.WorldItem.Data.Name == kind)
        .Select(static i => $"{i.Transform.Position} in {i.Transform.Parent?.Name} of {i.SceneObject.Scene?.Name}{(i.SceneObject.ActiveInHierarchy ? "" : " (aside)")}"));

    /// <summary>Places farther away may never have been awake.</summary>
    private static Dictionary<string, int> Things(float within) => World.Current.Scenes.FindAll<PickupableItem>()
        .Where(i => !i.SceneObject.IsDoomed && i.WorldItem != null && i.WorldItem.Data != null && i.SceneObject.Scene == World.Current.Scenes.Active
            && !ComesAnew(i) && !IsOnOffer(i) && Vector3.Distance(PlaceOf(i), Rig.Head.Transform.Position) < within)
        .GroupBy(static i => i.WorldItem.Data.Name).ToDictionary(static g => g.Key, static g => g.Count());

    /// <summary>The camera may be back on its stand or in the backpack, with its lens, and what flies about may be anywhere; games lay out their own;
    /// what belongs to a post hangs there; rows, crates and the sea's buckets are filled again, shards are soon gone, an
    /// act of the stage ends, and a new net stands where one was taken.</summary>
    private static bool ComesAnew(PickupableItem item) =>
        item.Transform.Parent?.GetAbove<BugNetController>() is not null
            || item.Get<IBecomesAnother>() is not null // the next day it has
            || item.TryGet<MemoryTrophy>(out _)
            || item.GetAbove<CameraTool>() is not null
            || item.TryGet<SpecialTransitionController>(out _)
            || item.TryGet<CritterController>(out _)
            || item.TryGet<RiverStock>(out _)
            || item.Get<ILaidOutAnew>() is not null
            || item.TryGet<PersistentItem>(out _)
        || item.GetAbove<AutoStockingItemRespawner>() != null
            || item.GetAbove<FruitStandBoxController>() != null
            || item.GetAbove<LiftBucket>() != null
            || item.GetAbove<DestroyAfterTime>() != null
            || item.GetAbove<TheaterTrackPayload>() != null;

    /// <summary>A shut cupboard keeps what is in it high above.</summary>
    private static Vector3 PlaceOf(PickupableItem item) =>
        item.Transform.Position is { y: > 900f } high ? high + (Vector3.Down * 1000f) : item.Transform.Position;

    private void Hear(LogLevel level, string message, string stack, object about)
    {
        if (level == LogLevel.Error && message != "no active watch found!")
            Report(
                message,
                PathOf(about as Component ?? (about as SceneObject)?.Transform)
                    + string.Join(
                        '\n', (stack.Length > 0 ? stack : System.Environment.StackTrace).Split('\n').Where(static l => l.Contains(":line")).Take(8)));
    }

    private static string PathOf(Component thing)
    {
        string path = "";
        for (var at = thing ? thing.Transform : null; at != null; at = at.Parent) path = $"/{at.Name}{path}";
        return path;
    }

    private void Report(string what, string more = "") =>
        found.TryAdd(what, $"{what} (frame {Time.FrameCount}, {Place}) {more}\n  {(guest is null ? "" : string.Join(" | ", guest.Diary))}");
}
