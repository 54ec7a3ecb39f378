using Jitter2.LinearMath;

namespace Tidewick.Engine;

/// <summary>Where a body is, how it moves, and what moves it.</summary>
public sealed partial class Body
{
    private Vector3 velocity, angularVelocity; // until the body takes part in the world
    private bool wasAtRest;

    /// <summary>Where the physics has the body; between two steps its transform may show another place. Setting it teleports.</summary>
    public Vector3 Position
    {
        get
        {
            Physics?.Settle();
            return Native is null ? Transform.Position : Native.Position.ToEngine() - (Native.Orientation.ToEngine() * center);
        }
        set => SetPose(value, Rotation);
    }

    public Quaternion Rotation
    {
        get
        {
            Physics?.Settle();
            return Native is null ? Transform.Rotation : Native.Orientation.ToEngine();
        }
        set => SetPose(Position, value);
    }

    /// <summary>Metres per second, of the center of mass.</summary>
    public Vector3 Velocity
    {
        get => Native is null ? velocity : Native.Velocity.ToEngine();
        set
        {
            if (!IsSound(value)) return;

            velocity = value;
            if (Native is null) return;

            if (value != default) Wake();
            Native.Velocity = value.ToSolver();
        }
    }

    /// <summary>Radians per second about each axis of the world.</summary>
    public Vector3 AngularVelocity
    {
        get => Native is null ? angularVelocity : Native.AngularVelocity.ToEngineAxis();
        set
        {
            if (!IsSound(value)) return;

            angularVelocity = value;
            if (Native is null) return;

            if (value != default) Wake();
            Native.AngularVelocity = value.ToSolverAxis();
        }
    }

    /// <summary>The velocity of that part of the body that is at a point of the world.</summary>
    public Vector3 VelocityAt(Vector3 point) => Velocity + Vector3.Cross(AngularVelocity, point - WorldCenterOfMass);

    public bool IsAsleep => Native is { IsActive: false };

    /// <summary>Asleep, or lying still when it was last switched off.</summary>
    public bool IsAtRest => Native is null ? wasAtRest : !Native.IsActive;

    /// <summary>Asleep with nothing below it: there it waits for whoever takes it.</summary>
    public bool HangsInAir => Native is { IsActive: false, Contacts.Count: 0, Constraints.Count: 0 };

    /// <summary>It weighs nothing there until something takes or really moves it.</summary>
    public bool IsLaidDown
    {
        get => laid.IsAt(Transform.Position);
        set => laid = new(value ? Transform.Position : null);
    }

    /// <summary>Where something bears it: the middle of that as seen from the body's own, and the way in which it is pushed. False where nothing does.</summary>
    public bool IsBorneBy(Collider ground, out Vector3 at, out Vector3 way)
    {
        var (place, push, strength) = (default(JVector), default(JVector), 0f);
        if (Native is not null)
        {
            foreach (var contact in Native.Contacts)
                if (ReferenceEquals(contact.Body1, ground.Carrier) || ReferenceEquals(contact.Body2, ground.Carrier))
                    strength += Impacts.AddPressure(contact, Native, ref place, ref push);
        }
        (at, way) = strength > 0f ? ((place * (1f / strength)).ToEngine(), push.ToEngineAxis().Normalized) : default;
        return strength > 0f;
    }

    /// <summary>The point of its colliders that lies farthest that way, as seen from its middle.</summary>
    public Vector3 Outermost(Vector3 way)
    {
        var (direction, outermost, farthest) = ((Rotation.Inverse * way).ToSolverAxis(), default(JVector), float.NegativeInfinity);
        foreach (var collider in Matter.Colliders)
        {
            if (collider.IsTrigger) continue;

            collider.Parts[0].SupportMap(direction, out var point);
            if (point * direction > farthest) (outermost, farthest) = (point, point * direction);
        }
        return Rotation * outermost.ToEngine();
    }

    public void Wake()
    {
        if (Native is not null) Physics!.Wake(Native);
    }

    /// <summary>Takes all motion from it.</summary>
    public void Halt() => (Velocity, AngularVelocity) = (default, default);

    /// <summary>Stops it, and lets it rest until something touches it or it is moved.</summary>
    public void Sleep()
    {
        Physics?.Settle(); // what has changed until now must not wake it later
        Halt();
        if (Native is not null) Physics!.Sleep(Native);
    }

