/*
 * Keeps the register of scene groups and of the controllers of loaded scenes, and starts the
 * activation or deactivation of a single scene. On creation the overrides come first, then the
 * choice of settings for this hardware, then a group for each shipped scene that has none. A
 * SceneController enters itself when it is created and leaves through SceneDestroyed; its entries
 * by name and by build index have to come and go together.
 */
namespace QuillfenVR.SceneManagement;

/// <summary>Knows the groups of scenes and the scenes that are loaded, and moves the player from one group to another.</summary>
public partial class MultiSceneController : SingletonBehaviour<MultiSceneController>
{
    // The game's places, in the order in which a new player comes to them.
    [Authored] private List<SceneGroupDefinition> sceneGroups = [];
    [Authored] private MultiSceneControllerSettings defaultSettings = new();
    [Authored] private List<MultiSceneControllerHardwareOverrideSettings> hardwareSpecificSettings = [];

    /// <summary>
    /// Keyed by group name. IsLoaded asks only whether an entry exists, so adding or removing one
    /// is what changes its answer.
    /// </summary>
    private readonly Dictionary<string, SceneGroupStatus> sceneGroupStatusLookup = [];
    private readonly Dictionary<string, SceneController> sceneControllerLookupByName = [];
    private readonly Dictionary<int, SceneController> sceneControllerLookupByBuildIndex = [];
    private MultiSceneControllerSettings settings;

    public IReadOnlyList<SceneGroupDefinition> SceneGroups => sceneGroups;
    public SceneGroupDefinition CurrentSceneGroup { get; private set; }

    protected override void OnCreated()
    {
        base.OnCreated();
        ApplyOverrides();
        // The first entry for this hardware wins, so the order of the list matters; without a
        // match the default settings apply. OnStarted later writes to whichever object was chosen
        // here.
        settings = hardwareSpecificSettings.Find(static s => s.ShouldBeUsedForCurrentHardware) ?? defaultSettings;
        pauseRequest = new LensRequest<float>(this, 0f);
        // Must follow ApplyOverrides, which may replace the whole list of groups. A dummy group
        // joins that same list, so a scene that is listed twice finds the one made the first time.
        foreach (string scene in SceneList.Shipped)
            if (GetGroupBySceneName(scene) is null) GenerateDummyGroup(scene);
    }

    protected override void OnStarted()
    {
        if (ProgressionManager.IsDemo) settings.ForceSingleSceneGroupLoaded = true;
    }

    private void ApplyOverrides()
    {
        if (RuntimeOverridesManager.MultiSceneControllerOverrides is not { } overrides) return;

        defaultSettings = overrides.DefaultSettingsOverride ?? defaultSettings;
        hardwareSpecificSettings = overrides.HardwareSpecificSettingsOverride ?? hardwareSpecificSettings;
        sceneGroups = overrides.SceneGroupsOverride ?? sceneGroups;
        Log.Warning("Applied MultiSceneController Overrides!", this);
    }

    // ---- groups ----
    /// <summary>Awake or asleep.</summary>
    public bool IsLoaded(SceneGroupDefinition group) => sceneGroupStatusLookup.ContainsKey(group.Name);
    public SceneGroupDefinition GetGroupByName(string group) => sceneGroups.Find(g => g.Name == group);

    /// <summary>
    /// Names are compared exactly and without a layout suffix. If several groups hold the scene,
    /// the first in the list is returned.
    /// </summary>
    public SceneGroupDefinition GetGroupBySceneName(string scene)
    {
        foreach (var group in sceneGroups)
            foreach (var member in group.Scenes)
                if (member.SceneName == scene) return group;
        return null;
    }

    public SceneGroupDefinition GetGroupBySceneController(SceneController scene)
    {
        if (scene != null) return GetGroupBySceneName(scene.SceneName);

        Log.Warning("Requested a SceneGroupDefinition by passing in a null SceneController");
        return null;
    }

    /// <summary>
    /// Later calls return the status made by the first, so IsActive and HasBeenVisited survive
    /// them. From the first call on, IsLoaded is true for the group.
    /// </summary>
    public SceneGroupStatus AddSceneGroupToDictionaryIfNeeded(SceneGroupDefinition group)
    {
        if (group is null) return null;
        if (!sceneGroupStatusLookup.TryGetValue(group.Name, out var status)) sceneGroupStatusLookup[group.Name] = status = new SceneGroupStatus(group);
        return status;
    }

    /// <summary>Every scene belongs to a group: one that nobody has put into any gets its own. It has no status yet: that says that its scenes are loaded.</summary>
    private SceneGroupDefinition GenerateDummyGroup(string scene)
    {
        Log.Warning($"{scene} is not in a sceneGroup, so a dummy group will be generated.", this);
        var group = new SceneGroupDefinition(scene);
        sceneGroups.Add(group);
        return group;
    }

    // ---- scenes that are loaded ----
    public void AddSceneControllerToDictionary(SceneController scene)
    {
        if (scene == null) return;

        // Assigning by key lets the same controller be entered twice: by its own OnCreated, and by
        // the search through the root objects.
        sceneControllerLookupByName[scene.SceneName] = scene;
        sceneControllerLookupByBuildIndex[scene.SceneObject.Scene.BuildIndex] = scene;
    }

    /// <summary>Registers the controller at the root of a scene that has just been loaded.</summary>
    private SceneController AddSceneControllerToDictionary(string scene)
    {
        SceneController found = null;
        int count = 0;
        foreach (var root in World.Current.Scenes.Find(scene).Roots)
        {
            if (!root.TryGet(out SceneController controller)) continue;

            // The argument's type picks the public overload. With two controllers at the root, the
            // second replaces the first in both lookups and is the one returned.
            AddSceneControllerToDictionary(found = controller);
            count++;
        }
        if (count == 0) Log.Error($"MultiSceneController loaded scene \"{scene}\" with no SceneController root object", this);
        else if (count > 1) Log.Error($"MultiSceneController loaded scene \"{scene}\" with {count} SceneController root objects", this);
        return found;
    }

    public SceneController GetSceneController(string scene)
    {
        // The dictionary would throw on a null key, so null is caught and logged here. An unknown
        // name gives null without a message.
        if (scene is not null) return sceneControllerLookupByName.GetValueOrDefault(scene);

        Log.Error("Tried to GetSceneController with null sceneName", SceneObject);
        return null;
    }

    public SceneController GetSceneController(int buildIndex) => sceneControllerLookupByBuildIndex.GetValueOrDefault(buildIndex);

    public void SceneDestroyed(string scene, int buildIndex)
    {
        sceneControllerLookupByName.Remove(scene);
        sceneControllerLookupByBuildIndex.Remove(buildIndex);
    }

    /// <summary>
    /// Null means that no routine was started. The outer routine runs on this object, while the one
    /// for the delayed objects runs on the scene's controller.
    /// </summary>
    public Routine ActivateScene(string scene, bool immediate = false) =>
        GetSceneController(scene).Alive is { } found && !found.IsActivated ? Start(found._InternalBeginActivation(immediate)) : null;

    public Routine DeactivateScene(string scene, bool immediate = false) =>
        GetSceneController(scene).Alive is { } found && found.IsActivated ? Start(found._InternalBeginDeactivation(immediate)) : null;

    public bool IsAnySceneActivating
    {
        get
        {
            foreach (var scene in sceneControllerLookupByName.Values)
                if (scene != null && scene.IsActivationInProgress) return true;
            return false;
        }
    }
}
