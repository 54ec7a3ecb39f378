namespace QuillfenVR;

/// <summary>Which machine the game takes itself for, where somebody asks.</summary>
public class EmulationSettings : Asset
{
    [Authored] public PlatformType CurrentEmulatedPlatform;
    [Authored] public HardwareType CurrentEmulatedHardware;
    [Authored] public bool ShouldOverridePerformanceLevel;
    [Authored] public int OverriddenPerformanceLevel;

    public static EmulationSettings instance => Assets.Load<EmulationSettings>(nameof(EmulationSettings));
}
