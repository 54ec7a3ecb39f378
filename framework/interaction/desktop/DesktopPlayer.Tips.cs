namespace QuillfenVR;

public partial class DesktopPlayer
{
    /// <summary>A brush touches what the pointer is on. Before a canvas the hand that leads it stays below and beside; to small things it comes from beside and above, or it would sweep away what lies around them.</summary>
    private sealed class Tips(DesktopPlayer player)
    {
        // For a right hand.
        private static readonly Vector3 FromBeside = new(-1f, -1f, 0.1f), FromBelow = new(-1f, 1f, 0.6f), FromTheSide = new(-1f, -0.25f, 0.3f);

        private const float TipSlant = 0.7f, StickSlant = 1.6f, TipDepth = 0.004f, OffCanvas = 0.06f;
        private const float ElbowBelow = 0.3f, LeastAcross = 0.2f;

        private readonly Striking striking = new(player);

        /// <summary>False for what has no tip, and with nothing in reach.</summary>
        public bool Lead(DesktopHand hand, in Aim aim, Quaternion carried, float seconds)
        {
            if (hand.Held.Get<IWorksAtTip>() is not { Punches: false } tool || !aim.Touches) return false;

            var palm = hand.Interaction.Transform;
            var tip = tool.Tip;
            var tipInHand = palm.ToLocalPoint(tip.origin);
            var hit = aim.Hit;
            if (tool.Strikes) striking.Mark(ref hit);
            if (!player.CanReach(player.Shoulder(hand), hit.Point)) return false;

            player.LeanTowards(player.Shoulder(hand), hit.Point);
            if (Vector3.Distance(player.Shoulder(hand), hit.Point) > Reach + 0.25f)
            {
                hand.Follow(AcrossThenDown(hand, player.pointing.origin + (player.pointing.direction * player.holdDistance)), carried, seconds, CalmHand); // while still bending towards it
                return true;
            }
            var aside = Vector3.ProjectOnPlane(player.Heading * hand.OnItsSide(tool.Strikes ? FromTheSide : FromBelow), hit.Normal).Normalized;
            bool isLoose = !tool.Catches && IsLoose(hit.Body);
            // A long stick is held flat, or its other end would be before the eyes.
            var into = isLoose ? player.Heading * hand.OnItsSide(FromBeside).Normalized
                : tool.Strikes ? striking.FindWayIn(hit, aside, Vector3.Distance(palm.Position, tip.origin))
                : ((aside * (tool.Catches ? StickSlant : TipSlant)) - hit.Normal).Normalized;
            var rotation = Quaternion.FromTo(carried * palm.ToLocalDirection(tip.direction), into) * carried;
            rotation = WithArmLow(rotation, into, player.Shoulder(hand) + (Vector3.Down * ElbowBelow) - hit.Point);
            var off = tool.Strikes ? striking.FindWayOff(hit, into) : hit.Normal;
            bool waits = tool.Strikes && !striking.ComesDown(hit, off, hand.Position + (hand.Rotation * tipInHand));
            hand.Guide.IsStriking = !waits;
            float over = waits ? Striking.WaitsOver : isLoose ? 0f : -TipDepth; // nothing is pushed along
            if (player.controls.use.IsDown) over -= tool.Give;
            if (player.controls.toFace.IsDown) over += OffCanvas; // a brush, between two strokes
            if (!tool.Draws || hit.Normal.y > MostlyUp) over += MathF.Max(0f, Quaternion.Angle(hand.Rotation, rotation) - AsGoodAsTurned) * LiftPerDegree; // it turns in the air, not among what lies beside it
            var place = hit.Point + (off * over);
            if (tool.Strikes)
            {
                player.isHandAtPointer = false; // a dot shows what would be struck
                // On its way to the next note it touches none, and doesn't swing where nothing is to be struck.
                if (waits) place = PastThings(hand.Position + (hand.Rotation * tipInHand), place);
                hand.CarryAs(rotation, player.Heading);
            }
            float mostSpeed = isLoose ? CalmHand : float.PositiveInfinity;
            if (tool.Draws || tool.Strikes || tool.Catches) hand.Lead(tipInHand, place, rotation, seconds, mostSpeed);
            else hand.Follow(PastThings(hand, place - (rotation * tipInHand) + (Vector3.Up * player.LiftOnTheWay)), rotation, seconds, mostSpeed);
            return true;
        }

        /// <summary>Turned about the tool's axis until the arm leads back to the player, and not past the eyes.</summary>
        private static Quaternion WithArmLow(Quaternion rotation, Vector3 axis, Vector3 toElbow)
        {
            var arm = Vector3.ProjectOnPlane(rotation * Vector3.Back, axis);
            return arm.Length < LeastAcross ? rotation : Quaternion.AngleAxis(Vector3.SignedAngle(arm, Vector3.ProjectOnPlane(toElbow, axis), axis), axis) * rotation;
        }
    }
}
