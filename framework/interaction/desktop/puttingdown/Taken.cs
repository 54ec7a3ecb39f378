using QuillfenVR.Saving;
using QuillfenVR.Teleportation;
using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>How the thing in a hand lay or stood before it was taken, for whoever brings it back.</summary>
internal sealed class Taken(DesktopPlayer player)
{
    private const float UnmovedWithin = 1.5f; // degrees
    public const float LeastMove = 0.03f; // half pictures, however far the player bends meanwhile
    public const float NotOnItsPlace = 0.1f; // metres
    private const float LeastStuckOut = 0.3f; // of its length, from the slot to its middle
    private const float Core = 0.6f; // of its size: others lean on the rest

    private readonly Collider[] around = new Collider[32];
    private Body[] companions = []; // what reached into it where it lay, as the mug around a spoon
    private Vector2 moved; // how far the mouse was pushed since the thing was taken
    private (GrabbableItem Thing, Vector3 Position, Quaternion Turn, Vector3? Lay, bool IsHeld) expected;
    private (GrabbableItem Thing, Vector3 Place) rested; // in the world, when the hand last went for it
    private (GrabbableItem Thing, Quaternion Turn) lain;
    private TeleportZoneData stay;
    private (WorldItemState Saved, SimplifiedTemperatureType Warmth) state;

    /// <summary>Where the thing stood, in the play space, with the line of sight to it. Null for
    /// what came from a slot, from a host or from elsewhere.</summary>
    public (RayHit Ground, Vector3 Item, Vector3 Way)? Place { get; private set; }

    /// <summary>How it lay there. Null where it can't be brought back to that.</summary>
    public (Vector3 Item, Quaternion Turn, Vector3 Way)? Rest { get; private set; }

    /// <summary>How it was turned when it last lay anywhere: a host may have had it meanwhile.</summary>
    public Quaternion? Lain => lain.Thing == player.Hand.Held ? lain.Turn : null;

    /// <summary>The slot out of which it came, and where in it its middle was. Null once that is gone, as with a backpack that has closed.</summary>
    public (AttachPoint Slot, Vector3 Middle)? Slot { get => field is var (slot, _) && slot && slot.SceneObject.ActiveInHierarchy ? field : null; private set; }

    /// <summary>The player still stays where they took it.</summary>
    public bool IsHere => stay == Leaving.Stay.Alive?.TeleportZoneData;

    /// <summary>What it stuck out of and can't go back into, as a ticket's machine.</summary>
    public AttachItem Giver { get; private set; }

    /// <summary>Put down, it stands: on its foot, as it did before, or because it only hung aslant, as a hat on a hook.</summary>
    public bool HasStood { get; private set; }
    public bool WasAtFace { get; private set; }

    /// <summary>The mouse was left alone since then.</summary>
    public bool IsStill => moved.Length < LeastMove;

    /// <summary>The mouse was pushed, or the thing brought to the face, perhaps there and back.</summary>
    public bool WasMoved { get; set; }

    /// <summary>An empty hand is about to take this. Once it has, it has drawn the thing along already.</summary>
    public void Expect(GrabbableItem thing) =>
        expected = thing == null ? default : (thing, thing.Transform.Position, thing.Transform.Rotation, FindLay(thing), thing.IsCurrInHand);

    /// <summary>Where it lies still, or did before it rose to the hand.</summary>
    private Vector3? FindLay(GrabbableItem thing)
    {
        var place = thing.Transform.Position;
        if (thing.Rigidbody is { IsAtRest: true, IsKinematic: false }) rested = (thing, place);
        return rested.Thing == thing && MathUtils.SetY(place - rested.Place, 0f).Length < Clearance ? rested.Place
            : FloorItemHoverManager.Instance.Alive?.GetTrackedItem(thing as PickupableItem) is { IsBeingFloated: true } risen ? risen.OriginalPosition // since it was put down right there
            : null;
    }

