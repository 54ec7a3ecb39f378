using System.Collections;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>Begins at a place of one's choice, for who works on that place.</summary>
public class TeleportOnStartCheatTool : Component
{
    [Authored] private TeleportZoneData targetTeleportZoneData;

    /// <summary>Of several that are loaded together; may be empty.</summary>
    [Authored] private string sceneToActivate = "";

    /// <summary>Seconds.</summary>
    [Authored] private int delayTime;

    protected override void OnStarted() => Start(Go());

    private IEnumerator Go()
    {
        yield return Wait.Seconds(delayTime);
        if (sceneToActivate.Length > 0) MultiSceneController.Instance.ActivateScene(sceneToActivate, immediate: false);
        TeleportManager.Instance.Teleport(targetTeleportZoneData, instant: false);
    }
}
