using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>Whoever lets go is faster than the hand: it opens once it is where the thing should go. Where that is, the rules of <see cref="PlaceFinder"/> say.</summary>
internal sealed class PuttingDown(DesktopPlayer player)
{
    private const float MostSecondsIntoSlot = 1.8f; // as far as from one side of the player to the other
    private const float LongestStandstill = 0.5f, SecondsToComeToRest = 1f;
    private const float BeforeFeet = 0.3f; // metres

    private readonly Collider[] around = new Collider[32];

    private float letGoAt;
    private Quaternion sightThen; // of whoever let go
    private (Vector3 Place, float Time) lastMove; // of the thing, since then
    private Vector3 spot; // of the goal, as seen from what the thing goes onto
    private PhysicsItem neighbour; // beside which the thing is to stand
    private bool isComingToRest, isOverRest, hasNoWay; // the thing, to where it lay before
    private (Vector3 Place, Quaternion Turn)? landing; // in the world, for what was caught on its way

    /// <summary>Where the thing goes of which the player has let go.</summary>
    public Aim? Goal
    {
        get;
        private set
        {
            field = value;
            if (value is { Touches: true, Hit: var hit }) spot = player.Origin.ToWorldPoint(hit.Point) - hit.Transform.Position;
        }
    }

    /// <summary>The hand has yet to get there, or to find out where that is.</summary>
    public bool IsOnItsWay { get; private set; }

    /// <summary>The thing is on its way to a place of its own, or to where it lay.</summary>
    public bool IsUnderWay => isComingToRest || player.Placing.IsUnderWay;

    /// <summary>The player has let go, and the button isn't down again yet.</summary>
    public bool HasLetGo { get; private set; }

    /// <summary>It hangs as it is, and needs no foot to stand there.</summary>
    public bool IsForBed => Goal is not null && Places.Bed is not null;

    /// <summary>The thing has only to come down, between its neighbours.</summary>
    public bool IsOverPlace { get; set; }

    /// <summary>It comes to stand beside a glass, and not in it.</summary>
    public bool IsBesideGlass => Goal is not null && neighbour;

    /// <summary>The thing goes to where it was taken, however far the player had to bend for it.</summary>
    public bool GoesBack =>
        Goal is { Hit: var there }
        && Taken.Place is var (ground, _, _)
        && Vector3.Distance(there.Point, ground.Point) < Arrived;

    /// <summary>The thing goes back into a slot, and into no other that is on its way.</summary>
    public AttachPoint OnlySlot => Goal is null ? null : Places.SlotBack;

    private DesktopHand Hand => player.Hand;
    private PlaceFinder Places => player.Places;
    private AttachPoint Receiver => player.Slots.Receiver;
    private RoomFinder Room => player.Room;
    private Taken Taken => player.Taken;

