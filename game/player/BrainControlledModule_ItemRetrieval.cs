using QuillfenVR;
using QuillfenVR.Brain;
using QuillfenVR.Teleportation;

/// <summary>Lets brains wait until something comes into the player's reach at a place or leaves it, and fetch what is out of reach.</summary>
public class BrainControlledModule_ItemRetrieval : BrainControlledModule
{
    public void WaitForAnyItemEnterPlayspace(BrainEffectInstance effect, TeleportZoneData zone) => WaitForItemEnterPlayspace(effect, null, zone);
    public void WaitForItemEnterPlayspace(BrainEffectInstance effect, WorldItemData wid, TeleportZoneData zone) =>
        WaitFor(effect, zone, waitForEnter: true, wid);
    public void WaitForAnyItemExitPlayspace(BrainEffectInstance effect, TeleportZoneData zone) => WaitForItemExitPlayspace(effect, null, zone);
    public void WaitForItemExitPlayspace(BrainEffectInstance effect, WorldItemData wid, TeleportZoneData zone) =>
        WaitFor(effect, zone, waitForEnter: false, wid);

    private void WaitFor(BrainEffectInstance effect, TeleportZoneData data, bool waitForEnter, WorldItemData wid)
    {
        var zone = TeleportManager.Instance.GetZoneByData(data);
        var playspace = zone == null ? null : ItemRetrievalManager.Instance.GetPlayspaceByTeleportZone(zone);
        if (playspace == null) Log.Error($"A brain waits for items at {data.Name}, which has no playspace", this);
        else RegisterCallback(new BrainCallback_RetrievalZoneChange(effect, AutoUnregisterCallbackAndComplete, playspace, waitForEnter, wid));
    }

    /// <summary>Takes all items out of a zone, back to where the player can reach them.</summary>
    public void RetrieveAllPickupablesInCollectionZone(BrainEffectInstance effect, UniqueObjectData uniqueObjectData)
    {
        if (UniqueObjectManager.Instance.GetObjectByUniqueObjectData(uniqueObjectData).Alive is { } place
            && place.TryGet(out PickupableItemCollectionZone zone))
        {
            foreach (var item in zone.CollectionList.ToArray())
                if (item != null) ItemRetrievalManager.Instance.TryRetrieveItem(item, ignoreItemInPlayspaceCheck: true);

            // It looks anew at what is left.
            zone.SceneObject.SetActive(false);
            zone.SceneObject.SetActive(true);
        }
        else Log.Error("No collection zone found. Probably passing in the wrong UOD. Object needs a pickupable collection zone", this);
        Complete(effect);
    }
}

/// <summary>Waits until an item of a kind, or any, comes into a playspace or leaves it.</summary>
public class BrainCallback_RetrievalZoneChange : BrainCallback
{
    public BrainCallback_RetrievalZoneChange(
        BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, ItemRetrievalPlayspace playspace, bool waitForEnter, WorldItemData waitForWID)
        : base(effect, complete)
    {
        void Changed(PickupableItem item, ItemRetrievalZone at) => FinishIf(waitForWID == null || ReferenceEquals(item.WorldItem.Data, waitForWID));

        if (waitForEnter) Listen<ItemRetrievalZoneHandler>(Changed, h => playspace.OnItemEnteredZone += h, h => playspace.OnItemEnteredZone -= h);
        else Listen<ItemRetrievalZoneHandler>(Changed, h => playspace.OnItemExitedZone += h, h => playspace.OnItemExitedZone -= h);
    }
}
