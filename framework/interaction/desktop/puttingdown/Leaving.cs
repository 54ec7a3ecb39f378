using QuillfenVR.Teleportation;
using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>Whoever leaves the game with full hands finds all of it again.</summary>
internal sealed class Leaving(DesktopPlayer player)
{
    private const float RoomInView = 0.15f; // metres

    /// <summary>A place as seen from the eyes: to the right, up, and ahead.</summary>
    private static readonly Vector3 BesideMiddle = new(0.25f, -0.28f, 0.62f);

    /// <summary>As it was carried, but level. What is flat doesn't stand on its edge, as a leaflet, or a lid that the hand holds by its knob, and no stick or lollipop on its end.</summary>
    public static Quaternion Upright(PhysicsItem held, Quaternion turn)
    {
        if (HasFoot(held)) return Level(Vector3.Up);

        var (top, size) = (Axes.MaxBy(a => (turn * a).y), held.LocalBounds.extents);
        bool fallsOver = FallsOver(held);
        bool stands = top == Vector3.Up && !fallsOver && MathF.Min(size.x, size.z) > size.y * Thin;
        return Level(stands ? top : Axes.MaxBy(a => (Lies(SizeOf(held, Level(a))), !fallsOver || a.y == 0f, (turn * a).y)));

        static bool Lies(Vector3 size) => IsFlat(size) || (IsStick(size) && size.y < MathF.Max(size.x, size.z));
        Quaternion Level(Vector3 side) => Quaternion.FromTo(turn * side, Vector3.Up) * turn;
    }

    /// <summary>It takes up least room with its sides along those of a table.</summary>
    private static Quaternion Squared(Quaternion turn)
    {
        var side = turn * Axes.MinBy(a => MathF.Abs((turn * a).y));
        float angle = MathF.Atan2(side.x, side.z) * Maths.ToDegrees;
        return Quaternion.Euler(0f, (90f * MathF.Round(angle / 90f)) - angle, 0f) * turn;
    }

    private static readonly Vector3[] Axes = [Vector3.Up, Vector3.Down, Vector3.Right, Vector3.Left, Vector3.Forward, Vector3.Back];

    private readonly Collider[] inTheWay = new Collider[32];

    /// <summary>Where the player stays, also on the way out.</summary>
    public static TeleportZone Stay => TeleportManager.Instance.LatestStay.Alive ?? TeleportManager.Instance.CurrentZone;

    /// <summary>In which it is kept where things were taken: the play space may be lifted meanwhile, or climb a wall.</summary>
    public static Transform Space => Stay.Alive?.Transform ?? Rig.Origin;

    /// <summary>Where whoever comes back finds what the hand holds, and how it is turned there: where it was taken, else in view, best
    /// on a table within reach, else on the floor, else where a nod shows it or a step away, and only without any ground there in the air.</summary>
    public (Vector3 Position, Quaternion Rotation)? FindPlace(DesktopHand hand)
    {
        if (hand.Held is not PickupableItem { PhysicsItem: { } held } item) return null;
        if (FindFormer(hand) is { } former) return former;

        var before = player.Origin.Rotation.Inverse * held.Transform.Rotation;
        var turn = Squared(Upright(held, LaidOpen(held, before, player.Heading)));
        var across = Quaternion.Euler(0f, 90f, 0f) * turn; // what is long may have room only like that
        if (item is { CachedUseGravity: true, HungByItself: false } && held.Get<IGlides>() is not { Weight: 0f })
        {
            player.Room.Kept = FindOther(Array.Find(player.Hands, h => h != hand));
            try
            {
                foreach (bool inPicture in (ReadOnlySpan<bool>)[true, false])
                    foreach (var lay in (ReadOnlySpan<Quaternion>)[turn, across])
                        if (player.Room.FindAtHand(held, lay, inPicture, forLater: true) is { } ground) return LaidOn(ground, lay);
            }
            finally
            {
                player.Room.Kept = null;
            }
        }
        var beside = player.HeadPosition + hand.OnItsSide(BesideMiddle);
        return Physics.OverlapSphere(player.Origin.ToWorldPoint(beside), RoomInView, inTheWay, Touchable) == 0 ? InWorld(beside, before) : null;

        (Vector3, Quaternion) LaidOn(in RayHit ground, Quaternion turn) =>
            InWorld(ground.Point + (Vector3.Up * (SizeOf(held, turn).y + RoomFinder.LowestRim)) - (turn * held.LocalBounds.center), turn);
    }

