/*
 * Turns authored locks, limits and drives into rules for the solver, and shifts the body at once
 * when the joint has come too far apart. Describe builds the rules: MainAxis decides which turn is
 * measured as twist, while AddDrive and Limit fill in targets, ranges and springs. Most setters go
 * through Set, which stores a changed value and then calls Refresh; the two axis setters call
 * TakeRestPose instead, since Axes depends on them. PutRight works apart from the rules, on the
 * present pose of the bodies.
 */
namespace Tidewick.Engine;

/// <summary>The joint for everything: each of its six motions is locked, limited or free, and can be driven.</summary>
/// <remarks>
/// x runs along <see cref="Axis"/>, y near <see cref="SecondaryAxis"/>, z is square to both. Ways and angles are those of this
/// object as seen from the connected body, counted from the rest pose.
/// </remarks>
public sealed class Joint : BodyLink
{
    [Authored] private Vector3 axis = Vector3.Right;
    [Authored] private Vector3 secondaryAxis = Vector3.Up;
    /// <summary>
    /// With all six motions free and the drives at a spring of 0, Describe adds no rule, so a joint
    /// left at its defaults holds nothing.
    /// </summary>
    [Authored] private JointMotion xMotion = JointMotion.Free, yMotion = JointMotion.Free, zMotion = JointMotion.Free;
    [Authored] private JointMotion angularXMotion = JointMotion.Free, angularYMotion = JointMotion.Free, angularZMotion = JointMotion.Free;
    [Authored] private JointLimit linearLimit, lowAngularXLimit, highAngularXLimit, angularYLimit, angularZLimit;
    [Authored] private JointSpring linearLimitSpring, angularXLimitSpring, angularYZLimitSpring;
    /// <summary>
    /// new(0) leaves maxForce at infinity; a default JointDrive would have 0 there, and AddDrive
    /// would drop it whatever its spring.
    /// </summary>
    [Authored] private JointDrive xDrive = new(0), yDrive = new(0), zDrive = new(0), angularXDrive = new(0), angularYZDrive = new(0);
    [Authored] private Vector3 targetPosition;
    [Authored] private Quaternion targetRotation = Quaternion.Identity;
    [Authored] private JointProjection projection;
    [Authored] private float projectionDistance = 0.1f, projectionAngle = 180f;

    /// <summary>The axis in this object's space.</summary>
    public Vector3 Axis
    {
        get => axis;
        // Unlike Set, this doesn't compare: writing the same axis again still takes the rest pose
        // anew.
        set
        {
            axis = value;
            TakeRestPose();
        }
    }

    public Vector3 SecondaryAxis
    {
        get => secondaryAxis;
        set
        {
            secondaryAxis = value;
            TakeRestPose();
        }
    }

    public JointMotion XMotion { get => xMotion; set => Set(ref xMotion, value); }
    public JointMotion YMotion { get => yMotion; set => Set(ref yMotion, value); }
    public JointMotion ZMotion { get => zMotion; set => Set(ref zMotion, value); }
    public JointMotion AngularXMotion { get => angularXMotion; set => Set(ref angularXMotion, value); }
    public JointMotion AngularYMotion { get => angularYMotion; set => Set(ref angularYMotion, value); }
    public JointMotion AngularZMotion { get => angularZMotion; set => Set(ref angularZMotion, value); }

    /// <summary>The greatest distance between the anchors along the limited axes.</summary>
    public JointLimit LinearLimit { get => linearLimit; set => Set(ref linearLimit, value); }
    /// <summary>
    /// Keeps its sign, unlike the y and z limits: -20 here and 70 as the high limit let x turn from
    /// -20 to 70 degrees.
    /// </summary>
    public JointLimit LowAngularXLimit { get => lowAngularXLimit; set => Set(ref lowAngularXLimit, value); }
    public JointLimit HighAngularXLimit { get => highAngularXLimit; set => Set(ref highAngularXLimit, value); }

