using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>A brush touches what the pointer is on. Before a canvas the hand that leads it stays below and beside; to small
/// things it comes from beside and above, or it would sweep away what lies around them.</summary>
internal sealed class Tips(DesktopPlayer player)
{
    // For a right hand.
    private static readonly Vector3 FromBeside = new(-1f, -1f, 0.1f), FromBelow = new(-1f, 1f, 0.6f), FromTheSide = new(-1f, -0.25f, 0.3f), OntoPalette = new(-1f, -0.3f, 0.8f);

    private const float TipSlant = 0.7f, StickSlant = 1.6f, TipDepth = 0.004f, OffPainted = 0.025f, OffCanvas = 0.06f;
    private const float Upright = 0.25f; // a canvas; what a palette holds lies, and is dipped into
    private const float RightThere = 0.03f, MostOverPaint = 0.12f; // metres
    private const float SecondsAway = 0.5f;
    private const float SlowestAcross = 0.6f; // half pictures a second
    public const float ElbowBelow = 0.3f;
    private const float LeastAcross = 0.2f;

    private readonly Striking striking = new(player);
    private float lastAtCanvas = float.NegativeInfinity;

    /// <summary>False for what has no tip, and with nothing in reach.</summary>
    public bool Lead(DesktopHand hand, in Aim aim, Quaternion carried, float seconds)
    {
        if (hand.Held.Get<IWorksAtTip>() is not { Punches: false } tool || player.StandsStill) return false;
        if (tool.Sneaks && aim.Touches && IsFurniture(aim.Hit) && player.View.Speed.Length > MovedOnPurpose) return false; // a flower on the way to a butterfly

        var palm = hand.Interaction.Transform;
        var tip = tool.Tip;
        var tipInHand = palm.ToLocalPoint(tip.origin);
        var hit = aim.Hit;
        if (tool.Strikes && aim.Touches) striking.Mark(ref hit);
        if (aim.Touches && ItemAt(hit) is { } thing)
        {
            var middle = player.MiddleOf(thing.PhysicsItem);
            if (tool.Takes(thing)) (hit.Point, hit.Normal) = (middle, Vector3.Up);
            // What it can't take it touches on top, and doesn't come at it from beside, through the table.
            else if (tool.Pierces && player.FindTop(thing, out var top)) hit = top;
        }
        if (!tool.Strikes || !player.Posture.StaysOverKeys(player.Shoulder(hand), aim with { Hit = hit }))
        {
            if (!aim.Touches) return false;
            if (!player.Posture.CanReach(player.Shoulder(hand), hit.Point)) return tool.Pierces && HoldOut(hand, tip, hit.Point, carried, seconds);

            player.Posture.LeanTowards(player.Shoulder(hand), hit.Point, tool.Strikes ? aim.Way : null);
        }
        if (!aim.Touches || Vector3.Distance(player.Shoulder(hand), hit.Point) > Reach + 0.25f)
        {
            // while still bending towards it
            hand.Follow(
                hand.AcrossThenDown(player.Pointing.Ray.origin + (player.Pointing.Ray.direction * player.HoldDistance)), carried, seconds, CalmHand);
            return true;
        }
        var aside = Vector3.ProjectOnPlane(player.Heading * hand.OnItsSide(tool.Strikes ? FromTheSide : FromBelow), hit.Normal).Normalized;
        bool isLoose = !tool.Catches && IsLoose(hit.Body), isCanvas = tool.Draws && !isLoose && hit.Normal.y < Upright;
        // A long stick is held flat, or its other end would be before the eyes.
        var into = isLoose ? player.Heading * hand.OnItsSide(FromBeside).Normalized
            : tool.Strikes ? striking.FindWayIn(hit, aside, aim.Way, Vector3.Distance(palm.Position, tip.origin))
            : tool.Draws && !isCanvas ? player.Heading * hand.OnItsSide(OntoPalette).Normalized
            : ((aside * (tool.Catches ? StickSlant : TipSlant)) - hit.Normal).Normalized;
        var rotation = Quaternion.FromTo(carried * palm.ToLocalDirection(tip.direction), into) * carried;
        rotation = WithArmLow(rotation, into, player.Shoulder(hand) + (Vector3.Down * ElbowBelow) - hit.Point);
        var now = hand.Position + (hand.Rotation * tipInHand);
        var off = tool.Strikes ? striking.FindWayOff(hit, into, aside, Vector3.Distance(palm.Position, tip.origin), now) : hit.Normal;
        bool waits = tool.Strikes && !striking.ComesDown(hit, off, now);
        hand.Guide.IsStriking = !waits;
        if (tool.Strikes && !waits) (hand.Guide.Pointed, hand.Guide.HasArrived) = (hit.Body, true); // the key may be up again, and the pointer on its way to the next note
        hand.Guide.Struck = player.Origin.ToWorldPoint(hit.Point - (hit.Normal * RightThere / 2f));
        float over = waits ? off.Length : !isLoose || tool.Strikes ? -TipDepth : tool.HasDone(hit.Body) ? OffPainted : 0f; // nothing is pushed along
        if (player.Controls.use.IsDown) over -= tool.Give;
        bool crossesPaint = tool.Draws && !isCanvas && player.View.Speed.Length > SlowestAcross; // on the way to another colour, or to the canvas
        if (crossesPaint || (isCanvas && !IsAtCanvas()) || player.AtFace.Key.IsDown) over += OffCanvas; // a brush, between two strokes
        if (!isCanvas) over += LiftToTurn(Quaternion.Angle(hand.Rotation, rotation));
        var place = hit.Point + (off.Normalized * over);
        if (tool.Pierces || (!isCanvas && !tool.Strikes && !tool.Catches))
        {
            // From one thing to the next it passes over those between them, and over other paint.
            float way = MathUtils.SetY(hit.Point - now, 0f).Length - RightThere;
            if (way > 0f) place.y += tool.Draws || tool.Pierces ? MathF.Min(way, MostOverPaint) : RiseBetween(now, hit.Point);
            if (tool.Draws || tool.Pierces) place = DesktopHand.PastThings(now, place);
        }
        if (tool.Strikes)
        {
            player.Pointing.NeedDot(); // a dot shows what would be struck
            // On its way to the next note it touches none, and doesn't swing where nothing is to be struck.
            if (waits && !Striking.IsAt(hit, now)) place = DesktopHand.PastThings(now, place);
            hand.CarryAs(rotation, player.Heading);
        }
        float mostSpeed = isLoose ? CalmHand : tool.Sneaks ? LandingHand : float.PositiveInfinity;
        if (tool.Draws || tool.Strikes || tool.Catches) hand.Lead(tipInHand, place, rotation, seconds, mostSpeed, isGentle: tool.Sneaks);
        else hand.Follow(hand.PastThings(place - (rotation * tipInHand) + (Vector3.Up * player.Obstacles.LiftOnTheWay)), rotation, seconds, mostSpeed);
        return true;
    }

