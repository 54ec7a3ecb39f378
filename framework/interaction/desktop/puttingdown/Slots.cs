using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>A held thing goes right to the place that is made for it: a hook, a frame, a slot.</summary>
internal sealed class Slots(DesktopPlayer player)
{
    private const float NearPointer = 0.045f, NearOnSameThing = 0.12f, HeadOfHost = 0.4f; // metres from the line of sight
    private const float BesideMouth = 3f, WidestMouth = 0.3f; // of one that is out of reach: half its size, and metres
    private const float AsNear = 0.08f; // of the farthest from the line of sight
    private const float FarthestBack = 3f; // metres from the eyes
    private const float AlongFront = 0.3f, SlotBehindHit = 0.12f, Hidden = 0.05f;
    private const float BeforeSlot = 0.01f, FarthestBeforeSlot = 0.12f;
    private const float MostInWall = 0.03f; // of the middle of what is held
    private const float AnyTurn = 180f, KnockedAskew = 15f; // degrees; the latter by what is around the slot
    private const float NarrowPile = 0.08f, HighestStand = 0.16f, FootFirst = 0.01f;

    private static readonly int AttachPoints = LayerSettings.Mask("AttachPoint");

    private readonly Collider[] placesNear = new Collider[256]; // a table of sand has many

    private (WorldItem Held, AttachPoint Slot) shown;
    private AttachPoint turnedFor;

    /// <summary>The slot to which the held thing is on its way.</summary>
    public AttachPoint Receiver { get; private set; }

    /// <summary>The hand comes to it from before that, as into a stove.</summary>
    public bool IsUnderRoof { get; private set; }

    public void Begin() => Receiver = null;

    /// <summary>Once the hand opens, it hangs there.</summary>
    public bool WouldTake(GrabbableItem held) => held.WorldItem.GetPropertyItem<AttachItem>() is { BestParentCandidate: { } best } && best.ParentPoint == Receiver;

    /// <summary>What the pointing hand holds fits onto what the other one does: it is on its way to no other slot.</summary>
    public bool CanHangOn(GrabbableItem other) =>
        player.Hand.Held is PickupableItem held
        && held.TryGet(out AttachItem item)
        && other.TryGet(out AttachItem holder)
        && (Receiver == null || Receiver.AttachItem == holder)
        && holder.AttachPoints.Exists(p => !HasRoomAround(p) && Takes(p, item));

    /// <summary>Where the hand brings it into the place that is meant; null where none takes it.</summary>
    public Vector3? Find(DesktopHand hand, in Aim aim, Quaternion rotation)
    {
        Receiver = null;
        if (aim.Touches) ShowTo(hand.Held.WorldItem, aim.Hit);
        if (hand.Held.WorldItem.GetPropertyItem<AttachItem>() is not { } item) return null;

        Receiver = aim.Touches ? FindMeant(aim.Hit, item) : FindBefore(aim, item);
        if (Receiver == null) Receiver = FindAlong(hand, aim, item);
        return Receiver == null ? null : BeforeThenIn(hand, Receiver, item, rotation);
    }

    /// <summary>Over an empty tray, a thing comes near enough to learn how it would hang there. What lies on it keeps the hand
    /// off, though the next one is to push it away; and who points at the edge of an iron is led beside its plate.</summary>
    private void ShowTo(WorldItem held, in RayHit hit)
    {
        var slot = hit.Collider.GetAbove<AttachItem>() is { HasParent: true, ParentPoint: var taken } ? taken : hit.Collider.GetAbove<MeansSlot>()?.Slots.FirstOrDefault();
        if (slot == null || (held, slot) == shown || !slot.IsFreeToBeParent || HasRoomAround(slot)) return;

        shown = (held, slot);
        AdmitTo(slot, held);
    }

    private static void AdmitTo(AttachPoint slot, WorldItem held)
    {
        foreach (var assimilator in slot.AttachItem.AllBelow<ItemAssimilator>())
            if (assimilator.RelationsToAdd.Exists(r => slot.HasAllowedRelation(r, AttachRelationRole.Parent))) assimilator.Admit(held);
    }

