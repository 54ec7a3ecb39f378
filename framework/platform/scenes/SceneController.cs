/*
 * Brings one scene to life in stages and puts it back to rest. OnCreated switches the root off,
 * lays out the room, holds back the delayed objects, registers the controller and the unique
 * objects, and only then lets the scene wake. Activation switches on the temperature area, then
 * the delayed objects over several frames, and the transient root last. Deactivation starts with
 * the transient root and takes the delayed objects in reverse. IsActivated and the events tell
 * others how far this has come.
 */
using System.Collections;
using PSC;
using QuillfenVR.Teleportation;

namespace QuillfenVR.SceneManagement;

/// <summary>The root of a scene. Holds its heavy objects back, so that they can be switched on over
/// several frames, and keeps what is made while the game runs.</summary>
[Order(Wake = OrderAttribute.SceneControllers)]
public class SceneController : Component
{
    public enum SceneActivationSteps { TeleportNetwork, NavNetwork, TemperatureScene, MiscObjects }

    /// <summary>The scene's room has the same name.</summary>
    [Authored] private string sceneTitle = "";
    /// <summary>
    /// May be left unset: OnCreated then makes one below this object. While UsesDelayedActivation
    /// is true it starts inactive and waits for the end of the activation.
    /// </summary>
    [Authored] private Transform transientRoot;

    /// <summary>One looks down from a height here, say: small things are seen as far as large ones.</summary>
    [Authored] private bool hasLongViews;

    /// <summary>One works here: only a few things may lie on the floors, of whatever kind.</summary>
    [Authored] private bool hasStrictFloors;

    // What is switched on when the scene is activated, each in its step.
    [Authored] private TeleportNetwork[] teleportNetworks = [];
    [Authored] private SceneObject[] navNetworks = [];
    [Authored] private SceneObject temperatureSceneArea;
    [Authored] private Transform[] delayedActivationObjects = [];

    // Frames for each delayed object.
    [Authored] private int frameDelayPerActivation = 1, frameDelayPerDeactivation = 1;
    /// <summary>
    /// If this is unset, LayOutRoom looks for a room whose ID equals the scene title.
    /// </summary>
    [Authored] private Room roomObject;

    /// <summary>
    /// The static events keep their handlers here. Each is raised directly after its counterpart on
    /// the instance.
    /// </summary>
    private static readonly PerWorld<Listeners> OfAllScenes = new(static () => new());

    private Routine activationCoroutine, deactivationCoroutine;
    private ReadAhead laterPlaces;

    public event Action<SceneController> OnActivationStarted;
    public event Action<SceneController> OnActivationComplete;
    public event Action<SceneController> OnDeactivationStarted;
    public event Action<SceneController> OnDeactivationComplete;

    public static event Action<SceneController> OnAnySceneActivationStarted
    {
        add => OfAllScenes.Value.ActivationStarted += value;
        remove => OfAllScenes.Value.ActivationStarted -= value;
    }
    public static event Action<SceneController> OnAnySceneActivationComplete
    {
        add => OfAllScenes.Value.ActivationComplete += value;
        remove => OfAllScenes.Value.ActivationComplete -= value;
    }
    public static event Action<SceneController> OnAnySceneDeactivationStarted
    {
        add => OfAllScenes.Value.DeactivationStarted += value;
        remove => OfAllScenes.Value.DeactivationStarted -= value;
    }
    public static event Action<SceneController> OnAnySceneDeactivationComplete
    {
        add => OfAllScenes.Value.DeactivationComplete += value;
        remove => OfAllScenes.Value.DeactivationComplete -= value;
    }

    public string SceneTitle => sceneTitle;
    public string SceneName => GetSceneNameWithoutLayoutAppend(SceneObject.Scene.Name);

    public bool HasLongViews => hasLongViews;
    public bool HasStrictFloors => hasStrictFloors;

    /// <summary>Parent of what is made in this scene while the game runs.</summary>
    public Transform TransientRoot => transientRoot;
    public IReadOnlyList<TeleportNetwork> TeleportNetworks => teleportNetworks;
    public IReadOnlyList<SceneObject> NavNetworks => navNetworks;
    public SceneObject TemperatureSceneArea => temperatureSceneArea;
    public IReadOnlyList<Transform> DelayedActivationObjects => delayedActivationObjects;
    /// <summary>
    /// Changes at the end of a run, not at its start: it is still false while objects are being
    /// switched on, and still true while they are being switched off.
    /// </summary>
    public bool IsActivated { get; set; }
    /// <summary>
    /// Covers the MiscObjects step, the only one that is kept as a routine. A routine that is held
    /// but no longer running does not count.
    /// </summary>
    public bool IsActivationInProgress => activationCoroutine is { IsRunning: true };
    public bool IsDeactivationInProgress => deactivationCoroutine is { IsRunning: true };

