/*
 * Brings the scenes of a group into the world, hides and shows them, and unloads them again. A
 * scene that wakes unasked reports to SceneAwoke, which may start LoadSceneGroupAsync for its
 * group: that loads the missing scenes side by side, runs the activation steps in order and then
 * fetches neighbouring groups, which stay hidden. Overlapping loads meet in shared fields: the
 * names of groups being loaded, the loads on hold and the count of scenes awakening.
 */
using System.Collections;
using QuillfenVR.Brain;
using QuillfenVR.Saving;
using QuillfenVR.Teleportation;
using static QuillfenVR.SceneManagement.SceneController;

namespace QuillfenVR.SceneManagement;

// Groups are loaded, switched on and off, and unloaded.
public partial class MultiSceneController
{
    /// <summary>Where hidden scenes stand, so that nothing of them can be met.</summary>
    private static readonly Vector3 OutOfTheWay = new(0f, 0f, 1000f);

    /// <summary>
    /// A name stands here until its group's scenes are loaded and, if asked for, activated.
    /// Meanwhile SceneAwoke only registers the scenes that wake, and starts nothing.
    /// </summary>
    private readonly List<string> groupsBeingLoaded = [];

    /// <summary>Loads that wait until all others are ready too.</summary>
    private readonly List<SceneLoad> loadsOnHold = [];

    /// <summary>
    /// Counts the AwakenAsync routines under way. LoadSceneAsync goes on only at zero, so that no
    /// scene is hidden halfway through being switched on.
    /// </summary>
    private int scenesAwakening;

    public delegate void OnSceneLoadedHandler(MultiSceneController controller, Scene scene);

    public event OnSceneLoadedHandler OnSceneLoaded;

    /// <summary>A scene woke that no group load had asked for, as the first one of a run.</summary>
    public event Action OnSceneAwoke;
    public event Action<SceneGroupDefinition> OnSceneGroupReady;

    public bool IsLoadingGroup => groupsBeingLoaded.Count > 0;

    /// <param name="loadOriginator">A scene of the group that is there already.</param>
    public IEnumerator LoadSceneGroupAsync(SceneGroupDefinition group, SceneController loadOriginator, bool activateWhenDone, bool loadCombinedGroups)
    {
        groupsBeingLoaded.Add(group.Name);
        var status = AddSceneGroupToDictionaryIfNeeded(group);
        AddSceneControllerToDictionary(loadOriginator);
        if (group.Scenes.Count == 0) Log.Error($"Tried to load SceneGroup with no scenes: {group.Name}", this);
        else yield return Start(LoadScenes(group, loadOriginator, activateWhenDone));

        if (activateWhenDone)
        {
            yield return Start(DoActivationStepsForGroup(group));

            status.SetIsActive(true);
        }
        // The name must go before the neighbours are loaded: LoadSceneGroupList waits until the
        // list is empty, and this routine waits for that one, so a name left in would hold up both
        // for ever.
        groupsBeingLoaded.Remove(group.Name);
        if (loadCombinedGroups) yield return LoadMoreSceneGroupsIfNeeded(group);
        // When groups B and C load side by side, the first to end finds the other's name still
        // listed and raises nothing.
        if (!IsLoadingGroup) OnSceneGroupReady.Raise(l => l(group));
    }

    private IEnumerator LoadScenes(SceneGroupDefinition group, SceneController loadOriginator, bool activateWhenDone)
    {
        var loads = new List<Routine>();
        foreach (var scene in group.Scenes)
        {
            if (loadOriginator != null && scene.SceneName == loadOriginator.SceneName) continue;

            loads.Add(Start(LoadSceneAsync(scene.SceneNameWithLayout, async: true, activateWhenDone)));
        }
        // All scenes under way wake together, behind the loading display.
        while (loadsOnHold.Exists(static load => load.Progress < 0.9f)) yield return null;
        if (loadsOnHold.Count > 0 && FenPlatformManager.CurrentPlatform == PlatformType.PSVR && CurrentSceneGroup is { ShowLoadingDisplay: true })
        {
            Rig.EnableLoadingDisplay(false);
            yield return null;
        }
        // The list is shared, so this releases other groups' scenes too. With B's scene at 0.9 and
        // C's at 0.5, both groups wait; once C's gets to 0.9, the first routine to look releases
        // both, and the other finds the list empty and goes on.
        foreach (var load in loadsOnHold) load.AllowActivation = true;
        loadsOnHold.Clear();
        foreach (var load in loads) yield return load;
    }

