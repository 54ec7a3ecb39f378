/*
 * Lets a camera draw only on the frames of its slot in UpdateManager: ManualUpdate switches it on,
 * and a routine that runs while the component is enabled switches it off once the frame is over.
 * It is off from creation, so the first slot decides when it first draws.
 */
using System.Collections;

namespace QuillfenVR;

/// <summary>A second camera that draws on one frame in three.</summary>
public class ReducedFrameRateCamera : Component, IManualUpdate
{
    [Authored] private Camera cam;
    [Authored] private UpdateManager.LoadBalancedTypes frameToRenderOn = UpdateManager.LoadBalancedTypes.Frame0_Mod3;

    protected override void OnCreated() => cam.Enabled = false;

    protected override void OnEnabled()
    {
        UpdateManager.RegisterManualUpdate(this, frameToRenderOn);
        Start(SwitchOffAfterEachFrame());
    }

    protected override void OnDisabled()
    {
        UpdateManager.UnRegisterManualUpdate(this, frameToRenderOn);
        StopRoutines();
    }

    public void ManualUpdate() => cam.Enabled = true;

    private IEnumerator SwitchOffAfterEachFrame()
    {
        while (true)
        {
            // Switching off any earlier would stop the camera before it has drawn.
            yield return Wait.EndOfFrame;
            cam.Enabled = false;
        }
    }
}
