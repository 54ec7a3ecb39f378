/*
 * Builds the long-lived core of the game and keeps its shared state. On creation the surviving
 * instance loads settings, framework managers, the platform's rig and the game's managers in one
 * go, and hangs the holders of what it spawned below itself. IsCoreLoaded turns true at the very
 * end, which the loading task polls for. Afterwards the object serves as the place where others
 * read and change the play space, the rig and the speed of the game.
 */
namespace QuillfenVR;

/// <summary>What lives as long as the program: the player's rig, the play space, and who may slow the game down.</summary>
public class QuillfenVRStorage : SingletonBehaviour<QuillfenVRStorage>
{
    [Authored] private PrefabLoader quillfenVRLoader;
    [Authored] private QuillfenVRSettings vrSettingsLoader;
    [Authored] private PrefabLoader projectSpecificLoader;

    // One core for each platform; on Oculus, one for each kind of hardware.
    [Authored] private PlatformLoader steamSpecificLoader, oculusSpecificLoader, steamOculusNativeSpecificLoader, questSpecificLoader;
    [Authored] private PlatformLoader psvrSpecificLoader, psvr2SpecificLoader, picoSpecificLoader, moohanSpecificLoader, viveWaveSpecificLoader, visionOSSpecificLoader;

    /// <summary>
    /// The step length at normal speed, from which slowed steps are worked out. It is read anew
    /// whenever the speed leaves 1.
    /// </summary>
    private float usualStepLength;

    public event Action<Vector3> OnPlayspacePositionalOffsetChanged;
    public event Action<Quaternion> OnPlayspaceRotationalOffsetChanged;
    public event Action<float> OnPlayspaceScalarChanged;

    public MasterHMDAndInputController MasterHMDAndInputController { get; private set; }
    public Vector3 PlayspacePositionalOffset { get; private set; }
    public Quaternion PlayspaceRotationalOffset { get; private set; } = Quaternion.Identity;
    public float PlayspaceScalar { get; private set; } = 1f;
    public bool IsCoreLoaded { get; private set; }

    /// <summary>The slowest wish of all becomes the speed of the game.</summary>
    public LensManager<float> TimeScaleLens { get; } = new(static wishes => LensUtils.Min(wishes, 1f));

    protected override void OnCreated()
    {
        base.OnCreated();
        // A second storage removes its whole object before it loads anything, so there is no
        // second rig.
        if (Instance != this)
        {
            Destroy(SceneObject);
            return;
        }
        TimeScaleLens.OnEvaluate += SetTimeScale;
        PerformCoreLoad();
    }

    protected override void OnDestroyed()
    {
        TimeScaleLens.OnEvaluate -= SetTimeScale;
        base.OnDestroyed();
    }

    /// <summary>Steps become as much shorter as time becomes slower, so that slow things move smoothly.</summary>
    private void SetTimeScale(float scale)
    {
        // Taken only at full speed, or slowdowns would multiply. With a usual step of 0.02, a
        // scale of 0.5 gives 0.01, and a following 0.25 gives 0.005, not 0.0025. Going back to 1
        // restores 0.02.
        if (Time.Scale == 1f) usualStepLength = Time.StepLength; // a window brings the display's, after the first place has been entered
        Time.Scale = scale;
        // At a scale of 0 the last step length stays, so it never becomes zero.
        if (scale > 0f) Time.StepLength = usualStepLength * scale;
    }

    /// <summary>Loads the framework's managers, the platform with its rig, and the game's managers, in this order.</summary>
    public void PerformCoreLoad()
    {
        IsCoreLoaded = false;
        Log.Info("Load QuillfenVRCoreLoader (core systems)");
        if (vrSettingsLoader != null) Adopt(SpawnUtils.SpawnFromTemplate(vrSettingsLoader).SceneObject);
        Adopt(Load(quillfenVRLoader));
        // Comes before the game's managers, so that these find MasterHMDAndInputController already
        // set when they are created, provided the platform has a loader.
        LoadPlatformCore();
        Log.Info("Load ProjectSpecific core (game systems)");
        Adopt(Load(projectSpecificLoader));
        IsCoreLoaded = true;

        // A loader that was not assigned, or has no templates, yields null, which Adopt passes
        // over.
        static SceneObject Load(PrefabLoader loader) => loader == null ? null : loader.Load();
    }

