using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;
using EjectTypes = EjectionMethodInfo.EjectTypes;

// Gives things back: pushes, throws, carries or offers them.
public partial class BotInventoryController
{
    /// <summary>Newtons of a push.</summary>
    public const float EJECT_FORCE = 200f;

    private const float WindUpSeconds = 0.1f, PushSeconds = 0.6f, ThrowThroughSeconds = 0.3f, PushPerMetre = 0.85f, NoisyLift = 1.2f, CarrySpeed = 1f;
    private const float TiltOfFlat = 35f, Thin = 0.3f; // degrees; by its other sides
    private const int MostOffers = 9; // side by side
    private const float BetweenOffers = 0.17f, SecondsToWaitWithFood = 15f;

    // Set in the template.
    [Authored] private Transform ejectLocation;
    [Authored] private float upwardsEjectForceMultiplier;
    [Authored] private Vector3 handOverLocationOffset = new(0f, -0.009f, 0.776f);

    /// <summary>Shown under what is held out.</summary>
    [Authored] private Transform handOverEffect;
    [Authored] private BotInventoryFlyoutItem flyoutItemPrefab;
    [Authored] private SoundClip ejectPhysicsPushSound, ejectTweenToLocationSound, ejectHoverToLocationSound, ejectHoldOutToPlayerSound;
    [Authored] private OneShotEffect spawnPrefabToEjectEffect;

    private readonly List<WorldItem> itemsBeingHeldOut = [];
    private readonly List<BotInventoryFlyoutItem> pendingFlyoutItems = [];
    private readonly List<Collider> ignoredCollidersForThrow = [];

    /// <summary>What a bot still wanted to give back when it fell asleep: it goes on with that when it wakes.</summary>
    private (EjectionMethodInfo Method, int Count, WorldItemData Kind)? unfinishedEjection;
    private readonly List<(WorldItem Item, EjectTypes Way)> interruptedOffers = [];

    /// <summary>Where the bot holds things out to the player.</summary>
    public Vector3 HandOverLocation => Transform.ToWorldPoint(handOverLocationOffset);

    /// <summary>Things have their faces at their backs: so the player sees what is painted on them. One would hardly see
    /// what is thin from its edge: a book shows its cover, and a pancake or an empty plate is tilted.</summary>
    private Quaternion HandOverRotationOf(WorldItem item)
    {
        var size = item.TryGet(out PhysicsItem body) ? body.LocalBounds.Size : Vector3.One;
        bool isBook = size.x < MathF.Min(size.y, size.z) * Thin;
        bool isFlat = size.y < MathF.Min(size.x, size.z) * Thin && item.Get<HostedContentsMover>() is not { IsLoaded: true };
        return Transform.Rotation * Quaternion.Euler(isFlat ? TiltOfFlat : 0f, 0f, 0f) * Quaternion.Euler(0f, isBook ? 90f : 180f, 0f);
    }

    /// <summary>Also once the guest has left: when they come back, it is held out again.</summary>
    public bool IsHoldingOut(WorldItem item) => itemsBeingHeldOut.Contains(item) || interruptedOffers.Exists(o => o.Item == item);

    /// <summary>Gives an item away. A bot that sleeps only lets go of it, and holds it out when it wakes.</summary>
    public Routine EjectItem(WorldItem item, EjectionMethodInfo ejectionMethod)
    {
        if (SceneObject.ActiveInHierarchy) return Start(EjectOrDrop(item, ejectionMethod));

        if (ejectionMethod.ejectType is EjectTypes.HoldOutToPlayer or EjectTypes.LayOnTable) interruptedOffers.Add((item, ejectionMethod.ejectType));
        item.PutIntoWorld();
        return null;
    }

    private IEnumerator EjectOrDrop(WorldItem item, EjectionMethodInfo method)
    {
        bool isDone = false;
        try
        {
            yield return Eject(item, method);
            isDone = true;
        }
        finally
        {
            if (!isDone) Drop(item, method.ejectType);
        }
    }

    private void Drop(WorldItem item, EjectTypes way = EjectTypes.HoldOutToPlayer)
    {
        if (World.Current.IsQuitting && itemsBeingHeldOut.Contains(item)) return; // so it is the next day

        if (itemsBeingHeldOut.Remove(item))
        {
            if (item != null && item.GrabbableItem) StopWatchingOffer(item);
            ParkHandOverEffect();
            if (!SceneObject.ActiveInHierarchy) interruptedOffers.Add((item, way));
        }
        item.PutIntoWorld();
    }