    /// <summary>Where the hand is led: to where the pointer is, or to where the thing goes.</summary>
    public Aim Lead(in Aim aim)
    {
        if (player.Controls.grab.WentDown) player.GoingOn.Click(aim);
        if (player.Controls.grab.WentDown && Hand.Held == null) Places.Decided = null; // what the hand now misses wasn't put down
        if (player.Controls.grab.WentUp) sightThen = player.HeadRotation;
        if (player.Controls.grab.WentUp && Hand.Held != null && !player.Hanging.IsTaken) Places.Decided = "";
        bool isSlotTaken = Hand.Held != null && Receiver is { IsFreeToBeParent: false }; // since the last frame, as in a rack that fills up by itself
        if (isSlotTaken) player.Slots.Begin();
        bool goesOn = player.GoingOn.Next != null, holdsOn = player.Controls.grab.IsDown && !goesOn;
        bool stays = Receiver == null && Hand.Held is { StaysInHand: true }; // the next click is for that, and needs an open hand
        bool letsGo = player.Controls.grab.WentUp && !goesOn && !stays && !player.Throwing.IsThrowing && !player.Hanging.IsTaken;
        if (letsGo) Hand.Held.Alive?.Get<IFoldsUp>()?.Fold(); // it needs no more room than that
        Places.StepsCloser = letsGo ? IsTableStepAway(aim) : Places.StepsCloser && IsOnItsWay;
        if (letsGo && Places.Find(aim) is { } place) SetOff(place, null);
        else if (letsGo && player.Pouring.Glass) SetOff(null, player.Pouring.Glass);
        else if (holdsOn || stays || Hand.Held == null)
        {
            (IsOnItsWay, Goal) = (false, null);
            Room.LayStraight();
        }
        else if (isSlotTaken && Goal is { } full && (Places.SlotBack is { } own && Places.GoingBack.FindsRoomIn(own) ? full : Places.Find(SeeAgain(full))) is { } elsewhere) SetOff(elsewhere, null);
        else if (((HasArrived || IsStuck || (hasNoWay && FindLanding() is not null)) && Places.MeantSlot is not { IsRefilling: true }) || Time.RealNow > letGoAt + MostSeconds) Open(aim);

        // A jug leaves its glass once it stands upright.
        if (IsOnItsWay && Goal is null && !player.Pouring.IsLeaning)
        {
            SetOff(Places.BesideGlass(aim, neighbour), neighbour);
            (IsOnItsWay, Places.Decided) = (Goal is not null, nameof(PlaceFinder.NearPointer));
        }
        if (Goal is { Touches: true } onto) Goal = Follow(onto);
        player.Placing.SetOff();
        (isComingToRest, hasNoWay, IsOverPlace, player.Pouring.Glass) = (false, false, false, null);
        HasLetGo = !holdsOn && (HasLetGo || IsOnItsWay);
        if (IsOnItsWay) Hand.Held.Alive?.Get<BreakableItem>()?.Protect(); // nobody strikes it against what is on the way
        if (Goal is { } goal && Receiver != null) Goal = OntoHost(goal);
        return Goal ?? aim;
    }

    public void CallOff() => (IsOnItsWay, Goal) = (false, null);

    /// <summary>Whoever travels on before the hand is there has left the thing where they let go of it, and doesn't take it along.</summary>
    public void Finish()
    {
        if (!IsOnItsWay || Hand.Held is not PickupableItem { PhysicsItem: { } held } thing) return;

        var pose = FindPose(Goal ?? Places.BesideGlass(player.Pointing.See(), neighbour), held);
        Hand.Interaction.TryRelease(applyReleaseForces: false, forced: true);
        var item = thing.WorldItem.GetPropertyItem<AttachItem>();
        if (IsForBed && Places.Bed is var (soil, room)) Slots.HangAt(item, soil, room);
        else if (item is { HasParent: false } && Receiver != null) Slots.Hang(item, Receiver);
        if (item is not { HasParent: true } && pose is var (place, turn)) Lay(thing, place, turn);
        CallOff();
    }

    /// <summary>What was brought back lies to a hair as it lay, also if it was caught below the edge, or on the stand over which a hat goes: a few millimetres decide whether it falls.</summary>
    public void Settle(GrabbableItem thing)
    {
        var caught = landing;
        landing = null;
        if (thing.Alive is not PickupableItem { IsCurrInHand: false, Rigidbody: { } body }) return;

        var item = thing.WorldItem.GetPropertyItem<AttachItem>();
        // The hand may not get quite there, or the thing was caught on its way, as a glass on the tap below which it goes.
        if (Places.Bed is var (soil, room)) Slots.HangAt(item, soil, room);
        else if (Places.MeantSlot is { } slot && item is { HasParent: false }) Slots.Hang(item, slot);
        else if (item is { HasParent: true, ParentPoint: var taker } && taker.IsStock(item)) taker.DropSurplus();
        if (item is { HasParent: true }) return; // a slot has it already

        if (Places.Decided is not (null or "")) Spare(thing.PhysicsItem);
        if (Places.LaidInSight is var (position, turned)) Lay(thing, position, turned);
        else if (caught is var (end, standing)) Lay(thing, end, standing);
        else if (Places.Decided == nameof(PlaceFinder.Back) && Taken.Rest is var (lain, turn, _) && !player.Load.IsOn(thing))
        {
            var (place, rotation) = (player.Origin.ToWorldPoint(lain), player.Origin.Rotation * turn);
            if (Vector3.Distance(body.Position, place) <= SmallItem && Quaternion.Angle(body.Rotation, rotation) <= AsGoodAsTurned) Lay(thing, place, rotation);
        }
        if (Places.Decided is not (null or "")) ShowWhereItWent(thing.PhysicsItem);
    }

