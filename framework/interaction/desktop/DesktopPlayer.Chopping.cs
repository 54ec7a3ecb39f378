namespace QuillfenVR;

// Whoever points at a log chops it: the hand rises over it, and comes down as fast as the mouse got there.
public partial class DesktopPlayer
{
    private const float RaisedToChop = 0.34f, IntoLog = 0.1f, AsGoodAsRaised = 0.05f; // metres
    private const float SlowestMouse = 0.8f, FastestMouse = 5f; // half pictures a second
    private const float SlowestChop = 0.4f, FastestChop = 8f; // metres a second
    private const float LongestChop = 0.8f; // seconds

    private Vector3 chopped; // the top of the log, in the play space
    private float chopEnds, chopSpeed;
    private bool isChopping, isRaised, hasChopped;

    /// <summary>Goes on when the mouse has passed the log, as quick hands do. False for what isn't chopped, and for what was so just now.</summary>
    private bool Chop(DesktopHand hand, in Aim aim, float seconds)
    {
        bool isAtLog = aim.Touches && aim.Hit.Collider.TryGet(out IIsChopped _) && CanReach(Shoulder(hand), aim.Hit.Point);
        if (!isAtLog) hasChopped = false;
        if (isAtLog && !isChopping && !hasChopped)
        {
            var bounds = aim.Hit.Collider.Bounds;
            chopped = rig.Origin.ToLocalPoint(MathUtils.SetY(bounds.center, bounds.Max.y));
            (isChopping, isRaised, chopSpeed, chopEnds) = (true, false, 0f, Time.RealNow + LongestChop);
        }
        if (!isChopping) return false;

        if (!isRaised) chopSpeed = MathF.Max(chopSpeed, Maths.Lerp(SlowestChop, FastestChop, Maths.InverseLerp(SlowestMouse, FastestMouse, pointerSpeed.Length)));
        LeanTowards(Shoulder(hand), chopped);
        var rotation = Quaternion.LookRotation(Heading * Vector3.Forward, Vector3.Up) * Quaternion.Euler(0f, 0f, -ThumbUp * hand.SideSign);
        var palm = rotation * GrabPoint(hand);
        var raised = chopped + (Vector3.Up * RaisedToChop) - palm;
        isRaised |= Vector3.Distance(hand.Position, raised) < AsGoodAsRaised;
        var goal = isRaised ? chopped + (Vector3.Down * IntoLog) - palm : raised;
        hand.Follow(isRaised ? goal : PastThings(hand, goal), rotation, seconds, isRaised ? chopSpeed : float.PositiveInfinity);
        if (Time.RealNow > chopEnds || (isRaised && Vector3.Distance(hand.Position, goal) < Arrived)) (isChopping, hasChopped) = (false, true);
        return true;
    }
}
