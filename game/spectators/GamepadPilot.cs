using QuillfenVR;

/// <summary>Flies the onlookers' drone around the place for which it was made ready: with the sticks
/// of a pad that was lent for it, or as a remote control says.</summary>
public class GamepadPilot : Component
{
    private const float SteepestLook = 80f, MostPushed = 0.4f; // degrees, metres

    [Authored] private float moveSpeed = 5f, turnSpeed = 50f, speedBoostMultiplier = 2f;

    /// <summary>How a bumper's lift grows while it is held.</summary>
    [Authored] private Curve bumperInputCurve = Curve.Line(0f, 0f, 1f, 1f);
    [Authored] private float bumperRampSeconds = 0.5f;

    /// <summary>How far it gets from the middle of the place.</summary>
    [Authored] private Vector3 minMovementDistance = new(-20f, -20f, -20f), maxMovementDistance = new(20f, 20f, 20f);

    private static SpectatorViewManager Views => SpectatorViewManager.Instance;

    private Body body;
    private Vector3 updatedPosition, lowest, highest;
    private float pitch, yaw, leftBumperHeldTime, rightBumperHeldTime;

    /// <summary>Somebody has flown it since it was last put somewhere.</summary>
    public bool Moved { get; private set; }

    /// <summary>The player has no use for the pad, so that an onlooker may fly with it.</summary>
    public bool IsPadFree { get; set; }

    public bool EnableCollision
    {
        get => body.DetectsCollisions;
        set => body.DetectsCollisions = value;
    }

    protected override void OnCreated() => body = Get<Body>();
    protected override void OnDisabled() => Input.Pad.IsLent = false;

    /// <param name="center">Of the box that it doesn't leave.</param>
    public void ResetLocation(Vector3 position, Quaternion rotation, Vector3 center)
    {
        (lowest, highest) = (center + minMovementDistance, center + maxMovementDistance);
        updatedPosition = Within(position);
        (pitch, yaw, _) = (AngleUtils.NormalizedAngle(rotation.EulerAngles.x), rotation.EulerAngles.y, 0f);
        body.SetPose(updatedPosition, Wanted);
        body.Halt();
        Moved = false;
    }

    private Quaternion Wanted => Quaternion.Euler(pitch, yaw, 0f);

    private Vector3 Within(Vector3 place) =>
        new(Math.Clamp(place.x, lowest.x, highest.x), Math.Clamp(place.y, lowest.y, highest.y), Math.Clamp(place.z, lowest.z, highest.z));

    /// <param name="way">To its right, up and ahead; 1 is its usual speed.</param>
    /// <param name="boost">From 0 to 1.</param>
    public void Fly(Vector3 way, float boost, float seconds)
    {
        if (way == Vector3.Zero) return;

        updatedPosition = Within(updatedPosition + (Wanted * way * ((1f + (speedBoostMultiplier * boost)) * moveSpeed * seconds)));
        Moved = true;
    }

    /// <param name="degrees">To the right and up.</param>
    public void Turn(Vector2 degrees)
    {
        if (degrees == Vector2.Zero) return;

        (yaw, pitch) = (yaw + degrees.x, Math.Clamp(pitch - degrees.y, -SteepestLook, SteepestLook));
        Moved = true;
    }

    protected override void OnFrame()
    {
        var pad = Input.Pad;
        pad.IsLent = IsPadFree && Views.CurrentViewPoint is { PlayerViewPoint: false } view && (Views.ShowingDroneView || !view.PlayerMoveable);
        if (!pad.IsLent) return;

        float boost = pad[PadControl.LeftTrigger].Value;
        leftBumperHeldTime = pad[PadControl.LeftBumper].IsDown ? leftBumperHeldTime + Time.Delta : 0f;
        rightBumperHeldTime = pad[PadControl.RightBumper].IsDown ? rightBumperHeldTime + Time.Delta : 0f;
        float lift = bumperInputCurve.Evaluate(rightBumperHeldTime / bumperRampSeconds) - bumperInputCurve.Evaluate(leftBumperHeldTime / bumperRampSeconds);
        Fly(new(pad.LeftStick.x, lift, pad.LeftStick.y), boost, Time.Delta);
        Turn(pad.RightStick * ((1f + (speedBoostMultiplier * boost)) * turnSpeed * Time.Delta));
        if (pad[PadControl.Action2].WentUp) Views.ResetSpectatorDrone();
        if (pad[PadControl.Action1].WentUp) Views.ToggleSpectatorDrone();
    }

    protected override void OnPhysicsStep()
    {
        // What is in its way holds it up; it doesn't strive on behind that.
        updatedPosition = body.Position + Vector3.ClampLength(updatedPosition - body.Position, MostPushed);
        body.MoveTo(updatedPosition, Wanted);
    }
}
