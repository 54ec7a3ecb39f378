using System.Collections;
using QuillfenVR;
using QuillfenVR.Brain;
using QuillfenVR.SceneManagement;

/// <summary>A bot's hands: takes what the player holds out or throws, as long as somebody wants such a thing, and keeps it on a pile.</summary>
public partial class BotInventoryController : ItemRequestSystem, ITakesGifts
{
    /// <summary>Seconds that an item flies to the pile.</summary>
    public const float ITEM_RECEIVE_TWEEN_DURATION = 0.5f;

    private const float SlowestThrow = 1f, SecondsUntilTakenBack = 1f, SecondsUntilBrainListens = 0.5f;

    // Set in the template.
    [Authored] private Bot bot;
    [Authored] private WorldItem worldItem;

    /// <summary>Holds all that notices items, and is only there while one is wanted.</summary>
    [Authored] private SceneObject inventoryTriggersRoot;
    [Authored] private PickupableItemCollectionZone[] takeItemZones = [];

    /// <summary>For what is thrown; the inner one for what is held out.</summary>
    [Authored] private SphereCollider takeItemSphere, innerTakeItemSphere;
    [Authored] private AttachPoint inventoryStackPoint;
    [Authored] private Transform regularItemInventoryLocation;

    // How guests hold something out: seconds, also for who only points; metres a second of a calm hand; metres ahead of their own head.
    // At 0, all that comes near is taken.
    [Authored] private float secondsToOffer, secondsToPoint, calmHand, armsLength;

    /// <summary>Metres by which a throw to the bot may miss it, to the side or below. At 0, all that flies near is taken.</summary>
    [Authored] private float widestMiss;

    private readonly List<BotInventoryEntry> currentInventory = [];
    private readonly List<WorldItem> currentInventoryByWorldItem = [], tweeningItems = [];
    private readonly List<Transform> recentlyEjectedItems = [];
    private readonly List<HeldItem> heldNearby = [];
    private Transform defaultParent;
    private float initialTakeItemSphereRadius;
    private int frameCountOfLastStateChange = -1;
    private bool isBrainListening;

    public event Action<BrainCallback_BotInventoryState.States> OnCallbackStateChanged = delegate { };

    /// <summary>The newest comes last.</summary>
    public IReadOnlyList<BotInventoryEntry> CurrentInventory => currentInventory;
    public override IReadOnlyList<WorldItem> GetCurrentContentsItems() => currentInventoryByWorldItem;
    public BrainCallback_BotInventoryState.States CallbackState { get; private set; }
    public Transform InventoryLocation => regularItemInventoryLocation;

    protected override void OnCreated()
    {
        base.OnCreated();
        defaultParent = Transform;
        initialTakeItemSphereRadius = takeItemSphere.Radius;
        SetRadiusMultiplier(1f);
        bot.FindParentInstance();
        bot.ParentInstance.OnInstanceStatusControllerCreated += BrainBeginsAnew;
    }

    protected override void OnEnabled()
    {
        foreach (var zone in takeItemZones) zone.OnPropertyItemEntered += ItemEnteredTakeZone;
        inventoryStackPoint.OnChildAttached += ItemPutOnStack;
        inventoryStackPoint.OnChildDetached += ItemLeftStack;
        Start(GoOnWhereItWas());
    }

    protected override void OnDisabled()
    {
        foreach (var zone in takeItemZones) zone.OnPropertyItemEntered -= ItemEnteredTakeZone;
        inventoryStackPoint.OnChildAttached -= ItemPutOnStack;
        inventoryStackPoint.OnChildDetached -= ItemLeftStack;
        heldNearby.Clear();
    }

    /// <summary>A frame after the bot has woken, for by then its things have, too.</summary>
    private IEnumerator GoOnWhereItWas()
    {
        yield return null;
        LookThroughPile();
        GoOnEjecting();
        yield return TellBrain();
    }

    private void BrainBeginsAnew(BrainControlledObjectInstance instance)
    {
        isBrainListening = false;
        if (IsActive) Start(TellBrain());
    }

