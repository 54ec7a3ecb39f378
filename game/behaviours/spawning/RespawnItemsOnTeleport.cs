using System.Collections;
using QuillfenVR;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>Tops up one kind of item whenever the player comes to a place, or leaves it.</summary>
public class RespawnItemsOnTeleport : Component, IContinuousItemSupplier
{
    /// <summary>Until the zone has noticed what lies in it.</summary>
    private const float SecondsToNotice = 0.1f;

    [Authored] private PhysicsItemCollectionZone collectionZone;
    [Authored] private TeleportZoneData thisZone;
    [Authored] private SceneObject prefabToSpawn;
    [Authored] private WorldItemData itemToMonitor;
    [Authored] private int numberToMaintainWithinZone = 3;

    /// <summary>They fall from its middle height, anywhere in it.</summary>
    [Authored] private BoxCollider areaToSpawnIn;

    /// <summary>Those that lie about elsewhere may be cleared away, as more always come.</summary>
    [Authored] private bool itemsCountAsContinuousSupply = true;

    event Action<IContinuousItemSupplier> IContinuousItemSupplier.OnSuppliedItemsWillChange { add { } remove { } }
    event Action<IContinuousItemSupplier> IContinuousItemSupplier.OnSuppliedItemsFinishedChanging { add { } remove { } }

    public bool Keeps(WorldItemData kind) => kind == itemToMonitor;

    public ContinuouslySuppliedItemSetDefinition[] GetSuppliedItems() =>
        itemsCountAsContinuousSupply ? [new(itemToMonitor, cleanupWithChildren: false, cleanupWithParent: false)] : [];

    protected override void OnEnabled()
    {
        TeleportManager.Instance.OnTeleport += Teleported;
        if (itemsCountAsContinuousSupply) ItemRetrievalManager.Instance.RegisterContinuousItemSupplier(this);
        if (TeleportManager.Instance.CurrentZoneData == thisZone) Start(TopUpSoon()); // the player may be there before the place wakes
    }

    protected override void OnDisabled()
    {
        TeleportManager.Instance?.OnTeleport -= Teleported;
        ItemRetrievalManager.Instance?.UnregisterContinuousItemSupplier(this);
    }

    private void Teleported(TeleportZone to, TeleportZone from)
    {
        if ((to != null && to.TeleportZoneData == thisZone) || (from != null && from.TeleportZoneData == thisZone)) TopUp();
    }

    private IEnumerator TopUpSoon()
    {
        yield return Wait.Seconds(SecondsToNotice);
        TopUp();
    }

    private void TopUp()
    {
        int missing = numberToMaintainWithinZone;
        foreach (var item in collectionZone.CollectionList)
            if (item.WorldItem.Data == itemToMonitor) missing--;
        for (; missing > 0; missing--) SpawnUtils.SpawnFromTemplate(prefabToSpawn, RandomPlace(), Quaternion.Identity, this.GetTransientSceneRoot());
    }

    private Vector3 RandomPlace()
    {
        var reach = areaToSpawnIn.Size * 0.5f;
        var place = areaToSpawnIn.Center + new Vector3(SharedRandom.Range(-reach.x, reach.x), 0f, SharedRandom.Range(-reach.z, reach.z));
        return areaToSpawnIn.Transform.ToWorldPoint(place);
    }
}
