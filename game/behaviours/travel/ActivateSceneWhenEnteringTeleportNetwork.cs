/*
 * Waits until the scene group is ready, then settles which scene is awake and follows each
 * teleport in two steps: the destination's scene is activated when a teleport is announced, and
 * the others are deactivated just before it happens. Each instance reacts only to zones in its own
 * scene's networks, so it is the one at the destination that carries out both steps.
 */
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>Of several places that are loaded together, only the one where the player stands is awake.</summary>
public class ActivateSceneWhenEnteringTeleportNetwork : Component
{
    [Authored] private SceneController sceneController;

    private static MultiSceneController Groups => MultiSceneController.Instance;

    protected override void OnStarted() => Groups.OnSceneGroupReady += Groups_OnSceneGroupReady;

    protected override void OnDestroyed()
    {
        if (Groups) Groups.OnSceneGroupReady -= Groups_OnSceneGroupReady;
        // Destruction may come before the group was ready; removing a handler that was never added
        // does nothing.
        TeleportManager.Instance?.OnWillTeleport -= TeleportManager_OnWillTeleport;
        TeleportManager.Instance?.OnJustBeforeTeleport -= TeleportManager_OnJustBeforeTeleport;
    }

    private void Groups_OnSceneGroupReady(SceneGroupDefinition group)
    {
        // Needed only once: a second run would subscribe the teleport handlers twice.
        Groups.OnSceneGroupReady -= Groups_OnSceneGroupReady;
        if (IsHere(TeleportManager.Instance.CurrentZone))
        {
            ActivateThis();
            DeactivateOthers();
        }
        TeleportManager.Instance.OnWillTeleport += TeleportManager_OnWillTeleport;
        TeleportManager.Instance.OnJustBeforeTeleport += TeleportManager_OnJustBeforeTeleport;
    }

    private void TeleportManager_OnWillTeleport(TeleportZone to, TeleportZone from)
    {
        if (IsHere(to)) ActivateThis();
    }

    /// <summary>The player has left the others.</summary>
    private void TeleportManager_OnJustBeforeTeleport(TeleportZone to, TeleportZone from)
    {
        if (IsHere(to)) DeactivateOthers();
    }

    private bool IsHere(TeleportZone zone)
    {
        if (zone == null) return false;

        foreach (var network in sceneController.TeleportNetworks)
            if (network.Zones.Contains(zone)) return true;
        return false;
    }

    private void ActivateThis()
    {
        Groups.ActivateScene(sceneController.SceneName, immediate: true);
        // Changing the active scene also makes SceneSpecificSpawner look up its template again.
        World.Current.Scenes.Active = SceneObject.Scene;
    }

    private void DeactivateOthers()
    {
        foreach (var scene in Groups.CurrentSceneGroup.Scenes)
            if (scene.SceneName != sceneController.SceneName) Groups.DeactivateScene(scene.SceneName, immediate: true);
    }
}
