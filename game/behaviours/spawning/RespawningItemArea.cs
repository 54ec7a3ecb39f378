/*
 * Groups the spawners into one Supply per kind of item, and runs a coroutine that spawns for the
 * first kind below the minimum until none is short. It starts on enabling and again when an item
 * leaves the zone. The count adds what the zone lists to the supply's Unseen, which holds new
 * items that the zone may not have noticed yet and items that went to sleep with the place. Both
 * the end of the loop and the avoidance of surplus spawns rest on that list.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>Keeps a supply: whenever too few of a kind are left in an area, its spawners bring more.</summary>
public class RespawningItemArea : Component
{
    /// <summary>Seconds until a new item has surely been noticed by the area.</summary>
    private const float SecondsToNotice = 1f, SecondsToWake = 0.1f;

    [Authored] private PickupableItemCollectionZone itemZoneToWatch;

    /// <summary>They wait to be asked. Those of a kind take turns.</summary>
    [Authored] private SceneObjectTemplateSpawner[] spawners = [];
    [Authored] private int minNumberOfItemsPerWorldItemData = 1, numberToSpawnWhenMinimumReached = 1;

    /// <summary>Seconds between two spawns, except for whoever has just arrived: all is there then.</summary>
    [Authored] private float delayBetweenSpawns = 0.5f;
    [Authored] private OneShotEffect poofEffect;

    private readonly List<Supply> supplies = [];
    private Routine respawning;

    /// <summary>It knows now what it keeps.</summary>
    public event Action<RespawningItemArea> OnItemsToWatchListBuilt;

    /// <summary>The kinds that it keeps.</summary>
    public IEnumerable<WorldItemData> ItemsToWatch => supplies.Select(static s => s.Kind);

    protected override void OnCreated()
    {
        // Spawners that spawn by themselves, or whose template yields no kind, are logged and left
        // out; the others join the supply of their kind, and the first of a kind founds it.
        foreach (var spawner in spawners)
        {
            if (spawner.SpawnsByItself) Log.Error($"Spawner {spawner} is set to spawn automatically, so it cannot be used with {this}", spawner.SceneObject);
            else if (WorldItemData.GetWorldItemDataOfPrefab(spawner.Template) is not { } kind)
                Log.Error($"Couldn't identify a WorldItemData associated with prefab '{spawner.Template}', so it can't be respawned using {this}");
            else if (supplies.Find(s => s.Kind == kind) is { } supply) supply.Spawners.Add(spawner);
            else supplies.Add(new(kind, spawner));
        }
        OnItemsToWatchListBuilt?.Invoke(this);
    }

    protected override void OnEnabled()
    {
        itemZoneToWatch.OnPropertyItemExited += ItemExited;
        respawning = Start(Respawn(isInstant: true));
    }

    protected override void OnDisabled()
    {
        itemZoneToWatch.OnPropertyItemExited -= ItemExited;
        foreach (var item in itemZoneToWatch.CollectionList) KeepInMind(item);
    }

    private void ItemExited(PickupableItem item)
    {
        // Drop it here first, or an item that has just left would still count until its deadline.
        foreach (var supply in supplies) supply.Unseen.RemoveAll(u => u.Item == item);
        // An item that was merely switched off stays in the count; one that was carried out or is
        // being destroyed prompts a respawn.
        if (item && !item.SceneObject.ActiveInHierarchy && !item.SceneObject.IsDoomed) KeepInMind(item);
        else if (IsActive) StartOnce(ref respawning, Respawn(isInstant: false));
    }

    /// <summary>Asleep with the place around, it still lies there.</summary>
    private void KeepInMind(PickupableItem item) => supplies.Find(s => s.Kind == item.WorldItem.Data)?.Unseen.Add((item, float.PositiveInfinity));

    private IEnumerator Respawn(bool isInstant)
    {
        yield return Wait.Seconds(isInstant ? SecondsToWake : delayBetweenSpawns);

        // When instant, this runs through without a pause, so it can end only because each new
        // item counts through Unseen at once. With none there, a minimum of 3 and 2 per batch, it
        // spawns 2, then 2 more, and stops at 4.
        while (FindScarce() is { } supply)
        {
            for (int i = 0; i < numberToSpawnWhenMinimumReached; i++) Spawn(supply, isInstant);
            if (!isInstant) yield return Wait.Seconds(delayBetweenSpawns);
        }
    }

    private Supply FindScarce()
    {
        foreach (var supply in supplies)
            if (FindItems(supply).Count() < minNumberOfItemsPerWorldItemData) return supply;
        return null;
    }

    /// <summary>With those that the area has yet to notice.</summary>
    private IEnumerable<PickupableItem> FindItems(Supply supply)
    {
        var seen = itemZoneToWatch.CollectionList;
        // Whatever the zone lists by now must go, or it would be counted twice.
        supply.Unseen.RemoveAll(u => !u.Item || Time.Now > u.Until || seen.Contains(u.Item));
        // A sleeper has no deadline until it is active again; from then on the zone has one second
        // to notice it.
        for (int i = 0; i < supply.Unseen.Count; i++)
            if (supply.Unseen[i] is ({ SceneObject.ActiveInHierarchy: true } awake, float.PositiveInfinity)) supply.Unseen[i] = (awake, Time.Now + SecondsToNotice);
        return seen.Where(i => i.WorldItem.Data == supply.Kind).Concat(supply.Unseen.Select(static u => u.Item));
    }

    private void Spawn(Supply supply, bool isInstant)
    {
        var spawner = supply.TakeTurn();
        if (!isInstant && poofEffect != null) OneShotEffectManager.Instance.PlayEffect(poofEffect, spawner.Transform.Position, spawner.Transform.Rotation);
        var item = spawner.SpawnObject().Get<PickupableItem>();
        ItemRetrievalManager.Instance?.NoteRenewal(spawner.Template);
        item.Transform.SetParent(this.GetTransientSceneRoot());
        supply.Unseen.Add((item, Time.Now + SecondsToNotice));
    }

    private sealed class Supply(WorldItemData kind, SceneObjectTemplateSpawner first)
    {
        private int next;

        public WorldItemData Kind { get; } = kind;
        public List<SceneObjectTemplateSpawner> Spawners { get; } = [first];
        public List<(PickupableItem Item, float Until)> Unseen { get; } = [];

        /// <summary>
        /// With two spawners the index runs 0, 1, 0, 1.
        /// </summary>
        public SceneObjectTemplateSpawner TakeTurn() => Spawners[next++ % Spawners.Count];
    }
}
