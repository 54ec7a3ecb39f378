namespace QuillfenVR;

// On two poles: the keys that otherwise walk lean to a side, as does a push of the mouse. The poles stay in the hands until they are taken away.
public partial class DesktopPlayer
{
    private const float LeanPerPush = 5f, UprightPerSecond = 2.2f, MostTilt = 38f, SwayOfSkier = 0.12f; // degrees, metres
    private const float PoleReach = 1.3f, EyesAheadPerSecond = 4f, PitchOfSkier = 19f;

    private static readonly Vector3 OnPole = new(0.3f, -0.52f, 0.42f);

    private bool isOnPoles;
    private float pushedAside;

    /// <summary>What the mouse is pushed to a side goes into the lean, unless the player looks for a way to leave.</summary>
    private Vector2 PushAside(Vector2 push)
    {
        if (!isOnPoles || controls.teleport.IsDown) return push;

        pushedAside = Math.Clamp(pushedAside + (push.x * LeanPerPush), -1f, 1f);
        return Vector2.Zero;
    }

    private bool ArePolesGone() => !pair[0].IsActive || !pair[1].IsActive || Vector3.Distance(pair[0].Transform.Position, pair[1].Transform.Position) > PoleReach;

    private void LeanOnPoles(float seconds)
    {
        pushedAside = Maths.MoveTowards(pushedAside, 0f, UprightPerSecond * seconds);
        float aside = Math.Clamp(pushedAside + Steps.x, -1f, 1f), angle = aside * MostTilt * Maths.ToRadians;
        (wantedLean, lastMove) = (Vector3.Right * (aside * SwayOfSkier), Time.RealNow);
        if (!controls.teleport.IsDown) LookAhead(PitchOfSkier, seconds);
        var down = Heading * new Vector3(-MathF.Sin(angle), -MathF.Cos(angle), 0f);
        foreach (var hand in hands)
        {
            hand.KeepsHold = true;
            var rotation = Quaternion.FromTo(hand.Rotation * hand.Interaction.TurnInGrip * Vector3.Down, down) * hand.Rotation;
            hand.Follow(Eyes + (Heading * hand.OnItsSide(OnPole)), rotation, seconds);
        }
        var way = Sight(pointer);
        (pointing, isHandAtPointer) = (new Ray(Eyes, way), !controls.teleport.IsDown);
        ShowDot(way);
    }

    /// <summary>Who steers looks where it goes.</summary>
    private void LookAhead(float usualPitch, float seconds)
    {
        float ahead = 1f - MathF.Exp(-EyesAheadPerSecond * seconds);
        yaw -= AngleUtils.NormalizedAngle(yaw) * ahead;
        pitch += (usualPitch - pitch) * ahead;
    }
}