    /// <summary>What the bot still has from the day before, or from before the guest left, is news to a brain that begins anew: so it goes on with it.</summary>
    private IEnumerator TellBrain()
    {
        if (isBrainListening) yield break;

        yield return Wait.Seconds(SecondsUntilBrainListens);
        if (isBrainListening) yield break;

        isBrainListening = true;
        foreach (var item in GetCurrentContentsItems().ToArray()) Tell(item);
    }

    /// <summary>While the bot sleeps ice melts, others take things, and a saved game gives some back.</summary>
    private void LookThroughPile()
    {
        for (int i = currentInventory.Count - 1; i >= 0; i--)
        {
            var item = currentInventoryByWorldItem[i];
            if (IsOnPile(item)) continue;

            currentInventory.RemoveAt(i);
            currentInventoryByWorldItem.RemoveAt(i);
            DoItemRemovedEvent(item);
        }
        foreach (var stacked in Stacked)
            if (!tweeningItems.Contains(stacked.WorldItem)) Catalogue(stacked.WorldItem);
    }

    private bool IsOnPile(WorldItem item) => item != null && item.TryGet(out AttachItem attached) && attached.ParentPoint == inventoryStackPoint;

    // ---- noticing ----

    protected override void SetSystemActiveState(bool isActive)
    {
        inventoryTriggersRoot.Transform.SetParent(isActive ? defaultParent : this.GetTransientSceneRoot(), keepWorldPose: false);
        inventoryTriggersRoot.Transform.SetToDefaultPosRotScale();
        inventoryTriggersRoot.SetActive(isActive);
        frameCountOfLastStateChange = Time.FrameCount;
    }

    public void SetRadiusMultiplier(float multiplier)
    {
        SetTakeItemHeldRadiusMultiplier(multiplier);
        SetTakeItemThrownRadiusMultiplier(multiplier);
    }

    public void SetTakeItemThrownRadiusMultiplier(float multiplier) => Resize(takeItemSphere, initialTakeItemSphereRadius * multiplier, 0.5f);
    public void SetTakeItemHeldRadiusMultiplier(float multiplier) => Resize(innerTakeItemSphere, initialTakeItemSphereRadius * multiplier * 0.5f, 0.25f);

    /// <summary>A larger sphere reaches further ahead, too. One of no size takes nothing, not even what flies right through its middle.</summary>
    private static void Resize(SphereCollider sphere, float radius, float behind)
    {
        sphere.Enabled = radius > 0f;
        sphere.Radius = radius;
        sphere.Center = new Vector3(0f, 0f, Math.Clamp(radius - behind, -0.3f, 10f));
    }

    public void SetTakeItemLocalPosition(Vector3 localPosition) =>
        takeItemSphere.Transform.LocalPosition = innerTakeItemSphere.Transform.LocalPosition = localPosition;
    public void ResetTakeItemLocalPosition() => SetTakeItemLocalPosition(Vector3.Zero);

    private void ItemEnteredTakeZone(PickupableItem item)
    {
        // What was there before the zones opened is only for those who want it, too.
        bool isFresh = Time.FrameCount > frameCountOfLastStateChange + 1;
        if (item.IsCurrInHand) Notice(item, isFresh);
        else if (takeItemSphere.Enabled // who catches nothing lets it pass, also where they would take it from a hand
            && item.Rigidbody is { } body
            && body.Velocity.Length > SlowestThrow
            && FliesHere(body)
            && !IsCarried(item.PhysicsItem))
        {
            TakeIfWanted(item.WorldItem, isFresh);
        }
    }

    /// <summary>It lies in what a guest holds, as fruit in a bowl: nobody has thrown it.</summary>
    private static bool IsCarried(PhysicsItem item) =>
        Rig.Hands.Any(h => h.InteractionHandController.CurrGrabbedItem.Alive is PickupableItem { PhysicsItem: { } held } && held.HasOnIt(item));

