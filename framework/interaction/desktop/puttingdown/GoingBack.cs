using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>Where the thing in the hand comes from, if that still has room for it: its slot, its pile, or its place on the table.</summary>
internal sealed class GoingBack(DesktopPlayer player)
{
    private const float NearItsPlace = 0.15f; // metres

    private readonly Collider[] around = new Collider[32];

    private DesktopHand Hand => player.Hand;
    private RoomFinder Room => player.Room;
    private Taken Taken => player.Taken;

    /// <summary>Whoever lets go over the gap that a thing left among others means it to be there again, though the
    /// pointer is on one of them. A stick out of a holder stands nowhere else, unless there is a new one.</summary>
    public Aim? BackIntoItsSlot(in Aim aim, PhysicsItem held)
    {
        if (Taken.Slot is not var (slot, middle) || held.Get<AttachItem>() is not { } item || Slots.FindPointFor(slot, item, isBack: true) is null) return null;

        var size = held.LocalBounds.extents;
        float longest = size.Largest;
        bool stood = middle.z > longest / 2f; // and didn't lie there, as a fish on a scale
        bool isFree = slot.IsFreeToBeParent; // else whoever lets go near it may mean the thing to stand beside the new one
        bool isMeant = IsAtGap(aim, slot, middle, isFree ? longest : MathF.Min(longest, NearItsPlace))
            || (isFree && IsStick(size) && stood && slot.Transform.Forward.y > MostlyUp && !(aim.Touches && Greeting.IsHost(aim.Hit)));
        var place = PlaceIn(slot, middle);
        bool isStepAway = IsAtGap(aim, slot, middle, NearItsPlace) && player.Posture.FindLacking(player.Shoulder(Hand), place) < MostStooping;
        return isMeant && (isStepAway || Reaches(place)) && FindsRoomIn(slot) ? Towards(slot, aim) : null;
    }

    /// <summary>A slice that lay on the counter belongs onto a pile of slices as much as one that has just come from there.</summary>
    public Aim? OntoItsPile(in Aim aim, PhysicsItem held)
    {
        if (!aim.Touches || held.Get<AttachItem>() is not { HasChildren: false } item || Slots.FindPile(aim.Hit, item) is not { } pile) return null;
        if (!Reaches(PlaceOf(pile)) || !pile.MakeRoomFor(item)) return null;

        Taken.ComeFrom(pile);
        return Towards(pile, aim);
    }

    /// <summary>Whoever lets go of a ticket over its machine doesn't mean it to stand there as if nobody had pulled it.</summary>
    public Aim? BesideItsGiver(in Aim aim, PhysicsItem held)
    {
        if (Taken.Slot is not var (slot, middle) || Taken.Giver.Alive is not { } giver) return null;

        bool isOverIt = IsAtGap(aim, slot, middle, held.LocalBounds.Size.Largest) || (aim.Touches && aim.Hit.Transform.IsBelow(giver.Transform));
        return isOverIt ? Room.FindBeside(giver.PhysicsItem, aim, player.Heading * Vector3.Back) : null;
    }

    /// <summary>Whoever takes a sip means the glass to stand where it stood. So does who bent or took a step to
    /// a table for it, and lets go over the floor, or over its place again.</summary>
    public bool IsMeantBack(in Aim aim, PhysicsItem held)
    {
        if (Taken.Place is not var (ground, item, _)) return false;
        if (Vector3.Distance(player.Origin.ToLocalPoint(Hand.Held.Transform.Position), item) <= Taken.NotOnItsPlace) return false; // it is still there

        bool isFar = ground.Point.y > KneeHeight && !Reaches(ground.Point);
        if (Taken.IsUnmoved(aim)) return Taken.WasAtFace || isFar;

        return aim.Touches
            && !IsStick(held.LocalBounds.Size)
            && Vector3.Distance(aim.Hit.Point, ground.Point) < NearItsPlace
            && (isFar || !Room.StandsOn(ground.Point + (Vector3.Up * PlaceFinder.ThickestTop), ground, Room.SizeThere(held), SmallItem));
    }