    /// <summary>The slot that the thing under the pointer says is meant; also past what hangs there already, as a snowman's nose.</summary>
    public AttachPoint FindMeant(in RayHit hit, AttachItem item)
    {
        if (hit.Collider.GetAbove<MeansSlot>() is not { } sign) return null;

        bool onlyLiesThere = IsLoose(hit.Body) && hit.Body != sign.GetAbove<Body>();
        return onlyLiesThere ? null : FindNearest(sign.Slots, hit, item, float.PositiveInfinity);
    }

    /// <summary>The nearest slot of the thing that has this front.</summary>
    public AttachPoint FindInFront(in RayHit front, AttachItem item) =>
        front.Collider.GetAbove<AttachItem>() is { } owner ? FindNearest(owner.AttachPoints, front, item, AlongFront) : null;

    /// <summary>What only looks for room there would hang, as on the plate of a machine that takes whatever comes near.</summary>
    public bool WouldCatch(in RayHit ground, PhysicsItem held)
    {
        if (ground.Collider.GetAbove<AttachItem>() is not { } owner || held.Get<AttachItem>() is not { } item) return false;

        foreach (var slot in owner.AttachPoints)
            if (!HasRoomAround(slot)) AdmitTo(slot, held.WorldItem);
        return FindInFront(ground, item) is not null;
    }

    /// <summary>Whoever points deep into a fireplace means its grate, though the wall behind that is too far away to matter.</summary>
    private AttachPoint FindBefore(in Aim aim, AttachItem item) =>
        player.FindSurface(aim.Eye, aim.Way, out var back, FarthestBack)
        && FindMeant(back, item) is { } slot
        && Vector3.Distance(aim.Eye, player.Origin.ToLocalPoint(slot.Transform.Position)) < FarthestSight
            ? slot : null;

    private AttachPoint FindNearest(List<AttachPoint> slots, in RayHit hit, AttachItem item, float farthest)
    {
        var place = player.Origin.ToWorldPoint(hit.Point);
        AttachPoint nearest = null;
        foreach (var slot in slots)
        {
            float distance = Vector3.Distance(slot.Transform.Position, place);
            if (distance >= farthest || !Takes(slot, item) || HasRoomAround(slot)) continue;

            (nearest, farthest) = (slot, distance);
        }
        return nearest;
    }

