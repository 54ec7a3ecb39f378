namespace QuillfenVR.Desktop;

/// <summary>Mouse and steps go to what the held thing steers. A remote control is held before the chest, with its screen to the eyes.</summary>
internal sealed class Steering(DesktopPlayer player)
{
    private const float PitchOfPilot = 4f, TiltByKeys = 35f;

    private static readonly Vector3 RemoteBeforeEyes = new(0f, -0.2f, 0.42f);

    private bool isTiltedByKeys;

    /// <summary>Who looks for a way to leave, or for an option, lets go of the sticks meanwhile.</summary>
    public ISteersWithSteps Steered =>
        player.Hand.Held != null
        && !player.Travelling.IsChoosing
        && !player.StandsStill
        && player.Hand.Held.Get<ISteersWithSteps>() is { IsSteering: true } pilot ? pilot : null;

    public bool Turn(Vector2 push)
    {
        if (Steered is not ISteers pilot) return false;

        pilot.Turn(push);
        return true;
    }

    public bool Lead(DesktopHand hand, in Aim aim, Quaternion turn, float seconds)
    {
        if (Steered is not ISteers) return false;

        player.Posture.LeanTowards(player.Shoulder(hand), null);
        player.View.LookLevel(PitchOfPilot, seconds);
        var rotation = Quaternion.LookRotation(player.HeadRotation * RemoteBeforeEyes, Vector3.Up);
        hand.Follow(player.Eyes + (player.HeadRotation * RemoteBeforeEyes) - (rotation * hand.MiddleOfHeld), rotation, seconds);
        return true;
    }

    /// <summary>The keys that walk tilt what works by it, and without them it lies level again.</summary>
    public bool Tilt(Vector2 way)
    {
        var hand = player.Hand;
        if (hand.Held == null
            || player.Travelling.IsChoosing
            || player.StandsStill
            || hand.Held.Get<IWorksByTilting>() is null)
        {
            return false;
        }

        bool isDown = way != Vector2.Zero;
        if (isDown || isTiltedByKeys)
            hand.Turn = Quaternion.AngleAxis(-way.x * TiltByKeys, Vector3.Up) * Quaternion.AngleAxis(way.y * TiltByKeys, Vector3.Right);
        isTiltedByKeys = isDown;
        return true;
    }
}