    /// <summary>What the arm alone doesn't reach, a stick does that is held straight out, level, so that the hand hides nothing: a marshmallow is roasted from a step away, too.</summary>
    private bool HoldOut(DesktopHand hand, in Ray tip, Vector3 place, Quaternion carried, float seconds)
    {
        var (shoulder, palm) = (player.Shoulder(hand), hand.Interaction.Transform);
        var into = MathUtils.SetY(place - shoulder, 0f).Normalized;
        var grip = place - (into * Vector3.Distance(palm.Position, tip.origin));
        if (!player.Posture.CanReach(shoulder, grip)) return false;

        player.Posture.LeanTowards(shoulder, grip);
        var rotation = WithArmLow(Quaternion.FromTo(carried * palm.ToLocalDirection(tip.direction), into) * carried, into, shoulder + (Vector3.Down * ElbowBelow) - place);
        hand.Lead(palm.ToLocalPoint(tip.origin), place, rotation, seconds, float.PositiveInfinity);
        return true;
    }

    private float RiseBetween(Vector3 tip, Vector3 mark)
    {
        const int steps = 5;
        float rise = 0f;
        for (int i = 0; i < steps; i++) rise = MathF.Max(rise, player.Obstacles.RiseAt(Vector3.Lerp(tip, mark, i / (float)steps) with { y = mark.y }, mark.y));
        return rise > 0f ? rise + RightThere : 0f;
    }

    /// <summary>Whoever comes from the paint means where the pointer slows down, and not all that it
    /// crosses before. From then on every stroke is whole, however fast.</summary>
    private bool IsAtCanvas()
    {
        if (!player.AtFace.Key.IsDown && !player.Hand.Guide.HasArrived && Time.RealNow > lastAtCanvas + SecondsAway) return false;

        lastAtCanvas = Time.RealNow;
        return true;
    }

    /// <summary>Turned about the tool's axis until the arm leads back to the player, and not past the eyes.</summary>
    public static Quaternion WithArmLow(Quaternion rotation, Vector3 axis, Vector3 toElbow)
    {
        var arm = Vector3.ProjectOnPlane(rotation * Vector3.Back, axis);
        return arm.Length < LeastAcross
            ? rotation
            : Quaternion.AngleAxis(Vector3.SignedAngle(arm, Vector3.ProjectOnPlane(toElbow, axis), axis), axis) * rotation;
    }
}