    /// <summary>The nearest along the line of sight. Whoever points at a drive means its slot, also past its edge into the distance.</summary>
    private AttachPoint FindAlong(DesktopHand hand, in Aim aim, AttachItem item)
    {
        var (eye, way, touches, hit) = aim;
        var (from, along) = (player.Origin.ToWorldPoint(eye), player.Origin.ToWorldDirection(way));
        var owner = touches ? hit.Collider.GetAbove<AttachItem>() : null;
        var only = player.PuttingDown.OnlySlot;
        var host = hit.Collider?.GetAbove<HandGestureListener>()?.Transform;
        bool isAtDistance = !touches || !player.Posture.CanReach(player.Shoulder(hand), hit.Point);
        float distance = touches || host is not null ? Vector3.Distance(eye, hit.Point) : Reach + MostKneeling;
        float around = host is not null ? HeadOfHost : isAtDistance ? WidestMouth : NearOnSameThing;
        int count = Physics.OverlapCapsule(from + (along * NearestHold), from + (along * (distance + SlotBehindHit)), around, placesNear, AttachPoints, triggers: true);

        float height = MathF.Min(hand.Held.PhysicsItem.LocalBounds.Size.Largest, HighestStand);
        var end = player.Origin.ToWorldPoint(hit.Point);
        AttachPoint found = null;
        float nearest = float.PositiveInfinity, before = float.PositiveInfinity;
        for (int i = 0; i < count; i++)
        {
            if (!placesNear[i].TryGet(out AttachPoint slot) || slot.AttachItem == item) continue;
            if (only is not null && slot != only) continue;
            if (player.Wearing.IsOnHead(slot) || HasRoomAround(slot) || !slot.IsFreeToBeParent) continue;

            var toSlot = slot.Transform.Position - from;
            var foot = Vector3.ProjectOnPlane(toSlot, along);
            float aside = foot.Length;
            // over a long nose one sees past the head
            if (slot.AttachItem == owner) aside = MathF.Min(aside, Vector3.Distance(slot.Transform.Position, end));
            // Whoever points at where a ticket is going to stand means the slot below.
            if (slot.Transform.Forward.y > MostlyUp)
                aside = MathF.Min(aside, FromStand(foot, Vector3.ProjectOnPlane(slot.Transform.Forward * height, along)) + FootFirst);
            aside /= WidthOf(slot, placesNear[i]);
            if (aside >= 1f) continue;

            // Whoever points at the top of a tower doesn't mean the place behind it, nor the back of a board.
            if (Vector3.Dot(toSlot, along) > distance + Hidden || Vector3.Dot(slot.Transform.Forward, along) > MostlyUp) aside += 1f;
            // Of two as near, one means what is to stand where the pointer ends, and else the first on its way, as a gap in a wall.
            float on = touches && Vector3.Distance(slot.Transform.Position, end) < NearPointer ? 0f : Vector3.Dot(toSlot, along);
            bool isMeant = MathF.Abs(aside - nearest) < AsNear ? on < before : aside < nearest;
            if (isMeant && FindPointFor(slot, item) is not null) (nearest, before, found) = (aside, on, slot);
        }
        return found is not null && Accepts(found, FindPointFor(found, item)) ? found : null;

        float WidthOf(AttachPoint slot, Collider trigger) =>
            host is not null && slot.Transform.IsBelow(host) ? HeadOfHost
            : owner != null && (slot.AttachItem == owner || slot.AttachItem == owner.ParentItem) ? NearOnSameThing // what hangs there already shows it, too
            : isAtDistance ? Math.Clamp(trigger.Bounds.extents.x * BesideMouth, NearOnSameThing, WidestMouth)
            : NearPointer;
    }

    /// <summary>The top slice of a pile takes none of its kind: that belongs onto the pile. Of two held things, it shows once one is let go which hangs on the other.</summary>
    private static bool Accepts(AttachPoint slot, AttachPoint point) => slot.AttachItem is { IsGrabbed: true } || slot.ParentModifier.Alive?.CanAcceptChild(point) != false;

    /// <summary>How far the line of sight passes by what is going to stand there; both as seen along it.</summary>
    private static float FromStand(Vector3 foot, Vector3 stand) =>
        (foot + (stand * Math.Clamp(-Vector3.Dot(foot, stand) / MathF.Max(stand.LengthSquared, 0.0001f), 0f, 1f))).Length;

    /// <summary>What the next one pushes out shows its slot as well as the drive does.</summary>
    public static bool IsIn(AttachPoint slot, AttachItem item) =>
        slot != null
        && item != null
        && item.HasParent
        && item.ParentPoint == slot;

    /// <summary>What goes into a thing's front doesn't get there through its top, however its slot lies in there.</summary>
    private Vector3 BeforeThenIn(DesktopHand hand, AttachPoint slot, AttachItem item, Quaternion rotation)
    {
        var outwards = player.Origin.ToLocalDirection(slot.Transform.Forward);
        var point = FindPointFor(slot, item);
        var spot = hand.Interaction.FindInGrip(item.Transform.ToLocalPoint(point.Transform.Position));
        var place = FindUnpushed(hand, slot, slot.Transform.Position + (slot.Transform.Forward * BeforeSlot)) - (rotation * spot);
        float lid = player.Origin.ToLocalPoint(slot.Transform.Position).y + point.Thickness; // as a coffee maker's
        var (middle, width) = (place + (rotation * hand.MiddleOfHeld), HalfWidth(hand.Held.PhysicsItem));
        IsUnderRoof = outwards.y > MostlyUp && IsRoofOver(middle);
        if (outwards.y > MostlyUp)
            foreach (var way in Hollows.ToWalls) IsUnderRoof = IsUnderRoof || IsRoofOver(middle + (way * width));
        if (IsUnderRoof) outwards = MathUtils.SetY(player.Eyes - place, 0f).Normalized;
        float aside = Vector3.ProjectOnPlane(hand.Position - place, outwards).Length;
        return place + (outwards * (IsUnderRoof ? MathF.Min(aside * BeforePerMetre, BeforeRoof) : MathF.Min(aside, FarthestBeforeSlot)));

        bool IsRoofOver(Vector3 part) => player.FindSurface(part, Vector3.Up, out var roof, HighestRoof) && !IsThing(roof) && roof.Point.y > lid;
    }