    private void LoadPlatformCore()
    {
        var (platform, hardware) = (FenPlatformManager.CurrentPlatform, FenPlatformManager.CurrentHardware);
        AnalyticsManager.CustomEvent(AnalyticsEvents.EVENT_PLATFORM, AnalyticsEvents.DATA_PLATFORM_TYPE, platform.ToString());
        AnalyticsManager.CustomEvent(AnalyticsEvents.EVENT_HARDWARE, AnalyticsEvents.DATA_HARDWARE_TYPE, hardware.ToString());
        if (platform == PlatformType.SteamVR && FenPlatformManager.Runtime.ModelNumber is { Length: > 0 } model)
            AnalyticsManager.CustomEvent(AnalyticsEvents.EVENT_MODEL_NUM, AnalyticsEvents.DATA_MODEL_NUM, model);
        // Only Oculus is split by hardware: Quest and Rift have loaders, while Oculus with Vive
        // falls through to null. Rift further depends on whether SteamVR is the overridden
        // platform type.
        var loader = (platform, hardware) switch
        {
            (PlatformType.SteamVR, _) => steamSpecificLoader,
            (PlatformType.Oculus, HardwareType.Quest) => questSpecificLoader,
            (PlatformType.Oculus, HardwareType.Rift) =>
                FenPlatformManager.OverriddenPlatformType == PlatformType.SteamVR ? steamOculusNativeSpecificLoader : oculusSpecificLoader,
            (PlatformType.PSVR, _) => psvrSpecificLoader,
            (PlatformType.PSVR2, _) => psvr2SpecificLoader,
            (PlatformType.Pico, _) => picoSpecificLoader,
            (PlatformType.Moohan, _) => moohanSpecificLoader,
            (PlatformType.ViveWave, _) => viveWaveSpecificLoader,
            (PlatformType.Apple, _) => visionOSSpecificLoader,
            _ => null,
        };
        // Also catches a loader that was chosen but not assigned. The rig then stays unset, yet
        // the core load goes on and still ends as loaded.
        if (loader == null)
        {
            Log.Error(platform == PlatformType.Oculus ? $"Could not find hardware-platform loader: {hardware}" : $"Could not find platform loader: {platform}", this);
            return;
        }
        Adopt(loader.Load());
        // Must follow Load, which spawns the rig and fills this property. Load returns only the
        // holder of the extra prefabs, so the rig is not put below the storage; it survives scene
        // changes by itself.
        SetMasterHMDAndInput(loader.MasterHMDAndInputControllerInstance);
    }

    private void Adopt(SceneObject holder)
    {
        if (holder != null) holder.Transform.SetParent(Transform);
    }

    public void SetMasterHMDAndInput(MasterHMDAndInputController rig) => MasterHMDAndInputController = rig;

    /// <summary>
    /// Like the two setters below, stores the value before raising the event, so handlers that read
    /// the property see the new one. The event is raised even if the value is unchanged.
    /// </summary>
    public void SetPlayspacePositionalOffset(Vector3 offset)
    {
        PlayspacePositionalOffset = offset;
        OnPlayspacePositionalOffsetChanged?.Invoke(offset);
    }

    public void SetPlayspaceRotationalOffset(Quaternion offset)
    {
        PlayspaceRotationalOffset = offset;
        OnPlayspaceRotationalOffsetChanged?.Invoke(offset);
    }

    public void SetPlayspaceScalar(float scalar)
    {
        PlayspaceScalar = scalar;
        OnPlayspaceScalarChanged?.Invoke(scalar);
    }
}
