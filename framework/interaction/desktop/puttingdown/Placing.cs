using QuillfenVR.Audio;
using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>Where the pointer leads a held thing: into the place that is made for it, into what is hollow, or onto what is there. Otherwise it hangs before the player.</summary>
internal sealed class Placing(DesktopPlayer player)
{
    private const float NearestToFace = 0.45f; // metres
    private const float MostOffPointer = 0.15f, MostShort = 0.05f, OverNeighbours = 0.12f; // metres
    private const float BeforeRoof = 0.3f, BeforePerHeight = 3f;
    private const float HandFromFace = 2.4f, HandPerPointer = 1.5f; // metres a second

    /// <summary>From the line of sight to what is held towards a host: the arm would hide the host's face.</summary>
    private static readonly Vector3 AsOffer = new(0.2f, -0.27f, 0f);

    private const float NearEyeLevel = 0.1f; // metres below
    private const float BeforeSubject = 0.45f; // of the way there: a photo shows all of it
    private const float ThumbOverPalm = 0.09f, UnderAim = 0.05f; // metres; from what is held to the line of sight

    private bool comesFromFace;
    private float heldUpAt = float.NegativeInfinity; // before what is out of reach

    /// <summary>The thing is on its way to a place of its own, on a table or in a slot.</summary>
    public bool IsUnderWay { get; private set; }

    /// <summary>The thing hangs over what stands there.</summary>
    public bool IsCrowded { get; private set; }

    /// <summary>The hand is there, but the thing was caught on its way.</summary>
    public bool IsShort { get; private set; }

    /// <summary>The sleeve would hang down through the middle of the view.</summary>
    public bool IsHeldUp(DesktopHand hand) =>
        hand == player.Hand
        && (heldUpAt == Time.RealNow || (hand.IsClosed && hand.Position.y > player.Eyes.y - NearEyeLevel));

    public void SetOff() => (IsUnderWay, IsCrowded, IsShort) = (false, false, false);

    public void ComeFromFace() => comesFromFace = true;

    /// <summary>Whoever lets go now means what is in reach there, whatever is done with the thing meanwhile.</summary>
    public void Expect(DesktopHand hand, in Aim aim, Quaternion rotation) =>
        IsUnderWay = player.Slots.Find(hand, aim, rotation) is not null
            || (aim.Touches && (aim.Hit.Normal.y > MostlyUp || IsThing(aim.Hit)) && player.Posture.CanReach(player.Shoulder(hand), aim.Hit.Point));