    public IEnumerator LoadSceneAsync(string sceneNameWithLayout, bool async, bool activateWhenDone)
    {
        // A scene that is already there is used again. Otherwise it is loaded on hold, or at once
        // without async; a failure is logged and ends the routine without raising OnSceneLoaded.
        var scenes = World.Current.Scenes;
        var scene = scenes.Find(sceneNameWithLayout);
        if (scene is null && async && scenes.LoadLater(sceneNameWithLayout) is { } load)
        {
            load.AllowActivation = false;
            loadsOnHold.Add(load);
            scene = load.Scene;
        }
        else scene ??= async ? null : scenes.Load(sceneNameWithLayout);
        if (scene is null)
        {
            Log.Error($"MultiSceneController couldn't load scene \"{sceneNameWithLayout}\"", this);
            yield break;
        }
        while (!scene.IsLoaded || scenesAwakening > 0) yield return null;

        var controller = AddSceneControllerToDictionary(sceneNameWithLayout);
        if (!activateWhenDone)
        {
            if (controller == null) Log.Error($"Was supposed to deactivate {sceneNameWithLayout} after loading, but SceneController for it wasn't found", this);
            else Hide(controller);
        }
        OnSceneLoaded.Raise(l => l(this, scene));
    }

    /// <summary>Switches a scene that has just been loaded on from the next frame: the player sees nothing, and time stands still.</summary>
    internal void Awaken(SceneController scene) => Start(AwakenAsync(scene));

    private IEnumerator AwakenAsync(SceneController scene)
    {
        // Counted before the first yield, so that loads already wait during the frame that passes
        // first. The finally matters: a count stuck above zero would hold them up for ever.
        scenesAwakening++;
        try
        {
            yield return null;
            yield return scene.SceneObject.Awaken();
        }
        finally
        {
            scenesAwakening--;
        }
    }

    /// <summary>Loads groups in the background.</summary>
    private IEnumerator LoadSceneGroupList(List<SceneGroupDefinition> groups)
    {
        string names = string.Join(", ", groups.Select(static g => g.Name));
        Log.Info($"<color=blue>kicking off extra load of {groups.Count} SceneGroups ({names}) while {CurrentSceneGroup?.Name} is active</color>");
        float start = Time.RealNow;
        var entries = new List<string>();
        foreach (var group in groups)
        {
            // The entry is made when a load begins, not when it ends, so a group that is still
            // loading counts as there too and isn't loaded twice.
            bool isThere = sceneGroupStatusLookup.ContainsKey(group.Name);
            entries.Add(group.Name + (isThere ? " (was already loaded)" : " (needed to load)"));
            // Not waited for one by one, so the groups load side by side. Without combined loads,
            // neighbours don't bring in their own neighbours in turn.
            if (!isThere) Start(LoadSceneGroupAsync(group, null, activateWhenDone: false, loadCombinedGroups: false));
        }
        while (IsLoadingGroup) yield return null;

        Log.Info($"<color=blue>extra load of {groups.Count} sceneGroups took {Time.RealNow - start} seconds ({string.Join(", ", entries)})</color>");
    }

    /// <summary>Loads the neighbours of a group in the background. Null when it has none.</summary>
    public Routine LoadMoreSceneGroupsIfNeeded(SceneGroupDefinition currentlyLoadingGroup)
    {
        if (!settings.UseCombinedLoadsInBuilds) return null;

        var neighbours = FindGroups(currentlyLoadingGroup.OtherGroupsToLoad);
        neighbours.Remove(currentlyLoadingGroup);
        return neighbours.Count == 0 ? null : Start(LoadSceneGroupList(neighbours));
    }

    /// <summary>
    /// Names without a group are dropped and doubles merged, so the single Remove in
    /// LoadMoreSceneGroupsIfNeeded is enough to take out the group itself.
    /// </summary>
    private List<SceneGroupDefinition> FindGroups(IEnumerable<string> names) => [.. names.Select(GetGroupByName).Where(static g => g is not null).Distinct()];

    // ---- activation ----
    private IEnumerator DoActivationStepsForGroup(SceneGroupDefinition group)
    {
        // The order counts: TeleportToDefaultZone searches the registered networks, so the step
        // for teleport networks comes before it, and the player is moved before the remaining
        // steps run.
        yield return DoActivationStepForGroup(group, SceneActivationSteps.TeleportNetwork);
        yield return TeleportToDefaultZone();
        yield return DoActivationStepForGroup(group, SceneActivationSteps.NavNetwork);
        yield return DoActivationStepForGroup(group, SceneActivationSteps.TemperatureScene);
        yield return DoActivationStepForGroup(group, SceneActivationSteps.MiscObjects);
    }

    private IEnumerator DoActivationStepForGroup(SceneGroupDefinition group, SceneActivationSteps step)
    {
        foreach (var scene in group.Scenes)
        {
            // A scene that doesn't start active gets neither the step nor its skipping. Elsewhere
            // a missing controller costs one error per step, and the other scenes go on.
            if (step == SceneActivationSteps.MiscObjects && !scene.StartsActive) continue;

            var controller = GetSceneController(scene.SceneName);
            if (controller == null) Log.Error($"Scene {scene.SceneName} can't do its step {step}, because it has no SceneController", this);
            else if (controller.UsesDelayedActivation) yield return controller.DoActivationStep(step);
            else controller.SkipActivationStep(step);
        }
    }

