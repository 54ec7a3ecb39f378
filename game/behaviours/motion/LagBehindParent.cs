/*
 * Keeps a world pose of its own, moves it towards the parent's on each manual late update and
 * writes it to the transform. Enabling starts it at the parent's pose with no velocity, so no old
 * lag is caught up on.
 */
using QuillfenVR;

/// <summary>Comes after what it hangs on, lazily.</summary>
public class LagBehindParent : Component, IManualLateUpdate
{
    /// <summary>Seconds, about.</summary>
    [Authored] private float positionFollowTime = 1f;

    /// <summary>Degrees a second.</summary>
    [Authored] private float maxRotationSpeed = 10f;

    /// <summary>
    /// Kept apart from the transform because the parent carries that along; reading the pose back
    /// from there would lose the lag.
    /// </summary>
    private Vector3 myCurrentPosition, positionalVelocity;
    private Quaternion myCurrentRotation;

    protected override void OnEnabled()
    {
        (myCurrentPosition, myCurrentRotation, positionalVelocity) = (Transform.Parent.Position, Transform.Parent.Rotation, Vector3.Zero);
        UpdateManager.RegisterManualLateUpdate(this);
    }

    protected override void OnDisabled() => UpdateManager.UnRegisterManualLateUpdate(this);

    public void ManualLateUpdate()
    {
        if (Time.Delta <= 0f) return;

        myCurrentPosition = Vector3.SmoothDamp(myCurrentPosition, Transform.Parent.Position, ref positionalVelocity, positionFollowTime, float.PositiveInfinity, Time.Delta);
        myCurrentRotation = Quaternion.RotateTowards(myCurrentRotation, Transform.Parent.Rotation, maxRotationSpeed * Time.Delta);
        Transform.SetPose(myCurrentPosition, myCurrentRotation);
    }
}