    /// <summary>Makes something and gives it away. None when the template is no item.</summary>
    public WorldItem SpawnPrefabAndEject(SceneObject itemPrefab, EjectionMethodInfo ejectionMethod)
    {
        var item = SpawnUtils.SpawnFromTemplate<WorldItem>(itemPrefab, ejectLocation.Position, ejectLocation.Rotation, this.GetTransientSceneRoot());
        if (item == null) return null;

        EjectItem(item, ejectionMethod);
        SpawnPrefabToEjectEffect();
        return item;
    }

    public WorldItem SpawnPrefabAndEject(WorldItem itemPrefab, EjectionMethodInfo ejectionMethod) =>
        SpawnPrefabAndEject(itemPrefab.SceneObject, ejectionMethod);

    public void SpawnPrefabToEjectEffect()
    {
        if (OneShotEffectManager.Instance && spawnPrefabToEjectEffect != null)
            OneShotEffectManager.Instance.PlayEffect(spawnPrefabToEjectEffect, ejectLocation.Position);
    }

    /// <summary>One after the other, the newest first.</summary>
    public void EjectInventory(EjectionMethodInfo ejectionMethod, WorldItemData worldItemDataFilter = null) =>
        EjectInventoryRecentFirst(ejectionMethod, int.MaxValue, worldItemDataFilter);

    public void EjectInventoryRecentFirst(EjectionMethodInfo ejectionMethod, int numberOfItems = 1, WorldItemData worldItemDataFilter = null)
    {
        if (SceneObject.ActiveInHierarchy) Start(EjectStack(ejectionMethod, numberOfItems, worldItemDataFilter));
        else EjectAsleep(ejectionMethod, numberOfItems, worldItemDataFilter);
    }

    /// <summary>Nobody sees anything fly now: what is thrown to a place lies there at once, also for who quits.</summary>
    private void EjectAsleep(EjectionMethodInfo method, int numberOfItems, WorldItemData kind)
    {
        // A place that is awake is where the guest has gone.
        if (method.ejectType != EjectTypes.ThrowToLocation || Find(method.location) is not { IsActive: false } target)
        {
            unfinishedEjection = (method, numberOfItems, kind);
            return;
        }
        for (; numberOfItems > 0 && FindNewest(kind) is { } item; numberOfItems--) PutDown(item, target.Position);
    }

    /// <summary>All at once and without a throw, each thing at the place that is found for it then; also what is held out.</summary>
    public void LayInventory(Func<Vector3> findPlace)
    {
        while (FindNewest(null) is { } item) PutDown(item, findPlace());
        foreach (var offer in itemsBeingHeldOut.ToArray())
        {
            Drop(offer);
            if (offer != null) offer.Transform.Position = findPlace();
        }
    }

    private static void PutDown(AttachItem item, Vector3 place)
    {
        item.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        item.WorldItem.PutIntoWorld();
        item.Transform.Position = place;
    }

    private AttachItem FindNewest(WorldItemData kind) =>
        inventoryStackPoint.Attachments.FindLast(a => kind == null || a.ChildItem.WorldItem.Data == kind)?.ChildItem;

    private void GoOnEjecting()
    {
        var offers = interruptedOffers.ToArray();
        interruptedOffers.Clear();
        foreach (var (item, way) in offers)
        {
            if (item == null || GrabbableItem.IsBeingHeld(item)) continue; // by a guest, who found it

            if (EdibleItem.IsBitten(item)) Destroy(item.SceneObject); // there was time to eat it up
            else EjectItem(item, new EjectionMethodInfo { ejectType = way });
        }
        if (unfinishedEjection is not var (method, count, kind)) return;

        unfinishedEjection = null;
        EjectInventoryRecentFirst(method, count, kind);
    }

