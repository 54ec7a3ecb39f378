namespace QuillfenVR;

/// <summary>A second camera that draws on one frame of a cycle, only while somebody sees its picture, and may copy that to the screen on another.</summary>
public class ReducedFrameRateCameraAdvanced : Component
{
    [Authored] private Camera cam;

    // Frames.
    [Authored] private int renderCycleLength = 3, frameToRenderOn = 2, frameToBlitOn = 1;
    [Authored] private VisibilityEvents _visibilityEvents;
    [Authored] private bool renderShadowsOnLowPerfHardware = true, renderShadowsOnHighPerfHardware = true;

    /// <summary>Samples for each pixel; 0 leaves edges as they are.</summary>
    [Authored] private int antiAliasing = 4;
    [Authored] private PerformanceLevel performanceLevelToDisableAntiAliasing = PerformanceLevel.VeryLowMobile;
    [Authored] private bool blitToBackbuffer, blitFrameAfterRender;

    private readonly CommandList copy = new("Copy to the screen");
    private bool renderShadows, blitReady;
    private float previousShadows;

    /// <summary>Copies each picture only once.</summary>
    public bool BlitFrameAfterRender { get => blitFrameAfterRender; set => blitFrameAfterRender = value; }

    /// <summary>A wish that others may note here. The camera keeps to its cycle.</summary>
    public bool RenderEveryFrame { get; set; }

    protected override void OnCreated()
    {
        cam.Enabled = false;
        renderShadows = FenPlatformManager.IsPerformanceLevelBelowStandard ? renderShadowsOnLowPerfHardware : renderShadowsOnHighPerfHardware;
    }

    protected override void OnEnabled()
    {
        cam.IsSmooth = antiAliasing > 0 && performanceLevelToDisableAntiAliasing < FenPlatformManager.GetPerformanceLevel();
        Start(cam.SwitchOffAfterEachFrame());
    }

    protected override void OnDisabled()
    {
        StopRoutines();
        cam.Enabled = false;
    }

    protected override void OnFrame()
    {
        int frame = Time.PictureCount % Math.Max(renderCycleLength, 1);
        if (frame == frameToRenderOn && (_visibilityEvents == null || _visibilityEvents.IsVisibleByAnyCamera)) cam.Enabled = true;
        if (frame == frameToBlitOn) Blit();
    }

    protected override void OnBeforeDraw(Camera camera)
    {
        if (camera != cam || renderShadows || WorldDrawing.Current is not { } drawing) return;

        previousShadows = drawing.ShadowReach;
        drawing.ShadowReach = 0f;
    }

    protected override void OnAfterDraw(Camera camera)
    {
        if (camera != cam) return;

        if (!renderShadows && WorldDrawing.Current is { } drawing) drawing.ShadowReach = previousShadows;
        if (blitFrameAfterRender) blitReady = true;
        else Blit();
    }

    private void Blit()
    {
        if (blitToBackbuffer && cam.Target != null && (!blitFrameAfterRender || blitReady))
        {
            copy.Clear();
            copy.Copy(cam.Target, null);
            copy.Run();
        }
        blitReady = false;
    }
}
