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

    protected override void OnCreated()
    {
        foreach (var spawner in spawners)
        {
            if (spawner.SpawnsByItself) Log.Error($"Spawner {spawner} is set to spawn automatically, so it cannot be used with {this}", spawner.SceneObject);
            else if (WorldItemData.GetWorldItemDataOfPrefab(spawner.Template) is not { } kind)
                Log.Error($"Couldn't identify a WorldItemData associated with prefab '{spawner.Template}', so it can't be respawned using {this}");
            else if (supplies.Find(s => s.Kind == kind) is { } supply) supply.Spawners.Add(spawner);
            else supplies.Add(new(kind, spawner));
        }
    }

    protected override void OnEnabled()
    {
        itemZoneToWatch.OnPropertyItemExited += ItemExited;
        respawning = Start(Respawn(isInstant: true));
    }

    protected override void OnDisabled() => itemZoneToWatch.OnPropertyItemExited -= ItemExited;

    private void ItemExited(PickupableItem item)
    {
        if (IsActive) StartOnce(ref respawning, Respawn(isInstant: false));
    }

    private IEnumerator Respawn(bool isInstant)
    {
        yield return Wait.Seconds(isInstant ? SecondsToWake : delayBetweenSpawns);

        while (FindScarce() is { } supply)
        {
            for (int i = 0; i < numberToSpawnWhenMinimumReached; i++) Spawn(supply, isInstant);
            if (!isInstant) yield return Wait.Seconds(delayBetweenSpawns);
        }
    }

    private Supply FindScarce()
    {
        foreach (var supply in supplies)
            if (Count(supply) < minNumberOfItemsPerWorldItemData) return supply;
        return null;
    }

    /// <summary>With those that are on their way into the area.</summary>
    private int Count(Supply supply)
    {
        int count = 0;
        foreach (var item in itemZoneToWatch.CollectionList)
            if (item.WorldItem.Data == supply.Kind) count++;
        supply.Fresh.RemoveAll(static f => !f.Item || Time.Now > f.Until);
        foreach (var (item, _) in supply.Fresh)
            if (!itemZoneToWatch.CollectionList.Contains(item)) count++;
        return count;
    }

    private void Spawn(Supply supply, bool isInstant)
    {
        var spawner = supply.TakeTurn();
        if (!isInstant && poofEffect != null) OneShotEffectManager.Instance.PlayEffect(poofEffect, spawner.Transform.Position, spawner.Transform.Rotation);
        var item = spawner.SpawnObject().Get<PickupableItem>();
        item.Transform.SetParent(this.GetTransientSceneRoot());
        supply.Fresh.Add((item, Time.Now + SecondsToNotice));
    }

    private sealed class Supply(WorldItemData kind, SceneObjectTemplateSpawner first)
    {
        private int next;

        public WorldItemData Kind { get; } = kind;
        public List<SceneObjectTemplateSpawner> Spawners { get; } = [first];
        public List<(PickupableItem Item, float Until)> Fresh { get; } = [];

        public SceneObjectTemplateSpawner TakeTurn() => Spawners[next++ % Spawners.Count];
    }
}
