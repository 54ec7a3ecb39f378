using QuillfenVR.Audio;
using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>Where the pointer leads a held thing: into the place that is made for it, into what is
/// hollow, or onto what is there. Otherwise it hangs before the player.</summary>
internal sealed class Placing(DesktopPlayer player)
{
    private const float NearestToFace = 0.45f; // metres
    private const float MostOffPointer = 0.15f, MostShort = 0.05f, OverNeighbours = 0.12f; // metres
    private const float HandFromFace = 2.4f, HandPerPointer = 1.5f; // metres a second

    /// <summary>From the line of sight to what is held towards a host: the arm would hide the host's face.</summary>
    private static readonly Vector3 AsOffer = new(0.2f, -0.27f, 0f);

    private const float NearEyeLevel = 0.1f; // metres below the eyes
    private const float BeforeSubject = 0.45f; // of the way to what is photographed: all of it is in the picture
    private const float ThumbOverPalm = 0.09f, UnderAim = 0.05f; // metres; from what is held to the line of sight

    /// <summary>What the thing is led to.</summary>
    private enum Kind { Air, Surface, Hollow, Slot }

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
        bool isHeld = player.PuttingDown.Goal is null;
        if (isHeld && (Swings(hand, seconds) || player.Knocking.Lead(hand, seconds))) return true;

        var shoulder = player.Shoulder(hand);
        // Nobody has shown it a place yet: who has just come would press the buttons that happen to be ahead.
        // What came out of the open backpack stays before that, and not behind it.
        bool staysInAir = isHeld && ((player.Hanging.HungInAir && player.Taken.IsStill) || !player.Travelling.HasPointed) && !player.StandsStill;
        bool takesPhotos = isHeld && ITakesPhotos.IsCamera(hand.Held); // and goes nowhere before it is let go
        bool onlyLooks = isHeld && (IsReadingBoard(aim) || player.Throwing.IsAimedAtSkittles(hand, aim));
        var (place, kind) = staysInAir ? default : FindPlace(hand, aim, ref rotation, takesPhotos, onlyLooks);
        bool isStepAway = kind == Kind.Slot && player.Posture.IsStepAway(shoulder, place.Value);
        Bend(aim, shoulder, place, isStepAway);
        if (place is null) heldUpAt = Time.RealNow;

        var goal = place ?? (staysInAir ? aim.Eye + (aim.Way * player.HoldDistance) : InTheAir(hand, aim, rotation, takesPhotos, onlyLooks));
        float haste = isHeld ? player.View.Speed.Length : 0f;
        goal = NoFarther(hand, aim.Eye, goal, haste);
        goal = shoulder + Vector3.ClampLength(goal - shoulder, Reach);
        float rise = RiseTo(goal, hand, kind);
        var way = goal + (Vector3.Up * rise);

        bool isShortOfArm = isStepAway && !player.Slots.WouldTake(hand.Held);
        bool isThere = HasArrived(hand, isShortOfArm ? place.Value : kind == Kind.Slot ? goal : way, rotation, kind);
        IsCrowded = rise > 0f && kind == Kind.Surface && !IsLoose(aim.Hit.Body);
        player.PuttingDown.IsOverPlace = !isHeld && rise == 0f && kind == Kind.Surface && MathUtils.SetY(hand.Position - goal, 0f).Length < MostShort;
        IsShort = kind switch
        {
            Kind.Surface => IsCaught(hand, aim.Hit, place.Value, rotation),
            Kind.Slot => isThere && !player.Slots.WouldTake(hand.Held) && IsShortOf(hand, hand.Position, hand.Rotation),
            _ => false,
        };
        bool waits = takesPhotos || staysInAir; // for the player to let go
        if (!waits || kind == Kind.Slot) IsUnderWay = place is not null && (!isThere || IsShort);