    /// <summary>Teleports.</summary>
    public void SetPose(Vector3 position, Quaternion rotation)
    {
        if (!IsSound(position) || !IsSound(rotation)) return;

        Physics?.Settle();
        tether.LetGo();
        if (Native is not null) Teleport(position, rotation.Normalized);
        tether.Show(Transform, position, rotation);
    }

    /// <summary>The share of a way, 0 to 1, that it can go until something that stands on it gets stuck between it and whatever else is firm.</summary>
    public float FindRoom(Vector3 way) => Native is null ? 1f : Physics!.Cargo.FindRoom(this, way);

    /// <summary>Reaches the pose within the next step, with the velocity that this takes, and pushes what is in the way.</summary>
    /// <remarks>A later call replaces an earlier one. What isn't kinematic also keeps moving by itself meanwhile.</remarks>
    public void MoveTo(Vector3 position, Quaternion rotation)
    {
        MoveTo(position);
        TurnTo(rotation);
    }

    public void MoveTo(Vector3 position)
    {
        if (!IsSound(position)) return;

        errand.Position = position;
        Wake();
    }

    public void TurnTo(Quaternion rotation)
    {
        if (!IsSound(rotation)) return;

        errand.Rotation = rotation.Normalized;
        Wake();
    }

    public void AddForce(Vector3 force, ForceKind kind = ForceKind.Force)
    {
        if (!CanBePushed(force)) return;

        var change = Unfrozen(kind is ForceKind.Force or ForceKind.Impulse ? force / Native!.Mass : force, FrozenAxes.PositionX);
        if (kind is ForceKind.Force or ForceKind.Acceleration) pushes.Push += change;
        else Velocity += change;
    }

    public void AddTorque(Vector3 torque, ForceKind kind = ForceKind.Force)
    {
        if (!CanBePushed(torque)) return;

        var change = Unfrozen(torque, FrozenAxes.RotationX);
        if (kind is ForceKind.Force or ForceKind.Impulse) change = TurnBy(torque);
        if (kind is ForceKind.Force or ForceKind.Acceleration) pushes.Spin += change;
        else AngularVelocity += change;
    }

    public void AddLocalTorque(Vector3 torque, ForceKind kind = ForceKind.Force) => AddTorque(Rotation * torque, kind);

    /// <summary>A force that acts at a point of the world, and so may also turn the body.</summary>
    public void AddForceAt(Vector3 force, Vector3 point, ForceKind kind = ForceKind.Force)
    {
        AddForce(force, kind);
        var torque = Vector3.Cross(point - WorldCenterOfMass, force);
        if (kind == ForceKind.Acceleration) AddTorque(torque * mass);
        else if (kind == ForceKind.VelocityChange) AddTorque(torque * mass, ForceKind.Impulse);
        else AddTorque(torque, kind);
    }

    private bool CanBePushed(Vector3 force)
    {
        if (Native is null || isKinematic || !IsSound(force)) return false;

        Physics!.Settle(); // its mass may just have changed
        Wake();
        return true;
    }

    /// <summary>The change of angular velocity per second that comes of a torque.</summary>
    private Vector3 TurnBy(Vector3 torque) =>
        JVector.Transform(torque.ToSolverAxis() * SolverValues.ScaleSquared, Native!.Data.InverseInertiaWorld).ToEngineAxis();

    /// <summary>Drops what is frozen; the bits of the three axes start at that of x.</summary>
    private Vector3 Unfrozen(Vector3 v, FrozenAxes x)
    {
        int frozen = (int)frozenAxes / (int)x;
        return new((frozen & 1) != 0 ? 0 : v.x, (frozen & 2) != 0 ? 0 : v.y, (frozen & 4) != 0 ? 0 : v.z);
    }

    // One value that isn't a number would spread through the whole world.
    private bool IsSound(Vector3 v) => IsSound(v.x + v.y + v.z);
    private bool IsSound(Quaternion q) => IsSound(q.x + q.y + q.z + q.w);

    private bool IsSound(float sum)
    {
        if (float.IsFinite(sum)) return true;

        Log.Error($"{Name} can't be moved: a value is not a number", this);
        return false;
    }
}
