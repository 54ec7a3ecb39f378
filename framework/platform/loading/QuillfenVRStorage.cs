namespace QuillfenVR;

/// <summary>What lives as long as the program: the player's rig, the play space, and who may slow the game down.</summary>
public class QuillfenVRStorage : SingletonBehaviour<QuillfenVRStorage>
{
    [Authored] private PrefabLoader quillfenVRLoader;
    [Authored] private QuillfenVRSettings vrSettingsLoader;
    [Authored] private PrefabLoader projectSpecificLoader;
    [Authored] private PlatformLoader steamSpecificLoader;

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

    private static void SetTimeScale(float scale) => Time.Scale = scale;

    /// <summary>Loads the framework's managers, the platform with its rig, and the game's managers, in this order.</summary>
    public void PerformCoreLoad()
    {
        IsCoreLoaded = false;
        Log.Info("Load QuillfenVRCoreLoader (core systems)");
        if (vrSettingsLoader != null) Adopt(SpawnUtils.SpawnFromTemplate(vrSettingsLoader).SceneObject);
        Adopt(Load(quillfenVRLoader));
        if (steamSpecificLoader != null)
        {
            Adopt(steamSpecificLoader.Load());
            SetMasterHMDAndInput(steamSpecificLoader.MasterHMDAndInputControllerInstance);
        }
        Log.Info("Load ProjectSpecific core (game systems)");
        Adopt(Load(projectSpecificLoader));
        IsCoreLoaded = true;

        static SceneObject Load(PrefabLoader loader) => loader == null ? null : loader.Load();
    }

    private void Adopt(SceneObject holder)
    {
        if (holder != null) holder.Transform.SetParent(Transform);
    }

    public void SetMasterHMDAndInput(MasterHMDAndInputController rig) => MasterHMDAndInputController = rig;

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
