using QuillfenVR;

/// <summary>Keeps bringing new things to break, and takes them back when they are broken or too old.</summary>
/// <remarks>They are used again, so they must outlive their breaking.</remarks>
public class BreakableItemPooledSpawner : Component
{
    // Set in the template.
    [Authored] private BreakableItem breakableItemPrefab;

    /// <summary>Metres to all sides, at the spawner's height.</summary>
    [Authored] private float spawnRadius = 1f;

    /// <summary>No more than these are about at a time.</summary>
    [Authored] private int poolCapacity;

    // Seconds.
    [Authored] private float lifeTime;
    [Authored] private MinMaxRangedFloat randomSpawnRateRange;
    [Authored] private bool useRandomScale;
    [Authored] private MinMaxRangedFloat randomScaleRange;

    private readonly List<(BreakableItem Item, float Until)> spawned = [];
    private ObjectPool<BreakableItem> pool;
    private float nextSpawnTime;

    protected override void OnCreated() => pool = new(breakableItemPrefab, poolCapacity, autoManageActiveState: true, autoInitOnPoolEmpty: false, Transform);
    protected override void OnEnabled() => WaitForNext();

    protected override void OnFrame()
    {
        // The oldest come first.
        while (spawned.Count > 0 && Time.Now >= spawned[0].Until) Return(spawned[0].Item);
        if (Time.Now < nextSpawnTime) return;

        Spawn();
        WaitForNext();
    }

    private void WaitForNext() => nextSpawnTime = Time.Now + randomSpawnRateRange.GetRandomInRange();

    private void Spawn()
    {
        if (!pool.HasAvailableObject) return;

        var place = SharedRandom.InsideSphere * spawnRadius;
        var item = pool.Fetch(Transform.Position + new Vector3(place.x, 0f, place.z), Quaternion.Identity, useRandomScale, Vector3.One * randomScaleRange.GetRandomInRange());
        item.OnBreak += Return;
        spawned.Add((item, Time.Now + lifeTime));
    }

    private void Return(BreakableItem item)
    {
        spawned.RemoveAll(s => s.Item == item);
        item.OnBreak -= Return;
        item.Fix();
        if (item.Get<Body>() is { IsKinematic: false } body) body.Halt();
        pool.Release(item);
    }
}
