using QuillfenVR;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>Has one critter, which sits at its first point or flies from one to the next.</summary>
public class CritterHome : Component
{
    /// <summary>None where the guest comes from elsewhere.</summary>
    [Authored] private SceneObject critterPrefab;

    /// <summary>Itself, if there are none.</summary>
    [Authored] private List<Transform> points = [];
    [Authored] private bool useOverrideFleeDirection;
    [Authored] private Vector3 overrideFleeDirection;

    private CritterController critter;
    private TeleportZoneData zoneData;

    public IReadOnlyList<Transform> Points => points;
    public CritterController Critter => critter;

    /// <summary>The zone nearest to it.</summary>
    public TeleportZoneData TeleportZoneData
    {
        get
        {
            if (zoneData == null && TeleportManager.Instance.GetNearestZoneInRegisteredNetworks(points[0].Position) is { } zone)
                zoneData = zone.TeleportZoneData;
            return zoneData;
        }
    }

    protected override void OnCreated()
    {
        if (points.Count == 0) points.Add(Transform);
    }

    protected override void OnStarted()
    {
        if (critterPrefab != null) critter = Settle(critterPrefab, points[0].Position, points[0].Rotation);
    }

    /// <summary>A new critter that lives here.</summary>
    public CritterController Settle(SceneObject template, Vector3 position, Quaternion rotation, CritterIdleMode? idleMode = null)
    {
        var guest = SpawnUtils.SpawnFromTemplate<CritterController>(template, position, rotation);
        if (useOverrideFleeDirection) guest.SetOverrideFleeDirection(overrideFleeDirection);
        guest.SceneObject.SetActive(false);
        guest._AssignHome(this);
        if (idleMode is { } mode) guest.SetCritterIdleMode(mode);
        guest.Transform.SetParent(this.GetTransientSceneRoot());
        guest.SceneObject.SetActive(true);
        return guest;
    }

    /// <summary>Something shook it.</summary>
    public void HomeDisturbed()
    {
        if (critter != null && critter.CurrentState == CritterState.Idling) critter.ForceFleeState();
    }
}
