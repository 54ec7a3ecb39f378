using Jitter2.Dynamics;

namespace Tidewick.Engine;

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

/// <summary>Whether a body also meets what lies between two steps. Discrete saves a little time where hundreds fly at once.</summary>
public enum Detection { Discrete, Continuous }

/// <summary>What a body's object shows in frames that fall between two physics steps.</summary>
public enum Interpolation { None, Interpolate }

/// <summary>Makes an object, with all colliders on it and below, move by the laws of physics.</summary>
[OnePerObject]
public sealed partial class Body : Component
{
    [Authored] private float mass = 1f;
    [Authored] private float drag;
    [Authored] private float angularDrag = 0.05f;
    [Authored] private bool useGravity = true;
    [Authored] private bool isKinematic;
    [Authored] private bool sparesLoose;
    [Authored] private bool pinches;
    [Authored] private FrozenAxes frozenAxes;
    [Authored] private Detection detection = Detection.Continuous;
    [Authored] private Interpolation interpolation;
    [Authored] private float sleepThreshold = 0.0005f;
    [Authored] private float maxAngularSpeed = 50f;

    private Vector3? centerOfMass;
    private bool detectsCollisions = true;

    public Body() => Matter = new(this);

    /// <summary>Kilograms.</summary>
    public float Mass
    {
        get => mass;
        set
        {
            mass = value;
            Matter.Reweigh();
        }
    }

    /// <summary>The share of its velocity that the body loses in a second.</summary>
    public float Drag { get => drag; set => drag = value; }
    public float AngularDrag { get => angularDrag; set => angularDrag = value; }

    public bool UseGravity
    {
        get => useGravity;
        set
        {
            if (useGravity == value) return;

            useGravity = value;
            Wake();
        }
    }

    /// <summary>How much of gravity it feels, while it does at all: a bubble sinks slowly.</summary>
    public float GravityShare { get; set; } = 1f;

    /// <summary>Moved by code alone: pushes others and can't be pushed.</summary>
    public bool IsKinematic
    {
        get => isKinematic;
        set
        {
            if (isKinematic == value) return;

            isKinematic = value;
            tether.LetGo();
            laid = default;
            if (Native is null) return;

            if (value) Physics!.Contacts.Halt(Native);
            (Native.MotionType, Native.DeactivationTime) = value ? (MotionType.Kinematic, Slumber.KinematicRest) : (MotionType.Dynamic, Slumber.UsualRest);
            Matter.Balance();
            if (value) Halt();
            Physics!.WakeNeighbours(Native);
        }
    }

    public FrozenAxes FrozenAxes
    {
        get => frozenAxes;
        set
        {
            frozenAxes = value;
            if (Native is not null) Native.AllowedMotion = AllowedMotion;
        }
    }

    /// <summary>While it is moved by code: goes through what lies loose, instead of sweeping it along.</summary>
    public bool SparesLoose
    {
        get => sparesLoose;
        set
        {
            if (sparesLoose == value) return;

            sparesLoose = value;
            if (Native is not null) Physics!.Contacts.Review(Native);
        }
    }

    /// <summary>What it presses against something is held there, as by a hand. What else is moved by code never squeezes a thing that has too little room.</summary>
    public bool Pinches => pinches;

    /// <summary>All rotation is frozen.</summary>
    public bool FreezeRotation
    {
        get => (FrozenAxes & FrozenAxes.Rotation) == FrozenAxes.Rotation;
        set => FrozenAxes = value ? FrozenAxes | FrozenAxes.Rotation : FrozenAxes & ~FrozenAxes.Rotation;
    }

    public Detection Detection { get => detection; set => detection = value; }

    public Interpolation Interpolation { get => interpolation; set => interpolation = value; }

    /// <summary>Off: its colliders touch nothing and are in no trigger.</summary>
    public bool DetectsCollisions
    {
        get => detectsCollisions;
        set
        {
            if (detectsCollisions == value) return;

            detectsCollisions = value;
            if (Native is null) return;

            if (ChangedIn < Physics!.Triggers.Round) Physics.Triggers.Moved.Add(this);
            ChangedIn = Physics.Triggers.Round;
            Physics.Contacts.Review(Native);
        }
    }

    /// <summary>Radians per second.</summary>
    public float MaxAngularSpeed { get => maxAngularSpeed; set => maxAngularSpeed = value; }

    /// <summary>Energy per kilogram below which the body may fall asleep; 0 keeps it awake for ever.</summary>
    public float SleepThreshold
    {
        get => sleepThreshold;
        set
        {
            sleepThreshold = value;
            if (Native is not null) Native.DeactivationThreshold = RestingSpeeds;
            Wake();
        }
    }

    /// <summary>Metres from the body's origin along its own axes. Follows the colliders until it is set.</summary>
    public Vector3 CenterOfMass
    {
        get
        {
            Matter.Balance();
            Physics?.Settle();
            return centerOfMass ?? center;
        }
        set => FixedCenterOfMass = value;
    }

    /// <summary>The centre that was set; none while it follows the colliders.</summary>
    public Vector3? FixedCenterOfMass
    {
        get => centerOfMass;
        set
        {
            centerOfMass = value;
            Matter.Reweigh();
        }
    }

    public Vector3 WorldCenterOfMass => Position + (Rotation * CenterOfMass);

    private (float Angular, float Linear) RestingSpeeds
    {
        get
        {
            float speed = MathF.Sqrt(2f * MathF.Max(sleepThreshold, 0f));
            return (speed > 0f ? speed + rolling.Trembling : 0f, speed * SolverValues.Scale);
        }
    }

    // The solver lists what is allowed, with each bit one place lower.
    private MotionAxes AllowedMotion => (MotionAxes)(~((int)frozenAxes >> 1) & (int)MotionAxes.All);
}
