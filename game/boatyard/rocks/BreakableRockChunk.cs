using QuillfenVR;

/// <summary>A piece of a rock face, with something behind it. Once it is gone, it stays so.</summary>
public class BreakableRockChunk : CrackingRock
{
    [Authored] private BaseTemplateSpawner lootPrefabSpawner;

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        if (Health == 0) WorldItem.PutAside();
    }

    protected override void Free()
    {
        if (lootPrefabSpawner != null && lootPrefabSpawner.SpawnObject() is { } loot && loot.TryGet(out WorldItem item)) item.PutIntoWorld();
        Health = 0;
        StateChanged();
        WorldItem.PutAside(); // a saved game knows nothing of what is destroyed, and would bring it back
    }
}
