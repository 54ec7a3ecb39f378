namespace QuillfenVR.Desktop;

/// <summary>Where the player looks, and what in the picture they point at. Pushed against its edge, the pointer turns the view.</summary>
internal sealed class View(DesktopPlayer player)
{
    public const float EdgeX = 0.62f, EdgeY = 0.55f;   // of half the picture: beyond, the view turns
    public const float UsualPitch = 16f, MostUp = -70f;
    private const float MostDown = 75f;
    private const float SightBelow = 10f;   // degrees: what lies before the screen stays in view, too
    private const float CenteringSpeed = 9f, EyesAheadPerSecond = 4f, EyesToShowPerSecond = 3.5f; // a second
    private const float ShownWithin = 1.5f, SeenAgainWithin = 0.2f; // degrees
    private const float FarAway = 100f;
    private const float WellInView = 0.4f; // of the picture, from its middle
    private const float SecondsAtRest = 0.3f, SecondsToNotice = 3f;
    private const float SecondsBetweenReports = 0.01f; // of a usual mouse, at most: a fast display has frames without one
    private const float OldSpeedLeft = 0.5f; // after a usual step

    private Vector3? shown; // in the play space
    private bool isLookingBack;
    private bool isOffered; // to whoever leaves the mouse alone
    private float offeredUntil;
    private Vector3 seenBefore; // the way to it, before something hung before the eyes

    // Degrees to the right, and down.
    public float Yaw { get; private set; }
    public float Pitch { get; private set; } = UsualPitch;

    /// <summary>Where the player points: from the middle of the picture, in halves of its height.</summary>
    public Vector2 Pointer { get; set; }

    /// <summary>How fast the pointer moves: halves of the picture's height a second.</summary>
    public Vector2 Speed { get; private set; }

    /// <summary>When the mouse was last moved.</summary>
    public float LastPush { get; private set; } = float.NegativeInfinity;

    /// <summary>The mouse is on its way.</summary>
    public bool IsPushed => Time.RealNow < LastPush + SecondsBetweenReports;

    public bool IsAtRest => Time.RealNow >= LastPush + SecondsAtRest;

    /// <summary>What the player leads something about on, as a screen: all of it stays in view. In the play space.</summary>
    public Vector3? Watched { get; set; }

    public void NotePush() => LastPush = Time.RealNow;

    /// <summary>Moves the pointer; what goes beyond the edge turns the view.</summary>
    public void Move(Vector2 push, float seconds)
    {
        var controls = player.Controls;
        var wanted = Pointer + push;
        var room = RoomToPoint(player.Camera.Aspect);
        var inside = new Vector2(Math.Clamp(wanted.x, -room.x, room.x), Math.Clamp(wanted.y, -room.y, room.y));
        Speed = seconds > 0f ? Vector2.Lerp(Speed, push / seconds, 1f - MathF.Pow(OldSpeedLeft, seconds / Time.UsualStep)) : Vector2.Zero;
        Pointer = inside;

        player.Throwing.NoteFlick(wanted - inside);
        bool isSteady = player.Throwing.IsSteady || player.Chopping.IsSteady || player.Posing.IsPosing || player.IsBatting;
        var turn = ((isSteady ? Vector2.Zero : wanted - inside) * controls.mouseSpeed) + (controls.look.Value2D * (controls.padLookSpeed * seconds));
        if (isLookingBack && turn != Vector2.Zero) shown = null;
        if (player.LooksThrough)
        {
            // What is seen on a screen before the eyes is what lies ahead.
            var center = Pointer * (1f - MathF.Exp(-CenteringSpeed * seconds));
            Pointer -= center;
            turn += center * (MathF.Atan(player.SlopeOfView) * Maths.ToDegrees);
        }
        turn += TurnToWatched(seconds);
        Yaw += turn.x;
        Pitch = Math.Clamp(Pitch - turn.y, MostUp, MostDown);
        TurnToShown(seconds);
    }

    public void Turn(float degrees) => Yaw += degrees;

    /// <param name="beyond">How far something has got out of the pointer's reach, in halves of the picture's height.</param>
    public void Follow(Vector2 beyond)
    {
        var turn = beyond * (MathF.Atan(player.SlopeOfView) * Maths.ToDegrees);
        (Yaw, Pitch) = (Yaw + turn.x, Math.Clamp(Pitch - turn.y, MostUp, MostDown));
    }

    /// <summary>Looks that way at once, and straight ahead.</summary>
    public void Face(float yaw) => (Yaw, Pitch, Pointer) = (yaw, 0f, Vector2.Zero);

