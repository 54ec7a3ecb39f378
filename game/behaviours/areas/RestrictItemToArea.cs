/*
 * Keeps track of one item that belongs on an attach point and puts it back there when it gets out
 * of its area. Bind makes an item the tracked one, whether it was already on the point or is
 * attached later, and subscribes to its collisions. Collisions, exits from the zone or play space,
 * and teleports can lead to Respawn. That hides the tracked item, attaches it to the point and
 * shows it again, or refills the point when there is no item.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>Brings one item back to its place whenever it leaves its area: carried out, thrown out, or taken along on a teleport.</summary>
public class RestrictItemToArea : Component
{
    /// <summary>Makes the item, and takes it back.</summary>
    [Authored] private AttachPoint itemSpawnPoint;

    /// <summary>Where it vanishes, and where it shows again.</summary>
    [Authored] private OneShotEffect respawnEffectPrefab;

    /// <summary>The area. Without one it is the play space in which the item came into the world.</summary>
    [Authored] private PickupableItemCollectionZone collectionZone;

    private PickupableItem pickupableItem;
    private ItemRetrievalPlayspace itemRetrievalPlayspace;

    private bool IsAtHome => itemSpawnPoint.FirstAttachedItem is { } there && there.PickupableItem == pickupableItem;

    /// <summary>
    /// With neither a zone nor a known play space the item counts as inside, so a collision won't
    /// send it back.
    /// </summary>
    private bool IsInArea => collectionZone != null
        ? collectionZone.CollectionList.Contains(pickupableItem)
        : itemRetrievalPlayspace == null || itemRetrievalPlayspace.IsItemPhysicallyInsidePlayspace(pickupableItem);

    // ---- life ----
    /// <summary>Wherever it lies in the evening, it comes anew with its place in the morning.</summary>
    protected override void OnCreated() => itemSpawnPoint.SerializeChildAttachments = false;

    protected override void OnEnabled()
    {
        TeleportManager.Instance.OnTeleport += TeleportManager_OnTeleport;
        if (collectionZone != null) collectionZone.OnPropertyItemExited += CollectionZone_OnPropertyItemExited;
        else ItemRetrievalManager.Instance.OnItemExitedPlayspace += Retrieval_OnItemExitedPlayspace;
        // Comes before the refill below, because a refilled item reaches Bind through this event.
        itemSpawnPoint.OnChildAttached += ItemSpawnPoint_OnChildAttached;
        // A known item is bound again, since OnDisabled dropped its collision event. A refill
        // already under way is left to arrive through ItemSpawnPoint_OnChildAttached.
        if (pickupableItem != null) Bind(pickupableItem);
        else if (itemSpawnPoint.FirstAttachedItem is { } there) Bind(there.PickupableItem);
        else if (!itemSpawnPoint.IsRefilling) itemSpawnPoint.ForceRefill(immediate: true, playAudio: true);
    }

    protected override void OnDisabled()
    {
        TeleportManager.Instance?.OnTeleport -= TeleportManager_OnTeleport;
        if (collectionZone is not null) collectionZone.OnPropertyItemExited -= CollectionZone_OnPropertyItemExited;
        else ItemRetrievalManager.Instance?.OnItemExitedPlayspace -= Retrieval_OnItemExitedPlayspace;
        itemSpawnPoint.OnChildAttached -= ItemSpawnPoint_OnChildAttached;
        StopListening();
    }

    /// <summary>Refilled, or come back with a saved game.</summary>
    private void ItemSpawnPoint_OnChildAttached(AttachPoint point, Attachment attachment) => Bind(attachment.ChildItem.PickupableItem);

    private void Bind(PickupableItem item)
    {
        // Must run while the field still holds the old item. It also keeps a second Bind of the
        // same item from subscribing twice.
        StopListening();
        pickupableItem = item;
        // Taken from where the item is now and kept, so later exits are judged against this play
        // space even after the item has moved.
        itemRetrievalPlayspace = ItemRetrievalManager.Instance?.GetClosestPlayspace(item.Transform.Position);
        KeepOutOfBackpack(item);
        if (!item.TryGet(out LaidOutAnew _)) item.Add<LaidOutAnew>();
        if (!item.TryGet(out CollisionEventsProperty contacts)) contacts = item.Add<CollisionEventsProperty>();
        contacts.OnEnterCollision += Item_OnEnterCollision;
    }

    private static void KeepOutOfBackpack(PickupableItem item)
    {
        var stowable = item.WorldItem.GetPropertyItem<StowableItem>();
        if (stowable == null) stowable = item.Add<StowableItem>();
        // Other stow behaviours are left as they are.
        if (stowable.Behaviour == StowBehaviour.InventoryItem) stowable.SetStowBehaviour(StowBehaviour.Unstowable);
    }

    private void StopListening()
    {
        if (pickupableItem != null && pickupableItem.TryGet(out CollisionEventsProperty contacts)) contacts.OnEnterCollision -= Item_OnEnterCollision;
    }

    // ---- ways out ----
    private void Item_OnEnterCollision(CollisionEventsProperty events, Contact contact)
    {
        // Covers the thrown item: the exit handlers send a tracked item back only from the hand,
        // so a thrown one flies on until it hits something outside.
        if (!pickupableItem.IsCurrInHand && !IsInArea && !IsAtHome) Respawn();
    }

    private void CollectionZone_OnPropertyItemExited(PickupableItem item)
    {
        // With no item tracked, the exit of any item serves as the moment to refill.
        if (pickupableItem == null || (item == pickupableItem && item.IsCurrInHand)) Respawn();
    }

    private void Retrieval_OnItemExitedPlayspace(WorldItem item, ItemRetrievalPlayspace playspace)
    {
        if (pickupableItem == null || (pickupableItem.IsCurrInHand && item == pickupableItem.WorldItem && playspace == itemRetrievalPlayspace)) Respawn();
    }

    private void TeleportManager_OnTeleport(TeleportZone to, TeleportZone from)
    {
        if (pickupableItem == null) return;

        pickupableItem.LeaveHand();
        // It goes home even if it lies inside its area; only being on the point spares it.
        if (!IsAtHome) Respawn();
    }

    // ---- back ----
    private void Respawn()
    {
        if (pickupableItem != null) TakeHome();
        else itemSpawnPoint.ForceRefill(immediate: true, playAudio: true);
        // ForceRefill fills the field by way of OnChildAttached and Bind, so null here means that
        // no item has arrived.
        if (pickupableItem == null)
        {
            Log.Warning("Tried respawning a null item to a point that either does not exist or has no prefabs to choose from.", this);
            return;
        }
        // A refilled item that is already active needs no showing; one that TakeHome has hidden
        // goes on.
        if (pickupableItem.SceneObject.ActiveSelf) return;

        if (pickupableItem.Transform.Parent is { } parent && parent.SceneObject.ActiveInHierarchy) PlayEffect();
        pickupableItem.SceneObject.SetActive(true);
    }

    private void TakeHome()
    {
        if (pickupableItem.SceneObject.ActiveInHierarchy)
        {
            // Played before the item moves, as the effect uses its current pose; Respawn may play
            // another where it shows again.
            PlayEffect();
            pickupableItem.LeaveHand();
        }
        pickupableItem.SceneObject.SetActive(false);
        if (!IsAtHome && itemSpawnPoint.IsFreeToBeParent)
            pickupableItem.WorldItem.GetPropertyItem<AttachItem>().ForceAttachTo(itemSpawnPoint, playEffects: false, mute: false);
    }

    private void PlayEffect()
    {
        if (respawnEffectPrefab != null)
            OneShotEffectManager.Instance.PlayEffect(respawnEffectPrefab, pickupableItem.Transform.Position, pickupableItem.Transform.Rotation);
    }
}
