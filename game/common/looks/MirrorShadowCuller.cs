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

        usualReach = Drawing.Current.ShadowReach;
        Drawing.Current.ShadowReach = 0f;
    }

    protected override void OnAfterDraw(Camera camera)
    {
        if (camera == own) Drawing.Current.ShadowReach = usualReach;
    }
}