    /// <summary>What the other hand holds gives way, as a cone under the snow that comes into it: its slot is where that hand wants it.
    /// Whoever followed it would push it on and on.</summary>
    private Vector3 FindUnpushed(DesktopHand hand, AttachPoint slot, Vector3 place)
    {
        foreach (var other in player.Hands)
            if (other != hand && other.Held is PickupableItem held && slot.Transform.IsBelow(held.Transform))
                return other.Position + (other.Rotation * other.Interaction.FindInGrip(held.Transform.ToLocalPoint(place)));
        return player.Origin.ToLocalPoint(place);
    }

    /// <summary>What is out of the hand's reach, as a stand on the floor, takes the thing all the same.</summary>
    public static void Hang(AttachItem item, AttachPoint slot)
    {
        if (FindPointBack(slot, item) is not { } point) return;

        point.ForceAttachTo(slot, playEffects: true, mute: false);
        if (slot.IsStock(item)) slot.DropSurplus();
    }

    /// <summary>Whether what was taken there would hang there again.</summary>
    public static bool TakesBack(AttachPoint slot, AttachItem item) => FindPointBack(slot, item) is not null;

    private static AttachPoint FindPointBack(AttachPoint slot, AttachItem item) =>
        slot.IsFreeToBeParent && FindPointFor(slot, item, isBack: true) is { } point && slot.ParentModifier.Alive?.CanAcceptChild(point) != false ? point : null;

    /// <summary>It may hang there already, or have been caught over its neighbours.</summary>
    public static void HangAt(AttachItem item, AttachPoint bed, Vector3 place)
    {
        if (!item.HasParent && FindPointFor(bed, item) is { } point) point.ForceAttachTo(bed, playEffects: true, mute: false);
        if (item.HasParent && item.ParentPoint == bed) item.ParentAttachment.MoveTo(place);
    }

    /// <summary>Which way the end looks that goes into the slot, as seen from the hand; and which way it is to look there.</summary>
    public (Vector3 End, Vector3 Way)? FindWayIn(DesktopHand hand, AttachPoint slot) =>
        hand.Held.WorldItem.GetPropertyItem<AttachItem>() is { } item && FindPointFor(slot, item) is { } point
            ? (hand.Interaction.TurnInGrip * (item.Transform.Rotation.Inverse * point.Transform.Forward), -player.Origin.ToLocalDirection(slot.Transform.Forward)) : null;

    /// <summary>What is held the wrong way round, as a key with its bow towards the hole, would be stopped before its slot, or wouldn't fit: the hand turns it.</summary>
    public Quaternion TurnToFit(DesktopHand hand, Quaternion rotation)
    {
        // What the pointer only crosses isn't meant.
        bool isMeant = player.PuttingDown.Goal is not null || Receiver == turnedFor || player.View.Speed.Length < MovedOnPurpose;
        turnedFor = isMeant && !player.AtFace.Key.IsDown ? Receiver : null;
        if (turnedFor == null || hand.Held.WorldItem.GetPropertyItem<AttachItem>() is not { } item || FindPointFor(turnedFor, item) is not { } point) return rotation;

        Vector3 way = -player.Origin.ToLocalDirection(turnedFor.Transform.Forward), up = player.Origin.ToLocalDirection(turnedFor.Transform.Up);
        var pointInHand = hand.Interaction.TurnInGrip * item.Transform.Rotation.Inverse * point.Transform.Rotation;
        var end = rotation * pointInHand * Vector3.Forward;
        var toMiddle = rotation * (hand.MiddleOfHeld - hand.Interaction.FindInGrip(item.Transform.ToLocalPoint(point.Transform.Position)));
        bool isStopped = Vector3.Dot(toMiddle, way) > MostInWall && Vector3.Dot(toMiddle, end) < -MostInWall;
        float mostAskew = point.GetValidRelationToParent(turnedFor).RequiredAttachAnglePrecision;
        if (mostAskew < AnyTurn) mostAskew -= KnockedAskew;
        if (!isStopped && Fits(rotation)) return rotation;

        // Where that is enough, only about the vertical: a mug stays upright.
        bool isLevel = MathF.Abs(end.y) < MostlyUp && MathF.Abs(way.y) < MostlyUp;
        var turned = (isLevel ? Quaternion.AngleAxis(Vector3.SignedAngle(MathUtils.SetY(end, 0f), MathUtils.SetY(way, 0f), Vector3.Up), Vector3.Up) : Quaternion.FromTo(end, way)) * rotation;
        return Fits(turned) ? turned : Quaternion.LookRotation(way, up) * pointInHand.Inverse; // as it is going to hang there

        bool Fits(Quaternion turn) =>
            Vector3.Angle(turn * pointInHand * Vector3.Forward, way) <= mostAskew && Vector3.Angle(turn * pointInHand * Vector3.Up, up) <= mostAskew;
    }

