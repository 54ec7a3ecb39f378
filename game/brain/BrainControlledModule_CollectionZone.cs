/*
 * Answers a brain's questions about one collection zone, or keeps the brain's effect waiting until
 * the zone's contents change. The waits for an empty or a filled zone look at the zone first and
 * complete at once if that state is already there; the other waits go straight to a callback, so
 * what counts is what happens from then on. The callbacks listen to the zone's enter trigger, its
 * exit trigger or both, and finish through AutoUnregisterCallbackAndComplete, which the module
 * hands them together with the effect.
 */
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Lets brains wait for what is put into a zone or taken out of it.</summary>
public class BrainControlledModule_CollectionZone : BrainControlledModule
{
    [Authored] private BaseCollectionZone collectionZone;

    public void WaitForCollectionZoneEmpty(BrainEffectInstance effect)
    {
        // The zone is checked first because the callback reacts to exits only: registered on a
        // zone that is already empty, it would sit there until something had come in and left
        // again.
        if (!collectionZone.DoesContainAnyActivePhysicsItems) Complete(effect);
        else RegisterCallback(new BrainCallback_CollectionZoneEmptyState(effect, AutoUnregisterCallbackAndComplete, collectionZone, waitForEmpty: true));
    }

    public void WaitForCollectionZoneNotEmpty(BrainEffectInstance effect)
    {
        // What already lies in the zone must be noticed here, since the callback looks at new
        // entries only.
        if (collectionZone.DoesContainAnyActivePhysicsItems) Complete(effect);
        else RegisterCallback(new BrainCallback_CollectionZoneEmptyState(effect, AutoUnregisterCallbackAndComplete, collectionZone, waitForEmpty: false));
    }

    public void WaitForAnyItemEnteredCollectionZone(BrainEffectInstance effect) => WaitForItemEnteredCollectionZone(effect, null);
    public void WaitForAnyItemExitedCollectionZone(BrainEffectInstance effect) => WaitForItemExitedCollectionZone(effect, null);

    /// <summary>
    /// A null kind lets any item count, which the wait for any item relies on. Items already inside
    /// don't complete the wait; one of them would have to leave and come in again.
    /// </summary>
    public void WaitForItemEnteredCollectionZone(BrainEffectInstance effect, WorldItemData worldItemData) =>
        RegisterCallback(new BrainCallback_CollectionZoneChange(effect, AutoUnregisterCallbackAndComplete, collectionZone, waitForEnter: true, worldItemData));

    public void WaitForItemExitedCollectionZone(BrainEffectInstance effect, WorldItemData worldItemData) =>
        RegisterCallback(new BrainCallback_CollectionZoneChange(effect, AutoUnregisterCallbackAndComplete, collectionZone, waitForEnter: false, worldItemData));

    /// <summary>The number is the full name of a kind, so that a template can be given one.</summary>
    public void WaitForNumberOfAnyItemsAddedToCollectionZone(BrainEffectInstance effect, WorldItemData numberOfItemsToHaveInZone) =>
        WaitForNumberOfAnyItemsIntAddedToCollectionZone(effect, numberOfItemsToHaveInZone.NameAsNumber);

    /// <summary>
    /// The number is a net gain from now on, not the zone's content: with 3 asked for and 5 items
    /// already inside, 3 more have to come in, and further ones to make up for any that leave
    /// meanwhile.
    /// </summary>
    public void WaitForNumberOfAnyItemsIntAddedToCollectionZone(BrainEffectInstance effect, int numberOfItemsToHaveInZone) =>
        RegisterCallback(new BrainCallback_CollectionZoneTotalAdded(effect, AutoUnregisterCallbackAndComplete, collectionZone, numberOfItemsToHaveInZone));

    public void WaitForNewItemAdded(BrainEffectInstance effect) =>
        RegisterCallback(new BrainCallback_NewItemAdded(effect, AutoUnregisterCallbackAndComplete, collectionZone));

    [BrainEffectOutcomes("True", "False")]
    public void DoesCollectionZoneHaveMoreThanNumberOfPickupableNonlivingItems(BrainEffectInstance effect, int numberOfItems)
    {
        // Living things and items that can't be picked up are left out. The comparison below is
        // strict: with 2 items counted, a number of 1 gives True and a number of 2 gives False.
        int count = collectionZone.ActivePhysicsItemsTriggerInfo.Count(static i =>
            i.PhysicsItem.TryGet<PickupableItem>(out _) && !LivingThingController.IsLivingThing(i.PhysicsItem.WorldItem));
        Complete(effect, count > numberOfItems ? "True" : "False");
    }
}

