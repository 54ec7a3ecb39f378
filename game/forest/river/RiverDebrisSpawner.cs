/*
 * Keeps one RiverPool for each entry of debrisInfos and, at random intervals, takes an item from a
 * pool picked by weight and lets it go at a random spawn place. CheckIfNewSpawnNeeded spawns and
 * then books its own next call for as long as spawning is enabled. What reaches destroyZone goes
 * back to the pool that owns it, or is destroyed when no pool does. Pools and entries are matched
 * by index, so debrisInfos must keep its order and length once OnCreated has run.
 */
using QuillfenVR;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>Lets things drift down a river, one after another.</summary>
public class RiverDebrisSpawner : Component
{
    private const float SecondsUntilTakenOut = 0.01f, SecondsUntilGone = 0.1f;

    [Authored] private List<Transform> placesToSpawnDebris = [];
    [Authored] private List<WeightedSpawnablePrefab> debrisInfos = [];

    /// <summary>Seconds.</summary>
    [Authored] private FloatRange timeBetweenEachPrefabSpawned = new(4f, 9f);
    [Authored] private PhysicsItemCollectionZone destroyZone;

    /// <summary>Together they cover the river.</summary>
    [Authored] private List<PickupableItemCollectionZone> pickupableZones = [];

    private RiverPool<GrabbableItem>[] debrisPools;
    /// <summary>
    /// The second flag says that a call of CheckIfNewSpawnNeeded is pending. Without it, switching
    /// spawning on twice would start two chains of timers and double the rate.
    /// </summary>
    private bool spawningEnabled, spawnInvokeRegistered;

    protected override void OnCreated()
    {
        var poolParent = new SceneObject("DebrisPool", Transform).Transform;
        debrisPools = [.. debrisInfos.Select(info => new RiverPool<GrabbableItem>(info.Prefab, poolParent))];
    }

    protected override void OnEnabled()
    {
        RestockPools();
        EnableSpawning(true);
        destroyZone.OnPropertyItemEntered += ItemGotToEndOfRiver;
        TeleportManager.Instance.OnTeleport += PlayerTeleported;
    }

    protected override void OnDisabled()
    {
        EnableSpawning(false);
        foreach (var pool in debrisPools)
            foreach (var item in pool.FindAfloat()) pool.Park(item); // also what is between its zones: nothing drifts while nobody looks
        destroyZone.OnPropertyItemEntered -= ItemGotToEndOfRiver;
        TeleportManager.Instance?.OnTeleport -= PlayerTeleported;
    }

    private void PlayerTeleported(TeleportZone to, TeleportZone from)
    {
        if (to != null && to.SceneObject.Scene == SceneObject.Scene) RestockPools();
    }

    public void RestockPools()
    {
        for (int i = 0; i < debrisPools.Length; i++) debrisPools[i].Restock(debrisInfos[i].PoolSize);
    }

    /// <summary>Off, it also takes away what drifts about, unless somebody holds it.</summary>
    public void EnableSpawning(bool spawningOn)
    {
        spawningEnabled = spawningOn;
        if (spawningOn)
        {
            if (!IsActive || spawnInvokeRegistered) return; // asleep, it begins when it wakes

            TimeManager.Invoke(CheckIfNewSpawnNeeded, timeBetweenEachPrefabSpawned.Random());
            spawnInvokeRegistered = true;
            return;
        }
        // Each zone's list is copied first, because processing an item puts it to sleep, and a
        // list that changes during its own foreach throws.
        foreach (var zone in pickupableZones)
            foreach (var item in zone.CollectionList.ToArray())
                if (item != null
                    && !item.IsCurrInHand
                    && item.PhysicsItem != null
                    && debrisInfos.Exists(i => i.Data == item.WorldItem.Data))
                {
                    ProcessItemAtEndOfRiver(item.PhysicsItem);
                }
        TimeManager.CancelInvoke(CheckIfNewSpawnNeeded);
        spawnInvokeRegistered = false;
    }

    public void CheckIfNewSpawnNeeded()
    {
        SpawnItemNow();
        // The pending call has just been used up, so the flag now depends on whether the next line
        // books another.
        spawnInvokeRegistered = spawningEnabled;
        if (spawningEnabled) TimeManager.Invoke(CheckIfNewSpawnNeeded, timeBetweenEachPrefabSpawned.Random());
    }

    public void SpawnItemNow()
    {
        // Without any weight nothing is spawned, but the timer goes on.
        if (GetRandomWeightedPrefab() is not { } info) return;

        var item = debrisPools[debrisInfos.IndexOf(info)].Take();
        // It leaves the pool's parent and gets its place while still asleep, so it never shows up
        // at the pool.
        item.Transform.SetParent(this.GetTransientSceneRoot());
        (item.Transform.Position, item.Transform.Rotation) = (MathUtils.Random(placesToSpawnDebris).Position, SharedRandom.Rotation);
        item.SceneObject.SetActive(true);
    }

    /// <summary>None when nothing has any weight.</summary>
    public WeightedSpawnablePrefab GetRandomWeightedPrefab()
    {
        // With weights 1 and 3 the draw lies between 0 and 4. A draw of 2.5 is not below 1, but is
        // below 1 + 3, so the second entry comes, three times as often as the first. An entry of
        // weight 0 doesn't raise the sum and is passed over.
        float cursor = SharedRandom.Range(0f, debrisInfos.Sum(static i => i.Weight)), sum = 0f;
        foreach (var info in debrisInfos)
        {
            sum += info.Weight;
            if (cursor < sum) return info;
        }
        // The draw may hit the very end.
        if (debrisInfos.FindLast(static i => i.Weight > 0f) is { } last) return last;

        Log.Error($"Weight cursor was larger than total weight of objects! Compare:{sum} and {cursor}", this);
        return null;
    }

    // Its other behaviours hear first that it came in.
    private void ItemGotToEndOfRiver(PhysicsItem item) => TimeManager.Invoke(TakeOut, item, SecondsUntilTakenOut);
    private void TakeOut(object item) => ProcessItemAtEndOfRiver((PhysicsItem)item);

    /// <summary>Its own come again, all else goes. Fish belong to others.</summary>
    public void ProcessItemAtEndOfRiver(PhysicsItem item)
    {
        if (item == null || item.TryGet(out FishController _)) return;
        // Park puts the item to sleep itself, and Any stops at the pool that accepts it. An item
        // that was grabbed has left its pool through GiveUp, so none accepts it and it is
        // destroyed below.
        if (item.GrabbableItem != null && debrisPools.Any(p => p.Park(item.GrabbableItem))) return;

        item.SceneObject.SetActive(false);
        Destroy(item.SceneObject, SecondsUntilGone);
    }

    /// <summary>Something that drifts, and how often it comes.</summary>
    public class WeightedSpawnablePrefab
    {
        [Authored] private GrabbableItem prefab;
        [Authored] private WorldItemData data;
        [Authored] private float weight = 1f;
        /// <summary>
        /// What Restock fills up to, counting those afloat. It is no upper limit: Take makes
        /// another when none is waiting.
        /// </summary>
        [Authored] private int poolSize = 2;

        public GrabbableItem Prefab => prefab;
        public WorldItemData Data => data;
        public float Weight => weight;
        public int PoolSize => poolSize;
    }
}
