namespace Tidewick.Engine;

/// <summary>How a force given to a body is meant.</summary>
public enum ForceKind
{
    /// <summary>Newtons, for one step.</summary>
    Force,

    /// <summary>Newton seconds, at once.</summary>
    Impulse,

    /// <summary>Metres per second squared, for one step, whatever the mass.</summary>
    Acceleration,

    /// <summary>Metres per second, at once, whatever the mass.</summary>
    VelocityChange,
}

/// <summary>Which of a body's movements are blocked, along and about the axes of the world.</summary>
[Flags]
public enum FrozenAxes
{
    None = 0,
    PositionX = 2, PositionY = 4, PositionZ = 8,
    RotationX = 16, RotationY = 32, RotationZ = 64,
    Position = PositionX | PositionY | PositionZ,
    Rotation = RotationX | RotationY | RotationZ,
    All = Position | Rotation,
}

/// <summary>Whether a fast body is stopped by what lies between two steps.</summary>
public enum Detection { Discrete, Continuous }

/// <summary>What a body's object shows in frames that fall between two physics steps.</summary>
public enum Interpolation { None, Interpolate }

/// <summary>Makes an object, with all colliders on it and below, move by the laws of physics. One per object.</summary>
public sealed partial class Body : Component
{
    [Authored] private float mass = 1f;
    [Authored] private float drag;
    [Authored] private float angularDrag = 0.05f;
    [Authored] private bool useGravity = true;
    [Authored] private bool isKinematic;
    [Authored] private FrozenAxes frozenAxes;
    [Authored] private Detection detection;
    [Authored] private Interpolation interpolation;
    [Authored] private float sleepThreshold = 0.005f;

    private bool detectsCollisions = true;
    private float maxAngularSpeed = 7f;
    private Vector3 centerOfMass;

    /// <summary>Kilograms.</summary>
    public float Mass { get => mass; set => mass = value; }

    /// <summary>The share of its velocity that the body loses in a second.</summary>
    public float Drag { get => drag; set => drag = value; }
    public float AngularDrag { get => angularDrag; set => angularDrag = value; }
    public bool UseGravity { get => useGravity; set => useGravity = value; }

    /// <summary>Moved by code alone: pushes others and can't be pushed.</summary>
    public bool IsKinematic { get => isKinematic; set => isKinematic = value; }
    public FrozenAxes FrozenAxes { get => frozenAxes; set => frozenAxes = value; }

    /// <summary>All rotation is frozen.</summary>
    public bool FreezeRotation
    {
        get => (FrozenAxes & FrozenAxes.Rotation) == FrozenAxes.Rotation;
        set => FrozenAxes = value ? FrozenAxes | FrozenAxes.Rotation : FrozenAxes & ~FrozenAxes.Rotation;
    }

    public Detection Detection { get => detection; set => detection = value; }
    public Interpolation Interpolation { get => interpolation; set => interpolation = value; }

    /// <summary>Off: its colliders touch nothing and are in no trigger.</summary>
    public bool DetectsCollisions { get => detectsCollisions; set => detectsCollisions = value; }

    /// <summary>Radians per second.</summary>
    public float MaxAngularSpeed { get => maxAngularSpeed; set => maxAngularSpeed = value; }

    /// <summary>Energy per kilogram below which the body may fall asleep; 0 keeps it awake for ever.</summary>
    public float SleepThreshold { get => sleepThreshold; set => sleepThreshold = value; }

    /// <summary>In the body's own space. Follows the colliders until it is set.</summary>
    public Vector3 CenterOfMass { get => centerOfMass; set => centerOfMass = value; }
    public Vector3 WorldCenterOfMass => Position + (Rotation * CenterOfMass);

    /// <summary>Lets the centre of mass follow the colliders again.</summary>
    public void ResetCenterOfMass() { }
}