    private bool FliesHere(Body thrown)
    {
        if (widestMiss == 0f) return true;

        var (way, there) = (MathUtils.SetY(thrown.Velocity, 0f), MathUtils.SetY(bot.Transform.Position - thrown.Position, 0f));
        float seconds = Vector3.Dot(there, way) / way.LengthSquared;
        return seconds > 0f && (there - (way * seconds)).Length < widestMiss && HeightAfter(seconds, thrown) > bot.Get<Collider>().Bounds.Min.y - widestMiss;
    }

    /// <summary>What falls to the ground before the bot is only put down there.</summary>
    private static float HeightAfter(float seconds, Body thrown) => thrown.Position.y + ((thrown.Velocity.y + (Physics.Gravity.y * 0.5f * seconds)) * seconds);

    bool ITakesGifts.Wants(WorldItem item) => CanPickUp(item) && (DoesAnyRequestWantSpecificItem(item) || bot.Outfit.FindFreePlaceFor(item) is not null);

    private bool TakeIfWanted(WorldItem item, bool isFresh)
    {
        if (!CanPickUp(item)) return false;

        foreach (var request in ActiveItemRequests)
        {
            if ((!isFresh && !request.IncludePreExistingItems) || !request.DoesItemMatch(item)) continue;

            AddItemToInventory(item);
            return true;
        }
        return false;
    }

    /// <summary>What a guest only carries past, or to the mouth, is no offer: that is held still, at arm's length, or pointed at the bot.</summary>
    protected override void OnFrame()
    {
        foreach (var had in currentInventory)
            if (had.GrabbableItem is PickupableItem thing && thing) thing.Offer(this); // a guest may take it out of the bot's hand, too
        if (QuillfenVRStorage.Instance)
            foreach (var hand in Rig.Hands)
                if (hand.InteractionHandController.CurrGrabbedItem is PickupableItem item && IsUnderPointer(item)) Notice(item, isFresh: true);
        for (int i = heldNearby.Count - 1; i >= 0; i--)
        {
            var held = heldNearby[i];
            bool isLetGo = held.Item != null && !held.Item.IsCurrInHand;
            if (isLetGo
                && held.IsUnderPointer
                && held.Item.Rigidbody is { } body
                && body.Velocity.Length < SlowestThrow
                && !TakeIfWanted(held.Item.WorldItem, held.IsFresh))
            {
                PutOn(held.Item.WorldItem);
            }
            if (held.Item == null || isLetGo || !(IsWithinReach(held.Item) || IsUnderPointer(held.Item))) heldNearby.RemoveAt(i);
            else
            {
                held.IsUnderPointer = IsUnderPointer(held.Item);
                held.SecondsHeldOut = IsHeldOut(held.Item) ? held.SecondsHeldOut + Time.Delta : 0f;
                if (held.SecondsHeldOut >= (held.Item.CurrInteractableHand.IsLedByPointer ? secondsToPoint : secondsToOffer)
                    && TakeIfWanted(held.Item.WorldItem, held.IsFresh))
                {
                    heldNearby.RemoveAt(i);
                }
            }
        }
    }

    private bool IsWithinReach(PickupableItem item)
    {
        foreach (var zone in takeItemZones)
            if (zone.CollectionList.Contains(item)) return true;
        return false;
    }

    private void Notice(PickupableItem held, bool isFresh)
    {
        foreach (var known in heldNearby)
            if (known.Item == held) return;
        heldNearby.Add(new(held, isFresh));
    }

    /// <summary>With a mouse, say: then it doesn't matter where the hand floats.</summary>
    private bool IsUnderPointer(PickupableItem item) =>
        item.CurrInteractableHand.Guide?.Offer is var (host, _, _) && host == bot.Transform;

    /// <summary>On purpose, or the bot has asked for it.</summary>
    private bool IsPointedHere(PickupableItem item) =>
        IsUnderPointer(item)
        && item.CurrInteractableHand.Guide.Offer is (_, var isMeant, false)
        && (isMeant || HasAskedFor(item.WorldItem));

