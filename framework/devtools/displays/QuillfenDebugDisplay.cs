using System.Collections;

namespace QuillfenVR;

/// <summary>Hangs a <see cref="DebugInfoText"/> on the player's head and goes through what it can show.</summary>
public class QuillfenDebugDisplay : Component
{
    [Authored] private bool enableRuntimeDebugControls;
    [Authored] private DebugInfoText fpsDisplay;
    [Authored] private Key debugCycleKey = Key.F7;

    protected override void OnStarted() => Start(FollowHead());

    protected override void OnFrame()
    {
        if (enableRuntimeDebugControls && Input.Keys[debugCycleKey].WentUp) fpsDisplay.SwitchDebugMode();
    }

    private IEnumerator FollowHead()
    {
        yield return Wait.Until(static () => QuillfenVRStorage.Instance && QuillfenVRStorage.Instance.MasterHMDAndInputController);
        yield return Wait.EndOfFrame;
        Transform.SetParent(QuillfenVRStorage.Instance.MasterHMDAndInputController.Head.Transform);
        Transform.SetLocalPose(Vector3.Zero, Quaternion.Identity);
    }
}
