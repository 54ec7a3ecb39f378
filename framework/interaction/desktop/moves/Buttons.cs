using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>A button goes down under the hand that closes over it, or under one finger; what is soft gives way.</summary>
internal sealed class Buttons(DesktopPlayer player)
{
    private const float PressDepth = 0.08f, PressSpeed = 0.6f;
    public const float ShortestPress = 0.17f; // seconds
    private const float SecondsIn = 0.11f; // from where it gives way; much longer, and it would come back up against the hand
    private const float NearTapped = 0.2f, SmallButton = 0.06f, HalfHand = 0.045f, FingerOverButton = 0.022f, FingerDepth = 0.02f, FingerWidth = 0.016f, MostAside = 0.02f; // metres

    /// <summary>Where the finger ends of a right hand that points.</summary>
    private static readonly Vector3 FingerTip = new(-0.045f, 0f, 0.12f);

    private readonly Collider[] inTheWay = new Collider[32];

    private float pressed, clickTime, arrivesBy;
    private PushableButton clicked;
    private bool comesUpFirst; // the last click has just pushed it
    private bool isAwaited;
    private int clicksAhead; // on the same one, before the finger was there
    private Transform tapped;
    private float lastTap;

    /// <summary>The hand points with one finger, in this frame.</summary>
    public bool IsPointing { get; set; }

    /// <summary>Null while the player points elsewhere.</summary>
    public PushableButton Pointed { get => field.Alive; set; }

    /// <summary>While one mouse button holds on to a thing, the other one presses again and again.</summary>
    public bool IsForOtherButton => player.Clicks.IsForOtherHand && Pointed != null;

    /// <summary>However short the click was.</summary>
    public bool IsPressing => player.Clicks.IsPressing || Time.Now - clickTime < ShortestPress;

    /// <summary>What was clicked has yet to give way.</summary>
    public bool IsAwaited => isAwaited || clicksAhead > 0;

    /// <summary>It has yet to go all the way down after the last click.</summary>
    public bool IsOnWayTo(PushableButton button) =>
        button != null && button == clicked && (IsAwaited ? Time.Now < arrivesBy : Time.Now - clickTime < ShortestPress);

    public bool HasJustTapped => Time.RealNow < lastTap + ShortestPress;

    /// <summary>From a surface to the palm above it. A hand that closes over a button goes down with it.</summary>
    public Vector3 Over(in RayHit hit, float seconds)
    {
        if (hit.Collider.Body?.Get<PushableButton>() is not { } button)
        {
            if (player.Controls.grab.WentDown) Click(null);
            pressed = Maths.MoveTowards(pressed, 0f, PressSpeed * seconds);
            return hit.Normal * PalmOverSurface;
        }
        Press(button, hit.Point, Vector3.Forward * FingersBeforeSurface, PressDepth, seconds);
        return player.Origin.ToLocalDirection(button.PushDirection) * (pressed - PalmOverSurface - BehindFace(hit, button));
    }

    /// <summary>The hand goes down only once it is there: on its way it would push what lies beside.</summary>
    /// <param name="tip">What it presses with, as seen from the hand.</param>
    private void Press(PushableButton button, Vector3 place, Vector3 tip, float depth, float seconds)
    {
        var away = player.Hand.Position + (player.Hand.Rotation * tip / player.Scale) - place;
        bool isThere = pressed > 0f || Vector3.ProjectOnPlane(away, player.Origin.ToLocalDirection(button.PushDirection)).Length < MostAside;
        pressed = Maths.MoveTowards(pressed, Presses(button) && isThere ? depth : 0f, PressSpeed * seconds);
    }

    /// <summary>How far from its front a button was hit. Over its side, a hand would press it on the way elsewhere.</summary>
    private float BehindFace(in RayHit hit, PushableButton button)
    {
        var place = player.Origin.ToWorldPoint(hit.Point);
        return Vector3.Dot(place - hit.Collider.ClosestPoint(place - button.PushDirection), button.PushDirection);
    }

    /// <summary>An open hand stays above what is soft, a closed one goes on into it.</summary>
    public Vector3 OverSoft(in RayHit hit, float seconds)
    {
        pressed = Maths.MoveTowards(pressed, IsTapping(hit) ? PalmOverSurface : 0f, PressSpeed * seconds);
        return hit.Normal * (PalmOverSurface - pressed);
    }