    private IEnumerator EjectStack(EjectionMethodInfo method, int numberOfItems, WorldItemData kind)
    {
        try
        {
            do yield return null;
            while (isEating);
            while (numberOfItems > 0 && FindNewest(kind) is { } item)
            {
                numberOfItems--;
                item.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: false);
                bot.ForceUpdateReplica();
                if (!GrabbableItem.IsBeingHeld(item.WorldItem)) yield return EjectItem(item.WorldItem, method); // or the guest was faster, and has it
            }
            bot.ForceUpdateReplica();
        }
        finally
        {
            if (!SceneObject.ActiveInHierarchy) EjectAsleep(method, numberOfItems, kind);
        }
    }

    // ---- one item ----

    private IEnumerator Eject(WorldItem item, EjectionMethodInfo method)
    {
        // What is laid down is taken there from where it was: from the hand, or off the head.
        if (method.ejectType != EjectTypes.LayOnTable) item.Transform.SetPose(ejectLocation.Position, ejectLocation.Rotation);
        var body = item.Get<Body>();
        if (body != null)
        {
            MarkAsEjected(item.Transform);
            body.IsKinematic = true;
        }
        item.Transform.SetParent(this.GetTransientSceneRoot());
        if (item.GrabbableItem) item.GrabbableItem.LeaveHand();
        Report(item, WorldEvents.REMOVED_FROM);
        worldItem.Report(WorldEvents.MISC_ITEM_REMOVED);
        switch (method.ejectType)
        {
            case EjectTypes.PhysicsPush or EjectTypes.PhysicsPushToLocation or EjectTypes.PhysicsPushToLocationWithNoise: return Push(body, method);
            case EjectTypes.ThrowToLocation: return Throw(body, method);
            case EjectTypes.TweenToLocation or EjectTypes.TweenToLocationDontEnableRigidbody: return Glide(item, body, method);
            case EjectTypes.HoldOutToPlayer or EjectTypes.LayOnTable: return HoldOut(item, method.ejectType);
            case EjectTypes.HoverToLocation: return Hover(item, method);
        }
        Log.Error($"Unrecognized eject method: {method.ejectType}", this);
        return Nothing();
    }

    private static IEnumerator Nothing()
    {
        yield break;
    }

    private static Transform Find(UniqueObjectData location)
    {
        var found = location == null ? null : UniqueObjectManager.Instance.GetObjectByUniqueObjectData(location);
        return found == null ? null : found.Transform;
    }

    private void PlaySound(SoundClip sound)
    {
        if (sound != null) AudioManager.Instance?.Play(sound, ejectLocation);
    }

    private IEnumerator Push(Body body, EjectionMethodInfo method)
    {
        PlaySound(ejectPhysicsPushSound);
        yield return Wait.Seconds(WindUpSeconds);
        if (body == null) yield break;

        body.SetPose(ejectLocation.Position, ejectLocation.Rotation);
        float strength = method.forceMultiplier, lift = upwardsEjectForceMultiplier;
        if (method.ejectType != EjectTypes.PhysicsPush)
        {
            if (Find(method.location) is not { } target)
            {
                body.IsKinematic = false; // it falls where it is
                yield break;
            }
            float distance = Vector3.Distance(target.Position, body.Position);
            strength *= distance * PushPerMetre;
            var aim = target.Position;
            if (method.ejectType == EjectTypes.PhysicsPushToLocationWithNoise)
            {
                aim += SharedRandom.InsideSphere * method.noiseAmount;
                (strength, lift) = (strength * method.forceMultiplier, NoisyLift);
            }
            body.Rotation = Quaternion.LookRotation(aim - body.Position);
        }
        body.IsKinematic = false;
        var force = (body.Rotation * Vector3.Forward * strength) + (ejectLocation.Up * lift);
        body.AddForce(force * (EJECT_FORCE * Time.UsualStep), ForceKind.Impulse);
        yield return Wait.Seconds(PushSeconds);
    }

    private IEnumerator Glide(WorldItem item, Body body, EjectionMethodInfo method)
    {
        if (Find(method.location) is not { } target)
        {
            Log.Warning("Tried to eject item to location but location was null", this);
            Drop(item);
            yield break;
        }
        PlaySound(ejectTweenToLocationSound);
        SetGrabbable(item, false);
        var (from, turn) = (item.Transform.Position, item.Transform.Rotation);
        var (to, wanted) = (target.Position, target.Rotation);
        float seconds = Vector3.Distance(from, to) / CarrySpeed;
        try
        {
            for (float time = 0f; time < seconds && item != null; time += Time.StepLength)
            {
                float eased = CommonCurves.Ease.Evaluate(time / seconds);
                Place(Vector3.Lerp(from, to, eased), Quaternion.Lerp(turn, wanted, eased));
                yield return Wait.PhysicsStep;
            }
        }
        finally
        {
            if (item != null) Place(to, wanted); // also for a guest who leaves or quits meanwhile
        }
        if (item == null) yield break;

        yield return null;
        if (item == null) yield break;

        if (method.ejectType == EjectTypes.TweenToLocation) SetKinematic(item, false);
        SetGrabbable(item, true);
        recentlyEjectedItems.Remove(item.Transform);

        void Place(Vector3 position, Quaternion rotation)
        {
            if (body != null) body.SetPose(position, rotation);
            else item.Transform.SetPose(position, rotation);
        }
    }

    // ---- offers ----

    private IEnumerator HoldOut(WorldItem item, EjectTypes way)
    {
        PlaySound(ejectHoldOutToPlayerSound);
        if (!itemsBeingHeldOut.Contains(item)) itemsBeingHeldOut.Add(item);
        if (handOverEffect == null) handOverEffect = new SceneObject("HandOverPfx", Transform).Transform;
        handOverEffect.SceneObject.SetActive(true);
        if (item.GrabbableItem)
        {
            item.GrabbableItem.Rigidbody.Alive?.SparesLoose = true; // on its way it passes over laid tables
            // Whoever is quick takes it on its way.
            item.GrabbableItem.Enabled = true;
            item.GrabbableItem.OnGrabbed += OfferGrabbed;
            if (!item.TryGet(out AttachItem attachItem)) attachItem = item.Add<AttachItem>();
            attachItem.OnAttachedToParent += OfferAttached;
        }
        var (from, turn) = (item.Transform.Position, item.Transform.Rotation);
        for (float time = 0f; time <= 1f && item != null && itemsBeingHeldOut.Contains(item); time += Time.Delta)
        {
            Offer(item, Vector3.Lerp(from, PlaceOfOffer(item, FindAside(item)), time), Quaternion.Slerp(turn, HandOverRotationOf(item), time));
            yield return null;
        }
        if (item == null) Drop(item);
        if (!itemsBeingHeldOut.Contains(item)) yield break;

        Offer(item, PlaceOfOffer(item, FindAside(item)), HandOverRotationOf(item));
        if (item.GrabbableItem) Start(KeepBeforeBot(item, way));
    }

    /// <summary>Its middle lies there: a book's own place is its spine.</summary>
    private Vector3 PlaceOfOffer(WorldItem item, float aside) =>
        HandOverLocation + (Transform.Right * aside) - Vector3.Project(HandOverRotationOf(item) * FindFoot(item), Transform.Right);

    /// <summary>The lowest place of its middle, in its own space.</summary>
    private static Vector3 FindFoot(WorldItem item) =>
        item.TryGet(out PhysicsItem body) ? MathUtils.SetY(body.LocalBounds.center, body.LocalBounds.Min.y) : Vector3.Zero;

    /// <summary>Side by side: the first in the middle, the others to its right and left.</summary>
    private float FindAside(WorldItem item) => AsideOf(itemsBeingHeldOut.IndexOf(item));

    private static float AsideOf(int index) => BetweenOffers * ((index + 1) / 2) * (index % 2 == 0 ? -1 : 1);

    /// <summary>The effect goes along, but doesn't hang on the item, which may melt.</summary>
    private void Offer(WorldItem item, Vector3 position, Quaternion rotation)
    {
        item.Transform.SetPose(position, rotation);
        handOverEffect.SetPose(item.Transform.ToWorldPoint(FindFoot(item)), rotation);
        if (item.GrabbableItem is PickupableItem offer) offer.Offer(this);
    }

    /// <summary>It is no part of the bot, so that a saved game knows it as a thing that lies about.
    /// Food of which somebody had a bite is eaten up in the end.</summary>
    private IEnumerator KeepBeforeBot(WorldItem item, EjectTypes way)
    {
        float nextBite = Time.Now + SecondsToWaitWithFood, aside = FindAside(item);
        float lastCall = Time.Now + SecondsToHoldOut, nextLook = way == EjectTypes.LayOnTable ? Time.Now + SecondsToRefuse : lastCall;
        try
        {
            while (item != null && itemsBeingHeldOut.Contains(item))
            {
                aside = Maths.MoveTowards(aside, FindAside(item), BetweenOffers * Time.Delta); // calmly: a hand may be on its way to it
                Offer(item, PlaceOfOffer(item, aside), HandOverRotationOf(item));
                if (Time.Now > nextBite && item.GetPropertyItem<EdibleItem>() is { NumberOfBitesTaken: > 0 } food)
                {
                    nextBite = Time.Now + BiteSeconds;
                    if (food.IsFullyConsumed) Destroy(item.SceneObject); // the core
                    else Bite(food, sound: null);
                }
                else if (Time.Now > nextLook && !isLayingDown)
                {
                    nextLook = Time.Now + BetweenLooks;
                    if (FindTable(item) is var (place, rotation)) yield return LayDown(item, place, rotation);
                    else if (Time.Now > lastCall) LayAtFeet(item);
                }
                yield return null;
            }
        }
        finally
        {
            if (itemsBeingHeldOut.Contains(item)) Drop(item, way); // the guest has left without it, or it has melted
        }
    }

    private void OfferGrabbed(GrabbableItem item, InteractionHandController hand) => OfferTaken(item.WorldItem);
    private void OfferAttached(AttachItem item, Attachment attachment) => OfferTaken(item.WorldItem);

    private void OfferTaken(WorldItem item)
    {
        StopWatchingOffer(item);
        itemsBeingHeldOut.Remove(item);
        ManuallyAddRecentlyEjectedItem(item.Get<Body>());
        ParkHandOverEffect();
        Report(item, WorldEvents.REMOVED_FROM);
    }

    private void StopWatchingOffer(WorldItem item)
    {
        item.GrabbableItem.Rigidbody.Alive?.SparesLoose = false;
        item.GrabbableItem.OnGrabbed -= OfferGrabbed;
        if (item.TryGet(out AttachItem attachItem)) attachItem.OnAttachedToParent -= OfferAttached;
    }

    private void ParkHandOverEffect()
    {
        if (handOverEffect != null) handOverEffect.SceneObject.SetActive(false);
    }

    private IEnumerator Hover(WorldItem item, EjectionMethodInfo method)
    {
        if (Find(method.location) is not { } target)
        {
            Log.Warning("Tried to hover item to location but location was null", this);
            Drop(item);
            yield break;
        }
        PlaySound(ejectHoverToLocationSound);
        LetHover(item, FindRoomAt(target), target.Rotation);
    }

    /// <summary>Sends it there from where it is. A saved game does so, too, with what hung there already.</summary>
    public void LetHover(WorldItem item, Vector3 position, Quaternion rotation)
    {
        if (item.TryGet(out Body body)) body.IsKinematic = true;
        var carrier = SpawnUtils.SpawnFromTemplate(flyoutItemPrefab, item.Transform.Position, item.Transform.Rotation, item.Transform.Parent);
        carrier.Host = bot;
        carrier.DoFlyout(item.GrabbableItem, position, rotation, CarrySpeed, BotInventoryFlyoutItem.FlyPathModes.StraightLine);
        carrier.OnItemWasPickedUp += CarriedItemTaken;
        carrier.OnItemWasAttached += CarriedItemTaken;
        pendingFlyoutItems.Add(carrier);
    }

    /// <summary>Beside what nobody has taken there yet: it may be on its way, or hang there since yesterday.</summary>
    private Vector3 FindRoomAt(Transform target)
    {
        pendingFlyoutItems.RemoveAll(static c => !c);
        var place = target.Position;
        for (int i = 1; i < MostOffers && IsTaken(place); i++) place = target.Position + (target.Right * AsideOf(i));
        return place;
    }

    private bool IsTaken(Vector3 place)
    {
        var there = new Collider[8];
        return pendingFlyoutItems.Exists(c => Vector3.Distance(c.Destination.Position, place) < BetweenOffers - Slack)
            || Array.Exists(there[..Physics.OverlapSphere(place, BetweenOffers / 3f, there)], static c => c.GetAbove<PickupableItem>() is { IsCurrInHand: false });
    }

    private void CarriedItemTaken(BotInventoryFlyoutItem carrier)
    {
        carrier.OnItemWasPickedUp -= CarriedItemTaken;
        carrier.OnItemWasAttached -= CarriedItemTaken;
        pendingFlyoutItems.Remove(carrier);
        Report(carrier.Grabbable.WorldItem, WorldEvents.REMOVED_FROM);
    }

    /// <summary>Takes back, or makes vanish, what the player has not taken yet.</summary>
    public void CancelHeldOutItems(bool alsoCancelFlyouts, bool destroyItems, OneShotEffect oneShotEffect = null)
    {
        ParkHandOverEffect();
        var offers = itemsBeingHeldOut.ToArray();
        itemsBeingHeldOut.Clear();
        interruptedOffers.Clear(); // they lie where they are
        foreach (var item in offers)
        {
            if (item == null) continue;

            if (item.GrabbableItem) StopWatchingOffer(item);
            TakeBack(item, destroyItems || !item.GrabbableItem, oneShotEffect);
        }
        if (!alsoCancelFlyouts) return;

        foreach (var carrier in pendingFlyoutItems)
        {
            if (carrier == null) continue;

            carrier.Cleanup();
            if (carrier.Grabbable != null) TakeBack(carrier.Grabbable.WorldItem, destroyItems, oneShotEffect);
            Destroy(carrier.SceneObject);
        }
        pendingFlyoutItems.Clear();
    }

    private void TakeBack(WorldItem item, bool destroys, OneShotEffect effect)
    {
        if (destroys)
        {
            if (effect != null) OneShotEffectManager.Instance.PlayEffect(effect, item.Transform.Position);
            Destroy(item.SceneObject);
            return;
        }
        recentlyEjectedItems.Remove(item.Transform);
        item.PutIntoWorld(); // it floated, and what floats can't be taken
        AddItemToInventory(item);
    }

    // ---- throws ----

    private IEnumerator Throw(Body body, EjectionMethodInfo method)
    {
        PlaySound(ejectPhysicsPushSound);
        yield return Wait.Seconds(WindUpSeconds);
        if (body == null) yield break;

        if (Find(method.location) is not { } target)
        {
            body.IsKinematic = false;
            yield break;
        }
        body.SetPose(ejectLocation.Position, Quaternion.LookRotation(target.Position - ejectLocation.Position));
        body.IsKinematic = false;
        if (body.TryGet(out PhysicsItem item)) PassThroughBot(item);
        var targetVelocity = Vector3.Zero;
        if (method.useDeadReckoning)
        {
            if (target.TryGet(out Body moving) && !moving.IsKinematic) targetVelocity = moving.Velocity;
            else
            {
                var before = target.Position;
                float watched = 0f;
                for (int i = 0; i < 3 || watched == 0f; i++) // time may stand still meanwhile
                {
                    yield return null;
                    watched += Time.Delta;
                }
                targetVelocity = (target.Position - before) / watched;
            }
        }
        if (body == null) yield break;

        body.Velocity = PhysicalProjectilePathPlanner.CalculateProjectileShotVelocity(
            body, target.Position, targetVelocity, method.overallSpeed, method.accuracy, out _, out float seconds);
        yield return Wait.Seconds(seconds);
    }

    private void PassThroughBot(PhysicsItem item)
    {
        CollideWithThrownAgain();
        ignoredCollidersForThrow.AddRange(item.AllColliders);
        SetCollisionsWithThrown(ignored: true);
        TimeManager.CancelInvoke(CollideWithThrownAgain);
        TimeManager.Invoke(CollideWithThrownAgain, ThrowThroughSeconds);
    }

    private void CollideWithThrownAgain()
    {
        SetCollisionsWithThrown(ignored: false);
        ignoredCollidersForThrow.Clear();
    }

    private void SetCollisionsWithThrown(bool ignored)
    {
        foreach (var thrown in ignoredCollidersForThrow)
        {
            if (thrown == null) continue;

            foreach (var own in bot.PhysicsItem.AllColliders) PhysicsSafe.IgnoreCollision(thrown, own, ignored);
            foreach (var child in bot.PhysicsItem.PhysicsItemChildren)
                foreach (var own in child.AllColliders) PhysicsSafe.IgnoreCollision(thrown, own, ignored);
        }
    }
}
