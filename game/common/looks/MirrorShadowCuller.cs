/*
 * Sets the shadow reach to 0 just before this object's camera draws and puts it back right after,
 * so that other cameras keep their shadows.
 */
using QuillfenVR;

/// <summary>On a mirror's camera: weak devices draw no shadows in the mirror.</summary>
public class MirrorShadowCuller : Component
{
    private Camera own;
    private float usualReach;

    protected override void OnCreated()
    {
        own = Get<Camera>();
        if (!FenPlatformManager.IsPerformanceLevelBelowStandard) Destroy(this);
    }

    protected override void OnBeforeDraw(Camera camera)
    {
        if (camera != own) return;

        // Read before each draw, so a reach changed in between survives.
        usualReach = WorldDrawing.Current.ShadowReach;
        WorldDrawing.Current.ShadowReach = 0f;
    }

    protected override void OnAfterDraw(Camera camera)
    {
        if (camera == own) WorldDrawing.Current.ShadowReach = usualReach;
    }
}