    /// <summary>
    /// Networks count here too, although HoldBackDelayedObjects switches them on: a scene that has
    /// only networks still starts with its transient root inactive.
    /// </summary>
    public bool UsesDelayedActivation =>
        teleportNetworks.Length > 0 || navNetworks.Length > 0 || temperatureSceneArea != null || delayedActivationObjects.Length > 0;

    // ---- names of scenes that were baked for one room layout ----
    private static string LayoutSuffix => FenBuildInfo.UseBakedScenes && Room.DefaultLayoutToLoad != null ? $"_{Room.DefaultLayoutToLoad.Name}" : "";

    /// <summary>
    /// A name that already contains the suffix comes back unchanged, so a second call does no harm.
    /// With a layout named Small, Beach becomes Beach_Small and stays that way.
    /// </summary>
    public static string GetSceneNameWithLayoutAppendIfNeeded(string scene) =>
        scene.Contains(LayoutSuffix, StringComparison.Ordinal) ? scene : scene + LayoutSuffix;
    /// <summary>
    /// Replace throws when the text to look for is empty, hence the test of its length. With a
    /// layout named Small, Beach_Small becomes Beach, the name under which the controller is
    /// registered.
    /// </summary>
    public static string GetSceneNameWithoutLayoutAppend(string scene) =>
        LayoutSuffix is { Length: > 0 } suffix ? scene.Replace(suffix, "", StringComparison.Ordinal) : scene;

    // ---- life ----
    protected override void OnCreated()
    {
        // Nothing below may wake before the scene is laid out.
        SceneObject.SetActive(false);
        // Sets Room.ActiveRoom, which RegisterUniqueObjects reads further down, so it has to come
        // before that.
        LayOutRoom();
        HoldBackDelayedObjects();
        if (transientRoot == null) transientRoot = new SceneObject("TransientRoot", Transform).Transform;
        transientRoot.SceneObject.SetActive(!UsesDelayedActivation);

        var scenes = MultiSceneController.Instance;
        // Entered before anything below wakes, so that objects asking for their scene's controller
        // as they wake already find it.
        scenes.AddSceneControllerToDictionary(this);
        RegisterUniqueObjects(SceneObject);
        // What is built later brings unique objects of its own, and they go through the same test.
        SceneObject.Scene.OnBuiltLater += RegisterUniqueObjects;
        // During a change of scene the waking is left to MultiSceneController; otherwise the root
        // is switched on here, and what lies below it wakes at once.
        if (scenes.IsChangingScene) scenes.Awaken(this);
        else SceneObject.SetActive(true);
        scenes.SceneAwoke(this);
    }

    /// <summary>Places that are built when the player comes near are read before, while there is time.</summary>
    protected override void OnEnabled() => Start((laterPlaces ??= new ReadAhead(SceneObject.Scene.Name) { IsInPlay = true }).Run());

    protected override void OnDestroyed()
    {
        IsActivated = false;
        // Uses the same name and build index as the registration, so both entries go. The
        // singleton itself may already be gone.
        MultiSceneController.Instance?.SceneDestroyed(SceneName, SceneObject.Scene.BuildIndex);
    }

    /// <summary>All that is under way here puts things right, as when the guest leaves.</summary>
    public void CutShort()
    {
        foreach (var part in AllBelow<Component>()) part.StopRoutines();
    }

    private void LayOutRoom()
    {
        if (roomObject == null) roomObject = Array.Find(World.Current.Scenes.FindAll<Room>(includeInactive: true), r => r.ID == sceneTitle);
        if (roomObject == null)
        {
            Log.Info($"No Room object is defined for {(sceneTitle.Length > 0 ? sceneTitle : SceneName)}. The default (null) layout will be used", this);
            return;
        }
        Room.ActiveRoom = roomObject;
        roomObject.LoadDefaultLayout(Transform);
    }

    private void HoldBackDelayedObjects()
    {
        for (int i = delayedActivationObjects.Length - 1; i >= 0; i--) Switch(delayedActivationObjects[i], false);
        if (temperatureSceneArea != null) temperatureSceneArea.SetActive(false);
        // Networks are not held back. They are switched on while the root is still off, and so
        // wake together with the scene.
        SwitchOn(navNetworks);
        foreach (var network in teleportNetworks) network.SceneObject.SetActive(true);
    }

    /// <summary>Before any of them wakes: whoever wakes first may look for the last.</summary>
    private static void RegisterUniqueObjects(SceneObject all)
    {
        // Inactive objects are included because the delayed ones have already been switched off.
        foreach (var thing in all.AllBelow<UniqueObject>(includeInactive: true))
            if (!MayBeHiddenByLayout(thing.Transform)) thing.Register();
    }

    /// <summary>Such an object registers when it wakes, if it ever does.</summary>
    private static bool MayBeHiddenByLayout(Transform thing)
    {
        // An object is left out only if some layout changes its active state and the default
        // layout does not place it as active. A lamp that is on in layout A and off in layout B is
        // registered at once when A is the default, but not when B is. Without an active room the
        // answer is false.
        var room = Room.ActiveRoom;
        return room != null && room.GetPlacement(Room.DefaultLayoutToLoad, thing) is not { ActiveSelf: true }
            && room.GetPlacementsFor(thing).Exists(static p => p.HasActiveSelfChange);
    }

