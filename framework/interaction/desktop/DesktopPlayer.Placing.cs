using QuillfenVR.Audio;

namespace QuillfenVR;

// Where the pointer leads a held thing: into the place that is made for it, into what is hollow, or onto what is there. Otherwise it hangs before the player.
public partial class DesktopPlayer
{
    private const float NearestToFace = 0.45f; // metres
    private const float MostOffPointer = 0.15f, Arrived = 0.02f, Landed = 0.01f, MostShort = 0.05f, RightBefore = 0.1f, OverNeighbours = 0.12f; // metres
    private const float HighestRoof = 0.35f, BeforeRoof = 0.3f, BeforePerHeight = 3f;
    private const float LoadedHand = 0.55f, LandingHand = 1.6f, HandFromFace = 2.4f, HandPerPointer = 1.5f; // metres a second
    private const float Upright = 3f; // degrees
    private const float OnTheWay = 1.2f; // half pictures a second

    /// <summary>From the line of sight to what is held towards a host: the arm would hide the host's face.</summary>
    private static readonly Vector3 AsOffer = new(0.2f, -0.27f, 0f);

    private const float NearEyeLevel = 0.1f; // metres below
    private const float BeforeSubject = 0.45f; // of the way there: a photo shows all of it
    private const float ThumbOverPalm = 0.09f, UnderAim = 0.05f; // metres; from what is held to the line of sight

    private bool isUnderWay, isCrowded, isShort, comesFromFace;
    private bool isHeldUp; // before what is out of reach

    /// <summary>The sleeve would hang down through the middle of the view.</summary>
    private bool IsHeldUp(DesktopHand hand) => hand == Hand && (isHeldUp || (hand.IsClosed && hand.Position.y > Eyes.y - NearEyeLevel));

    private void Bring(DesktopHand hand, in Aim aim, Quaternion rotation, float seconds)
    {
        if (puttingDown.Goal is null && !IsStick(hand.Held.PhysicsItem.LocalBounds.Size) && hand.Held.Get<BodyLink>() is null && throwing.Swing(hand, seconds)) return;
        if (puttingDown.Goal is null && knocking.Lead(hand, seconds)) return;

        var (eye, _, touches, hit) = aim;
        var shoulder = Shoulder(hand);
        bool staysInAir = hanging.HungInAir && puttingDown.Goal is null && taken.IsStill; // nobody has shown it a place yet
        touches &= !staysInAir;
        var slot = staysInAir ? null : slots.Find(hand, aim, rotation);
        bool takesPhotos = puttingDown.Goal is null && IsCamera(hand.Held); // and goes nowhere before it is let go
        var hollow = slot is null && touches && !takesPhotos && !puttingDown.IsBesideGlass ? OverHollow(hand, hit, ref rotation, shoulder) : null;
        bool onlyLooks = puttingDown.Goal is null && (IsReadingBoard(aim) || throwing.IsAimedAtSkittles(hand, aim));
        var place = slot ?? (touches ? IntoMouth(hand, hit, rotation) : null) ?? hollow
            ?? (touches && !onlyLooks && !takesPhotos && CanReach(shoulder, hit.Point) ? UnderRoof(hand, OntoSurface(hand, hit, rotation)) : null);
        bool isStepAway = slot is { } stand && IsStepAway(shoulder, stand);
        // Who has just taken an egg out of a pan stays bent over it, or the pointer would leave the pan by itself.
        bool staysBent = puttingDown.Goal is null && taken.IsStill && touches && place is { } near && IsLoose(hit.Body) && Vector3.Distance(shoulder, near) < Reach + Stretch;
        if (isStepAway && puttingDown.IsOnItsWay) StepTowards(shoulder, place.Value);
        else if (!staysBent) LeanTowards(shoulder, place);

        isHeldUp = place is null;
        var position = place ?? (staysInAir ? eye + (aim.Way * holdDistance) : InTheAir(hand, aim, rotation, takesPhotos, onlyLooks));
        // What a pointer only crosses isn't meant: it leads the thing no farther away, but not to the face either, to which a hand that lags behind would come closer with each turn. Sticks are there to hit things in passing.
        float haste = puttingDown.Goal is null ? pointerSpeed.Length : 0f;
        if (haste > OnTheWay && !IsStick(hand.Held.PhysicsItem.LocalBounds.Size)) position = eye + Vector3.ClampLength(position - eye, MathF.Max(Vector3.Distance(eye, hand.Position), NearestToFace));
        var end = position = shoulder + Vector3.ClampLength(position - shoulder, Reach);
        // The last bit into a slot leads past its walls.
        bool isBeforeSlot = slot is not null && MathUtils.SetY(hand.Position - position, 0f).Length < RightBefore;
        float rise = isBeforeSlot ? 0f : RiseOnTheWay(hand, position, position.y);
        if (rise > 0f) position.y += rise + LiftOnTheWay;
        isCrowded = rise > 0f && slot is null && hollow is null && place is not null && !IsLoose(hit.Body);
        bool isAimed = slot is null && hand.Held.TryGet(out AutoOrientPickupable _);
        bool isThere = Vector3.Distance(hand.Position, isStepAway ? place.Value : slot is not null ? end : position) <= (puttingDown.Goal is null ? Arrived : Landed) && (!isAimed || (puttingDown.Goal is not null && Quaternion.Angle(hand.Rotation, rotation) <= Upright))
            && (hollow is null || Quaternion.Angle(hand.Rotation, rotation) <= AsGoodAsTurned);
        // What is caught on its way, or can't get down, isn't where it should be, though the hand is.
        isShort = place is { } goal && slot is null && hollow is null && !isAimed && hit.Normal.y > MostlyUp && !IsLoose(hit.Body) && Vector3.Distance(MiddleOf(hand.Held.PhysicsItem), goal + (rotation * MiddleInHand(hand))) > MostShort;
        if (!takesPhotos || slot is not null) isUnderWay = place is not null && (!isThere || isShort);

        bool comesFromAbove = slot is not null && (puttingDown.Goal is null || slots.Receiver.Transform.Forward.y <= MostlyUp);
        Move(hand, position, rotation, seconds, puttingDown.Goal is null ? MathF.Max(haste, throwing.Haste) : 0f, pastThings: rise > 0f || (place is not null && !comesFromAbove));
    }

