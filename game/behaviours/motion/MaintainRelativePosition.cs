/*
 * Holds an object in a fixed pose relative to another one, which is looked up by its unique data.
 * StartTracking stores the present offset in the target's space, and Sync rebuilds the world pose
 * from it, on each late frame or when the target's lever reports a change. Disabling only detaches
 * the lever handler; the offset stays, so enabling again resumes with the old one.
 */
using QuillfenVR;

/// <summary>Goes along with something elsewhere, as if it hung on that.</summary>
public class MaintainRelativePosition : Component
{
    public enum UpdateTypes { EveryFrame, AxisValueChanged }

    [Authored] private UniqueObjectData relativeTo;

    /// <summary>What moves like a lever needs no more than its news.</summary>
    [Authored] private UpdateTypes updateType;

    private Transform trackedTransform;
    private LimitedIndirectGrabbableController axisValueChangeTarget;
    private Vector3 originalLocalPos;
    private Quaternion originalLocalRot;

    protected override void OnStarted()
    {
        if (relativeTo != null) StartTracking();
        else Enabled = false;
    }

    protected override void OnEnabled() => Listen();
    protected override void OnDisabled() => StopListening();

    /// <summary>From here on, as they stand to each other now.</summary>
    public void SetUniqueObjectData(UniqueObjectData data)
    {
        relativeTo = data;
        StartTracking();
    }

    private void StartTracking()
    {
        // Has to come before the target is replaced, or the handler would stay on the old lever.
        StopListening();
        trackedTransform = UniqueObjectManager.Instance.GetObjectByUniqueObjectData(relativeTo).Transform;
        originalLocalPos = trackedTransform.ToLocalPoint(Transform.Position);
        // Sync multiplies in the matching order, target first; quaternions don't commute, so
        // change both or neither.
        originalLocalRot = trackedTransform.Rotation.Inverse * Transform.Rotation;
        if (updateType == UpdateTypes.AxisValueChanged) axisValueChangeTarget = trackedTransform.Get<LimitedIndirectGrabbableController>();
        Enabled = true;
        Listen();
    }

    private void Listen()
    {
        // Enabling and StartTracking can both lead here for the same lever; removing first keeps
        // Sync from being attached twice.
        StopListening();
        if (axisValueChangeTarget != null) axisValueChangeTarget.OnAxisValueChanged += Sync;
    }

    private void StopListening()
    {
        if (axisValueChangeTarget is not null) axisValueChangeTarget.OnAxisValueChanged -= Sync;
    }

    protected override void OnLateFrame()
    {
        if (updateType == UpdateTypes.EveryFrame && trackedTransform != null) Sync(null);
    }

    private void Sync(LimitedIndirectGrabbableController lever) =>
        Transform.SetPose(trackedTransform.ToWorldPoint(originalLocalPos), trackedTransform.Rotation * originalLocalRot);
}
