namespace Tidewick.Engine;

public enum JointMotion { Locked, Limited, Free }

/// <summary>How far a joint lets its body go along an axis (metres) or turn about it (degrees).</summary>
public struct JointLimit(float limit, float bounciness = 0f, float contactDistance = 0f)
{
    public float limit = limit, bounciness = bounciness, contactDistance = contactDistance;
}

/// <summary>Makes a limit soft; a spring of 0 leaves it hard.</summary>
public struct JointSpring(float spring, float damper = 0f)
{
    public float spring = spring, damper = damper;
}

/// <summary>Pulls a joint's body to its target like a spring, never harder than the greatest force.</summary>
public struct JointDrive(float spring, float damper = 0f, float maxForce = float.PositiveInfinity)
{
    public float spring = spring, damper = damper, maxForce = maxForce;
}

[Flags]
public enum JointProjection { None = 0, Position = 1, Rotation = 2 }

/// <summary>Holds the body on this object to another one, or to a place in the world.</summary>
/// <remarks>The poses at the moment a setting is written are the joint's rest pose.</remarks>
public abstract class BodyLink : Component
{
    [Authored] private Body? connectedBody;
    [Authored] private Vector3 anchor;
    [Authored] private Vector3 connectedAnchor;
    [Authored] private bool autoConnectedAnchor = true;
    [Authored] private bool lettingCollide;
    [Authored] private float breakForce = float.PositiveInfinity;
    [Authored] private float breakTorque = float.PositiveInfinity;

    /// <summary>Null holds to the world.</summary>
    public Body? ConnectedBody { get => connectedBody; set => connectedBody = value; }

    /// <summary>The held point, in this object's space.</summary>
    public Vector3 Anchor { get => anchor; set => anchor = value; }

    /// <summary>The point it is held to, in the connected body's space, or in the world's without one.</summary>
    public Vector3 ConnectedAnchor { get => connectedAnchor; set => connectedAnchor = value; }

    /// <summary>The connected anchor is wherever the anchor is when the joint is set up.</summary>
    public bool AutoConnectedAnchor { get => autoConnectedAnchor; set => autoConnectedAnchor = value; }

    /// <summary>Whether the two bodies still collide with each other.</summary>
    public bool LetsCollide { get => lettingCollide; set => lettingCollide = value; }

    /// <summary>Newtons at which the joint gives way. Drives don't count, only limits and locks.</summary>
    public float BreakForce { get => breakForce; set => breakForce = value; }

    /// <summary>Newton metres at which the joint gives way.</summary>
    public float BreakTorque { get => breakTorque; set => breakTorque = value; }

    internal void Loosen() { }
    internal void Refresh() { }
    internal bool Joins(Body body) => ReferenceEquals(connectedBody, body);
}

/// <summary>The joint for everything: each of its six motions is locked, limited or free, and can be driven.</summary>
/// <remarks>x runs along <see cref="Axis"/>, y near <see cref="SecondaryAxis"/>, z is square to both.</remarks>
public sealed class Joint : BodyLink
{
    [Authored] private Vector3 axis = Vector3.Right;
    [Authored] private Vector3 secondaryAxis = Vector3.Up;
    [Authored] private JointMotion xMotion = JointMotion.Free, yMotion = JointMotion.Free, zMotion = JointMotion.Free;
    [Authored] private JointMotion angularXMotion = JointMotion.Free, angularYMotion = JointMotion.Free, angularZMotion = JointMotion.Free;
    [Authored] private JointLimit linearLimit, lowAngularXLimit, highAngularXLimit, angularYLimit, angularZLimit;
    [Authored] private JointSpring linearLimitSpring, angularXLimitSpring, angularYZLimitSpring;
    [Authored] private JointDrive xDrive = new(0), yDrive = new(0), zDrive = new(0), angularXDrive = new(0), angularYZDrive = new(0);
    [Authored] private Vector3 targetPosition;
    [Authored] private Quaternion targetRotation = Quaternion.Identity;
    [Authored] private JointProjection projection;
    [Authored] private float projectionDistance = 0.1f, projectionAngle = 180f;

    public Vector3 Axis { get => axis; set => axis = value; }
    public Vector3 SecondaryAxis { get => secondaryAxis; set => secondaryAxis = value; }

    public JointMotion XMotion { get => xMotion; set => xMotion = value; }
    public JointMotion YMotion { get => yMotion; set => yMotion = value; }
    public JointMotion ZMotion { get => zMotion; set => zMotion = value; }
    public JointMotion AngularXMotion { get => angularXMotion; set => angularXMotion = value; }
    public JointMotion AngularYMotion { get => angularYMotion; set => angularYMotion = value; }
    public JointMotion AngularZMotion { get => angularZMotion; set => angularZMotion = value; }

    /// <summary>The greatest distance between the anchors along the limited axes.</summary>
    public JointLimit LinearLimit { get => linearLimit; set => linearLimit = value; }
    public JointLimit LowAngularXLimit { get => lowAngularXLimit; set => lowAngularXLimit = value; }
    public JointLimit HighAngularXLimit { get => highAngularXLimit; set => highAngularXLimit = value; }

    /// <summary>To both sides.</summary>
    public JointLimit AngularYLimit { get => angularYLimit; set => angularYLimit = value; }
    public JointLimit AngularZLimit { get => angularZLimit; set => angularZLimit = value; }

    public JointSpring LinearLimitSpring { get => linearLimitSpring; set => linearLimitSpring = value; }
    public JointSpring AngularXLimitSpring { get => angularXLimitSpring; set => angularXLimitSpring = value; }
    public JointSpring AngularYZLimitSpring { get => angularYZLimitSpring; set => angularYZLimitSpring = value; }

    public JointDrive XDrive { get => xDrive; set => xDrive = value; }
    public JointDrive YDrive { get => yDrive; set => yDrive = value; }
    public JointDrive ZDrive { get => zDrive; set => zDrive = value; }
    public JointDrive AngularXDrive { get => angularXDrive; set => angularXDrive = value; }
    public JointDrive AngularYZDrive { get => angularYZDrive; set => angularYZDrive = value; }

    /// <summary>Where the linear drives pull to, in the joint's own axes.</summary>
    public Vector3 TargetPosition { get => targetPosition; set => targetPosition = value; }

    /// <summary>Where the angular drives turn to, in the joint's own axes, from the rest pose.</summary>
    public Quaternion TargetRotation { get => targetRotation; set => targetRotation = value; }

    /// <summary>What is set right at once when the joint has been torn too far apart.</summary>
    public JointProjection Projection { get => projection; set => projection = value; }
    public float ProjectionDistance { get => projectionDistance; set => projectionDistance = value; }
    public float ProjectionAngle { get => projectionAngle; set => projectionAngle = value; }
}

/// <summary>Holds two bodies together as if they were one.</summary>
public sealed class FixedJoint : BodyLink
{
}

/// <summary>Keeps two bodies between a least and a greatest distance, like a rubber band.</summary>
public sealed class SpringJoint : BodyLink
{
    [Authored] private float spring = 10f;
    [Authored] private float damper = 0.2f;
    [Authored] private float minDistance;
    [Authored] private float maxDistance;

    public float Spring { get => spring; set => spring = value; }
    public float Damper { get => damper; set => damper = value; }
    public float MinDistance { get => minDistance; set => minDistance = value; }
    public float MaxDistance { get => maxDistance; set => maxDistance = value; }
}
