using QuillfenVR;

/// <summary>A piece of a rock face, with something behind it.</summary>
public class BreakableRockChunk : CrackingRock
{
    [Authored] private BaseTemplateSpawner lootPrefabSpawner;

    protected override void Free()
    {
        if (lootPrefabSpawner != null && lootPrefabSpawner.SpawnObject() is { } loot && loot.TryGet(out WorldItem item)) item.PutIntoWorld();
        Destroy(SceneObject);
    }
}
