namespace Tidewick.Engine;

/// <summary>Pushes and turns the body on its object in every step.</summary>
public sealed class ConstantForce : Component
{
    [Authored] private Vector3 force;
    [Authored] private Vector3 localForce;
    [Authored] private Vector3 torque;
    [Authored] private Vector3 localTorque;

    private Body? body;

    /// <summary>Newtons along the axes of the world.</summary>
    public Vector3 Force { get => force; set => force = value; }

    public Vector3 Torque { get => torque; set => torque = value; }

    protected internal override void OnPhysicsStep()
    {
        if (body == null) body = Get<Body>();
        if (body == null) return;

        body.AddForce(force + (body.Rotation * localForce));
        body.AddTorque(torque + (body.Rotation * localTorque));
    }
}