    /// <summary>What the hand has just taken; also nothing.</summary>
    public void Note(DesktopHand hand, in Aim aim)
    {
        if (!hand.HasNewThing) return; // only the other hand was busy meanwhile

        hand.HasNewThing = false;
        (Place, WasAtFace, WasMoved, moved) = (PlaceOf(hand.Held, aim), false, false, Vector2.Zero);
        (HasStood, Slot, Giver, Rest, hand.TakenFrom, stay) = (false, null, null, null, null, Leaving.Stay.Alive?.TeleportZoneData);
        if (hand.Held is not PickupableItem { PhysicsItem: { } item } thing) return;

        state = StateOf(thing);
        if (thing.WorldItem.GetPropertyItem<FluidContainerController>() is { FluidFullPercent: > 0f }) CarryUpright(hand); // a glass floats on its side, full of water
        var (size, isAimed) = (item.LocalBounds.Size, IsAimed(hand.Held));
        HasStood = Place is not null && isAimed && size.y > MathF.Max(size.x, size.z) && hand.Held.Transform.Up.y > MostlyUp;
        if (hand.Held.WorldItem.GetPropertyItem<AttachItem>() is { HasParent: true, ParentPoint: var slot } hung
            && !player.Wearing.IsOnHead(slot))
        {
            Slot = (slot, slot.Transform.ToLocalPoint(item.Middle));
            HasStood = !isAimed && !IsStick(size) && hand.Held.Transform.Up.y > -MostlyUp;
            if (HasStood && slot.GetAbove<IPacksThings>() is not null) CarryUpright(hand); // it hung by its side
            Giver = hung.IsHandedOut && Slot.Value.Middle.z > size.Largest * LeastStuckOut ? slot.AttachItem : null;
        }
        HasStood |= isAimed && HasFoot(item);
        var (_, before, turned, still, wasHeld) = expected.Thing == hand.Held ? expected : (hand.Held, item.Transform.Position, item.Transform.Rotation, null, false);
        var (lay, turn) = (player.Origin.ToLocalPoint(before), player.Origin.Rotation.Inverse * turned);
        bool isStick = isAimed && IsStick(size);
        if (isStick || (Place is var (_, place, _) && player.Posture.CanReach(player.Shoulder(hand), place))) Rest = (lay, turn, aim.Way);
        companions = FindLooseAtRest(item);
        if (wasHeld)
        {
            int giver = Array.FindIndex(player.Hands, h => h != hand);
            var given = player.TakenByHand[giver];
            (Slot, stay, state, hand.TakenFrom) = (given.Slot, given.stay, given.state, player.Hands[giver].TakenFrom);
            return;
        }

        if (still is { } there) lay = player.Origin.ToLocalPoint(there);
        bool hasLain = still is not null || Floats(thing) || ((Place is not null || isStick) && Lay(item, lay, turn, onEnds: Place is null));
        if (!hasLain || Slot is not null || thing.IsOffered) return;

        lain = (thing, turn);
        var space = Leaving.Space;
        hand.TakenFrom = (stay, space.ToLocalPoint(player.Origin.ToWorldPoint(lay)), space.Rotation.Inverse * player.Origin.Rotation * turn,
            [.. FindHeap(item, lay, turn).Select(b => (b, space.ToLocalPoint(b.Position), space.Rotation.Inverse * b.Rotation))]);
    }

    private void CarryUpright(DesktopHand hand) =>
        hand.CarryAs(Quaternion.FromTo(player.Origin.ToLocalDirection(hand.Held.Transform.Up), Vector3.Up) * hand.Rotation, player.Heading);

    /// <summary>Something has slid to where it lay, as the shells of a heap do: both would be thrown about.</summary>
    public bool IsRestTaken(PhysicsItem item) => FindLooseAtRest(item).Except(companions).Any();

    private Body[] FindLooseAtRest(PhysicsItem item) => Rest is var (place, turn, _) ? [.. FindAround(item, place, turn, Core).Where(IsLoose)] : [];

    private IEnumerable<Body> FindAround(PhysicsItem item, Vector3 place, Quaternion turn, float size) =>
        FindWithin(place + (turn * item.LocalBounds.center), item.LocalBounds.extents * size, turn);