    /// <summary>How far it swings to either side.</summary>
    public JointLimit AngularYLimit { get => angularYLimit; set => Set(ref angularYLimit, value); }
    public JointLimit AngularZLimit { get => angularZLimit; set => Set(ref angularZLimit, value); }

    public JointSpring LinearLimitSpring { get => linearLimitSpring; set => Set(ref linearLimitSpring, value); }
    public JointSpring AngularXLimitSpring { get => angularXLimitSpring; set => Set(ref angularXLimitSpring, value); }
    public JointSpring AngularYZLimitSpring { get => angularYZLimitSpring; set => Set(ref angularYZLimitSpring, value); }

    public JointDrive XDrive { get => xDrive; set => Set(ref xDrive, value); }
    public JointDrive YDrive { get => yDrive; set => Set(ref yDrive, value); }
    public JointDrive ZDrive { get => zDrive; set => Set(ref zDrive, value); }
    public JointDrive AngularXDrive { get => angularXDrive; set => Set(ref angularXDrive, value); }
    public JointDrive AngularYZDrive { get => angularYZDrive; set => Set(ref angularYZDrive, value); }

    /// <summary>Where the angular drives turn to. To turn the connected body instead, give the inverse.</summary>
    public Quaternion TargetRotation { get => targetRotation; set => Set(ref targetRotation, value); }

    /// <summary>What is put right at once when the joint has been torn too far apart.</summary>
    public JointProjection Projection { get => projection; set => Set(ref projection, value); }
    /// <summary>
    /// No rule contains this distance; PutRight reads it at each call, so the setter needs no
    /// Refresh.
    /// </summary>
    public float ProjectionDistance { get => projectionDistance; set => projectionDistance = value; }

    private protected override Quaternion Axes
    {
        get
        {
            var x = axis.Normalized;
            if (x == default) return Quaternion.Identity;

            var z = Vector3.Cross(x, secondaryAxis);
            // The cross product vanishes when the second axis is parallel to x or close to zero.
            // Up then replaces it, or Forward if x itself is nearly upright, as when both axes are
            // Up.
            if (z.LengthSquared < 1e-8f) z = Vector3.Cross(x, MathF.Abs(x.y) < 0.9f ? Vector3.Up : Vector3.Forward);
            return Quaternion.LookRotation(z, Vector3.Cross(z, x));
        }
    }

    /// <summary>A hinge's only free axis, or else x.</summary>
    private protected override int MainAxis => (angularXMotion, angularYMotion, angularZMotion) switch
    {
        (JointMotion.Locked, not JointMotion.Locked, JointMotion.Locked) => 1,
        (JointMotion.Locked, JointMotion.Locked, not JointMotion.Locked) => 2,
        _ => 0,
    };