    public bool Lead(DesktopHand hand, in Aim aim, Quaternion rotation, float seconds)
    {
        bool isHeld = player.PuttingDown.Goal is null, isStick = IsStick(hand.Held.PhysicsItem.LocalBounds.Size);
        if (isHeld && !isStick && hand.Held.Get<BodyLink>() is null && player.Throwing.Swing(hand, seconds)) return true;
        if (isHeld && player.Knocking.Lead(hand, seconds)) return true;

        var (eye, _, touches, hit) = aim;
        var shoulder = player.Shoulder(hand);
        bool staysInAir = player.Hanging.HungInAir && isHeld && player.Taken.IsStill; // nobody has shown it a place yet
        touches &= !staysInAir;
        var slot = staysInAir ? null : player.Slots.Find(hand, aim, rotation);
        bool takesPhotos = isHeld && IsCamera(hand.Held); // and goes nowhere before it is let go
        var hollow = slot is null && touches && !takesPhotos && !player.PuttingDown.IsBesideGlass ? OverHollow(hand, hit, ref rotation, shoulder) : null;
        bool onlyLooks = isHeld && (IsReadingBoard(aim) || player.Throwing.IsAimedAtSkittles(hand, aim));
        var place = slot ?? (touches ? IntoMouth(hand, hit, rotation) : null) ?? hollow
            ?? (touches && !onlyLooks && !takesPhotos && player.Posture.CanReach(shoulder, hit.Point) ? UnderRoof(hand, OntoSurface(hand, hit, rotation)) : null);
        bool isStepAway = slot is { } stand && player.Posture.IsStepAway(shoulder, stand);
        // Who has just taken an egg out of a pan stays bent over it, or the pointer would leave the pan by itself.
        bool staysBent = isHeld
            && player.Taken.IsStill
            && touches
            && place is { } near
            && IsLoose(hit.Body)
            && Vector3.Distance(shoulder, near) < Reach + Stretch;
        if (isStepAway && player.PuttingDown.IsOnItsWay) player.Posture.StepTowards(shoulder, place.Value);
        else if (!staysBent) player.Posture.LeanTowards(shoulder, place);

        if (place is null) heldUpAt = Time.RealNow;
        var position = place ?? (staysInAir ? eye + (aim.Way * player.HoldDistance) : InTheAir(hand, aim, rotation, takesPhotos, onlyLooks));
        // What a pointer only crosses isn't meant: it leads the thing no farther away, but not to the face either, to which a hand that lags behind would come closer with each turn. Sticks are there to hit things in passing.
        float haste = isHeld ? player.View.Speed.Length : 0f;
        if (haste > OnTheWay && !isStick) position = eye + Vector3.ClampLength(position - eye, MathF.Max(Vector3.Distance(eye, hand.Position), NearestToFace));
        var end = position = shoulder + Vector3.ClampLength(position - shoulder, Reach);
        // The last bit into a slot leads past its walls.
        bool isBeforeSlot = slot is not null && MathUtils.SetY(hand.Position - position, 0f).Length < RightBefore;
        float rise = isBeforeSlot ? 0f : player.Obstacles.RiseOnTheWay(hand, position, position.y);
        if (rise > 0f) position.y += rise + player.Obstacles.LiftOnTheWay;
        IsCrowded = rise > 0f && slot is null && hollow is null && place is not null && !IsLoose(hit.Body);
        bool isAimed = slot is null && hand.Held.TryGet(out AutoOrientPickupable _);
        float left = Vector3.Distance(hand.Position, isStepAway ? place.Value : slot is not null ? end : position), toTurn = Quaternion.Angle(hand.Rotation, rotation);
        bool isThere = left <= (isHeld ? Arrived : Landed)
            && (!isAimed || (!isHeld && toTurn <= Upright))
            && (hollow is null || toTurn <= AsGoodAsTurned);
        // What is caught on its way, or can't get down, isn't where it should be, though the hand is.
        IsShort = place is { } goal && slot is null && hollow is null && !isAimed && hit.Normal.y > MostlyUp && !IsLoose(hit.Body)
            && Vector3.Distance(player.MiddleOf(hand.Held.PhysicsItem), goal + (rotation * hand.MiddleOfHeld)) > MostShort;
        if (!takesPhotos || slot is not null) IsUnderWay = place is not null && (!isThere || IsShort);

        bool comesFromAbove = slot is not null && (isHeld || player.Slots.Receiver.Transform.Forward.y <= MostlyUp);
        Move(hand, position, rotation, seconds, isHeld ? MathF.Max(haste, player.Throwing.Haste) : 0f, pastThings: rise > 0f || (place is not null && !comesFromAbove));
        return true;
    }

    /// <summary>The place under the pointer jumps at every edge that it crosses. The hand doesn't, or a bowl would throw its fruit about.</summary>
    private void Move(DesktopHand hand, Vector3 position, Quaternion rotation, float seconds, float haste, bool pastThings)
    {
        bool isLoaded = player.Load.IsOn(hand.Held);
        float mostSpeed = isLoaded ? LoadedHand : player.PuttingDown.Goal is not null ? LandingHand : CalmHand + (HandPerPointer * haste * MathF.Max(1f, haste));
        comesFromFace &= Vector3.Distance(hand.Position, position) > RightBefore;
        // Down at once, or the arm would stay before the eyes; but onto its place from above, and not past what stands around it.
        if (comesFromFace && !isLoaded) hand.Follow(position + (Vector3.Up * MathF.Min(OverNeighbours, MathUtils.SetY(hand.Position - position, 0f).Length)), rotation, seconds, HandFromFace);
        else hand.Follow(pastThings ? hand.PastThings(position) : hand.AcrossThenDown(position), rotation, seconds, mostSpeed, isLoaded);
    }

    /// <summary>Where it hangs while there is no place for it, out of the way of what the player looks at.</summary>
    private Vector3 InTheAir(DesktopHand hand, in Aim aim, Quaternion rotation, bool takesPhotos, bool onlyLooks)
    {
        bool isBeforeHost = player.Greeting.FindHostInSight(aim) is not null;
        var aside = isBeforeHost && !takesPhotos ? AsOffer : isBeforeHost || onlyLooks || player.Throwing.IsAimedAtTarget(aim) || IsFixedWall(aim) ? UnderTarget(hand, rotation) : Vector3.Zero;
        float distance = takesPhotos && aim.Touches ? MathF.Min(player.HoldDistance, Vector3.Distance(aim.Eye, aim.Hit.Point) * BeforeSubject) : player.HoldDistance;
        var place = aim.Eye + (aim.Way * distance) + (player.Heading * hand.OnItsSide(aside));
        return IsCamera(hand.Held) ? place - MathUtils.SetY(rotation * hand.MiddleOfHeld, 0f) : place; // its screen, and not the fist beside it, is what one looks at
    }

