using QuillfenVR;

/// <summary>A stand on which the likeness of a thing turns.</summary>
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

    private Quaternion defaultLocalRotation;
    private float startTime;

    public float FullRotationTime => fullRotationTime;

    private Transform Pivot => replica.CorePivot;

    protected override void OnStarted()
    {
        defaultLocalRotation = Pivot.LocalRotation;
        var model = SpawnUtils.SpawnFromTemplate(prefab, Transform.Position, Transform.Rotation * Quaternion.Euler(rotationOffset.x, rotationOffset.y, rotationOffset.z), Transform);
        replica.SetFitDimensions(replica.FitDimensions * replicaScale);
        replica.CopyFrom(Transform, model.Transform);
        Destroy(model);
    }

    public void Reset()
    {
        Pivot.LocalRotation = defaultLocalRotation;
        startTime = Time.Now;
    }

    protected override void OnFrame() => Pivot.LocalRotation = Quaternion.AngleAxis((Time.Now - startTime) / fullRotationTime * 360f, Vector3.Up) * defaultLocalRotation;
}
