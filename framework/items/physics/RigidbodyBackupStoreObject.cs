namespace QuillfenVR;

/// <summary>What a removed body was like, so that it comes back the same.</summary>
public class RigidbodyBackupStoreObject
{
    private float mass, maxAngularSpeed, sleepThreshold;
    private Vector3? centerOfMass;
    private bool useGravity, detectCollisions;
    private Interpolation interpolation;
    private Detection collisionDetectionMode;
    private FrozenAxes constraints;

    public SceneObject RigidbodySceneObject { get; private set; }
    public bool IsKinematic { get; private set; }
    public float Drag { get; private set; }
    public float AngularDrag { get; private set; }

    public void BackupRigidbody(Body r)
    {
        RigidbodySceneObject = r.SceneObject;
        (mass, Drag, AngularDrag) = (r.Mass, r.Drag, r.AngularDrag);
        (useGravity, IsKinematic, detectCollisions) = (r.UseGravity, r.IsKinematic, r.DetectsCollisions);
        (interpolation, collisionDetectionMode, constraints) = (r.Interpolation, r.Detection, r.FrozenAxes);
        (centerOfMass, maxAngularSpeed, sleepThreshold) = (r.FixedCenterOfMass, r.MaxAngularSpeed, r.SleepThreshold);
    }

    public void RestoreRigidbody(Body r)
    {
        (r.Mass, r.Drag, r.AngularDrag) = (mass, Drag, AngularDrag);
        (r.UseGravity, r.IsKinematic) = (useGravity, IsKinematic);
        (r.Interpolation, r.Detection) = (interpolation, collisionDetectionMode);
        (r.FixedCenterOfMass, r.MaxAngularSpeed, r.SleepThreshold) = (centerOfMass, maxAngularSpeed, sleepThreshold);
        // The frozen axes say it all: "freeze rotation" on top could only lose a single one.
        r.FrozenAxes = constraints;
        r.DetectsCollisions = detectCollisions;
    }

    public void SetUseGravity(bool value) => useGravity = value;
    public void SetCollisionDetectionMode(Detection mode) => collisionDetectionMode = mode;
}

/// <summary>Lets colliders pass through each other, where both take part in the world. That they meet again holds also for those that sleep.</summary>
public static class PhysicsSafe
{
    public static void IgnoreCollision(Collider c0, Collider c1, bool ignore = true)
    {
        if (c0 != null && c1 != null && (!ignore || (c0.IsActive && c1.IsActive))) Physics.IgnorePair(c0, c1, ignore);
    }
}
