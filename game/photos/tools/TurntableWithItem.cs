using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>A stand on which the likeness of a thing turns. Where there is a showcase, it waits for its turn there.</summary>
public class TurntableWithItem : Component
{
    [Authored] private SceneObject prefab;

    /// <summary>Its pivot turns.</summary>
    [Authored] private Replica replica;

    /// <summary>Seconds.</summary>
    [Authored] private float fullRotationTime = 5f;
    [Authored] private float replicaScale = 1f;

    /// <summary>Degrees, of the thing on the stand.</summary>
    [Authored] private Vector3 rotationOffset;

    /// <summary>The place from which to film it.</summary>
    [Authored] private Transform cameraTransform;

    private Quaternion defaultLocalRotation;
    private float startTime;

    public float FullRotationTime => fullRotationTime;
    public Transform CameraTransform => cameraTransform;

    /// <summary>The nearest.</summary>
    public TeleportZone Zone { get; private set; }

    private Transform Pivot => replica.CorePivot;

    protected override void OnStarted()
    {
        defaultLocalRotation = Pivot.LocalRotation;
        var model = SpawnUtils.SpawnFromTemplate(
            prefab, Transform.Position, Transform.Rotation * Quaternion.Euler(rotationOffset.x, rotationOffset.y, rotationOffset.z), Transform);
        replica.SetFitDimensions(replica.FitDimensions * replicaScale);
        replica.CopyFrom(Transform, model.Transform);
        Destroy(model);
        Zone = TeleportManager.Instance.GetNearestZoneInRegisteredNetworks(Transform.Position);
        if (!ItemShowcase.Instance) return;

        ItemShowcase.Instance.RegisterTurntable(this);
        SceneObject.SetActive(false);
    }

    public static void ShowTurnTables()
    {
        ItemShowcase.Instance?.ShowTurntables();
    }

    public void Reset()
    {
        Pivot.LocalRotation = defaultLocalRotation;
        startTime = Time.Now;
    }

    protected override void OnFrame() =>
        Pivot.LocalRotation = Quaternion.AngleAxis((Time.Now - startTime) / fullRotationTime * 360f, Vector3.Up) * defaultLocalRotation;
}
