using QuillfenVR;

/// <summary>Keeps something floppy, made of a chain of parts, from stretching and spinning out of shape.</summary>
public class FloppyStabilizer : Component
{
    [Authored] private PhysicsItem physicsItem;

    /// <summary>One for each part. The first holds on to the item itself.</summary>
    [Authored] private Joint[] joints = [];

    /// <summary>Metres that a part may be out of its place.</summary>
    [Authored] private float maxDistBeforeFix = 0.1f;

    /// <summary>Radians a second.</summary>
    [Authored] private float maxAngularVelocity = 5f;

    private Body[] parts = [];
    private (Vector3 Position, Quaternion Rotation)[] rest = [];

    protected override void OnCreated()
    {
        parts = Array.ConvertAll(joints, static j => j.Get<Body>());
        rest = Array.ConvertAll(joints, static j => (j.Transform.LocalPosition, j.Transform.LocalRotation));
    }

    protected override void OnEnabled()
    {
        physicsItem.OnRigidbodyAdded += PhysicsItem_OnRigidbodyAdded;
        physicsItem.OnRigidbodyWillBeRemoved += PhysicsItem_OnRigidbodyWillBeRemoved;
        // It may have been put away, or taken out, in its sleep.
        if (physicsItem.HasRigidbody) Loosen();
        else Stiffen();
    }

    protected override void OnDisabled()
    {
        physicsItem.OnRigidbodyAdded -= PhysicsItem_OnRigidbodyAdded;
        physicsItem.OnRigidbodyWillBeRemoved -= PhysicsItem_OnRigidbodyWillBeRemoved;
        Straighten();
    }

    private void PhysicsItem_OnRigidbodyAdded(PhysicsItem item) => Loosen();
    private void PhysicsItem_OnRigidbodyWillBeRemoved(PhysicsItem item) => Stiffen();

    private void Loosen()
    {
        Straighten();
        joints[0].ConnectedBody = physicsItem.PrimaryRigidbody;
        foreach (var part in parts) part.IsKinematic = false;
    }

    /// <summary>While it hangs on something it is stiff.</summary>
    private void Stiffen()
    {
        joints[0].ConnectedBody = null;
        foreach (var part in parts) part.IsKinematic = true;
        Straighten();
    }

    private void Straighten()
    {
        for (int i = 0; i < joints.Length; i++)
            if (joints[i] != null) joints[i].Transform.SetLocalPose(rest[i].Position, rest[i].Rotation);
    }

    protected override void OnPhysicsStep()
    {
        for (int i = 0; i < joints.Length; i++)
        {
            if (parts[i].IsAsleep) continue;

            var part = joints[i].Transform;
            var astray = part.LocalPosition - rest[i].Position;
            if (astray.Length > maxDistBeforeFix) part.LocalPosition = rest[i].Position + (astray.Normalized * maxDistBeforeFix);
            Calm(parts[i]);
        }
        if (physicsItem.HasRigidbody) Calm(physicsItem.PrimaryRigidbody);
    }

    private void Calm(Body body)
    {
        float speed = body.AngularVelocity.Length;
        if (speed > maxAngularVelocity) body.AngularVelocity *= maxAngularVelocity / speed;
    }
}