    /// <summary>With a nod, and not down to one's feet. Who has it back where it was knows that place, and so does who saw it and looks elsewhere by now.</summary>
    private void ShowWhereItWent(PhysicsItem thing)
    {
        var there = player.MiddleOf(thing);
        bool isBack = Taken.Place is var (_, item, _) && Vector3.Distance(player.Origin.ToLocalPoint(thing.Transform.Position), item) < SmallItem;
        if (isBack || Room.IsInPicture(there, sightThen) || Room.IsInPicture(there)) return;

        var shown = there + (player.Heading * (Vector3.Forward * BeforeFeet)); // else the view would turn about for what lies between them
        DesktopPlayer.Show(player.Origin.ToWorldPoint(shown with { y = MathF.Max(there.y, LapHeight) }), thing.Middle);
    }

    /// <summary>It still falls into its bowl. Nobody has dropped it: neither it nor the egg in there breaks.</summary>
    private void Spare(PhysicsItem item)
    {
        int count = Physics.OverlapSphere(item.Middle, SmallItem, around, Touchable);
        foreach (var part in around.AsSpan(0, count)) part.Body.Alive?.Get<BreakableItem>()?.Protect(SecondsToComeToRest);
    }

    /// <summary>With all that lies on it.</summary>
    public static void Lay(GrabbableItem thing, Vector3 place, Quaternion rotation)
    {
        var (from, by) = (thing.Rigidbody.Position, rotation * thing.Rigidbody.Rotation.Inverse);
        foreach (var part in (PhysicsItem[])[thing.PhysicsItem, .. thing.PhysicsItem.FindLoad()])
        {
            var own = part.PrimaryRigidbody;
            own.SetPose(place + (by * (own.Position - from)), by * own.Rotation);
            own.Halt();
            part.WorldItem.GetPropertyItem<FluidContainerController>()?.CalmDown();
        }
    }

    /// <summary>How the thing will lie there, in the world.</summary>
    private (Vector3 Place, Quaternion Turn)? FindPose(in Aim? goal, PhysicsItem held) =>
        goal is { } there && (Taken.LeadsToRest(there) || GoesBack) && Taken.Rest is var (lain, turned, _) ? (player.Origin.ToWorldPoint(lain), player.Origin.Rotation * turned)
        : goal is { Touches: true, Hit: var hit } ? PoseOn(hit, held)
        : null;

    /// <summary>As the hand would leave the thing there: right over a hollow, else on or against what the pointer was on.</summary>
    public (Vector3, Quaternion) PoseOn(in RayHit hit, PhysicsItem held)
    {
        var turn = Room.Turn;
        var (point, normal) = player.Placing.PlaceOn(hit);
        if (player.Hollows.Find(hit, held, out var opening))
        {
            var inGrip = Hand.Interaction.TurnInGrip;
            (point, normal, turn) = (opening, Vector3.Up, player.Hollows.UprightInto(Hand, opening, hit.Body, turn * inGrip.Inverse) * inGrip);
        }
        var size = SizeOf(held, turn);
        float thickness = (size.x * MathF.Abs(normal.x)) + (size.y * MathF.Abs(normal.y)) + (size.z * MathF.Abs(normal.z));
        var middle = point + (normal * (thickness + RoomFinder.LowestRim));
        return (player.Origin.ToWorldPoint(middle - (turn * held.LocalBounds.center)), player.Origin.Rotation * turn);
    }