    /// <summary>All that touched it, and stood on that.</summary>
    private IEnumerable<Body> FindHeap(PhysicsItem item, Vector3 place, Quaternion turn) =>
        FindWithin(
            place + (turn * item.LocalBounds.center) + (Vector3.Up * (Load.HighestPile / 2f)),
            SizeOf(item, turn) + new Vector3(Clearance, Clearance + (Load.HighestPile / 2f), Clearance), Quaternion.Identity);

    private IEnumerable<Body> FindWithin(Vector3 middle, Vector3 size, Quaternion turn)
    {
        int count = Physics.OverlapBox(player.Origin.ToWorldPoint(middle), size, player.Origin.Rotation * turn, around, Touchable);
        return around[..count].Where(c => c.Body != null && !player.IsHeld(c)).Select(static c => c.Body);
    }

    /// <summary>In the air or on water, where it would stay.</summary>
    private static bool Floats(PickupableItem thing) =>
        !thing.CachedUseGravity
        || thing.HungByItself
        || StasisFieldItem.IsInStasis(thing.WorldItem)
        || BuoyancyBodyController.IsAnyPercentageUnderWaterByWorldItem(thing.WorldItem);

    /// <summary>Whether anything held it up there: it may have been caught in the air.</summary>
    /// <param name="onEnds">It had nothing below its middle, as a fishing rod on its fork.</param>
    private bool Lay(PhysicsItem item, Vector3 place, Quaternion turn, bool onEnds)
    {
        var space = onEnds ? item.LocalBounds : item.LocalBounds.Grown(Clearance);
        int count = Physics.OverlapBox(player.Origin.ToWorldPoint(place + (turn * space.center)), space.extents, player.Origin.Rotation * turn, around, Touchable);
        return Array.Exists(around[..count], c => c.Body != item.PrimaryRigidbody && !(onEnds && IsLoose(c.Body)) && !player.IsHeld(c));
    }

    /// <summary>Whether nothing tells the thing from what it was when it was taken. That it got warm in the hand, or cooled down, doesn't count.</summary>
    public bool IsAsTaken(GrabbableItem thing)
    {
        var ((now, warmth), (before, formerWarmth)) = (StateOf(thing), state);
        return (warmth == SimplifiedTemperatureType.Neutral || warmth == formerWarmth)
            && now.HasPicture == before.HasPicture
            && SaveStateWriter.WriteItem(now).AsSpan().SequenceEqual(SaveStateWriter.WriteItem(before));
    }

    private static (WorldItemState, SimplifiedTemperatureType) StateOf(GrabbableItem thing)
    {
        var state = thing.WorldItem.BuildWorldItemState(representsInstance: true).Copy();
        state.PropertyItemStates = Array.FindAll(state.PropertyItemStates, static s => s.PropertyItemType != typeof(TemperatureItem).AssemblyQualifiedName);
        return (state, thing.WorldItem.GetPropertyItem<TemperatureItem>()?.GetSimplifiedTemperatureType() ?? SimplifiedTemperatureType.Neutral);
    }

    public void NoteMove(Vector2 push)
    {
        moved += push;
        WasMoved |= !IsStill;
    }

    /// <summary>It belongs there, wherever it lay meanwhile.</summary>
    public void ComeFrom(AttachPoint pile) => Slot = (pile, Vector3.Zero);

    public void NoteAtFace() => WasAtFace = true;

