using QuillfenVR;

/// <summary>Turns in its place about one axis, by as much as the hand on it: a wrist, or a pointer that goes round its middle.</summary>
public class RotatingSliderHandle : Component, ITurnsRound
{
    [Authored] private GrabbableItem grabbable;

    /// <summary>About its z axis.</summary>
    [Authored] private Transform rotatingArt;

    [Authored] private bool useAngleLimits;

    /// <summary>Degrees, from -180 to 180.</summary>
    [Authored] private FloatRange angleRange = new(-180f, 180f);

    /// <summary>Degrees that it has to come back from a limit.</summary>
    [Authored] private float degreesToMoveBeforeUnlocked = 2.5f;

    private float startingAngle;

    /// <summary>Degrees.</summary>
    public float Angle { get; private set; }

    public bool LowerLocked { get; private set; }
    public bool UpperLocked { get; private set; }

    public Vector3 AxisCenter => rotatingArt.Position;
    public Vector3 AxisDirection => rotatingArt.Forward;

    protected override void OnCreated() => Angle = AngleUtils.NormalizedAngle(rotatingArt.LocalEulerAngles.z);

    protected override void OnEnabled()
    {
        grabbable.OnGrabbed += Grabbed;
        grabbable.OnGrabbedUpdate += Held;
    }

    protected override void OnDisabled()
    {
        grabbable.OnGrabbed -= Grabbed;
        grabbable.OnGrabbedUpdate -= Held;
    }

    private void Grabbed(GrabbableItem item, InteractionHandController hand) => startingAngle = AngleOf(hand) - Angle;

    private void Held(GrabbableItem item, InteractionHandController hand)
    {
        float angle = AngleUtils.NormalizedAngle(AngleOf(hand) - startingAngle);
        if (useAngleLimits)
        {
            LowerLocked = angle < angleRange.min || (LowerLocked && angle <= angleRange.min + degreesToMoveBeforeUnlocked);
            UpperLocked = angle > angleRange.max || (UpperLocked && angle >= angleRange.max - degreesToMoveBeforeUnlocked);
        }
        Angle = useAngleLimits ? angleRange.Clamp(angle) : angle;
        if (Angle != angle) startingAngle = AngleOf(hand) - Angle; // it comes back as soon as the hand does
        rotatingArt.LocalRotation = Quaternion.Euler(0f, 0f, Angle);
    }

    private float AngleOf(InteractionHandController hand)
    {
        var frame = rotatingArt.Parent;
        if (!hand.IsLedByPointer) return (frame.Rotation.Inverse * hand.Transform.Rotation).EulerAngles.z;

        var arm = frame.ToLocalDirection(hand.GetGrabPointPos() - rotatingArt.Position);
        return MathF.Atan2(arm.y, arm.x) * Maths.ToDegrees;
    }
}