    /// <summary>Brings the thing back to how it lay. False where it goes elsewhere.</summary>
    public bool LeadToRest(DesktopHand hand, float seconds)
    {
        if (player.AtFace.Key.IsDown || hand.IsSelfie || Goal is not { } there) return false;
        if (!Taken.LeadsToRest(there) || Taken.Rest is not var (item, turn, _)) return false;

        var (place, rotation) = hand.PoseToBring(item, turn);
        float toTurn = Quaternion.Angle(hand.Rotation, rotation);
        isComingToRest = Vector3.Distance(hand.Position, place) > Landed || toTurn > Upright;
        var position = player.Placing.UnderRoof(hand, place);
        bool isUnderRoof = position != place, isLoaded = player.Load.IsOn(hand.Held);
        if (!isUnderRoof && Room.IsBelowEdge(item, turn, hand.Held.PhysicsItem)) position = player.Placing.FromBefore(hand, place);
        float aside = MathUtils.SetY(hand.Position - position, 0f).Length;
        IsOverPlace = aside < RightBefore;
        isOverRest |= aside < Arrived;
        float rise = isOverRest ? 0f : player.Obstacles.RiseOnTheWay(hand, position, position.y);
        hasNoWay = isUnderRoof && rise > 0f; // past what stands before it
        if (!isUnderRoof) position.y += rise;
        position.y += MathF.Max(LiftToTurn(toTurn), IsOverPlace ? 0f : Clearance); // or it would be caught below the edge
        // It turns right over the ledge on which it lay, once it is high enough, and neither against that nor against what stands around.
        bool turns = IsOverPlace && (isUnderRoof || toTurn < AsGoodAsTurned || hand.Position.y > position.y - Clearance);
        hand.Follow(hand.PastThings(position), turns ? rotation : hand.Rotation, seconds, isLoaded ? LoadedHand : LandingHand, isLoaded);
        return true;
    }

    private bool HasArrived => Goal is not null && !IsUnderWay;
    private float MostSeconds => Places.LaidInSight is not null ? 0f : Receiver != null || Places.StepsCloser || (Goal is { } goal && Taken.LeadsToRest(goal)) ? MostSecondsIntoSlot : MostSecondsOnTheWay;

    /// <summary>With what is there by now.</summary>
    private Aim SeeAgain(in Aim aim) => new(aim.Eye, aim.Way, player.FindSurface(aim.Eye, aim.Way, out var hit), hit);

    /// <summary>It comes no farther, and would hang there in the air.</summary>
    private bool IsStuck
    {
        get
        {
            var place = Hand.Held.Transform.Position;
            if (Vector3.Distance(place, lastMove.Place) > Landed || lastMove.Time < letGoAt) lastMove = (place, Time.RealNow);
            return Time.RealNow > lastMove.Time + LongestStandstill;
        }
    }

    private void SetOff(Aim? goal, PhysicsItem beside) => (IsOnItsWay, letGoAt, Goal, neighbour, landing, isOverRest) = (true, Time.RealNow, goal, beside, null, false);

    /// <summary>The hand lets go, unless the thing was caught on its way and would fall; also if it is caught once more on its way back.
    /// What a slot would have taken hangs there then, as the lid of a shaker that stands under a tap.</summary>
    private void Open(in Aim aim)
    {
        landing = FindLanding();
        bool wouldFall = landing is null && Places.LaidInSight is null && Places.Decided != nameof(PlaceFinder.BackFromCrowd) && Places.MeantSlot is null && player.Placing.IsShort && !GoesBack && WouldFall;
        if (wouldFall && Places.BackAgain(aim) is { } back) (Goal, letGoAt, Places.Decided) = (back, Time.RealNow, nameof(PlaceFinder.BackFromCrowd));
        else IsOnItsWay = false;
        if (Hand.KeepsHold || IsTethered(Hand.Held)) Goal = null; // else it opens there, and not a moment later on its way back to the pointer
    }

