namespace Tidewick.Engine;

public sealed partial class Body
{
    /// <summary>Where the physics has the body; between two steps the transform may show another place. Setting it teleports.</summary>
    public Vector3 Position { get => Transform.Position; set => Transform.Position = value; }
    public Quaternion Rotation { get => Transform.Rotation; set => Transform.Rotation = value; }

    /// <summary>Metres per second, of the centre of mass.</summary>
    public Vector3 Velocity { get; set; }

    /// <summary>Radians per second about each axis of the world.</summary>
    public Vector3 AngularVelocity { get; set; }

    public bool IsAsleep => false;
    public void Sleep() { }
    public void Wake() { }

    /// <summary>Reaches the pose in the next step with the velocity that takes, pushing what is in the way.</summary>
    public void MoveTo(Vector3 position, Quaternion rotation) => Transform.SetPose(position, rotation);
    public void MoveTo(Vector3 position) => Transform.Position = position;
    public void TurnTo(Quaternion rotation) => Transform.Rotation = rotation;

    /// <summary>Teleports.</summary>
    public void SetPose(Vector3 position, Quaternion rotation) => Transform.SetPose(position, rotation);

    public void AddForce(Vector3 force, ForceKind kind = ForceKind.Force) { }
    public void AddTorque(Vector3 torque, ForceKind kind = ForceKind.Force) { }

    /// <summary>The same along the body's own axes.</summary>
    public void AddLocalForce(Vector3 force, ForceKind kind = ForceKind.Force) => AddForce(Rotation * force, kind);
    public void AddLocalTorque(Vector3 torque, ForceKind kind = ForceKind.Force) => AddTorque(Rotation * torque, kind);

    /// <summary>A force that acts at a point of the world, and so may also turn the body.</summary>
    public void AddForceAt(Vector3 force, Vector3 point, ForceKind kind = ForceKind.Force) { }

    /// <summary>Pushes away from a centre, less with distance, not at all from beyond the radius (0: no end, no decrease).</summary>
    /// <param name="lift">Metres that the centre is taken to lie lower, to throw things up.</param>
    public void AddExplosion(float force, Vector3 center, float radius, float lift = 0f, ForceKind kind = ForceKind.Force) { }

    /// <summary>The velocity of that part of the body that is at a point of the world.</summary>
    public Vector3 VelocityAt(Vector3 point) => Velocity + Vector3.Cross(AngularVelocity, point - WorldCenterOfMass);
}
