namespace QuillfenVR;

// Mouse and steps go to what the held thing steers. A remote control is held before the chest, with its screen to the eyes.
public partial class DesktopPlayer
{
    private const float PitchOfPilot = 4f;

    private static readonly Vector3 RemoteBeforeEyes = new(0f, -0.2f, 0.42f);

    /// <summary>Who looks for a way to leave, or for an option, lets go of the sticks meanwhile.</summary>
    private ISteers Steered => Hand.Held != null && !controls.teleport.IsDown && !StandsStill && Hand.Held.Get<ISteers>() is { IsSteering: true } pilot ? pilot : null;

    private bool HoldToSteer(DesktopHand hand, float seconds)
    {
        if (Steered is null) return false;

        LeanTowards(Shoulder(hand), null);
        pitch += (PitchOfPilot - pitch) * (1f - MathF.Exp(-EyesAheadPerSecond * seconds));
        var rotation = Quaternion.LookRotation(HeadRotation * RemoteBeforeEyes, Vector3.Up);
        hand.Follow(Eyes + (HeadRotation * RemoteBeforeEyes) - (rotation * MiddleInHand(hand)), rotation, seconds);
        return true;
    }
}