    /// <summary>For this or its like, and not for just anything.</summary>
    private bool HasAskedFor(WorldItem item)
    {
        foreach (var request in ActiveItemRequests)
            if (request.FilterType != ItemRequest.InterestFilterTypes.MatchAnything && request.DoesItemMatch(item)) return true;
        return false;
    }

    private bool IsHeldOut(PickupableItem item) =>
        item.Get<IPlayedWith>() is not { IsPlayed: true } && (item.CurrInteractableHand.IsLedByPointer ? IsPointedHere(item)
        : (calmHand == 0f || item.CurrInteractableHand.GetHandVelocity().Length < calmHand)
            && (bot.PlayerHead == null || IsStretchedOut(item.Transform.Position - bot.PlayerHead.Position)));

    /// <summary>Towards the bot, seen from above: what a guest only holds is nearer to the chest.</summary>
    private bool IsStretchedOut(Vector3 fromHead) =>
        Vector3.Dot(fromHead, MathUtils.SetY(bot.Transform.Position - bot.PlayerHead.Position, 0f).Normalized) > armsLength;

    /// <summary>Something in a guest's hand that might be for the bot.</summary>
    private sealed record HeldItem(PickupableItem Item, bool IsFresh)
    {
        public float SecondsHeldOut { get; set; }

        /// <summary>Whoever lets go of it there hands it to the bot.</summary>
        public bool IsUnderPointer { get; set; }
    }

    private bool CanPickUp(WorldItem item) => item != null
        && !item.StaysInPlace
        && !item.TryGet(out StaysWithGuest _)
        && !recentlyEjectedItems.Contains(item.Transform)
        && !itemsBeingHeldOut.Contains(item)
        && !currentInventoryByWorldItem.Contains(item)
        && item.GetPropertyItem<PhysicsItem>() is not ({ PrimaryRigidbody.IsKinematic: true } or { HasPhysicsItemParent: true });

    // ---- taking ----

    /// <summary>Takes an item, whether or not anybody wants it. A bot that sleeps takes nothing.</summary>
    public void AddItemToInventory(WorldItem item, bool instant = false)
    {
        if (!SceneObject.ActiveInHierarchy || !CanPickUp(item) || tweeningItems.Contains(item)) return;

        tweeningItems.Add(item);
        RefreshCallbackState();
        if (item.GrabbableItem.Alive is { } grabbable)
        {
            grabbable.LeaveHand();
            grabbable.Enabled = false;
        }
        Start(TakeIn(item, instant));
    }

    /// <summary>Something new, or made of what the bot had. It has that also when the guest left before it was done.</summary>
    public void AddOwn(WorldItem item, bool instant = true)
    {
        if (SceneObject.ActiveInHierarchy) AddItemToInventory(item, instant);
        else Keep(item);
    }

    private IEnumerator TakeIn(WorldItem item, bool instant)
    {
        bool isStacked = false;
        try
        {
            if (!instant)
            {
                yield return null;
                if (!CanPickUp(item))
                {
                    tweeningItems.Remove(item);
                    SetGrabbable(item, true);
                    yield break;
                }
            }
            var point = FindPointToHangBy(item);
            inventoryStackPoint.Transform.LocalScale = Vector3.One * bot.Outfit.InverseScale;
            if (!instant)
            {
                SetKinematic(item, true);
                HostedContentsMover.TakeUp(item);
                yield return FlyTo(inventoryStackPoint, item, point);
                if (item != null) SetKinematic(item, false);
            }
            if (item != null)
            {
                SetGrabbable(item, true);
                yield return HangOnStack(item, point, instant);
                isStacked = true;
                bot.ForceUpdateReplica(); // or what was thrown from afar would be gone
            }
            yield return null;
        }
        finally
        {
            if (tweeningItems.Remove(item) && !isStacked) Keep(item);
            if (IsOnPile(item)) Catalogue(item); // or it has been taken off again already
            RefreshCallbackState();
        }
    }

