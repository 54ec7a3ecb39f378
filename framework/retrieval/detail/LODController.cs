namespace QuillfenVR;

/// <summary>Shows an object in full near the player, and from farther away with less detail, or not at all.</summary>
public class LODController : Component
{
    [Authored] private Renderer[] highDetailRenderers = [], lowDetailRenderers = [];

    /// <summary>For what never moves: costs nothing while the player stays in a place.</summary>
    [Authored] private bool updateOnlyOnTeleport;
    [Authored] private bool overrideDistance;
    [Authored] private float distanceFromZoneCenter;

    private bool isLowDetailEnabled, isRegistered, isHidden;

    public bool LevelOverridden { get; private set; }
    public Renderer[] HighDetailRenderers => highDetailRenderers;
    public Renderer[] LowDetailRenderers => lowDetailRenderers;
    public bool OverrideDistance => overrideDistance;

    /// <summary>Metres from the middle of the place in which the player stands.</summary>
    public float ToggleDistance => distanceFromZoneCenter;
    public bool ShouldUpdateContinuously => !updateOnlyOnTeleport;

    /// <param name="distance">0 goes by the manager's.</param>
    public void InitializeFromScript(Renderer[] high, Renderer[] low, float distance)
    {
        (highDetailRenderers, lowDetailRenderers) = (high, low);
        if (distance > 0f) (overrideDistance, distanceFromZoneCenter) = (true, distance);
        if (IsActive) Register();
    }

    protected override void OnEnabled() => Register();

    protected override void OnDisabled()
    {
        Unregister();
        SetHidden(false);
    }

    private void Register()
    {
        if (isRegistered
            || !LODManager.Instance
            || highDetailRenderers.Length + lowDetailRenderers.Length == 0
            || !IsWhole(highDetailRenderers, "high")
            || !IsWhole(lowDetailRenderers, "low"))
        {
            return;
        }

        isRegistered = true;
        LODManager.Instance.Register(this);
    }

    private void Unregister()
    {
        if (isRegistered) LODManager.Instance?.Unregister(this);
        isRegistered = false;
    }

    private bool IsWhole(Renderer[] renderers, string level)
    {
        int missing = Array.FindIndex(renderers, static r => r == null);
        if (missing >= 0) Log.Error($"{Name} {level} detail renderer #{missing} is null, the LODController will not be registered.", this);
        return missing < 0;
    }

    // ---- level ----

    /// <summary>Stays so, wherever the player goes.</summary>
    public void OverrideLOD(bool useHigh)
    {
        SetLODLevelForce(!useHigh);
        LevelOverridden = true;
    }

    public void ClearLODOverride()
    {
        LevelOverridden = false;
        if (LODManager.Instance) LODManager.Instance.RefreshLOD(this, force: true);
        else ShowLevel();
    }

    public void SetLODLevelWithCheck(bool isLow)
    {
        if (isLow != isLowDetailEnabled) SetLODLevelForce(isLow);
    }

    public void SetLODLevelForce(bool isLow)
    {
        if (LevelOverridden) return;

        isLowDetailEnabled = isLow;
        ShowLevel();
    }

    private void ShowLevel()
    {
        Show(lowDetailRenderers, isLowDetailEnabled && !isHidden);
        Show(highDetailRenderers, !isLowDetailEnabled && !isHidden);
        // What belongs to both levels was just switched off by one of them.
        if (isHidden) return;

        foreach (var renderer in lowDetailRenderers)
            if (Array.IndexOf(highDetailRenderers, renderer) >= 0) renderer.Enabled = true;
    }

    private static void Show(Renderer[] renderers, bool isShown)
    {
        foreach (var renderer in renderers)
            if (renderer != null) renderer.Enabled = isShown;
    }

    /// <summary>What comes back while its level is overridden shows only once that is over.</summary>
    public void SetHidden(bool hide)
    {
        if (hide == isHidden) return;

        isHidden = hide;
        if (hide || !LevelOverridden) ShowLevel();
    }

    public void SetShouldUpdateContinuously(bool value)
    {
        if (value == ShouldUpdateContinuously) return;

        bool wasRegistered = isRegistered;
        Unregister();
        updateOnlyOnTeleport = !value;
        if (wasRegistered) Register();
    }

    public void SetUseDistanceOverride(bool usesOwnDistance)
    {
        overrideDistance = usesOwnDistance;
        LODManager.Instance.RefreshLOD(this, force: true);
    }

    public void SetToggleDistance(float metres)
    {
        (overrideDistance, distanceFromZoneCenter) = (true, metres);
        LODManager.Instance.RefreshLOD(this, force: true);
    }
}
