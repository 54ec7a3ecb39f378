using QuillfenVR;

/// <summary>Lets one surface of water take the cheap way on weak graphics cards.</summary>
public class WaterSetPerformanceKeyword : Component
{
    [Authored] private MeshRenderer meshRenderer;

    protected override void OnCreated() =>
        meshRenderer.Material?.SetKeyword("LOW_PERFORMANCE_MODE_ON", FenPlatformManager.IsPerformanceLevelBelowStandard);
}