    /// <summary>However short the click, the hand gets there first, also from a step away.</summary>
    public bool IsTapping(in RayHit hit)
    {
        if (player.Controls.grab.WentDown) tapped = hit.Transform;
        if (hit.Transform != tapped) return false;

        bool isOnItsWay = Time.RealNow < player.Levers.ClosedAt + MostSecondsOnTheWay
            && Vector3.Distance(player.Hand.Position, hit.Point) > NearTapped;
        if (player.Controls.grab.IsDown || isOnItsWay) lastTap = Time.RealNow;
        return Time.RealNow < lastTap + ShortestPress;
    }

    public void Click(PushableButton button, float later = 0f)
    {
        clicksAhead = IsOnWayTo(button) ? clicksAhead + 1 : 0;
        if (clicksAhead == 0) Await(button, later);
    }

    private void Await(PushableButton button, float later) =>
        (clicked, clickTime, arrivesBy, comesUpFirst, isAwaited, pressed) =
            (button, Time.Now + later, Time.Now + MostSecondsOnTheWay, button is { IsAtRestingPosition: false }, button != null, 0f);

    /// <summary>However short the click, and from however far the hand comes, the button goes all the way down.</summary>
    public bool Presses(PushableButton button)
    {
        if (button == null) return false;

        if (clicked == button && !isAwaited && clicksAhead > 0 && Time.Now - clickTime >= ShortestPress)
        {
            clicksAhead--;
            Await(button, later: 0f);
            player.Clicks.BeginAnew();
        }
        if (clicked == button && isAwaited && Time.Now < arrivesBy)
        {
            if (comesUpFirst) comesUpFirst = !button.IsAtRestingPosition;
            else isAwaited = button is { IsAtRestingPosition: true, IsOutOfUse: false };
            clickTime = MathF.Max(clickTime, Time.Now + SecondsIn - ShortestPress);
            if (comesUpFirst) return false;
        }
        return player.Clicks.IsPressing || (clicked == button && Time.Now - clickTime is >= 0f and < ShortestPress);
    }

    /// <summary>A small button is for one finger, and so is one among others: a hand would press its neighbours, too.</summary>
    public bool IsForOneFinger(in RayHit hit, out PushableButton button)
    {
        button = hit.Collider.Body is { } body ? body.Get<PushableButton>() : null;
        if (button == null) return false;

        var room = hit.Collider.Bounds.Grown(HalfHand);
        if (MathF.Max(room.Size.x, MathF.Max(room.Size.y, room.Size.z)) < SmallButton + (2f * HalfHand)) return true;

        int count = Physics.OverlapBox(room.center, room.extents, Quaternion.Identity, inTheWay, Touchable);
        for (int i = 0; i < count; i++)
            if (inTheWay[i].Body != hit.Body && IsButton(inTheWay[i].Body)) return true;
        return false;
    }

    /// <summary>A finger on the edge of a key would press the next one, too.</summary>
    private Vector3 InsideFace(in RayHit hit)
    {
        if (hit.Collider is not BoxCollider face) return hit.Point;

        var (origin, room) = (player.Origin, Vector3.Max(Vector3.Zero, (face.Size * 0.5f) - new Vector3(FingerWidth, FingerWidth, 0f)));
        var place = face.Transform.ToLocalPoint(origin.ToWorldPoint(hit.Point)) - face.Center;
        return origin.ToLocalPoint(face.Transform.ToWorldPoint(face.Center + Vector3.Max(-room, Vector3.Min(room, place))));
    }

    public void PointAt(DesktopHand hand, PushableButton button, in RayHit hit, float seconds)
    {
        IsPointing = true;
        var (place, tip) = (InsideFace(hit), hand.OnItsSide(FingerTip));
        Press(button, place, tip, button.Range + FingerDepth, seconds);
        var into = player.Origin.ToLocalDirection(button.PushDirection);
        // Onto a table the finger comes at a slant, or the arm would stand before the eyes.
        float slant = into.y < -MostlyUp ? 0.5f : 0.3f;
        var rotation = Quaternion.LookRotation(into + (player.Heading * Vector3.Forward * slant), Vector3.Up);
        hand.Follow(place + (into * (pressed - FingerOverButton - BehindFace(hit, button))) - (rotation * tip / player.Scale), rotation, seconds);
    }
}