    private protected override void Describe(List<JointRule> rules)
    {
        int limited = 0;
        for (int i = 0; i < 3; i++)
        {
            var motion = i switch { 0 => xMotion, 1 => yMotion, _ => zMotion };
            // A limit of 0 leaves no room, so the axis is locked by a rule of its own. It can
            // still get a drive below, because its motion isn't Locked.
            if (motion == JointMotion.Locked || (motion == JointMotion.Limited && linearLimit.limit <= 0)) rules.Add(new(JointMeasure.Slide, i));
            else if (motion == JointMotion.Limited) limited |= 1 << i;
            if (motion != JointMotion.Locked)
                AddDrive(rules, JointMeasure.Slide, i, i switch { 0 => xDrive, 1 => yDrive, _ => zDrive }, targetPosition[i]);
        }
        // Limited axes share one rule on the length of the way, so the bounds are round, not a
        // box. Limited x and z give the bits 1 | 4 = 5; with a limit of 1, going 0.8 along both
        // makes 1.13 and is too far.
        if (limited != 0)
            rules.Add(Limit(new(JointMeasure.Distance, limited), float.NegativeInfinity, linearLimit.limit, linearLimit.bounciness, linearLimitSpring));

        int main = MainAxis;
        for (int i = 0; i < 3; i++)
        {
            var motion = i switch { 0 => angularXMotion, 1 => angularYMotion, _ => angularZMotion };
            var rule = new JointRule(i == main ? JointMeasure.Twist : JointMeasure.Swing, i);
            // A locked axis keeps Min and Max at 0, its rest pose, and gets no drive. Otherwise
            // the drive aims at 0, because Turn measures what is still lacking to targetRotation.
            // Y and z share one setting but get separate rules, so maxForce counts for each.
            if (motion == JointMotion.Locked) rules.Add(rule);
            else AddDrive(rules, JointMeasure.Turn, i, i == 0 ? angularXDrive : angularYZDrive, 0);
            if (motion != JointMotion.Limited) continue;

            var (low, high) = i switch { 0 => (lowAngularXLimit, highAngularXLimit), 1 => (Opposite(angularYLimit), angularYLimit), _ => (Opposite(angularZLimit), angularZLimit) };
            // Limits are in degrees but rules in radians: 90 becomes about 1.57. The bounciness of
            // the high end serves both ends.
            rules.Add(Limit(rule, low.limit * Maths.ToRadians, high.limit * Maths.ToRadians, high.bounciness, i == 0 ? angularXLimitSpring : angularYZLimitSpring));
        }

        static JointLimit Opposite(JointLimit limit) => limit with { limit = -limit.limit };
    }

    /// <summary>
    /// Own must be set before this is called.
    /// </summary>
    internal override void PutRight()
    {
        if (projection == JointProjection.None) return;

        var turn = Own!.Rotation * OwnSide.Axes;
        var axes = (ConnectedBody is { } other ? other.Rotation : Quaternion.Identity) * OtherSide.Axes;
        bool isTurnLocked = (angularXMotion, angularYMotion, angularZMotion) is (JointMotion.Locked, JointMotion.Locked, JointMotion.Locked);
        // Multiplying by axes * turn.Inverse takes turn exactly onto axes. With an axis unlocked,
        // a difference between the two may be allowed, so nothing is turned back.
        if ((projection & JointProjection.Rotation) != 0 && isTurnLocked && Quaternion.Angle(turn, axes) > projectionAngle)
            Shift(default, axes * turn.Inverse);

        if ((projection & JointProjection.Position) == 0) return;

        // Seen in the connected side's axes, the way can lose its free parts, which are no error.
        var way = axes.Inverse * Way;
        if (xMotion == JointMotion.Free) way.x = 0;
        if (yMotion == JointMotion.Free) way.y = 0;
        if (zMotion == JointMotion.Free) way.z = 0;
        // The distance comes on top of the limit: with 0.1 and 0.5, nothing is shifted up to 0.6.
        if (way.Length > projectionDistance + linearLimit.limit) Shift(axes * way, Quaternion.Identity);
    }

    private void AddDrive(List<JointRule> rules, JointMeasure measure, int number, JointDrive drive, float target)
    {
        // A rule with neither spring nor damper is as hard as can be, so an idle drive must be
        // left out or it would lock the axis.
        if (drive.maxForce <= 0 || (drive.spring <= 0 && drive.damper <= 0)) return;

        rules.Add(JointRule.Drive(measure, number, drive) with { Min = target, Max = target, Target = targetRotation });
    }

    /// <summary>
    /// If high lies below low, the range shrinks to low: 30 and 10 hold the joint at 30.
    /// </summary>
    private static JointRule Limit(JointRule rule, float low, float high, float bounciness, JointSpring soft) =>
        rule with { Min = low, Max = MathF.Max(low, high), Bounciness = bounciness, Spring = soft.spring, Damper = soft.damper };

    private void Set<T>(ref T field, T value) where T : struct
    {
        // Hands write the same drive in every frame.
        if (EqualityComparer<T>.Default.Equals(field, value)) return;

        // Stored first, so that Refresh finds the new value.
        field = value;
        Refresh();
    }
}