    /// <summary>For who quits: what came from a slot here is in it again, as a hat on its stand, unless something else is.
    /// What came from where another one grows is part of the stock again, if it is still as it was.</summary>
    public void HangBack()
    {
        foreach (var (hand, taken) in player.Hands.Zip(player.TakenByHand))
        {
            if (hand.HasNewThing || !taken.IsHere || hand.Held.Alive is not PickupableItem { WorldItem: var held }) continue;

            var (slot, item) = (taken.Slot?.Slot, held.GetPropertyItem<AttachItem>());
            if (item is { HasParent: true }) continue; // it isn't out of its slot yet

            bool hangs = slot is not null && item is not null && Slots.TakesBack(slot, item);
            if (!hangs && !(ComesAnew(hand, slot, item) && taken.IsAsTaken(hand.Held) && !hand.Held.PhysicsItem.FindLoad().Any())) continue;

            hand.Interaction.TryRelease(applyReleaseForces: false, forced: true);
            item?.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: !hangs); // it may have been over another slot
            if (hangs)
            {
                Slots.Hang(item, slot);
                continue;
            }
            EngineObject.Destroy(held.SceneObject);
            slot?.RefillIfEmpty(immediate: true, playAudio: false); // no apple hangs on its tree again
        }
    }

    private bool ComesAnew(DesktopHand hand, AttachPoint slot, AttachItem item) =>
        slot is null ? HasMovedUp(hand) : slot.IsStock(item) && (slot.MinChildCount > 0 || slot.GetAbove<IStocksItself>() is not null);

    /// <summary>In the row from which it came, another one is in its place, and this one still has all that belongs to it.</summary>
    private bool HasMovedUp(DesktopHand hand)
    {
        var held = hand.Held.WorldItem;
        return FindWhereTaken(hand).Any(c => c.GetAbove<PickupableItem>() is { TimeOfLastGrab: 0f, WorldItem: var next }
            && next.Data == held.Data
            && next.GetAbove<IStocksItself>()?.ComesAnew(held) == true
            && next.AllBelow<WorldItem>().Length == held.AllBelow<WorldItem>().Length);
    }

    /// <summary>For who quits: what has slid into the gap that a thing left in a heap, or fallen off it, lies as before, unless a hand has had it since.</summary>
    public void RestoreHeaps()
    {
        foreach (var hand in player.Hands)
        {
            if (hand.Held is not PickupableItem { PhysicsItem: { } held } || hand.TakenFrom is not var (stay, place, turn, among) || stay != Stay.TeleportZoneData) continue;

            var space = Space;
            int count = Physics.OverlapBox(
                space.ToWorldPoint(place + (turn * held.LocalBounds.center)), held.LocalBounds.extents, space.Rotation * turn, inTheWay, Touchable);
            foreach (var (body, lay, turned) in among.Where(a => Array.Exists(inTheWay[..count], c => c.Body == a.Body)))
            {
                if (!IsLoose(body) || IsInHand(body) || body.Get<GrabbableItem>()?.TimeOfLastGrab > hand.Interaction.TimeOfLastGrabSuccess) continue;

                body.SetPose(space.ToWorldPoint(lay), space.Rotation * turned);
                body.Sleep();
            }
        }
    }

    /// <summary>Where the thing was taken, if that is here and nothing else has come to lie there.</summary>
    private (Vector3, Quaternion)? FindFormer(DesktopHand hand) =>
        hand.TakenFrom is var (stay, place, turn, _) && stay == Stay.TeleportZoneData && !FindWhereTaken(hand).Any()
            ? (Space.ToWorldPoint(place), Space.Rotation * turn)
            : null;

    /// <summary>What has come there since.</summary>
    private IEnumerable<Collider> FindWhereTaken(DesktopHand hand)
    {
        if (hand.TakenFrom is not var (_, place, turn, among)) return [];

        var (held, space) = (hand.Held.PhysicsItem, Space);
        int count = Physics.OverlapBox(
            space.ToWorldPoint(place + (turn * held.LocalBounds.center)), held.LocalBounds.extents * Slim, space.Rotation * turn, inTheWay, Touchable);
        return inTheWay[..count].Where(c =>
            (IsLoose(c.Body) || c.GetAbove<PickupableItem>() is not null) && !player.IsHeld(c) && !IsInHand(c.Body) && !LaySo(c.Body));

        bool LaySo(Body other) => Array.Exists(among, a => a.Body == other && Vector3.Distance(a.Position, space.ToLocalPoint(other.Position)) < Arrived);
    }

    /// <summary>Any hand, which may be right there with what it holds, and with what lies on that.</summary>
    private bool IsInHand(Body body) =>
        body is not null && Array.Exists(player.Hands, h => h.Held is PickupableItem { PhysicsItem: { } item } && (item.PrimaryRigidbody == body || item.Carries(body)));

    /// <summary>Where what the other hand holds will lie: of two new places, the right hand's is found first.</summary>
    private Bounds? FindOther(DesktopHand other)
    {
        if (other.Held is not PickupableItem { PhysicsItem: { } held }
            || (other == player.Hands[1] ? player.FindPlaceToLeave(other.Interaction) : FindFormer(other)) is not var (place, turn))
        {
            return null;
        }
        return new(player.Origin.ToLocalPoint(place + (turn * held.LocalBounds.center)), SizeOf(held, player.Origin.Rotation.Inverse * turn));
    }

    private (Vector3, Quaternion) InWorld(Vector3 place, Quaternion turn) => (player.Origin.ToWorldPoint(place), player.Origin.Rotation * turn);
}
