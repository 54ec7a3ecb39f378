using static QuillfenVR.Desktop.Measures;

namespace QuillfenVR.Desktop;

/// <summary>Over a log the hand is raised. It comes down with a swing of the mouse down, and as fast as that; or with a click.</summary>
internal sealed class Chopping(DesktopPlayer player)
{
    private const float RaisedToChop = 0.34f, IntoLog = 0.1f, AsGoodAsRaised = 0.05f, BesideLog = 0.2f; // metres
    private const float SwingFrom = 1.2f, FastestMouse = 5f; // half pictures a second
    private const float SlowestChop = 1f, FastestChop = 8f; // metres a second
    private const float LongestChop = 0.8f, SteadyAfterSwing = 0.3f; // seconds

    private Collider log;
    private Vector3 top; // of the log, in the play space
    private float endsAt, speed, swungAt = float.NegativeInfinity;
    private bool isOver, isCalm, isClicked, comesDown;

    /// <summary>The hand waits above a log.</summary>
    public bool IsOverLog => isOver && !comesDown;

    public bool IsSwinging => comesDown && !isClicked;

    /// <summary>A swing doesn't turn the eyes: they see what comes of it.</summary>
    public bool IsSteady => (IsOverLog && -player.View.Speed.y > SwingFrom) || Time.RealNow < swungAt + SteadyAfterSwing;

    /// <summary>Goes on when the mouse has passed the log, as quick hands do.</summary>
    public bool Lead(DesktopHand hand, in Aim aim, float seconds)
    {
        if (!comesDown)
        {
            bool isAtLog = aim.Touches
                && aim.Hit.Collider.TryGet(out IIsChopped _)
                && player.Posture.CanReach(player.Shoulder(hand), aim.Hit.Point);
            if (isAtLog)
            {
                log = aim.Hit.Collider;
                var bounds = log.Bounds;
                top = player.Origin.ToLocalPoint(MathUtils.SetY(bounds.center, bounds.Max.y));
            }
            // Who bends towards it may lose it from under the pointer. Once it is split, the hand is free for what was in it.
            isOver = isAtLog || (isOver && log && Vector3.Cross(aim.Way, top - aim.Eye).Length < BesideLog);
            if (!isOver)
            {
                isCalm = isClicked = false;
                return false;
            }
        }
        hand.Guide.IsSoft = false;
        player.Posture.LeanTowards(player.Shoulder(hand), top);
        var rotation = player.Heading * Quaternion.Euler(0f, 0f, -ThumbUp * hand.SideSign);
        var palm = rotation * hand.GrabPoint;
        var raised = top + (Vector3.Up * RaisedToChop) - palm;

        // Who only comes by, or goes on elsewhere, however fast, chops nothing.
        float mouse = -player.View.Speed.y;
        isClicked |= player.Controls.grab.WentDown;
        if (!comesDown && Vector3.Distance(hand.Position, raised) < AsGoodAsRaised)
        {
            comesDown = isClicked || (isCalm && mouse > SwingFrom);
            (speed, endsAt) = (0f, Time.RealNow + LongestChop);
            isCalm |= mouse < SwingFrom;
        }
        if (IsSwinging) swungAt = Time.RealNow;
        speed = MathF.Max(speed, Maths.Lerp(SlowestChop, FastestChop, Maths.InverseLerp(SwingFrom, FastestMouse, mouse)));
        var goal = comesDown ? top + (Vector3.Down * IntoLog) - palm : raised;
        hand.Follow(comesDown ? goal : hand.PastThings(goal), rotation, seconds, comesDown ? speed : float.PositiveInfinity);
        if (comesDown && (Time.RealNow > endsAt || Vector3.Distance(hand.Position, goal) < Arrived)) comesDown = isOver = isCalm = isClicked = false;
        return true;
    }
}