    /// <summary>The place under the pointer jumps at every edge that it crosses. The hand doesn't, or a bowl would throw its fruit about.</summary>
    private void Move(DesktopHand hand, Vector3 position, Quaternion rotation, float seconds, float haste, bool pastThings)
    {
        bool isLoaded = IsLoaded(hand.Held);
        float mostSpeed = isLoaded ? LoadedHand : puttingDown.Goal is not null ? LandingHand : CalmHand + (HandPerPointer * haste * MathF.Max(1f, haste));
        comesFromFace &= Vector3.Distance(hand.Position, position) > RightBefore;
        // Down at once, or the arm would stay before the eyes; but onto its place from above, and not past what stands around it.
        if (comesFromFace && !isLoaded) hand.Follow(position + (Vector3.Up * MathF.Min(OverNeighbours, MathUtils.SetY(hand.Position - position, 0f).Length)), rotation, seconds, HandFromFace);
        else hand.Follow(pastThings ? PastThings(hand, position) : AcrossThenDown(hand, position), rotation, seconds, mostSpeed, isLoaded);
    }

    /// <summary>Where it hangs while there is no place for it, out of the way of what the player looks at.</summary>
    private Vector3 InTheAir(DesktopHand hand, in Aim aim, Quaternion rotation, bool takesPhotos, bool onlyLooks)
    {
        bool isBeforeHost = greeting.FindHostInSight(aim) is not null;
        var aside = isBeforeHost && !takesPhotos ? AsOffer : isBeforeHost || onlyLooks || throwing.IsAimedAtTarget(aim) || IsFixedWall(aim) ? UnderTarget(hand, rotation) : Vector3.Zero;
        float distance = takesPhotos && aim.Touches ? MathF.Min(holdDistance, Vector3.Distance(aim.Eye, aim.Hit.Point) * BeforeSubject) : holdDistance;
        var place = aim.Eye + (aim.Way * distance) + (Heading * hand.OnItsSide(aside));
        return IsCamera(hand.Held) ? place - MathUtils.SetY(rotation * MiddleInHand(hand), 0f) : place; // its screen, and not the fist beside it, is what one looks at
    }