    /// <summary>For a guest who leaves or quits while the bot is busy with an item: it is on the pile at once, or falls if it doesn't hold there.</summary>
    private void Keep(WorldItem item)
    {
        item.PutIntoWorld();
        if (item != null && !bot.SceneObject.IsDoomed
            && FindPointToHangBy(item).ForceAttachTo(inventoryStackPoint, playEffects: false, mute: true) is not null)
        {
            Catalogue(item);
        }
    }

    private IEnumerator HangOnStack(WorldItem item, AttachPoint point, bool instant)
    {
        var attachItem = point.AttachItem;
        if (IsElsewhere(attachItem))
        {
            Log.Warning($"Item ({item.Name}) was attached to {attachItem.ParentItem.Name}/{attachItem.ParentPoint.Name} "
                + $"instead of {inventoryStackPoint.AttachItem.Name}/{inventoryStackPoint.Name} "
                + $"while being pulled into bot {Name}'s inventory (instant={instant}). It is being detached so it can be added to the inventory.", item);
            yield return null;
            if (attachItem != null) attachItem.ForceDetachFromParent(playEffects: false, mute: false, willBeDestroyed: false);
            yield return null;
        }
        if (IsElsewhere(attachItem))
            Log.Error($"Something went very wrong, {item.Name} was still connected to a different parent ({attachItem.ParentPoint.Name} instead of {inventoryStackPoint.Name}) "
                + "even after BotInventoryController told it to detach", item);
        else if (attachItem != null && !attachItem.HasParent) point.ForceAttachTo(inventoryStackPoint, playEffects: true, mute: false);
    }

    private bool IsElsewhere(AttachItem item) => item != null && item.HasParent && item.ParentPoint != inventoryStackPoint;

    /// <summary>Whatever has no point of its own for a bot's pile hangs by the side that suits it.</summary>
    private AttachPoint FindPointToHangBy(WorldItem item)
    {
        var relation = inventoryStackPoint._AllowedRelations[0].RelationData;
        if (!item.TryGet(out AttachItem attachItem)) attachItem = item.Add<AttachItem>();
        var point = attachItem.GetAttachPoint(relation);
        if (point == null) point = attachItem.GetProceduralAttachPoint(relation.ProceduralChildPointType);
        if (!point.HasAllowedRelation(relation)) point.AddAllowedRelation(relation, AttachRelationRole.Child);
        if (point.Thickness <= 0f && item.TryGet(out PhysicsItem body)) point.Thickness = body.LocalBounds.Size.y; // the next thing goes on top
        return point;
    }

    private static IEnumerator FlyTo(AttachPoint parent, WorldItem item, AttachPoint point)
    {
        var (position, rotation) = (item.Transform.Position, item.Transform.Rotation);
        var (place, turn) = (Vector3.Zero, Quaternion.Identity);
        if (point.GetValidAttachmentToParent(parent) is { } attachment)
            attachment.GetDesiredAttachingRelativeChildTransformations(out place, out turn);
        var there = parent.Transform;
        for (float t = 0f; t < 1f;)
        {
            yield return null;
            if (item == null) yield break;

            t = MathF.Min(t + (Time.Delta / ITEM_RECEIVE_TWEEN_DURATION), 1f);
            float eased = CommonCurves.Ease.Evaluate(t);
            item.Transform.SetPose(Vector3.Lerp(position, there.ToWorldPoint(place), eased), Quaternion.Slerp(rotation, there.Rotation * turn, eased));
        }
    }

    /// <summary>Who has no use for it wears it, if there is room on head or face.</summary>
    private void PutOn(WorldItem item)
    {
        if (CanPickUp(item) && bot.Outfit.FindFreePlaceFor(item) is var (point, place)) Start(FlyOn(item, point, place));
    }

    private IEnumerator FlyOn(WorldItem item, AttachPoint point, AttachPoint place)
    {
        SetGrabbable(item, false);
        SetKinematic(item, true);
        try
        {
            yield return FlyTo(place, item, point);
        }
        finally
        {
            if (item != null) SetKinematic(item, false);
            item.PutIntoWorld();
            if (item != null && place.IsFreeToBeParent && !bot.SceneObject.IsDoomed) point.ForceAttachTo(place, playEffects: true, mute: false);
        }
    }

