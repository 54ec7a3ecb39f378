using System.Collections;
using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>Surf that rocks what lies in it, and brings new shells for those that are taken.</summary>
/// <remarks>Here: what there is to find. How the waves move it stands beside it.</remarks>
public partial class SeashellCollectingController : Component
{
    private const float Settling = 0.3f; // seconds

    /// <summary>A kind of thing that the sea keeps bringing.</summary>
    public class itemToSpawn
    {
        [Authored] private PhysicsItem prefab;
        [Authored] private WorldItemData thisData;
        [Authored] private int minimumRequired;

        public PhysicsItem Prefab => prefab;
        public WorldItemData Kind => thisData;
        public int MinimumRequired => minimumRequired;
    }

    [Authored] private BaseCollectionZone waveEffectArea;
    [Authored] private WorldItemData[] itemsExcludedFromWaves = [];
    [Authored] private itemToSpawn[] spawnSettings = [];
    [Authored] private Transform[] spawnPositions = [];

    /// <summary>Metres to each side of a position, along the world's x and z.</summary>
    [Authored] private Vector2 spawnAreaBounds;

    /// <summary>So many are there at first, whatever the kinds need.</summary>
    [Authored] private int maximumItemCount;

    private bool hasSpawned;

    /// <summary>The templates of what always lies in it.</summary>
    public IEnumerable<string> Stock => spawnSettings.SelectMany(static s => Enumerable.Repeat(s.Prefab.SceneObject.Template, s.MinimumRequired));

    /// <summary>Once all that was left here lies in its place again.</summary>
    private IEnumerator Fill()
    {
        yield return Wait.Seconds(Settling);

        hasSpawned = true;
        bool isNew = itemsInCollection.Count == 0; // otherwise it only goes on
        foreach (var setting in spawnSettings) RestoreMinimum(setting.Kind);
        for (int total = spawnSettings.Sum(static s => s.MinimumRequired); isNew && total < maximumItemCount; total++)
            SpawnSingleThingAcrossZones(MathUtils.Random(spawnSettings));
    }

    protected override void OnEnabled()
    {
        // A place that was left has forgotten nothing.
        foreach (var entry in waveEffectArea.ActivePhysicsItemsTriggerInfo) ItemEntered(entry.PhysicsItem, waveEffectArea);
        waveEffectArea.OnItemEnterTrigger += ItemEntered;
        waveEffectArea.OnItemExitTrigger += ItemLeft;
        if (!hasSpawned) Start(Fill());
    }

    protected override void OnDisabled()
    {
        waveEffectArea.OnItemEnterTrigger -= ItemEntered;
        waveEffectArea.OnItemExitTrigger -= ItemLeft;
        while (itemsInCollection.Count > 0) Forget(itemsInCollection.Count - 1);
    }

    private itemToSpawn SettingOf(WorldItemData kind) => Array.Find(spawnSettings, s => s.Kind == kind);

    private void SpawnSingleThingAcrossZones(itemToSpawn setting)
    {
        var at = MathUtils.Random(spawnPositions).Position;
        at += new Vector3(SharedRandom.Range(-spawnAreaBounds.x, spawnAreaBounds.x), 0f, SharedRandom.Range(-spawnAreaBounds.y, spawnAreaBounds.y));
        SpawnUtils.SpawnFromTemplate(setting.Prefab, at, SharedRandom.Rotation, this.GetTransientSceneRoot());
    }

    private void ItemEntered(PhysicsItem item, BaseCollectionZone zone)
    {
        var kind = item.WorldItem.Data;
        if (!itemsExcludedFromWaves.Contains(kind) && !itemsInCollection.Exists(i => i.Item == item)) Remember(item, hasLifetime: SettingOf(kind) is not null);
    }

    private void ItemLeft(PhysicsItem item, BaseCollectionZone zone)
    {
        var kind = item.WorldItem.Data;
        int place = itemsInCollection.FindIndex(i => i.Item == item);
        if (place >= 0)
        {
            Forget(place);
            if (IsActive) Start(RestoreMinimumSoon(kind));
        }
        else if (item.IsActive && !itemsExcludedFromWaves.Contains(kind)) // the sea's own are gone already
            Log.Error("Tried to remove a valid wave affected thing from a list it was never added to! "
                + "Events on the seashell collecting controller are firing incorrectly. Notify Gorran, or equivalent dev!", SceneObject);
    }

    private IEnumerator RestoreMinimumSoon(WorldItemData kind)
    {
        yield return null;
        RestoreMinimum(kind);
    }

    private void RestoreMinimum(WorldItemData kind)
    {
        if (!hasSpawned || SettingOf(kind) is not { } setting) return;

        int count = itemsInCollection.Count(i => i.Item.WorldItem.Data == kind);
        for (; count < setting.MinimumRequired; count++) SpawnSingleThingAcrossZones(setting);
    }
}
