/*
 * Moves its object towards a pose late in each frame, after reading that pose from the target if
 * there is one. Without a target it keeps to the last pose that was read or set by hand. Snapping
 * skips the smoothing for once, and Share decides how much of the gap a frame closes.
 */
namespace QuillfenVR;

/// <summary>Follows a pose softly, as a camera follows a player.</summary>
public class SmoothFollow : Component
{
    [Authored] private bool isSmoothingEnabled = true;

    // Seconds: a frame closes its own share of them of the gap. With 0 there is no gap.
    [Authored] private float positionalSmoothFactor = 0.25f;
    [Authored] private float rotationalSmoothFactor = 0.25f;
    [Authored] private bool isRollLocked;
    [Authored] private Transform target;

    private Vector3 targetPos;
    private Quaternion targetRot;

    public float PositionalSmoothFactor { get => positionalSmoothFactor; set => positionalSmoothFactor = value; }
    public float RotationalSmoothFactor { get => rotationalSmoothFactor; set => rotationalSmoothFactor = value; }
    public bool IsSmoothingEnabled { get => isSmoothingEnabled; set => isSmoothingEnabled = value; }

    /// <summary>Stays upright when the target tilts sideways.</summary>
    public bool IsRollLocked { get => isRollLocked; set => isRollLocked = value; }
    public Transform Target => target;

    /// <summary>
    /// Roll is taken out at reading only; targetRot keeps it, so it comes back when the lock is
    /// released.
    /// </summary>
    private Quaternion FollowedRotation => isRollLocked ? Quaternion.Euler(MathUtils.SetZ(targetRot.EulerAngles, 0f)) : targetRot;

    public void SetTarget(Transform target, bool snap = false)
    {
        this.target = target;
        if (snap) SnapToTarget();
    }

    public void SnapToTarget()
    {
        // Read even when disabled; only the move depends on Enabled.
        ReadTarget();
        if (Enabled) Transform.SetPose(targetPos, FollowedRotation);
    }

    /// <summary>
    /// Lasts only while there is no target, as ReadTarget overwrites it in the next late frame.
    /// </summary>
    public void SetTargetPosition(Vector3 position, bool snap = false)
    {
        targetPos = position;
        if (snap) Transform.Position = position;
    }

    public void SetTargetRotation(Quaternion rotation, bool snap = false)
    {
        targetRot = rotation;
        if (snap) Transform.Rotation = FollowedRotation;
    }

    /// <summary>
    /// Starting from its own pose keeps the object in place until it gets something to follow.
    /// </summary>
    protected override void OnCreated() => (targetPos, targetRot) = (Transform.Position, Transform.Rotation);

    protected override void OnLateFrame()
    {
        ReadTarget();
        Transform.SetPose(
            Vector3.Lerp(Transform.Position, targetPos, Share(positionalSmoothFactor)),
            Quaternion.Slerp(Transform.Rotation, FollowedRotation, Share(rotationalSmoothFactor)));
    }

    private void ReadTarget()
    {
        if (target != null) (targetPos, targetRot) = (target.Position, target.Rotation);
    }

    /// <summary>
    /// With a factor of 0.25 and a frame of 0.02 s, 0.02 / 0.25 = 0.08 of the remaining gap. A
    /// share of 1 lands on the pose at once, and the test for 0 avoids the division.
    /// </summary>
    private float Share(float factor) => isSmoothingEnabled && factor != 0f ? Time.Delta / factor : 1f;
}