    /// <summary>The scenes of a loaded group that are to be switched on or off.</summary>
    private IEnumerable<SceneController> FindScenes(SceneGroupDefinition group, bool state)
    {
        // Runs only as the caller asks for the next scene, so each is looked up and logged just
        // before it is worked on, even when Show takes several frames between them.
        foreach (var scene in group.Scenes)
        {
            var controller = GetSceneController(scene.SceneName);
            if (controller == null)
            {
                Log.Error($"Scene for {scene.SceneName} wasn't ready so it can't change active state to {state}", this);
                continue;
            }
            Log.Info($"Setting state of root object on {controller.SceneName} to {state}", controller.SceneObject);
            yield return controller;
        }
    }

    /// <summary>Over several frames: the player sees nothing, and time stands still.</summary>
    private static IEnumerator Show(SceneController scene)
    {
        // An item dropped at z = 2 while the scene stood at z = 1000 has z = -998 relative to it.
        // Moving the scene back to zero takes the item to -998, which is below -500, so 1000 is
        // added and it lies at 2 again. Items that belong near the middle stay above -500 and
        // aren't touched.
        scene.Transform.Position = Vector3.Zero;
        // What was let go of on the way there came into the scene while that stood aside.
        foreach (var item in scene.AllBelow<PickupableItem>(includeInactive: true))
            if (item.Transform.Position.z < -0.5f * OutOfTheWay.z) item.Transform.Position += OutOfTheWay;
        yield return scene.SceneObject.Awaken();
    }

    /// <summary>
    /// The brains are kept first, while their execution hasn't been cancelled yet. The scene stays
    /// where it is: Hide switches it off and moves it away, a frame later during a transition.
    /// </summary>
    private void Calm(SceneController scene)
    {
        SaveStateManager.Instance?.KeepBrainsOfScene(scene.SceneObject.Scene.Name);
        BrainManager.Instance?.CancelAllExecutionInScene(scene);
        DeactivateScene(scene.SceneName, immediate: true);
    }

    private static void Hide(SceneController scene)
    {
        // What was made without a parent would stay behind, and fall.
        foreach (var root in scene.SceneObject.Scene.Roots)
            if (root.TryGet<PickupableItem>(out _)) root.Transform.SetParent(scene.TransientRoot);
        scene.SceneObject.SetActive(false);
        scene.Transform.Position = OutOfTheWay;
    }

    private IEnumerator UnloadSceneGroupAsync(SceneGroupDefinition groupToUnload)
    {
        if (groupToUnload is null) yield break;

        foreach (var definition in groupToUnload.Scenes)
        {
            if (World.Current.Scenes.Find(definition.SceneNameWithLayout) is not { IsLoaded: true } scene) continue;

            Log.Info($"unload scene: {definition.SceneName}");
            World.Current.Scenes.Unload(scene);
            hasUnloadedSinceCleanup |= definition.SceneName != Scenes.LOADING; // which holds next to nothing
            yield return null;
        }
        // Without its entry the group counts as not loaded, so the next visit loads it anew and
        // gets the settling time of a first visit.
        sceneGroupStatusLookup.Remove(groupToUnload.Name);
    }

    /// <summary>Called by each scene that has woken. One that nobody was loading brings its group along.</summary>
    public void SceneAwoke(SceneController scene)
    {
        AddSceneControllerToDictionary(scene);
        if (IsLoadingGroup) return;

        var group = GetGroupBySceneName(scene.SceneName) ?? GenerateDummyGroup(scene.SceneName);
        OnSceneAwoke.Raise();
        CurrentSceneGroup = group;
        // The full way is needed if other scenes are missing or this one waits for its activation
        // steps. It is passed along as the originator, so that it isn't loaded a second time.
        if (group.Scenes.Count > 1 || scene.UsesDelayedActivation)
        {
            Start(LoadSceneGroupAsync(group, scene, activateWhenDone: true, loadCombinedGroups: true));
            return;
        }
        Log.Info($"There is only one scene in the '{group.Name}' SceneGroup, and it does not use activation groups - doing stripped down version of activation logic.");
        // Nothing is waited for here: listeners hear that the group is ready even while the
        // arrival is still going on.
        TeleportToDefaultZone();
        OnSceneGroupReady.Raise(l => l(group));
        LoadMoreSceneGroupsIfNeeded(group);
    }

    /// <summary>Puts the player where a newly entered group wants them. Null when no network says where, or a teleport is under way.</summary>
    public Routine TeleportToDefaultZone()
    {
        var teleports = TeleportManager.Instance;
        if (!teleports || teleports.IsTeleporting) return null;

        TeleportNetwork chosen = null;
        foreach (var network in teleports.RegisteredNetworks)
        {
            if (!network.UseDefaultZone) continue;

            // The first network found wins; the search goes on only to report the others.
            if (chosen == null) chosen = network;
            else Log.Error($"Multiple TeleportNetworks in this scene have UseDefaultZone checked, {network.Name}'s setting will be ignored.", network);
        }
        if (chosen == null) return null;

        teleports.SetPlayerTeleportingAllowed(true);
        return teleports.Arrive(chosen.DefaultZone);
    }
}
