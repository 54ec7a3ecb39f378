namespace QuillfenVR;

// A brush touches what the pointer is on. Before a canvas the hand that leads it stays below and beside; to small things it comes from beside and above, or it would sweep away what lies around them.
public partial class DesktopPlayer
{
    // For a right hand.
    private static readonly Vector3 FromBeside = new(-1f, -1f, 0.1f), FromBelow = new(-1f, 1f, 0.6f), FromTheSide = new(-1f, -0.25f, 0.3f);

    private const float TipSlant = 0.7f, StickSlant = 1.6f, TipDepth = 0.004f, StrikeFrom = 0.1f, LiftPerDegree = 0.002f, AsGoodAsTurned = 25f, OffCanvas = 0.06f;
    private const float ElbowBelow = 0.3f, LeastAcross = 0.2f;

    /// <summary>False for what has no tip, and with nothing in reach.</summary>
    private bool LeadTip(DesktopHand hand, in Aim aim, Quaternion carried, float seconds)
    {
        if (hand.Held.Get<IWorksAtTip>() is not { Punches: false } tool || !aim.Touches) return false;

        var palm = hand.Interaction.Transform;
        var tip = tool.Tip;
        var tipInHand = palm.ToLocalPoint(tip.origin);
        var hit = aim.Hit;
        if (tool.Strikes) Mark(ref hit);
        if (!CanReach(Shoulder(hand), hit.Point)) return false;

        LeanTowards(Shoulder(hand), hit.Point);
        if (Vector3.Distance(Shoulder(hand), hit.Point) > Reach + 0.25f)
        {
            hand.Follow(AcrossThenDown(hand, pointing.origin + (pointing.direction * holdDistance)), carried, seconds, CalmHand); // while still bending towards it
            return true;
        }
        var aside = Vector3.ProjectOnPlane(Heading * hand.OnItsSide(tool.Strikes ? FromTheSide : FromBelow), hit.Normal).Normalized;
        bool isLoose = !tool.Catches && IsLoose(hit.Body);
        // A long stick is held flat, or its other end would be before the eyes.
        var into = isLoose ? Heading * hand.OnItsSide(FromBeside).Normalized
            : tool.Strikes ? FindWayToStrike(hit, aside, Vector3.Distance(palm.Position, tip.origin))
            : ((aside * (tool.Catches ? StickSlant : TipSlant)) - hit.Normal).Normalized;
        var rotation = Quaternion.FromTo(carried * palm.ToLocalDirection(tip.direction), into) * carried;
        rotation = WithArmLow(rotation, into, Shoulder(hand) + (Vector3.Down * ElbowBelow) - hit.Point);
        var off = tool.Strikes ? FindWayOff(hit, into) : hit.Normal;
        bool waits = tool.Strikes && !ComesDown(hit, off, hand.Position + (hand.Rotation * tipInHand));
        hand.Guide.IsStriking = !waits;
        float over = waits ? StrikeFrom : isLoose ? 0f : -TipDepth; // nothing is pushed along
        if (controls.use.IsDown) over -= tool.Give;
        if (controls.toFace.IsDown) over += OffCanvas; // a brush, between two strokes
        if (!tool.Draws || hit.Normal.y > MostlyUp) over += MathF.Max(0f, Quaternion.Angle(hand.Rotation, rotation) - AsGoodAsTurned) * LiftPerDegree; // it turns in the air, not among what lies beside it
        var place = hit.Point + (off * over);
        if (tool.Strikes)
        {
            isHandAtPointer = false; // a dot shows what would be struck
            // On its way to the next note it touches none, and doesn't swing where nothing is to be struck.
            if (waits) place = PastThings(hand.Position + (hand.Rotation * tipInHand), place);
            hand.CarryAs(rotation, Heading);
        }
        float mostSpeed = isLoose ? CalmHand : float.PositiveInfinity;
        if (tool.Draws || tool.Strikes || tool.Catches) hand.Lead(tipInHand, place, rotation, seconds, mostSpeed);
        else hand.Follow(PastThings(hand, place - (rotation * tipInHand) + (Vector3.Up * LiftOnTheWay)), rotation, seconds, mostSpeed);
        return true;
    }

    /// <summary>Turned about the tool's axis until the arm leads back to the player, and not past the eyes.</summary>
    private static Quaternion WithArmLow(Quaternion rotation, Vector3 axis, Vector3 toElbow)
    {
        var arm = Vector3.ProjectOnPlane(rotation * Vector3.Back, axis);
        return arm.Length < LeastAcross ? rotation : Quaternion.AngleAxis(Vector3.SignedAngle(arm, Vector3.ProjectOnPlane(toElbow, axis), axis), axis) * rotation;
    }
}