    // ---- activation ----

    /// <summary>Returns what has to be waited for; null when the step is done.</summary>
    public Routine DoActivationStep(SceneActivationSteps step, bool immediate = false)
    {
        // Only MiscObjects can take several frames, so it alone returns a routine and heeds the
        // immediate flag.
        switch (step)
        {
            case SceneActivationSteps.TeleportNetwork:
                foreach (var network in teleportNetworks) network.SceneObject.SetActive(true);
                return null;
            case SceneActivationSteps.NavNetwork:
                SwitchOn(navNetworks);
                return null;
            case SceneActivationSteps.TemperatureScene:
                if (temperatureSceneArea != null) temperatureSceneArea.SetActive(true);
                return null;
            default:
                return Start(ActivateMiscObjectsAsync(immediate));
        }
    }

    public void SkipActivationStep(SceneActivationSteps step)
    {
        // The delayed objects stay off and no event is raised, but the transient root must still
        // come on, or whatever is made in the scene would stay inactive below it.
        if (step == SceneActivationSteps.MiscObjects) transientRoot.SceneObject.SetActive(true);
    }

    public IEnumerator _InternalBeginActivation(bool immediate = false)
    {
        if (IsActivationInProgress)
        {
            Log.Warning("Delayed activation could not begin because it was already in progress!", SceneObject);
            yield break;
        }
        // NavNetwork is not part of this sequence: those objects have been on since OnCreated.
        DoActivationStep(SceneActivationSteps.TeleportNetwork);
        if (!immediate) yield return null;
        DoActivationStep(SceneActivationSteps.TemperatureScene);
        if (!immediate) yield return null;
        yield return activationCoroutine = DoActivationStep(SceneActivationSteps.MiscObjects, immediate);
    }

    private IEnumerator ActivateMiscObjectsAsync(bool immediate)
    {
        OnActivationStarted?.Invoke(this);
        OfAllScenes.Value.ActivationStarted?.Invoke(this);
        // Each entry waits its own frames first, and one more passes before the transient root.
        // Three objects at 2 frames each take 3 × 2 + 1 = 7 frames; immediate takes none. A null
        // entry still costs its frames.
        foreach (var thing in delayedActivationObjects)
        {
            for (int i = 0; i < frameDelayPerActivation && !immediate; i++) yield return null;
            Switch(thing, true);
        }
        if (!immediate) yield return null;
        transientRoot.SceneObject.SetActive(true);
        // The state is settled before the events are raised, so a listener already sees
        // IsActivated as true and no activation in progress.
        activationCoroutine = null;
        IsActivated = true;
        OnActivationComplete?.Invoke(this);
        OfAllScenes.Value.ActivationComplete?.Invoke(this);
    }

    public IEnumerator _InternalBeginDeactivation(bool immediate = false)
    {
        if (IsDeactivationInProgress)
        {
            Log.Warning("Delayed deactivation could not begin because it was already in progress!", SceneObject);
            yield break;
        }
        yield return deactivationCoroutine = Start(DeactivateAllObjectsCoroutine(immediate));
    }

    private IEnumerator DeactivateAllObjectsCoroutine(bool immediate)
    {
        OnDeactivationStarted?.Invoke(this);
        OfAllScenes.Value.DeactivationStarted?.Invoke(this);
        // What was made while the game ran goes to sleep before the objects it may rely on, which
        // follow from last to first. The networks and the temperature area stay on.
        transientRoot.SceneObject.SetActive(false);
        for (int i = delayedActivationObjects.Length - 1; i >= 0; i--)
        {
            for (int frame = 0; frame < frameDelayPerDeactivation && !immediate; frame++) yield return null;
            Switch(delayedActivationObjects[i], false);
        }
        if (!immediate) yield return null;
        deactivationCoroutine = null;
        IsActivated = false;
        OnDeactivationComplete?.Invoke(this);
        OfAllScenes.Value.DeactivationComplete?.Invoke(this);
    }

    private static void Switch(Transform thing, bool on)
    {
        // A null entry in the list of delayed objects is passed over.
        if (thing != null) thing.SceneObject.SetActive(on);
    }

    private static void SwitchOn(SceneObject[] things)
    {
        // Unlike Switch this has no null check, so every entry of the array must be set.
        foreach (var thing in things) thing.SetActive(true);
    }

    /// <summary>Those who listen to all scenes of a world at once.</summary>
    private sealed class Listeners
    {
        /// <summary>
        /// Each stays null until somebody subscribes, so whoever raises one has to check for that.
        /// </summary>
        public Action<SceneController> ActivationStarted, ActivationComplete, DeactivationStarted, DeactivationComplete;
    }
}