    /// <summary>Where the thing is laid that was caught on its way, as by a hat on its stand: below that it has room, but the hand doesn't get there.</summary>
    private (Vector3, Quaternion)? FindLanding()
    {
        if (Receiver != null || Places.MeantSlot is not null || Places.LaidInSight is not null || IsTethered(Hand.Held) || player.Load.IsOn(Hand.Held)) return null;
        if (Hand.Held is not PickupableItem { PhysicsItem: { } held } || Goal is not { } goal || FindPose(goal, held) is not var (place, turn)) return null;
        if (Taken.LeadsToRest(goal) || (GoesBack && Taken.Rest is not null)) return Taken.IsRestTaken(held) ? null : (place, turn);

        var middle = place + (turn * held.LocalBounds.center);
        if (goal.Hit.Normal.y < MostlyUp || player.Hollows.Find(goal.Hit, held, out _) || player.Placing.IntoMouth(Hand, goal.Hit, Quaternion.Identity) is not null) return null;
        if (Vector3.Distance(middle, held.Middle) < Arrived) return null;

        var seen = player.Origin.ToLocalPoint(middle) - player.Eyes;
        bool isBehindBoard = player.FindSurface(player.Eyes, seen.Normalized, out var before, seen.Length) && !IsThing(before);
        int count = Physics.OverlapBox(middle, held.LocalBounds.extents * Slim, turn, around, Touchable);
        return !isBehindBoard && Array.TrueForAll(around[..count], c => c == goal.Hit.Collider || player.IsHeld(c)) ? (place, turn) : null;
    }

    /// <summary>What was caught on its way to the table, or on a neighbour there, once the hand opens.</summary>
    private bool WouldFall
    {
        get
        {
            if (Hand.Held is not PickupableItem { PhysicsItem: { } held }) return false;

            bool hasGround = player.FindSurface(player.MiddleOf(held), Vector3.Down, out var below, Room.SizeThere(held).y + HighestStep);
            return !(hasGround && below.Normal.y > MostlyUp && !IsLoose(below.Body));
        }
    }

    /// <summary>Who lets go with the pointer on a table, a tray or a bucket that is a step too far takes that step, as for a thing there.</summary>
    private bool IsTableStepAway(in Aim aim) =>
        Hand.Held is PickupableItem { PhysicsItem: { } held }
        && Receiver == null
        && aim.Touches
        && !Greeting.IsHost(aim.Hit)
        && player.Posture.IsStepAway(player.Shoulder(Hand), aim.Hit.Point)
        && ((aim.Hit.Normal.y > MostlyUp && aim.Hit.Point.y > KneeHeight) || aim.Hit.Collider.GetAbove<MeansPlace>()?.IsMeantFor(held.WorldItem) == true || player.Hollows.Find(aim.Hit, held, out _));

    /// <summary>Who hops meanwhile, as on the moon, leaves the table below.</summary>
    private Aim Follow(in Aim aim)
    {
        var hit = aim.Hit;
        if (hit.Collider == null || IsLoose(hit.Body)) return aim;

        hit.Point = player.Origin.ToLocalPoint(hit.Transform.Position + spot);
        return aim with { Hit = hit };
    }

    /// <summary>Who makes room for a guest that comes near takes along the head on which the hat goes.</summary>
    private Aim OntoHost(in Aim aim)
    {
        var hit = aim.Hit;
        if (Places.Decided == nameof(PlaceFinder.Back) || hit.Collider?.GetAbove<HandGestureListener>() is not { } host || !Receiver.Transform.IsBelow(host.Transform)) return aim;

        hit.Point = player.Origin.ToLocalPoint(Receiver.Transform.Position);
        return aim with { Way = (hit.Point - aim.Eye).Normalized, Hit = hit };
    }
}