    private static void SetGrabbable(WorldItem item, bool isGrabbable)
    {
        if (item != null && item.GrabbableItem) item.GrabbableItem.Enabled = isGrabbable;
    }

    /// <summary>It sweeps nothing along, as the bowl out of which it was handed over.</summary>
    private static void SetKinematic(WorldItem item, bool isKinematic)
    {
        if (item.GrabbableItem && item.GrabbableItem.Rigidbody.Alive is { } body) (body.IsKinematic, body.SparesLoose) = (isKinematic, isKinematic);
    }

    /// <summary>A saved game gives back what the bot had.</summary>
    private void ItemPutOnStack(AttachPoint stack, Attachment attachment)
    {
        if (!tweeningItems.Contains(attachment.ChildItem.WorldItem)) Catalogue(attachment.ChildItem.WorldItem);
    }

    private void Catalogue(WorldItem item)
    {
        if (currentInventoryByWorldItem.Contains(item)) return;

        currentInventory.Add(new BotInventoryEntry(item));
        currentInventoryByWorldItem.Add(item);
        if (isBrainListening) Tell(item);
    }

    private void Tell(WorldItem item)
    {
        Report(item, WorldEvents.ADDED_TO);
        worldItem.Report(WorldEvents.MISC_ITEM_ADDED);
        worldItem.Report(DoesAnyRequestWantSpecificItem(item) ? WorldEvents.BOT_RECEIVED_DESIRED_ITEM : WorldEvents.BOT_RECEIVED_UNDESIRED_ITEM);
        DoItemAddedEvent(item);
    }

    private void RefreshCallbackState()
    {
        tweeningItems.RemoveAll(static i => i == null);
        CallbackState = tweeningItems.Count > 0 ? BrainCallback_BotInventoryState.States.TweeningItems : BrainCallback_BotInventoryState.States.Idle;
        OnCallbackStateChanged(CallbackState);
    }

    private void Report(WorldItem item, string verb) => WorldEventsManager.Instance.EventOccurredItemAppliedToItem(item.Data, worldItem.Data, verb);

    // ---- leaving ----

    private void ItemLeftStack(AttachPoint stack, Attachment attachment) => ItemDetachedFromBotControlledAttachPoint(attachment);

    /// <summary>Whoever took it off: the bot doesn't snatch it back at once.</summary>
    public void ItemDetachedFromBotControlledAttachPoint(Attachment attachment)
    {
        var child = attachment.ChildItem;
        var item = child.WorldItem;
        MarkAsEjected(item.Transform);
        Report(item, WorldEvents.REMOVED_FROM);
        worldItem.Report(WorldEvents.MISC_ITEM_REMOVED);
        if (Forget(item) && !child.IsBeingDestroyed) item.Transform.SetParent(this.GetTransientSceneRoot());
        DoItemRemovedEvent(item);
    }

    private bool Forget(WorldItem item)
    {
        int place = currentInventoryByWorldItem.IndexOf(item);
        if (place < 0) return false;

        currentInventory.RemoveAt(place);
        currentInventoryByWorldItem.RemoveAt(place);
        return true;
    }

    public void ManuallyAddRecentlyEjectedItem(Body body)
    {
        if (body != null) MarkAsEjected(body.Transform);
    }

    private void MarkAsEjected(Transform item)
    {
        if (recentlyEjectedItems.Contains(item)) return;

        recentlyEjectedItems.Add(item);
        TimeManager.Invoke(ForgetEjected, item, SecondsUntilTakenBack);
    }

    private void ForgetEjected(object item) => recentlyEjectedItems.RemoveAll(i => ReferenceEquals(i, item) || i == null);
}

/// <summary>Something that a bot has.</summary>
public class BotInventoryEntry(WorldItem worldItem)
{
    public WorldItem WorldItem => worldItem;
    public Body Rigidbody { get; } = worldItem.Get<Body>();
    public GrabbableItem GrabbableItem { get; } = worldItem.Get<GrabbableItem>();
}
