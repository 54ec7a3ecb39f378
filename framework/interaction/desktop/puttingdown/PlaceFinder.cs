using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>Where a thing goes that the player lets go of. The first rule that finds a place decides; without any, the thing falls, or flies.</summary>
internal sealed partial class PlaceFinder(DesktopPlayer player)
{
    public const float ThickestTop = 0.08f; // metres
    private const float WidestPlace = 0.3f;
    private const float SteepestSlope = 0.25f, SlightestSlope = 0.8f; // a wall is steeper

    private (Vector3 Place, Quaternion Turn)? inSight; // where it is laid at once, as the hand has no way there
    private (PickupableItem Thing, float Height, AttachPoint Meant, AttachPoint From) left; // what was let go last, how high, with the slot that was meant, and the one from which it came

    private DesktopHand Hand => player.Hand;
    private AttachPoint Receiver => player.Slots.Receiver;
    private RoomFinder Room => player.Room;
    private Taken Taken => player.Taken;
    private TakingIn TakingIn => field ??= new(player);
    public GoingBack GoingBack => field ??= new(player);

    private Rule[] Rules => field ??=
    [
        // Where it was.
        new(When.Always, Back, "it lies again as it lay"),
        new(When.NoSlotTakesIt, AmongOthers, "it is where the pointer was, or in the nearest room among what hangs there"),
        new(When.NoSlotTakesIt, GoingBack.BackIntoItsSlot, "it is in the slot from which it came"),
        new(When.NoSlotTakesIt, GoingBack.OntoItsPile, "the pointer was on a pile of its kind"),
        new(When.NoSlotTakesIt, GoingBack.BesideItsGiver, "it stuck out of this, which doesn't take it back"),

        // Nothing is where the pointer is.
        new(When.NoSlotTakesIt, WhereSeen, "the player has only just come, and pointed at nothing yet, or held it out to a host who didn't want it: here one sees it again"),

        // Not quite where the pointer is.
        new(When.IsInReach, AtMeantPlace, "what the pointer was on has a place for it elsewhere"),
        new(When.IsInReach, OffButton, "the pointer was on a button, which it would have pushed: it is beside that, back, or where one sees it"),
        new(When.IsInReach, BackFromTapping, "one taps what the pointer was on, and puts nothing there: it is back where it was taken"),
        new(When.Always, BackFromPouring, "it was poured onto what the pointer was on, and isn't to stand in that: it is back where it was taken"),
        new(When.NoSlotTakesIt, IntoSlotInFront, "the front that the pointer was on has a slot for it"),
        new(When.IsOnFurniture, OverEdge, "the pointer was at an edge or on something narrow, and there it is on firm ground", IsMakeshift: true),
        new(When.IsOutOfReach, PastEdge, "the pointer was out of reach, right past the edge, the rim or the slot of this", IsMakeshift: true),
        new(When.NoSlotTakesIt, StraightDown, "it hung in the air over this", IsMakeshift: true),
        new(When.IsOutOfReach, TowardsPointer, "it would have fallen to the player's feet; here one sees it, as near to the pointer as the hand gets", IsMakeshift: true),
        new(When.IsOnFurniture, OffFront, "the pointer was on a front, a slope or a handle, on which nothing lies: it is before that, on its top, beside it, or back", IsMakeshift: true),
        new(When.IsOnThing, OffUnsteady, "it would have fallen off what the pointer was on", IsMakeshift: true),

        // Where the hand was about to put it anyway.
        new(When.HandIsOnItsWay, IntoSlot, "there is a slot for it"),
        new(When.HandIsOnItsWay, NearPointer, "this is the nearest room beside the pointer", IsMakeshift: true),
        new(When.HandIsOnItsWay, BackFromCrowd, "it had no room near the pointer", IsMakeshift: true),
        new(When.HandIsOnItsWay, UnderPointer, "the pointer was here"),
    ];

    private delegate Aim? Finder(in Aim aim, PhysicsItem held);

    /// <param name="Why">A sentence for who asks.</param>
    /// <param name="IsMakeshift">It doesn't go right where the pointer is. If it lay there, it goes back instead.</param>
    private readonly record struct Rule(When When, Finder Find, string Why, bool IsMakeshift = false);

    /// <summary>What has to be so for a rule to be asked: mostly of the pointer, and then no slot takes the thing.</summary>
    private enum When { Always, HandIsOnItsWay, NoSlotTakesIt, IsOutOfReach, IsInReach, IsOnThing, IsOnFurniture }

    /// <summary>The rule that decided last. Null until something is let go, and empty where none did.</summary>
    public string Decided { get; set; }

    /// <summary>For who asks why a thing went there.</summary>
    public string Why => (CaughtBySlot ?? Decided) switch
    {
        null => "Nothing was let go since the last click",
        "" => "No rule: it stayed there, fell, flew, or somebody took it",
        var rule => $"{rule}: {Array.Find(Rules, r => r.Find.Method.Name == rule).Why}{(HasFallen ? ", but it fell from there" : "")}",
    };

    private bool HasFallen => left.Thing.Alive is { IsCurrInHand: false } thing && thing.Transform.Position.y < left.Height - Hollows.Deepest;

