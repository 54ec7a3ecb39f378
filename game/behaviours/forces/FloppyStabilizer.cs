using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Keeps something floppy, made of a chain of parts, from stretching and spinning out of shape.</summary>
/// <remarks>It wakes as it lay: a straight tail would go through the table and sweep that clear.</remarks>
public class FloppyStabilizer : ChangesUnnoticed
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
    private Part[] lay; // to be bent again so, once the joints have seen it straight

    [SaveAndLoadSupportedClass]
    public class Part
    {
        [SaveAndLoad] public Vector3 Position;
        [SaveAndLoad] public Quaternion Rotation;
    }

    [SaveAndLoad]
    public Part[] Parts
    {
        get => lay ?? Array.ConvertAll(joints, static j => new Part { Position = j.Transform.LocalPosition, Rotation = j.Transform.LocalRotation });
        set => lay = value;
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        parts = Array.ConvertAll(joints, static j => j.Get<Body>());
        rest = Array.ConvertAll(joints, static j => (j.Transform.LocalPosition, j.Transform.LocalRotation));
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        physicsItem.OnRigidbodyAdded += PhysicsItem_OnRigidbodyAdded;
        physicsItem.OnRigidbodyWillBeRemoved += PhysicsItem_OnRigidbodyWillBeRemoved;
        // It may have been put away, or taken out, in its sleep.
        if (physicsItem.HasRigidbody) Loosen();
        else Stiffen();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        physicsItem.OnRigidbodyAdded -= PhysicsItem_OnRigidbodyAdded;
        physicsItem.OnRigidbodyWillBeRemoved -= PhysicsItem_OnRigidbodyWillBeRemoved;
        if (physicsItem.HasRigidbody) lay = Parts;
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
        if (lay is not null && physicsItem.HasRigidbody)
            foreach (var (joint, part) in joints.Zip(lay)) joint.Transform.SetLocalPose(part.Position, part.Rotation);
        lay = null;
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
