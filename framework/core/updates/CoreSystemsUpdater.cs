/*
 * Ticks TimeManager and, outside the loading and calibration scenes, TemperatureManager from
 * OnFrame, and disables itself to hold them. The events of MultiSceneController set two flags
 * through WaitFor, which derives Enabled from them. The handlers are plain event subscriptions, so
 * they still arrive while the component is disabled and can enable it again; OnDestroyed takes
 * them back.
 */
using QuillfenVR.SceneManagement;

namespace QuillfenVR;

/// <summary>Moves the game's clocks on each frame. They stand still until the first scenes are ready, and while groups of scenes change.</summary>
[Order(Wake = OrderAttribute.Managers + 1)] // after the scene controller, which it listens to
public class CoreSystemsUpdater : Component
{
    [Authored] private bool resumeUpdatingDuringSettlingTime = true;

    private bool waitingForInitialScene;
    private bool waitingForTransition;

    /// <summary>Forgets what belongs to destroyed objects, as after a change of scenes.</summary>
    public static void ClearManagers() => TimeManager.CleanupNullEntries();

    protected override void OnCreated()
    {
        World.Current.Scenes.Keep(SceneObject);
        // Init does nothing when the clocks are already initialized, so a second updater wouldn't
        // reset them.
        TimeManager.Init();
        // Without a controller no event sets a flag, so nothing here ever stops the clocks.
        if (!MultiSceneController.Instance) return;

        var scenes = MultiSceneController.Instance;
        scenes.OnSceneAwoke += SceneAwoke;
        scenes.OnSceneGroupReady += SceneGroupReady;
        scenes.OnSceneGroupTransitionBegan += TransitionBegan;
        scenes.OnSceneGroupTransitionSettlingTimeBegan += SettlingTimeBegan;
        scenes.OnSceneGroupTransitionEnded += TransitionEnded;
    }

    protected override void OnFrame()
    {
        TimeManager.ManualUpdate();
        if (TemperatureManager.Instance && World.Current.Scenes.Active.Name is not (Scenes.LOADING or Scenes.PSVRCALIBRATION))
            TemperatureManager.Instance.ManualUpdate();
    }

    protected override void OnDestroyed()
    {
        if (!MultiSceneController.Instance) return;

        var scenes = MultiSceneController.Instance;
        scenes.OnSceneAwoke -= SceneAwoke;
        scenes.OnSceneGroupReady -= SceneGroupReady;
        scenes.OnSceneGroupTransitionBegan -= TransitionBegan;
        scenes.OnSceneGroupTransitionSettlingTimeBegan -= SettlingTimeBegan;
        scenes.OnSceneGroupTransitionEnded -= TransitionEnded;
    }

    /// <summary>
    /// These handlers change one flag and pass the other on as it is. If a scene awakes during a
    /// transition, SceneGroupReady alone doesn't restart the clocks; the transition's flag must be
    /// cleared too.
    /// </summary>
    private void SceneAwoke() => WaitFor(scene: true, waitingForTransition);
    private void SceneGroupReady(SceneGroupDefinition group) => WaitFor(scene: false, waitingForTransition);
    private void TransitionBegan(SceneGroupDefinition from, SceneGroupDefinition to) => WaitFor(waitingForInitialScene, transition: true);
    private void TransitionEnded(SceneGroupDefinition from, SceneGroupDefinition to) => WaitFor(waitingForInitialScene, transition: false);

    private void SettlingTimeBegan(SceneGroupDefinition from, SceneGroupDefinition to)
    {
        // Ends the wait early; the later TransitionEnded clears the same flag again, which has no
        // further effect.
        if (resumeUpdatingDuringSettlingTime) TransitionEnded(from, to);
    }

    private void WaitFor(bool scene, bool transition)
    {
        (waitingForInitialScene, waitingForTransition) = (scene, transition);
        Enabled = !scene && !transition;
    }
}