    /// <summary>What has no room anywhere near the pointer goes back, and not to the floor.</summary>
    public Aim? WhereTaken(in Aim aim)
    {
        if (Taken.Place is not var (ground, _, _)
            || player.Posture.FindLacking(player.Shoulder(Hand), ground.Point) > MostKneeling)
        {
            return null;
        }

        var there = aim with { Touches = true, Hit = ground };
        if (!Reaches(ground.Point)) return there;

        // Among its neighbours there is just the room that it had.
        return Room.Find(ground.Point, 0f, there) ?? (Taken.Rest is var (_, _, way) ? there with { Way = way } : there);
    }

    /// <summary>Back into its slot, as a hat that has no room beside its stand.</summary>
    public Aim? OntoItsHolder(in Aim aim) =>
        player.Slots.Receiver == null && Taken.Slot is var (slot, middle) && slot.IsActive && Reaches(PlaceOf(slot)) && !IsCovered(slot, middle) && FindsRoomIn(slot)
            ? Towards(slot, aim) : null;

    /// <summary>What lay on its ends only, as a fishing rod, has no ground there.</summary>
    public Aim? OntoItsFork(in Aim aim) =>
        Taken.Place is null && Hand.TakenFrom is not null && Taken.Rest is var (item, _, way) && Reaches(item) ? aim with { Way = way } : null;

    /// <summary>Beside its slot, which is full again, as a coin off a pile that has grown.</summary>
    public Aim? BesideItsPile(in Aim aim) =>
        Taken.Slot is var (slot, _) && Room.FindTable(PlaceOf(slot) + (Vector3.Up * PlaceFinder.ThickestTop)) is { } table && Reaches(table.Point)
            ? Room.Find(table.Point, 0f, aim with { Hit = table }) : null;

    /// <summary>Whichever rule found no other room.</summary>
    public bool LeadsToHolder(in Aim place) => !place.Touches && Taken.Slot is var (slot, _) && Towards(slot, place).Way == place.Way;

    /// <summary>What only hands things out, as the tray of a shuffleboard, takes none back.</summary>
    public bool FindsRoomIn(AttachPoint slot) =>
        Hand.Held.WorldItem.GetPropertyItem<AttachItem>() is { } item && Slots.FindPointFor(slot, item, isBack: true) is not null && slot.MakeRoomFor(item);

    /// <summary>What has come to lie there since, as a banana on the can whose lid it was, would be thrown off.</summary>
    private bool IsCovered(AttachPoint slot, Vector3 middle)
    {
        if (Hand.Held.Get<AttachItem>() is not { } item || Slots.FindPointFor(slot, item) is not { } point) return false;

        var turn = Quaternion.FromTo(point.Transform.Forward, -slot.Transform.Forward) * item.Transform.Rotation;
        int count = Physics.OverlapBox(slot.Transform.ToWorldPoint(middle), item.PhysicsItem.LocalBounds.extents * Slim, turn, around, Touchable);
        var holder = slot.GetAbove<Body>();
        for (int i = 0; i < count; i++)
            if (IsLoose(around[i].Body) && around[i].Body != holder && !player.IsHeld(around[i])) return true;
        return false;
    }

    /// <summary>The pointer is where the thing was in its slot.</summary>
    private bool IsAtGap(in Aim aim, AttachPoint slot, Vector3 middle, float size) =>
        Vector3.ProjectOnPlane(PlaceIn(slot, middle) - aim.Eye, aim.Way).Length < size;

    public Aim Towards(AttachPoint slot, in Aim aim) => aim with { Way = (PlaceOf(slot) - aim.Eye).Normalized, Touches = false };

    public Vector3 PlaceOf(AttachPoint slot) => player.Origin.ToLocalPoint(slot.Transform.Position);

    private Vector3 PlaceIn(AttachPoint slot, Vector3 middle) => player.Origin.ToLocalPoint(slot.Transform.ToWorldPoint(middle));

    private bool Reaches(Vector3 place) => player.Posture.CanReach(player.Shoulder(Hand), place);
}
