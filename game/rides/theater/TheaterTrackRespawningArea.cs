using QuillfenVR;

/// <summary>A table of props that never runs out: whatever is taken comes again, and what lies about goes with the table.</summary>
public class TheaterTrackRespawningArea : Component, IKeepsStock
{
    [Authored] private TheaterTrackPayload payloadController;

    /// <summary>One for each kind; they spawn when they are told to.</summary>
    [Authored] private SceneObjectTemplateSpawner[] spawners = [];
    [Authored] private PickupableItemCollectionZone trackedZone;

    private readonly List<PickupableItem> trackedItems = [];
    private readonly Dictionary<WorldItemData, SceneObjectTemplateSpawner> spawnersByKind = [];

    /// <summary>It lies on the table, and goes with it.</summary>
    public bool IsInStock(PickupableItem item) => trackedItems.Contains(item) && Transform.IsBelow(item.Transform.Parent);

    protected override void OnCreated()
    {
        foreach (var (index, spawner) in spawners.Index())
        {
            if (spawner.SpawnsByItself) Log.Error($"This spawner shouldn't be set to spawnOnAwake or SpawnOnStart or things will break! Index:{index}", this);

            var template = SpawnUtils.GetBaseTemplate(spawner.Template);
            if (!template.TryGet(out WorldItem item)) Log.Error("Tried to register something with no world item!", this);
            else if (!spawnersByKind.TryAdd(item.Data, spawner))
                Log.Warning("Tried to register two spawners! If you really want to do this, change the code", this);
        }
    }

    protected override void OnEnabled()
    {
        payloadController.OnLocked += ClearAway;
        payloadController.OnUnlocked += Stock;
        trackedZone.OnPropertyItemEntered += ItemEntered;
        trackedZone.OnPropertyItemExited += ItemExited;
    }

    protected override void OnDisabled()
    {
        payloadController.OnLocked -= ClearAway;
        payloadController.OnUnlocked -= Stock;
        trackedZone.OnPropertyItemEntered -= ItemEntered;
        trackedZone.OnPropertyItemExited -= ItemExited;
        ClearAway(payloadController); // the show is over, also for who has left in the middle of it
    }

    private void ItemEntered(PickupableItem item)
    {
        if (!payloadController.IsLocked && spawnersByKind.ContainsKey(item.WorldItem.Data) && !trackedItems.Contains(item)) trackedItems.Add(item);
    }

    private void ItemExited(PickupableItem item)
    {
        var kind = item.WorldItem.Data;
        if (payloadController.IsLocked || !spawnersByKind.TryGetValue(kind, out var spawner)) return;

        trackedItems.Remove(item);
        if (!trackedItems.Exists(i => i != null && i.WorldItem.Data == kind)) Spawn(spawner);
    }

    private void ClearAway(TheaterTrackPayload payload)
    {
        foreach (var item in trackedItems)
            if (item != null) Destroy(item.SceneObject);
        trackedItems.Clear();
    }

    private void Stock(TheaterTrackPayload payload)
    {
        foreach (var spawner in spawnersByKind.Values) Spawn(spawner);
    }

    /// <summary>Beside the payload, which would hide even what has long been carried away.</summary>
    private void Spawn(SceneObjectTemplateSpawner spawner) => spawner.SpawnObject().Transform.SetParent(payloadController.Track.Transform);
}