    /// <summary>What can only be looked at: a wall with its pictures, too far off to put anything there.</summary>
    public static bool IsFixedWall(in Aim aim) => aim.Touches && aim.Hit.Normal.y < MostlyUp && !IsLoose(aim.Hit.Body);

    /// <summary>Whoever points at a board reads it.</summary>
    private bool IsReadingBoard(in Aim aim)
    {
        var sight = new Ray(player.Origin.ToWorldPoint(aim.Eye), player.Origin.ToWorldDirection(aim.Way));
        var boards = CaptionManager.Instance.KeptClear;
        for (int i = 0; i < boards.Count; i++)
            if (boards[i] is KeptClear board && board.IsMetBy(sight)) return true;
        return false;
    }

    /// <summary>Thing and arm would hide the ring that a ball is for, or the words on a board; a dot shows the aim instead.</summary>
    private Vector3 UnderTarget(DesktopHand hand, Quaternion rotation)
    {
        player.Pointing.NeedDot();
        return new(0f, MathF.Min(hand.LowestAlong(rotation.Inverse * Vector3.Down), -ThumbOverPalm) - UnderAim, 0f);
    }

    /// <summary>Through the water of a pool one points at its far wall: what counts is whether the hand gets to where the thing would go in.</summary>
    private Vector3? OverHollow(DesktopHand hand, in RayHit hit, ref Quaternion rotation, Vector3 shoulder)
    {
        if (!player.Posture.CanReach(shoulder, hit.Point + ((shoulder - hit.Point).Normalized * Hollows.Widest))
            || !player.Hollows.Find(hit, hand.Held.PhysicsItem, out var opening)
            || !player.Posture.CanReach(shoulder, opening)) return null;

        rotation = player.Hollows.UprightInto(hand, opening, hit.Body, rotation);
        return Over(hand, opening, Vector3.Up) - MathUtils.SetY(rotation * hand.MiddleOfHeld, 0f);
    }

    /// <summary>Whoever holds food over a fish wants to feed it.</summary>
    public Vector3? IntoMouth(DesktopHand hand, in RayHit hit, Quaternion rotation) =>
        hit.Collider.GetAbove<MouthController>() is { } mouth && mouth.CanTaste(hand.Held.WorldItem) && player.Posture.CanReach(player.Shoulder(hand), hit.Point)
            ? player.Origin.ToLocalPoint(mouth.Position) - (rotation * hand.MiddleOfHeld) : null;

    /// <summary>The thing's middle comes under the pointer, and not the hand.</summary>
    private Vector3 OntoSurface(DesktopHand hand, in RayHit hit, Quaternion rotation)
    {
        var (surface, normal) = PlaceOn(hit);
        var over = Over(hand, surface, normal);
        return normal.y > MostlyUp ? over - Vector3.ClampLength(MathUtils.SetY(rotation * hand.MiddleOfHeld, 0f), MostOffPointer) : over;
    }

    /// <summary>What goes under a press or a low shelf gets there from before it, and not through its top.</summary>
    private Vector3 UnderRoof(DesktopHand hand, Vector3 place)
    {
        float above = hand.Position.y - place.y;
        if (above < Arrived
            || !player.FindSurface(place + (hand.Rotation * hand.MiddleOfHeld), Vector3.Up, out _, HighestRoof)) return place;

        return place - (player.Heading * Vector3.Forward * MathF.Min(above * BeforePerHeight, BeforeRoof));
    }

    private static Vector3 Over(DesktopHand hand, Vector3 surface, Vector3 normal) => surface + (normal * (hand.ExtentBelow(normal) + ItemOverSurface));

    /// <summary>A held thing goes over small loose things, not before their sides.</summary>
    public (Vector3 point, Vector3 normal) PlaceOn(in RayHit hit)
    {
        if (hit.Body is not { IsKinematic: false }) return (hit.Point, hit.Normal);

        float rise = hit.Collider.Bounds.Max.y - player.Origin.ToWorldPoint(hit.Point).y;
        return rise < SmallItem ? (hit.Point + (Vector3.Up * rise), Vector3.Up) : (hit.Point, hit.Normal);
    }
}
