namespace QuillfenVR;

/// <summary>A list of templates that belong to the core. Never spawned itself.</summary>
public class PrefabLoader : Component
{
    [Authored] private SceneObject[] prefabsToLoad = [];

    /// <summary>Spawns them under one object, which survives scene changes. Null when there are none.</summary>
    public SceneObject Load() => SpawnAll(prefabsToLoad, Name);

    internal static SceneObject SpawnAll(SceneObject[] templates, string name)
    {
        if (templates.Length == 0) return null;

        var holder = new SceneObject(name);
        holder.SetActive(false); // they wake together, so that none lacks one that comes after it
        foreach (var template in templates) SpawnUtils.SpawnFromTemplate(template, Vector3.Zero, Quaternion.Identity, holder.Transform);
        holder.SetActive(true);
        World.Current.Scenes.Keep(holder);
        return holder;
    }
}

/// <summary>The rig of one platform, and what else it needs.</summary>
public class PlatformLoader : Component
{
    [Authored] private MasterHMDAndInputController masterHMDAndInputControllerPrefab;
    [Authored] private SceneObject[] platformSpecificPrefabs = [];

    public MasterHMDAndInputController MasterHMDAndInputControllerInstance { get; private set; }

    public SceneObject Load()
    {
        MasterHMDAndInputControllerInstance = SpawnUtils.SpawnFromTemplate(masterHMDAndInputControllerPrefab);
        if (MasterHMDAndInputControllerInstance.GetBelow<SoundListener>() == null)
            Log.Warning("The rig hears nothing: it has no listener", MasterHMDAndInputControllerInstance);
        World.Current.Scenes.Keep(MasterHMDAndInputControllerInstance.SceneObject);
        return PrefabLoader.SpawnAll(platformSpecificPrefabs, "PlatformSpecificPrefabs");
    }
}