    /// <summary>On a pile or a tray, things lie wherever they are put. What misses an ice cream cone falls.</summary>
    private static bool HasRoomAround(AttachPoint slot) => slot.ParentModifier is AttachPointSurfaceModifier or AttachPointRoundSurfaceModifier
        || (slot.ParentModifier is AttachPointStackModifier { IsTower: false } && slot.Transform.Forward.y > MostlyUp && !IsNarrow(slot.AttachItem));

    private static bool IsNarrow(AttachItem pile) => pile.Get<PhysicsItem>() is { } body && body.LocalBoundsNoChildren.Size.x < NarrowPile;

    public static bool Takes(AttachPoint slot, AttachItem item) => slot.IsFreeToBeParent && FindPointFor(slot, item) is not null;

    /// <summary>The thing's own point by which it would hang there.</summary>
    /// <param name="isBack">It was taken there.</param>
    public static AttachPoint FindPointFor(AttachPoint slot, AttachItem item, bool isBack = false)
    {
        bool liesAgain = isBack && LiesOnPile(slot, item);
        foreach (var point in item.AttachPoints)
            if (point.IsFreeToBeChild && point.GetValidRelationToParent(slot) is { } relation && (liesAgain || !relation.ProgrammaticAttachOnly)) return point;
        return null;
    }

    /// <summary>What lies where more of it grows can lie there again, as an egg in its cup; but no apple hangs on its tree again.</summary>
    public static bool LiesOnPile(AttachPoint slot, AttachItem item) => slot.MinChildCount > 0 && slot.IsStock(item) && slot.Transform.Forward.y > MostlyUp;

    /// <summary>Soil takes a plant anywhere, but not on top of another: right under the pointer, or in the nearest room beside that.</summary>
    public (AttachPoint Bed, Vector3 Place)? FindRoom(in Aim aim, PhysicsItem held)
    {
        if (!aim.Touches || held.Get<AttachItem>() is not { } item || aim.Hit.Collider.GetAbove<AttachItem>() is not { } below) return null;

        while (below.HasParent) below = below.ParentItem;
        foreach (var slot in below.AttachPoints)
            if (slot.ParentModifier is AttachPointSurfaceModifier bed && Takes(slot, item))
                return bed.FindRoom(item, player.Origin.ToWorldPoint(aim.Hit.Point)) is { } place ? (slot, place) : null;
        return null;
    }

    /// <summary>The pile of its kind that the pointer is on, or on whose tray.</summary>
    public static AttachPoint FindPile(in RayHit hit, AttachItem item)
    {
        if (hit.Collider.GetAbove<AttachItem>() is not { } below) return null;

        var pile = below.HasParent ? below.ParentPoint : below.AttachPoints.Find(p => LiesOnPile(p, item));
        return pile != null && pile.ParentModifier is AttachPointStackModifier && LiesOnPile(pile, item) && FindPointFor(pile, item, isBack: true) is not null ? pile : null;
    }
}