/// <summary>Waits until a zone is empty, or no longer so.</summary>
public class BrainCallback_CollectionZoneEmptyState : BrainCallback
{
    public BrainCallback_CollectionZoneEmptyState(
        BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, BaseCollectionZone zone, bool waitForEmpty)
        : base(effect, complete)
    {
        // One exit may leave other items behind, so the zone is asked again each time. An entry is
        // enough by itself, so the first one finishes the wait without a look at the zone.
        if (waitForEmpty)
            Listen<Action<PhysicsItem, BaseCollectionZone>>(
                (_, _) => FinishIf(!zone.DoesContainAnyActivePhysicsItems), h => zone.OnItemExitTrigger += h, h => zone.OnItemExitTrigger -= h);
        else Listen<Action<PhysicsItem, BaseCollectionZone>>((_, _) => Finish(), h => zone.OnItemEnterTrigger += h, h => zone.OnItemEnterTrigger -= h);
    }
}

/// <summary>Waits until an item of a kind, or any, comes into a zone or leaves it.</summary>
public class BrainCallback_CollectionZoneChange : BrainCallback
{
    public BrainCallback_CollectionZoneChange(
        BrainEffectInstance effect, Action<BrainEffectInstance, string> complete,
        BaseCollectionZone zone, bool waitForEnter, WorldItemData waitForWID)
        : base(effect, complete)
    {
        // An item without a WorldItem has no kind to compare, so it passes only when no kind was
        // asked for.
        void Changed(PhysicsItem item, BaseCollectionZone at) => FinishIf(waitForWID == null || (item.WorldItem && item.WorldItem.Data == waitForWID));

        if (waitForEnter) Listen<Action<PhysicsItem, BaseCollectionZone>>(Changed, h => zone.OnItemEnterTrigger += h, h => zone.OnItemEnterTrigger -= h);
        else Listen<Action<PhysicsItem, BaseCollectionZone>>(Changed, h => zone.OnItemExitTrigger += h, h => zone.OnItemExitTrigger -= h);
    }
}

/// <summary>Waits until so many more items have come into a zone than have left it, from now on.</summary>
public class BrainCallback_CollectionZoneTotalAdded : BrainCallback
{
    /// <summary>
    /// Entries minus exits since the wait began. It starts at 0 however full the zone is, and drops
    /// below 0 when items that were there before leave.
    /// </summary>
    private int addedItemCount;

    public BrainCallback_CollectionZoneTotalAdded(
        BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, BaseCollectionZone zone, int itemsToAdd)
        : base(effect, complete)
    {
        // The count rises before it is compared, so the entry that reaches the target finishes the
        // wait. With a target of 2, the order enter, exit, enter, enter counts 1, 0, 1, 2 and
        // finishes at the last. Even a target of 0 needs one entry, since nothing is compared
        // before that.
        Listen<Action<PhysicsItem, BaseCollectionZone>>((_, _) => FinishIf(++addedItemCount >= itemsToAdd), h => zone.OnItemEnterTrigger += h, h => zone.OnItemEnterTrigger -= h);
        // An exit only lowers the count and so can't reach the target; there is nothing to test
        // here.
        Listen<Action<PhysicsItem, BaseCollectionZone>>((_, _) => addedItemCount--, h => zone.OnItemExitTrigger += h, h => zone.OnItemExitTrigger -= h);
    }
}

/// <summary>Waits for an item that was not in the zone when the wait began.</summary>
public class BrainCallback_NewItemAdded : BrainCallback
{
    public BrainCallback_NewItemAdded(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, BaseCollectionZone zone) : base(effect, complete)
    {
        // The array is filled at once, so it keeps the contents of this moment while the zone
        // itself goes on changing.
        PhysicsItem[] known = [.. zone.ActivePhysicsItemsTriggerInfo.Select(static i => i.PhysicsItem)];
        // An item from the array may leave and return without finishing the wait.
        Listen<Action<PhysicsItem, BaseCollectionZone>>((item, _) => FinishIf(!known.Contains(item)), h => zone.OnItemEnterTrigger += h, h => zone.OnItemEnterTrigger -= h);
    }
}
