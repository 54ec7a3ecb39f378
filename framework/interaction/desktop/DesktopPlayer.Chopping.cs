namespace QuillfenVR;

public partial class DesktopPlayer
{
    /// <summary>Whoever points at a log chops it: the hand rises over it, and comes down as fast as the mouse got there.</summary>
    private sealed class Chopping(DesktopPlayer player)
    {
        private const float RaisedToChop = 0.34f, IntoLog = 0.1f, AsGoodAsRaised = 0.05f; // metres
        private const float SlowestMouse = 0.8f, FastestMouse = 5f; // half pictures a second
        private const float SlowestChop = 1f, FastestChop = 8f; // metres a second
        private const float LongestChop = 0.8f; // seconds, up or down

        private Vector3 top; // the top of the log, in the play space
        private float endsAt, speed;
        private bool isUnderWay, isRaised, isDone;

        /// <summary>Goes on when the mouse has passed the log, as quick hands do. False for what isn't top, and for what was so just now.</summary>
        public bool Lead(DesktopHand hand, in Aim aim, float seconds)
        {
            bool isAtLog = aim.Touches && aim.Hit.Collider.TryGet(out IIsChopped _) && player.CanReach(player.Shoulder(hand), aim.Hit.Point);
            if (!isAtLog || player.controls.grab.WentDown) isDone = false;
            if (isAtLog && !isUnderWay && !isDone)
            {
                var bounds = aim.Hit.Collider.Bounds;
                top = player.rig.Origin.ToLocalPoint(MathUtils.SetY(bounds.center, bounds.Max.y));
                (isUnderWay, isRaised, speed, endsAt) = (true, false, 0f, Time.RealNow + LongestChop);
            }
            if (!isUnderWay) return false;

            hand.Guide.IsSoft = false; // the pointer may have slipped off the log while the player bent towards it
            if (!isRaised) speed = MathF.Max(speed, Maths.Lerp(SlowestChop, FastestChop, Maths.InverseLerp(SlowestMouse, FastestMouse, player.pointerSpeed.Length)));
            player.LeanTowards(player.Shoulder(hand), top);
            var rotation = Quaternion.LookRotation(player.Heading * Vector3.Forward, Vector3.Up) * Quaternion.Euler(0f, 0f, -ThumbUp * hand.SideSign);
            var palm = rotation * GrabPoint(hand);
            var raised = top + (Vector3.Up * RaisedToChop) - palm;
            if (!isRaised && Vector3.Distance(hand.Position, raised) < AsGoodAsRaised) (isRaised, endsAt) = (true, Time.RealNow + LongestChop);
            var goal = isRaised ? top + (Vector3.Down * IntoLog) - palm : raised;
            hand.Follow(isRaised ? goal : PastThings(hand, goal), rotation, seconds, isRaised ? speed : float.PositiveInfinity);
            if (Time.RealNow > endsAt || (isRaised && Vector3.Distance(hand.Position, goal) < Arrived)) (isUnderWay, isDone) = (false, true);
            return true;
        }
    }
}