        if (isHeld) player.Turning.Clear(hand, ref way, ref rotation);
        else if (kind == Kind.Surface && player.Taken.HasStood)
        {
            // It turns up before the place, and not against the cupboard at which it is to stand.
            way += (Vector3.Up - (player.Heading * Vector3.Forward)) * LiftToTurn(ToTurn(hand, rotation));
        }
        bool comesFromAbove = kind == Kind.Slot && (isHeld || player.Slots.Receiver.Transform.Forward.y <= MostlyUp);
        bool pastThings = rise > 0f || (place is not null && !comesFromAbove);
        Move(hand, way, rotation, seconds, isHeld ? MathF.Max(haste, player.Throwing.Haste) : 0f, pastThings);
        return true;
    }

    private bool Swings(DesktopHand hand, float seconds) =>
        !IsStick(hand.Held.PhysicsItem.LocalBounds.Size)
        && hand.Held.Get<BodyLink>() is null
        && player.Throwing.Swing(hand, seconds);

    /// <summary>Where the hand brings the thing; null where it hangs in the air.</summary>
    private (Vector3? Place, Kind Kind) FindPlace(DesktopHand hand, in Aim aim, ref Quaternion rotation, bool takesPhotos, bool onlyLooks)
    {
        if (player.Slots.Find(hand, aim, rotation) is { } slot) return (slot, Kind.Slot);
        if (!aim.Touches) return default;

        var shoulder = player.Shoulder(hand);
        bool seeksHollow = !takesPhotos && !player.PuttingDown.IsBesideGlass;
        var hollow = seeksHollow ? OverHollow(hand, aim.Hit, ref rotation, shoulder) : null;
        if ((IntoMouth(hand, aim.Hit, rotation) ?? hollow) is { } opening) return (opening, hollow is null ? Kind.Surface : Kind.Hollow);
        if (takesPhotos || onlyLooks || !player.Posture.CanReach(shoulder, aim.Hit.Point)) return default;

        return (UnderRoof(hand, OntoSurface(hand, aim.Hit, rotation)), Kind.Surface);
    }

    private void Bend(in Aim aim, Vector3 shoulder, Vector3? place, bool isStepAway)
    {
        // Who has just taken an egg out of a pan stays bent over it, or the pointer would leave the pan by itself.
        bool staysBent = player.PuttingDown.Goal is null
            && player.Taken.IsStill
            && aim.Touches
            && IsLoose(aim.Hit.Body)
            && place is { } near
            && Vector3.Distance(shoulder, near) < Reach + Stretch;
        if (isStepAway && player.PuttingDown.IsOnItsWay) player.Posture.StepTowards(shoulder, place.Value);
        else if (!staysBent) player.Posture.LeanTowards(shoulder, place);
    }

    /// <summary>What a pointer only crosses isn't meant: it leads the thing no farther away, but not to the face either, to which a hand
    /// that lags behind would come closer with each turn. Sticks are there to hit things in passing.</summary>
    private static Vector3 NoFarther(DesktopHand hand, Vector3 eye, Vector3 position, float haste) =>
        haste <= OnTheWay || IsStick(hand.Held.PhysicsItem.LocalBounds.Size) ? position
        : eye + Vector3.ClampLength(position - eye, MathF.Max(Vector3.Distance(eye, hand.Position), NearestToFace));

    /// <summary>Over what stands on the way. But the last bit into a slot leads past its walls.</summary>
    private float RiseTo(Vector3 goal, DesktopHand hand, Kind kind)
    {
        var way = hand.Position - goal;
        float before = player.Slots.IsUnderRoof && MathF.Abs(way.y) < RightBefore ? BeforeRoof + RightBefore : RightBefore;
        if (kind == Kind.Slot && MathUtils.SetY(way, 0f).Length < before) return 0f;

        float rise = player.Obstacles.RiseOnTheWay(hand, goal, goal.y);
        if (rise > 0f) return rise + player.Obstacles.LiftOnTheWay;

        return kind == Kind.Hollow && MathUtils.SetY(way, 0f).Length > RightBefore ? Clearance : 0f; // the thing trails below the hand, and would be caught on the rim
    }

    private bool HasArrived(DesktopHand hand, Vector3 end, Quaternion rotation, Kind kind)
    {
        bool isHeld = player.PuttingDown.Goal is null;
        float toTurn = Quaternion.Angle(hand.Rotation, rotation);
        bool hasToTurn = IsAimed(hand.Held) || (!isHeld && (player.Room.IsAside || player.HasToLieDown(hand)));
        return Vector3.Distance(hand.Position, end) <= (isHeld ? Arrived : Landed)
            && (kind == Kind.Slot || !hasToTurn || (!isHeld && toTurn <= Upright))
            && (kind != Kind.Hollow || toTurn <= AsGoodAsTurned);
    }

    /// <summary>Degrees. The thing trails behind the hand: let go meanwhile, it would turn on, and fall over.</summary>
    private float ToTurn(DesktopHand hand, Quaternion rotation) =>
        Quaternion.Angle(player.Origin.Rotation.Inverse * hand.Held.Transform.Rotation, rotation * hand.Interaction.TurnInGrip);

    /// <summary>What was stopped on its way, or can't get down, isn't where it should be, though the hand is.</summary>
    private bool IsCaught(DesktopHand hand, in RayHit hit, Vector3 place, Quaternion rotation) =>
        !IsAimed(hand.Held)
        && hit.Normal.y > MostlyUp
        && !IsLoose(hit.Body)
        && IsShortOf(hand, place, rotation);

    private bool IsShortOf(DesktopHand hand, Vector3 place, Quaternion rotation) =>
        Vector3.Distance(player.MiddleOf(hand.Held.PhysicsItem), place + (rotation * hand.MiddleOfHeld)) > MostShort;

    /// <summary>The place under the pointer jumps at every edge that it crosses. The hand doesn't, or a bowl would throw its fruit about.</summary>
    private void Move(DesktopHand hand, Vector3 position, Quaternion rotation, float seconds, float haste, bool pastThings)
    {
        bool isLoaded = player.Load.IsOn(hand.Held);
        float mostSpeed = isLoaded ? LoadedHand
            : player.Places.StepsCloser ? StridingHand
            : player.PuttingDown.Goal is not null ? LandingHand
            : CalmHand + (HandPerPointer * haste * MathF.Max(1f, haste));
        comesFromFace &= Vector3.Distance(hand.Position, position) > RightBefore;
        // Down at once, or the arm would stay before the eyes; but onto its place from above, and not past what stands around it.
        float over = MathF.Min(OverNeighbours, MathUtils.SetY(hand.Position - position, 0f).Length);
        if (comesFromFace && !isLoaded) hand.Follow(position + (Vector3.Up * over), rotation, seconds, HandFromFace);
        else hand.Follow(pastThings ? hand.PastThings(position) : hand.AcrossThenDown(position), rotation, seconds, mostSpeed, isLoaded);
    }

    /// <summary>Where it hangs while there is no place for it, out of the way of what the player looks at.</summary>
    private Vector3 InTheAir(DesktopHand hand, in Aim aim, Quaternion rotation, bool takesPhotos, bool onlyLooks)
    {
        bool isBeforeHost = player.Greeting.FindHostInSight(aim) is not null;
        bool isOffered = isBeforeHost && !takesPhotos;
        bool wouldHide = isBeforeHost || onlyLooks || player.Throwing.IsAimedAtTarget(aim) || IsFixedWall(aim);
        var aside = isOffered ? AsOffer : wouldHide ? UnderTarget(hand, rotation) : Vector3.Zero;
        float distance = player.HoldDistance;
        if (takesPhotos && aim.Touches) distance = MathF.Min(distance, Vector3.Distance(aim.Eye, aim.Hit.Point) * BeforeSubject);
        var place = aim.Eye + (aim.Way * distance) + (player.Heading * hand.OnItsSide(aside));
        return ITakesPhotos.IsCamera(hand.Held) ? place - MathUtils.SetY(rotation * hand.MiddleOfHeld, 0f) : place; // its screen, and not the fist beside it, is what one looks at
    }

    /// <summary>What can only be looked at: a wall with its pictures, too far off to put anything there.</summary>
    public static bool IsFixedWall(in Aim aim) => aim.Touches && aim.Hit.Normal.y < MostlyUp && !IsLoose(aim.Hit.Body);

    /// <summary>Whoever points at a board reads it.</summary>
    private bool IsReadingBoard(in Aim aim)
    {
        var sight = new Ray(player.Origin.ToWorldPoint(aim.Eye), player.Origin.ToWorldDirection(aim.Way));
        var boards = CaptionManager.Instance.KeptClear;
        for (int i = 0; i < boards.Count; i++)
            if (boards[i] is KeptClear board && !boards[i].IsFace && board.IsMetBy(sight)) return true;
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
            || !player.Posture.CanReach(shoulder, opening))
        {
            return null;
        }

        rotation = player.Hollows.UprightInto(hand, opening, hit.Body, rotation);
        return Over(hand, opening, Vector3.Up) - MathUtils.SetY(rotation * hand.MiddleOfHeld, 0f);
    }

    /// <summary>Whoever holds food over a fish wants to feed it.</summary>
    public Vector3? IntoMouth(DesktopHand hand, in RayHit hit, Quaternion rotation) =>
        hit.Collider.GetAbove<MouthController>() is { } mouth
        && mouth.CanTaste(hand.Held.WorldItem)
        && player.Posture.CanReach(player.Shoulder(hand), hit.Point)
            ? player.Origin.ToLocalPoint(mouth.Position) - (rotation * hand.MiddleOfHeld) : null;

    /// <summary>The thing's middle comes under the pointer, and not the hand.</summary>
    private Vector3 OntoSurface(DesktopHand hand, in RayHit hit, Quaternion rotation)
    {
        var (surface, normal) = PlaceOn(hit);
        var over = Over(hand, surface, normal);
        if (normal.y <= MostlyUp) return over;

        // What is put down has room just there.
        var toMiddle = MathUtils.SetY(rotation * hand.MiddleOfHeld, 0f);
        return over - (player.PuttingDown.Goal is null ? Vector3.ClampLength(toMiddle, MostOffPointer) : toMiddle);
    }

    /// <summary>What goes under a press or a low shelf gets there from before it, and not through its top.</summary>
    public Vector3 UnderRoof(DesktopHand hand, Vector3 place) =>
        hand.Position.y - place.y < Arrived || !player.FindSurface(place + (hand.Rotation * hand.MiddleOfHeld), Vector3.Up, out _, HighestRoof) ? place : FromBefore(hand, place);

    /// <summary>The lower the hand already is, the nearer to the place.</summary>
    public Vector3 FromBefore(DesktopHand hand, Vector3 place) =>
        place - (player.Heading * Vector3.Forward * Math.Clamp((hand.Position.y - place.y) * BeforePerMetre, 0f, BeforeRoof));

    private static Vector3 Over(DesktopHand hand, Vector3 surface, Vector3 normal) => surface + (normal * (hand.ExtentBelow(normal) + ItemOverSurface));

    /// <summary>A held thing goes over small loose things, not before their sides. But before what hangs it stays on this side, also at its round upper end.</summary>
    public (Vector3 point, Vector3 normal) PlaceOn(in RayHit hit)
    {
        if (hit.Body is not { IsKinematic: false }) return (hit.Point, hit.Normal);
        if (Hangs(hit.Body)) return (hit.Point, MathUtils.SetY(player.Eyes - hit.Point, 0f).Normalized);

        float rise = hit.Collider.Bounds.Max.y - player.Origin.ToWorldPoint(hit.Point).y;
        return rise < SmallItem ? (hit.Point + (Vector3.Up * rise), Vector3.Up) : (hit.Point, hit.Normal);
    }
}
