namespace Tidewick.Engine;

/// <summary>What a rule of a joint measures: how its body lies to the other one, in the joint's axes.</summary>
internal enum JointMeasure
{
    /// <summary>The way along an axis.</summary>
    Slide,

    /// <summary>The length of the way, whatever its direction.</summary>
    Distance,

    /// <summary>The angle about the joint's main axis, any number of degrees.</summary>
    Twist,

    /// <summary>The tilt about an axis, the turn about the main axis left out.</summary>
    Swing,

    /// <summary>What a rotation lacks to its target, about an axis.</summary>
    Turn,
}

/// <summary>One thing a joint asks of the solver: to keep a measure within a range. Metres, radians, newtons.</summary>
internal struct JointRule(JointMeasure measure, int axis)
{
    public JointMeasure Measure = measure;

    /// <summary>0 to 2 for x to z. For a distance, one bit for each axis that counts.</summary>
    public int Axis = axis;

    /// <summary>A range without width locks, or pulls to a target. It can be open on either side.</summary>
    public float Min, Max;
    public Quaternion Target = Quaternion.Identity;

    /// <summary>Both zero: as hard as can be.</summary>
    public float Spring, Damper;
    public float MaxForce = float.PositiveInfinity;
    public float Bounciness;

    /// <summary>Drives may pull as they like: only what ends and locks bear can break a joint.</summary>
    public bool IsDrive;

    public readonly bool IsAngular => Measure >= JointMeasure.Twist;

    public static JointRule Drive(JointMeasure measure, int axis, JointDrive drive) => new(measure, axis)
    {
        Spring = drive.spring, Damper = drive.damper, MaxForce = drive.maxForce, IsDrive = true,
    };
}
