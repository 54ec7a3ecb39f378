namespace QuillfenVR;

/// <summary>Takes back what a joint has let slip: a body stays exactly on the ways that are left to it.</summary>
public class ForceLockJoint : Component
{
    private const float SAFE_VELOCITY_MAGNITUDE = 0.02f, SAFE_ANGULAR_VELOCITY_MAGNITUDE = 0.02f;

    /// <summary>Seconds that a body has to be slower than that before it counts as still.</summary>
    private const float REQUIRED_TIME_BELOW_SAFE_THRESHOLD = 0.5f;

    [Authored] private bool lockX, lockY, lockZ, lockXRot, lockYRot, lockZRot;

    /// <summary>Holds it where it is at its first frame, rather than where it was enabled.</summary>
    [Authored] private bool applyAtStart;

    // Under the parent: metres, degrees.
    [Authored] private float tolerance, angularTolerance;
    [Authored] private bool alwaysUpdate;

    private Body r;
    private PushableButton button;
    private Vector3 prevLocalPos;
    private Quaternion prevLocalRot;
    private bool isBelowThreshold = true;
    private float timeWentBelowSafeThreshold;

    public Body Rigidbody => r;

    protected override void OnCreated() => (r, button) = (Get<Body>(), Get<PushableButton>());

    protected override void OnEnabled()
    {
        if (!applyAtStart) ResetMemory();
    }

    protected override void OnStarted()
    {
        if (applyAtStart) ResetMemory();
    }

    protected override void OnFrame()
    {
        if (!ShouldUpdateForceLock()) return;

        LockPosition();
        LockRotation();
    }

    /// <summary>Whether the body can have moved. One that sleeps, or has been all but still for a while, is left alone.</summary>
    public bool ShouldUpdateForceLock()
    {
        if (r == null || r.IsKinematic) return false;
        if (alwaysUpdate || (button != null && !button.IsAtRestingPosition)) return true;
        if (r.IsAsleep) return false;

        if (r.Velocity.Length > SAFE_VELOCITY_MAGNITUDE || r.AngularVelocity.Length > SAFE_ANGULAR_VELOCITY_MAGNITUDE)
        {
            isBelowThreshold = false;
            return true;
        }
        if (!isBelowThreshold) (isBelowThreshold, timeWentBelowSafeThreshold) = (true, Time.RealNow);
        return Time.RealNow - timeWentBelowSafeThreshold <= REQUIRED_TIME_BELOW_SAFE_THRESHOLD;
    }

    private void LockPosition()
    {
        // Along the body's own axes, since that is how its joint counts.
        var position = Transform.LocalPosition;
        var way = prevLocalRot.Inverse * (position - prevLocalPos);
        var right = prevLocalPos + (prevLocalRot * new Vector3(Allowed(lockX, way.x, tolerance), Allowed(lockY, way.y, tolerance), Allowed(lockZ, way.z, tolerance)));
        // What is locked stays in memory as it was, so that small errors don't add up.
        prevLocalPos += prevLocalRot * new Vector3(lockX ? 0f : way.x, lockY ? 0f : way.y, lockZ ? 0f : way.z);
        if (right != position) Transform.LocalPosition = right;
    }

    private void LockRotation()
    {
        var rotation = Transform.LocalRotation;
        if (!lockXRot && !lockYRot && !lockZRot)
        {
            prevLocalRot = rotation;
            return;
        }
        var turn = AngleUtils.NormalizedAngles((prevLocalRot.Inverse * rotation).EulerAngles);
        var right = prevLocalRot * Quaternion.Euler(
            Allowed(lockXRot, turn.x, angularTolerance), Allowed(lockYRot, turn.y, angularTolerance), Allowed(lockZRot, turn.z, angularTolerance));
        prevLocalRot *= Quaternion.Euler(lockXRot ? 0f : turn.x, lockYRot ? 0f : turn.y, lockZRot ? 0f : turn.z);
        if (right != rotation) Transform.LocalRotation = right;
    }

    private static float Allowed(bool isLocked, float way, float tolerance) => isLocked && MathF.Abs(way) > tolerance ? 0f : way;

    // ---- what is locked, and where ----
    public void ResetMemory()
    {
        ResetPositionMemory();
        ResetRotationMemory();
    }

    public void ResetPositionMemory() => prevLocalPos = Transform.LocalPosition;
    public void ResetRotationMemory() => prevLocalRot = Transform.LocalRotation;

    public void SetupLock(bool lockX, bool lockY, bool lockZ, bool lockXRot, bool lockYRot, bool lockZRot)
    {
        (this.lockX, this.lockY, this.lockZ) = (lockX, lockY, lockZ);
        (this.lockXRot, this.lockYRot, this.lockZRot) = (lockXRot, lockYRot, lockZRot);
    }

    public void LockAll() => SetupLock(true, true, true, true, true, true);

    public void CopyLocksFromJoint(Joint joint) => SetupLock(
        joint.XMotion == JointMotion.Locked, joint.YMotion == JointMotion.Locked, joint.ZMotion == JointMotion.Locked,
        joint.AngularXMotion == JointMotion.Locked, joint.AngularYMotion == JointMotion.Locked, joint.AngularZMotion == JointMotion.Locked);
}