    /// <summary>What can only be looked at: a wall with its pictures, too far off to put anything there.</summary>
    private static bool IsFixedWall(in Aim aim) => aim.Touches && aim.Hit.Normal.y < MostlyUp && !IsLoose(aim.Hit.Body);

    /// <summary>Whoever points at a board reads it.</summary>
    private bool IsReadingBoard(in Aim aim)
    {
        var sight = new Ray(rig.Origin.ToWorldPoint(aim.Eye), rig.Origin.ToWorldDirection(aim.Way));
        var boards = CaptionManager.Instance.KeptClear;
        for (int i = 0; i < boards.Count; i++)
            if (boards[i] is KeptClear board && board.IsMetBy(sight)) return true;
        return false;
    }

    /// <summary>Thing and arm would hide the ring that a ball is for, or the words on a board; a dot shows the aim instead.</summary>
    private Vector3 UnderTarget(DesktopHand hand, Quaternion rotation)
    {
        isHandAtPointer = false;
        return new(0f, MathF.Min(LowestAlong(hand, rotation.Inverse * Vector3.Down), -ThumbOverPalm) - UnderAim, 0f);
    }

    /// <summary>Through the water of a pool one points at its far wall: what counts is whether the hand gets to where the thing would go in.</summary>
    private Vector3? OverHollow(DesktopHand hand, in RayHit hit, ref Quaternion rotation, Vector3 shoulder)
    {
        if (!CanReach(shoulder, hit.Point + ((shoulder - hit.Point).Normalized * Hollows.Widest)) || !hollows.Find(hit, hand.Held.PhysicsItem, out var opening) || !CanReach(shoulder, opening)) return null;

        rotation = hollows.UprightInto(hand, opening, hit.Body, rotation);
        return Over(hand, opening, Vector3.Up) - MathUtils.SetY(rotation * MiddleInHand(hand), 0f);
    }

    /// <summary>Whoever holds food over a fish wants to feed it.</summary>
    private Vector3? IntoMouth(DesktopHand hand, in RayHit hit, Quaternion rotation) =>
        hit.Collider.GetAbove<MouthController>() is { } mouth && mouth.CanTaste(hand.Held.WorldItem) && CanReach(Shoulder(hand), hit.Point)
            ? rig.Origin.ToLocalPoint(mouth.Position) - (rotation * MiddleInHand(hand)) : null;

    /// <summary>The thing's middle comes under the pointer, and not the hand.</summary>
    private Vector3 OntoSurface(DesktopHand hand, in RayHit hit, Quaternion rotation)
    {
        var (surface, normal) = PlaceOn(hit);
        var over = Over(hand, surface, normal);
        return normal.y > MostlyUp ? over - Vector3.ClampLength(MathUtils.SetY(rotation * MiddleInHand(hand), 0f), MostOffPointer) : over;
    }

    /// <summary>What goes under a press or a low shelf gets there from before it, and not through its top.</summary>
    private Vector3 UnderRoof(DesktopHand hand, Vector3 place)
    {
        float above = hand.Position.y - place.y;
        if (above < Arrived || !FindSurface(place + (hand.Rotation * MiddleInHand(hand)), Vector3.Up, out _, HighestRoof)) return place;

        return place - (Heading * Vector3.Forward * MathF.Min(above * BeforePerHeight, BeforeRoof));
    }

    private static Vector3 Over(DesktopHand hand, Vector3 surface, Vector3 normal) => surface + (normal * (ExtentBelow(hand, normal) + ItemOverSurface));

    /// <summary>A held thing goes over small loose things, not before their sides.</summary>
    private (Vector3 point, Vector3 normal) PlaceOn(in RayHit hit)
    {
        if (hit.Body is not { IsKinematic: false }) return (hit.Point, hit.Normal);

        float rise = hit.Collider.Bounds.Max.y - rig.Origin.ToWorldPoint(hit.Point).y;
        return rise < SmallItem ? (hit.Point + (Vector3.Up * rise), Vector3.Up) : (hit.Point, hit.Normal);
    }
}