    /// <summary>Whoever has turned it finds it there as the hand shows it, if it has room that way: what stood stands again, what is flat lies on either side, and what was on its head may stand on its foot.</summary>
    public void TurnRest()
    {
        var hand = player.Hand;
        if (Rest is not var (_, _, way) || Place is not var (ground, _, _) || hand.TakenFrom is not var (_, there, turned, _)) return;

        var (place, lay) = (player.Origin.ToLocalPoint(Leaving.Space.ToWorldPoint(there)), player.Origin.Rotation.Inverse * Leaving.Space.Rotation * turned);
        Rest = (place, lay, way);
        if (Quaternion.Angle(hand.Turn, Quaternion.Identity) < Upright) return;

        var item = hand.Held.PhysicsItem;
        var held = player.TurnOf(hand, player.Heading * Vector3.Forward) * hand.Interaction.TurnInGrip;
        var turn = lay * held.Inverse * player.Heading * hand.Turn * player.Heading.Inverse * held;
        var (up, top) = (ground.Normal, turn * lay.Inverse * ground.Normal);
        bool hasTwoSides = (FaceOf(item) is { } face && MathF.Abs((lay * face).y) > MostlyUp) || (lay * Vector3.Up).y < -MostlyUp;
        bool isOver = hasTwoSides && Vector3.Dot(top, up) < 0f;
        turn = Quaternion.FromTo(top, isOver ? -up : up) * turn;

        var (center, middle) = (item.LocalBounds.center, place + (lay * item.LocalBounds.center));
        if (HasRoom(item, middle + (up * Landed), lay, turn)) Rest = (middle - (turn * center), turn, way);
    }

    /// <summary>Not over a stand, in a mug or among others of a heap, where it fits only as it lay.</summary>
    private bool HasRoom(PhysicsItem item, Vector3 middle, Quaternion lay, Quaternion turn)
    {
        int count = Physics.OverlapBox(player.Origin.ToWorldPoint(middle), item.LocalBounds.extents * Slim, player.Origin.Rotation * turn, around, Touchable);
        return Array.TrueForAll(around[..count], player.IsHeld) && (Stands(turn) || !Stands(lay));

        bool Stands(Quaternion turned) =>
            player.FindSurface(middle, Vector3.Down, out var ground, SizeOf(item, turned).y + SmallItem)
            && player.Room.StandsOn(middle, ground, SizeOf(item, turned), Arrived);
    }

    /// <summary>Elsewhere there is no way back.</summary>
    public void Forget() => (Place, Rest) = (null, null);

    /// <summary>The pointer is still where it was, or there again.</summary>
    public bool IsUnmoved(in Aim aim) => Place is var (_, _, way) && (Vector3.Angle(aim.Way, way) < UnmovedWithin || IsStill);

    /// <summary>The pointer is where it was when the thing was taken, which can lie again as it lay.</summary>
    public bool LeadsToRest(in Aim aim) =>
        Rest is var (_, _, way) && Vector3.Angle(aim.Way, way) < UnmovedWithin;

    /// <summary>The pointer is on the empty air where it lay, as in a fork.</summary>
    public bool PassesRest(in Aim aim) => Passes(player.Hand.Held.PhysicsItem.LocalBounds.Grown(NotOnItsPlace), aim);

    /// <summary>Higher up, one looks past that place, as through the handle of a bucket.</summary>
    public bool PassesLowerHalfOfRest(in Aim aim)
    {
        if (Rest is not var (_, turn, _)) return false;

        var whole = player.Hand.Held.PhysicsItem.LocalBounds;
        var down = 0.5f * Vector3.Scale(turn.Inverse * Vector3.Down, whole.extents);
        return Passes(new(whole.center + down, whole.extents - Vector3.Abs(down)), aim);
    }

    private bool Passes(Bounds space, in Aim aim)
    {
        if (Rest is not var (item, turn, _)) return false;

        var sight = new Ray(turn.Inverse * (aim.Eye - item), turn.Inverse * aim.Way);
        return space.Intersects(sight, out float distance) && (!aim.Touches || distance < Vector3.Distance(aim.Eye, aim.Hit.Point));
    }

    private (RayHit, Vector3, Vector3)? PlaceOf(GrabbableItem taken, in Aim aim)
    {
        if (taken is not PickupableItem { IsOffered: false, PhysicsItem: { } item } // what a host holds out hangs in the air
            || taken.WorldItem.GetPropertyItem<AttachItem>() is { HasParent: true })
        {
            return null;
        }

        var (place, middle) = (player.Origin.ToLocalPoint(item.Transform.Position), player.MiddleOf(item));
        float above = MathF.Max(0f, place.y - middle.y); // the middle of glasses, with their arms, is inside the table
        return player.FindSurface(middle + (Vector3.Up * above), Vector3.Down, out var ground, SmallItem + above) ? (ground, place, aim.Way) : null;
    }
}
