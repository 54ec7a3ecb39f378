namespace QuillfenVR.Desktop;

/// <summary>On two poles: the keys that otherwise walk lean to a side, as does a push of the
/// mouse. The poles stay in the hands until they are taken away.</summary>
internal sealed partial class Pairs
{
    private const float LeanPerPush = 6f, UprightPerSecond = 5f, MostTilt = 38f, SwayOfSkier = 0.12f, FarAside = 0.8f; // degrees, metres
    private const float PoleReach = 1.3f, PitchOfSkier = 19f;
    private const float ShortestStep = 0.1f; // seconds that the poles take to lean far enough: also for a quick tap on a key

    private static readonly Vector3 OnPole = new(0.3f, -0.52f, 0.42f);

    private readonly GrabbableItem[] waiting = new GrabbableItem[2];
    private float pushedAside, steppedAside, steppedUntil;
    private bool isTakingAgain;

    public bool IsOnPoles { get; private set; }

    /// <summary>As far to a side as it takes to get there.</summary>
    public bool IsLeaning => IsOnPoles && MathF.Abs(Aside) > FarAside;

    private float Aside => Math.Clamp(pushedAside + steppedAside, -1f, 1f);

    /// <summary>What the mouse is pushed to a side goes into the lean, unless the player looks for a way to leave.</summary>
    public Vector2 PushAside(Vector2 push)
    {
        if (!IsOnPoles || player.Travelling.IsChoosing) return push;

        pushedAside = Math.Clamp(pushedAside + (push.x * LeanPerPush), -1f, 1f);
        return Vector2.Zero;
    }

    /// <summary>The hands are free for the options. They have the poles again once these are gone.</summary>
    public void Rest()
    {
        if (!IsOnPoles) return;

        pair.CopyTo(waiting, 0);
        foreach (var hand in player.Hands) hand.Interaction.TryRelease(applyReleaseForces: false, forced: true);
        LetGo();
    }

    /// <summary>Unless the player has gone elsewhere from there.</summary>
    public void GoOn()
    {
        if (CanTake(0) && CanTake(1))
        {
            waiting.CopyTo(pair, 0);
            IsOnPoles = isTakingAgain = true;
        }
        Array.Clear(waiting);

        bool CanTake(int side) =>
            waiting[side].Alive is { IsActive: true } pole
            && player.Hands[side].Held == null
            && player.Posture.CanReach(player.Shoulder(player.Hands[side]), player.Origin.ToLocalPoint(pole.Transform.Position));
    }

    private bool ArePolesGone() =>
        !pair[0].IsActive
        || !pair[1].IsActive
        || Vector3.Distance(pair[0].Transform.Position, pair[1].Transform.Position) > PoleReach;

    private void LeanOnPoles(float seconds)
    {
        pushedAside *= MathF.Exp(-UprightPerSecond * seconds);
        float steps = player.Walking.Steps.x;
        if (steps != 0f && steppedAside == 0f) steppedUntil = Time.RealNow + ShortestStep;
        if (steps != 0f || Time.RealNow >= steppedUntil) steppedAside = steps;
        player.Walking.ToMiddle(); // beside it, one would lean all the time
        float angle = Aside * MostTilt * Maths.ToRadians;
        player.Posture.Sway(Vector3.Right * (Aside * SwayOfSkier));
        if (!player.Travelling.IsChoosing) player.View.LookAhead(PitchOfSkier, seconds);
        var down = player.Heading * new Vector3(-MathF.Sin(angle), -MathF.Cos(angle), 0f);
        foreach (var hand in player.Hands)
        {
            var rotation = Quaternion.FromTo(hand.Rotation * hand.Interaction.TurnInGrip * Vector3.Down, down) * hand.Rotation;
            hand.Follow(player.Eyes + (player.Heading * hand.OnItsSide(OnPole)), rotation, seconds);
        }
        player.Pointing.OnlyPoint();
    }
}
