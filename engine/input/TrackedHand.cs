namespace Tidewick.Engine;

/// <summary>Buttons of a hand's controller. Primary is the lower face button; a touch is a finger that rests without pressing.</summary>
public enum HandControl
{
    Trigger, Grip, Primary, Secondary, Menu, StickPress, StickX, StickY,
    TriggerTouch, PrimaryTouch, SecondaryTouch, StickTouch,
}

/// <summary>One joint of a bare hand, placed in the play space.</summary>
public struct HandJoint
{
    public Vector3 Position;
    public Quaternion Rotation;

    /// <summary>Metres from the bone to the skin.</summary>
    public float Radius;
    public bool IsValid;
}

/// <summary>A hand: where it is, what it presses or how its fingers are bent, and the buzz it feels.</summary>
public sealed class TrackedHand : TrackedDevice
{
    /// <summary>
    /// Palm and wrist; then, from root to tip, four joints of the thumb and five of each finger from index to little.
    /// </summary>
    public const int JointCount = 26;

    private readonly HandJoint[] joints = new HandJoint[JointCount], comingJoints = new HandJoint[JointCount];
    private bool willBeBare;
    private float buzzSeconds;

    internal TrackedHand(Vector3 position) : base(position, Quaternion.Identity) { }

    /// <summary>What they show is never late: who closes the hand by mouse opens and closes it from one frame to the next, until it has hold.</summary>
    public ControlSet<HandControl> Controls { get; } = new(shortest: 0);

    public Vector2 Stick => new(Controls[HandControl.StickX].Value, Controls[HandControl.StickY].Value);

    /// <summary>The hand holds no controller; its joints are seen instead.</summary>
    public bool IsBare { get; private set; }
    public ReadOnlySpan<HandJoint> Joints => joints;

    /// <summary>How strongly the controller buzzes now, 0 to 1.</summary>
    public float Buzz { get; private set; }

    public Control this[HandControl control] => Controls[control];

    /// <summary>Lets the controller buzz; a new call replaces the last.</summary>
    public void Vibrate(float amplitude, float seconds) => (Buzz, buzzSeconds) = (Math.Clamp(amplitude, 0, 1), seconds);
    public void StopVibrating() => Buzz = 0;

    /// <summary>The joints of a bare hand; none when it takes up a controller again.</summary>
    public void ReportJoints(ReadOnlySpan<HandJoint> seen)
    {
        willBeBare = seen.Length == JointCount;
        if (willBeBare) seen.CopyTo(comingJoints);
    }

    internal override void BeginFrame(float seconds)
    {
        base.BeginFrame(seconds);
        Controls.BeginFrame(seconds);
        IsBare = willBeBare;
        comingJoints.CopyTo(joints, 0);
        buzzSeconds -= seconds;
        if (buzzSeconds <= 0) Buzz = 0;
    }
}