    /// <summary>Wherever a rule sent it: what comes near its slot on the way, or hasn't left it, hangs there.</summary>
    private string CaughtBySlot =>
        Decided is not null
        && left.Thing.Alive is { IsCurrInHand: false, WorldItem: { } item }
        && item.GetPropertyItem<AttachItem>() is { HasParent: true, ParentPoint: var slot }
        && slot != left.Meant
            ? slot == left.From ? nameof(GoingBack.BackIntoItsSlot) : nameof(IntoSlot) : null;

    /// <summary>The player takes a step to where the thing goes.</summary>
    public bool StepsCloser { get; set; }

    /// <summary>In the world, among what hangs there already.</summary>
    public (AttachPoint Slot, Vector3 Place)? Bed { get => Decided == nameof(AmongOthers) ? field : null; private set; }

    public (Vector3 Place, Quaternion Turn)? LaidInSight =>
        Decided is nameof(WhereSeen) or nameof(OffButton) or nameof(OffFront) or nameof(OffUnsteady) or nameof(StraightDown) or nameof(TowardsPointer) ? inSight : null;

    public AttachPoint SlotBack => Decided is nameof(Back) or nameof(GoingBack.BackIntoItsSlot) or nameof(GoingBack.OntoItsPile) ? Taken.Slot?.Slot : null;

    public AttachPoint MeantSlot =>
        SlotBack ?? (Decided is nameof(IntoSlot) or nameof(IntoSlotInFront) ? Receiver.Alive : Bed?.Slot);

    /// <summary>The hand is empty.</summary>
    public void NoteLeft(GrabbableItem thing)
    {
        if (player.Controls.grab.IsDown) Decided = ""; // somebody took it, or a slot did
        bool meansSlot = Decided is nameof(IntoSlot) or nameof(IntoSlotInFront) or nameof(PastEdge); // else it only came near one on its way
        var meant = meansSlot ? Receiver : Bed?.Slot;
        left = (thing as PickupableItem, thing.Alive?.Transform.Position.y ?? 0f, meant, Taken.Slot?.Slot);
    }

    public Aim? Find(in Aim aim)
    {
        if (Hand.Held is PositionalGrabbableController) return null; // on its rail it stays where it is
        if (Hand.Held is not PickupableItem { PhysicsItem: { } held } || player.Throwing.IsBeforeWallInWater(Hand.Held, aim)) return null;

        inSight = null;
        Taken.TurnRest();
        foreach (var (when, find, _, isMakeshift) in Rules)
        {
            if (!IsSo(when, aim, held) || find(aim, held) is not { } place) continue;

            Decided = GoingBack.LeadsToHolder(place) ? nameof(GoingBack.BackIntoItsSlot) : find.Method.Name;
            return (isMakeshift ? BackInstead(aim, held, place) : null) ?? place;
        }
        // Where the hand is there already, it only has to open.
        bool isThere = aim.Touches && Reaches(aim.Hit.Point);
        Decided = Receiver != null ? nameof(IntoSlot) : isThere ? nameof(UnderPointer) : "";
        return null;
    }

    private bool IsSo(When when, in Aim aim, PhysicsItem held)
    {
        if (when == When.Always) return true;
        if (when is When.HandIsOnItsWay or When.IsOnFurniture && player.Throwing.FindMeantThrow(aim) is not null) return false; // nothing stays there
        bool isInReach = aim.Touches && Reaches(aim.Hit.Point);
        if (when == When.HandIsOnItsWay) return IsLedSomewhere || (isInReach && (player.HasToLieDown(Hand) || HangsElsewhere(aim, held))); // it has yet to be laid down
        if (Receiver != null) return false;

        return when switch
        {
            When.IsOutOfReach => !isInReach && player.Greeting.FindHostBefore(aim) is null, // who lets go there hands it over
            When.IsInReach => isInReach,
            When.IsOnThing => isInReach && IsThing(aim.Hit),
            When.IsOnFurniture => isInReach && !IsThing(aim.Hit) && !IsHollow(aim.Hit, held),
            _ => true,
        };
    }

    private bool IsLedSomewhere => !player.Pouring.Glass
        && (player.PuttingDown.IsUnderWay
            || player.Placing.IsCrowded
            || player.Pouring.IsOverDrain // under a tap, its middle is to stand where its lip was
            || StepsCloser);

    private Aim? IntoSlot(in Aim aim, PhysicsItem held) => Receiver != null ? aim : null;

    private Aim? UnderPointer(in Aim aim, PhysicsItem held) => aim;

    private bool Reaches(Vector3 place) => player.Posture.CanReach(player.Shoulder(Hand), place);

    private bool IsHollow(in RayHit hit, PhysicsItem held) => player.Hollows.Find(hit, held, out _);

    private static bool IsUpright(in RayHit hit) => hit.Normal.y is >= -SteepestSlope and <= SteepestSlope;

    /// <summary>Not thrown, it would simply fall.</summary>
    private bool IsDropped => Falls && Hand.Guide.Throw is not { LengthSquared: > 0f };

    private bool Falls => Hand.Held is PickupableItem { CachedUseGravity: true } && !ITakesPhotos.IsCamera(Hand.Held);
}
