namespace QuillfenVR.SceneManagement;

/// <summary>How scene groups come and go.</summary>
public class MultiSceneControllerSettings
{
    /// <summary>Neighbouring groups are loaded in the background.</summary>
    [Authored] private bool useCombinedLoadsInBuilds = true;

    /// <summary>Every group is unloaded when the player leaves it.</summary>
    [Authored] private bool forceSingleSceneGroupLoaded;
    [Authored] private bool pauseTimeScaleDuringTransitions = true;

    /// <summary>Multiplies the time that a new place gets to settle before it is shown. A headset must not stutter then; a window may.</summary>
    [Authored] private float settlingTimeScale = 1f;

    public bool UseCombinedLoadsInBuilds => useCombinedLoadsInBuilds;
    public bool PauseTimeScaleDuringTransitions => pauseTimeScaleDuringTransitions;
    public float SettlingTimeScale => settlingTimeScale;
    public bool ForceSingleSceneGroupLoaded { get => forceSingleSceneGroupLoaded; internal set => forceSingleSceneGroupLoaded = value; }
}

/// <summary>Settings that one kind of hardware has for itself.</summary>
public class MultiSceneControllerHardwareOverrideSettings : MultiSceneControllerSettings
{
    [Authored] private HardwareType supportedHardwareType;

    public HardwareType SupportedHardwareType => supportedHardwareType;
    public bool ShouldBeUsedForCurrentHardware => FenPlatformManager.CurrentHardware == supportedHardwareType;
}

/// <summary>What a run may set instead of the authored settings and groups; null leaves them.</summary>
public class MultiSceneControllerOverrides
{
    public MultiSceneControllerSettings DefaultSettingsOverride { get; init; }
    public List<MultiSceneControllerHardwareOverrideSettings> HardwareSpecificSettingsOverride { get; init; }
    public List<SceneGroupDefinition> SceneGroupsOverride { get; init; }
}
