/*
 * Lets a camera draw only on its slot in UpdateManager, and without shadows where the setting for
 * the device's performance says so. ManualUpdate switches the camera on, and a routine started in
 * OnEnabled switches it off. Around this camera's own draw, OnBeforeDraw saves the shared shadow
 * reach and sets it to 0, and OnAfterDraw puts it back for the other cameras.
 */
namespace QuillfenVR;

/// <summary>A second camera that draws on one frame in three, on weak devices perhaps without shadows.</summary>
public class ReducedFrameRateCamera : Component, IManualUpdate
{
    [Authored] private Camera cam;
    [Authored] private UpdateManager.LoadBalancedTypes frameToRenderOn = UpdateManager.LoadBalancedTypes.Frame0_Mod3;
    [Authored] private bool renderShadowsOnLowPerfHardware = true, renderShadowsOnHighPerfHardware = true;

    private float shadowsOfOthers;

    protected override void OnCreated() => cam.Enabled = false;

    protected override void OnEnabled()
    {
        UpdateManager.RegisterManualUpdate(this, frameToRenderOn);
        Start(cam.SwitchOffAfterEachFrame());
    }

    protected override void OnDisabled()
    {
        UpdateManager.UnRegisterManualUpdate(this, frameToRenderOn);
        StopRoutines();
        // The routine that would do this has just been stopped, so a camera switched on earlier in
        // the frame would otherwise stay on and draw every frame.
        cam.Enabled = false;
    }

    public void ManualUpdate() => cam.Enabled = true;

    private bool RendersShadows => FenPlatformManager.IsPerformanceLevelBelowStandard ? renderShadowsOnLowPerfHardware : renderShadowsOnHighPerfHardware;

    protected override void OnBeforeDraw(Camera camera)
    {
        // The camera is compared because shadows must stay as they are while another one draws.
        if (camera != cam || RendersShadows || WorldDrawing.Current is not { } drawing) return;

        shadowsOfOthers = drawing.ShadowReach;
        drawing.ShadowReach = 0f;
    }

    protected override void OnAfterDraw(Camera camera)
    {
        // Mirrors the test in OnBeforeDraw, since shadowsOfOthers holds a reach to put back only
        // when that method has saved one.
        if (camera == cam && !RendersShadows && WorldDrawing.Current is { } drawing) drawing.ShadowReach = shadowsOfOthers;
    }
}