    /// <summary>The player comes to another place, and looks at what it has to show.</summary>
    public void Arrive(float pitch) => (Yaw, Pitch, Pointer, shown, seenBefore) = (0f, pitch, Vector2.Zero, null, Vector3.Forward);

    /// <summary>Who steers looks where it goes.</summary>
    public void LookAhead(float usualPitch, float seconds)
    {
        Yaw -= AngleUtils.NormalizedAngle(Yaw) * (1f - MathF.Exp(-EyesAheadPerSecond * seconds));
        LookLevel(usualPitch, seconds);
    }

    public void LookLevel(float usualPitch, float seconds) => Pitch += (usualPitch - Pitch) * (1f - MathF.Exp(-EyesAheadPerSecond * seconds));

    /// <summary>Turns the view until this, in the world, is near its middle.</summary>
    public void LookAt(Vector3 place) => (shown, isLookingBack, isOffered) = (player.Origin.ToLocalPoint(place), false, false);

    /// <summary>Turns the view there, unless the mouse says otherwise, or all is in view already.</summary>
    public void Offer(Vector3 place, ReadOnlySpan<Vector3> around)
    {
        bool isSeen = IsWellInView(place);
        foreach (var part in around) isSeen &= IsWellInView(part);
        if (isSeen) return;

        LookAt(place);
        (isOffered, offeredUntil) = (true, Time.RealNow + SecondsToNotice);
    }

    private bool IsWellInView(Vector3 place)
    {
        var seen = player.Camera.WorldToViewport(place);
        return seen.z > 0f && MathF.Max(MathF.Abs(seen.x - 0.5f), MathF.Abs(seen.y - 0.5f)) < WellInView;
    }

    /// <summary>Something comes to hang before the eyes; but not on the way there or back.</summary>
    public void Remember()
    {
        if (shown is null || isOffered) seenBefore = player.HeadRotation * Vector3.Forward;
    }

    public void LookBack() => (shown, isLookingBack, isOffered) = (player.HeadPosition + (seenBefore * FarAway), true, false);

    private void TurnToShown(float seconds)
    {
        if (shown is not { } place) return;

        if (isOffered && (player.Controls.grab.IsDown || !IsAtRest))
        {
            if (Time.RealNow > offeredUntil) shown = null;
            return;
        }
        offeredUntil = 0f; // once the view turns, the next push ends it
        if (isOffered) player.Travelling.BeShown();

        var way = player.Heading.Inverse * (place - player.HeadPosition).Normalized;
        var left = (new Vector2(MathF.Atan2(way.x, way.z), -MathF.Asin(way.y)) * Maths.ToDegrees) - new Vector2(0f, Pitch);
        if (left.Length < (isLookingBack ? SeenAgainWithin : ShownWithin))
        {
            shown = null;
            return;
        }
        left *= 1f - MathF.Exp(-(isOffered ? EyesToShowPerSecond : CenteringSpeed) * seconds);
        Yaw += left.x;
        Pitch += left.y;
    }

    /// <summary>How far the pointer gets before it turns the view: all over a watched screen or the open backpack, and from there back without a jerk.</summary>
    public Vector2 RoomToPoint(float aspect) => Watched is null && !player.Travelling.IsChoosing && !player.StandsStill
        ? new Vector2(MathF.Max(EdgeX * aspect, MathF.Abs(Pointer.x)), MathF.Max(EdgeY, MathF.Abs(Pointer.y)))
        : new Vector2(aspect, 1f);

    /// <summary>The view's turn to the right and upwards, in degrees. The pointer stays on what it points at, as long as that is in view.</summary>
    private Vector2 TurnToWatched(float seconds)
    {
        if (Watched is not { } place) return Vector2.Zero;

        var way = player.Heading.Inverse * (place - player.Eyes).Normalized;
        var angle = new Vector2(MathF.Atan2(way.x, way.z), MathF.Asin(way.y)) * Maths.ToDegrees;
        var turn = (angle + new Vector2(0f, Pitch - SightBelow)) * (1f - MathF.Exp(-CenteringSpeed * seconds));
        var pointer = Pointer - (turn / (MathF.Atan(player.SlopeOfView) * Maths.ToDegrees));
        float aspect = player.Camera.Aspect;
        Pointer = new Vector2(Math.Clamp(pointer.x, -aspect, aspect), Math.Clamp(pointer.y, -1f, 1f));
        return turn;
    }
}
