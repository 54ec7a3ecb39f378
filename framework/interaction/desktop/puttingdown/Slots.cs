using static QuillfenVR.Desktop.Measures;

namespace QuillfenVR.Desktop;

/// <summary>A held thing goes right to the place that is made for it: a hook, a frame, a slot.</summary>
internal sealed class Slots(DesktopPlayer player)
{
    public const float AlongStem = 0.3f;
    private const float NearPointer = 0.045f, NearOnSameThing = 0.12f, BeforeSlot = 0.01f, FarthestBeforeSlot = 0.12f, SlotBehindHit = 0.12f, NarrowPile = 0.08f, HighestStand = 0.16f, HeadOfHost = 0.4f, FootFirst = 0.01f, Hidden = 0.05f, BesideMouth = 3f, WidestMouth = 0.3f;

    private static readonly int AttachPoints = LayerSettings.Mask("AttachPoint");

    private readonly Collider[] placesNear = new Collider[256]; // a table of sand has many

    /// <summary>To which the held thing is on its way.</summary>
    public AttachPoint Receiver { get; private set; }

    /// <summary>Where the hand brings it into the nearest place along the line of sight; null where none is that takes it. Whoever points at a drive means its slot, also past its edge into the distance.</summary>
    public Vector3? Find(DesktopHand hand, in Aim aim, Quaternion rotation)
    {
        var (eye, way, touches, hit) = aim;
        Receiver = null;
        if (hand.Held.WorldItem.GetPropertyItem<AttachItem>() is not { } item) return null;

        var (from, along) = (player.Origin.ToWorldPoint(eye), player.Origin.ToWorldDirection(way));
        var owner = touches ? hit.Collider.GetAbove<AttachItem>() : null;
        if (owner is { HasParent: true, ParentPoint.Transform: var nose } && player.FindSurface(player.Origin.ToLocalPoint(nose.Position + (nose.Forward * Hidden)), -player.Origin.ToLocalDirection(nose.Forward), out var behind, AlongStem) && IsHead(behind.Collider)) (hit, owner) = (behind, behind.Collider.GetAbove<AttachItem>());
        if (touches && hit.Collider.TryGet(out MeansSlot sign))
        {
            var meant = sign.Slot.Transform.Position;
            (hit.Point, along) = (player.Origin.ToLocalPoint(meant), (meant - from).Normalized);
        }
        var host = hit.Collider?.GetAbove<HandGestureListener>()?.Transform;
        float onSameThing = owner is not null && IsStem(hit.Collider.Bounds.Size) ? AlongStem : IsHead(hit.Collider) ? hit.Collider.Bounds.Size.y : NearOnSameThing;
        bool isAtDistance = !touches || !player.Posture.CanReach(player.Shoulder(hand), hit.Point);
        float distance = touches || host is not null ? Vector3.Distance(eye, hit.Point) : Reach + MostKneeling;
        int count = Physics.OverlapCapsule(from + (along * NearestHold), from + (along * (distance + SlotBehindHit)), host is not null ? HeadOfHost : isAtDistance ? WidestMouth : onSameThing, placesNear, AttachPoints, triggers: true);
        var size = hand.Held.PhysicsItem.LocalBounds.Size;
        float height = MathF.Min(MathF.Max(size.x, MathF.Max(size.y, size.z)), HighestStand);
        Vector3? found = null;
        float nearest = float.PositiveInfinity;
        for (int i = 0; i < count; i++)
        {
            if (!placesNear[i].TryGet(out AttachPoint slot) || slot.AttachItem == item || player.Wearing.IsOnHead(slot) || HasRoomAround(slot) || !slot.IsFreeToBeParent) continue;

            // Whoever points at where a ticket is going to stand means the slot below.
            var toSlot = slot.Transform.Position - from;
            var foot = Vector3.ProjectOnPlane(toSlot, along);
            float aside = slot.AttachItem == owner ? MathF.Min(foot.Length, Vector3.Distance(slot.Transform.Position, player.Origin.ToWorldPoint(hit.Point))) : foot.Length; // over a long nose one sees past the head
            if (slot.Transform.Forward.y > MostlyUp) aside = MathF.Min(aside, FromStand(foot, Vector3.ProjectOnPlane(slot.Transform.Forward * height, along)) + FootFirst);
            aside /= host is not null && slot.Transform.IsBelow(host) ? HeadOfHost
                : owner != null && (slot.AttachItem == owner || slot.AttachItem == owner.ParentItem) ? MathF.Max(onSameThing, IsOnlyOneOf(owner, slot) ? placesNear[i].Bounds.extents.x : 0f) // what hangs there already shows it, too
                : isAtDistance ? Math.Clamp(placesNear[i].Bounds.extents.x * BesideMouth, NearOnSameThing, WidestMouth) : NearPointer;
            if (aside >= 1f) continue;

            // Whoever points at the top of a tower doesn't mean the place behind it, nor the back of a board.
            if (Vector3.Dot(toSlot, along) > distance + Hidden || Vector3.Dot(slot.Transform.Forward, along) > MostlyUp) aside += 1f;
            if (aside >= nearest || FindPointFor(slot, item) is not { } point) continue;

            (nearest, Receiver) = (aside, slot);
            var spot = hand.Interaction.FindInGrip(item.Transform.ToLocalPoint(point.Transform.Position));
            found = BeforeThenIn(hand, player.Origin.ToLocalPoint(slot.Transform.Position + (slot.Transform.Forward * BeforeSlot)) - (rotation * spot), player.Origin.ToLocalDirection(slot.Transform.Forward));
        }
        return found;
    }

    /// <summary>As of a hat stand, whose only purpose is its top.</summary>
    private static bool IsStem(Vector3 size) => size.y < LargestMeant && size.y > 2f * MathF.Max(size.x, size.z);

    /// <summary>As of a snowman, who wears his hat on top, wherever on his face one points.</summary>
    public static bool IsHead(Collider hit) => hit is SphereCollider && hit.Bounds.Size.y < LargestMeant;

    /// <summary>How far the line of sight passes by what is going to stand there; both as seen along it.</summary>
    private static float FromStand(Vector3 foot, Vector3 stand) => (foot + (stand * Math.Clamp(-Vector3.Dot(foot, stand) / MathF.Max(stand.LengthSquared, 0.0001f), 0f, 1f))).Length;

    /// <summary>As in a stove: whoever points anywhere into it means its fire.</summary>
    private static bool IsOnlyOneOf(AttachItem owner, AttachPoint slot) => owner.AttachPoints is [var only] && only == slot;

    /// <summary>What the next one pushes out shows its slot as well as the drive does.</summary>
    public static bool IsIn(AttachPoint slot, AttachItem item) => slot != null && item != null && item.HasParent && item.ParentPoint == slot;

    /// <summary>What goes into a thing's front doesn't get there through its top.</summary>
    private static Vector3 BeforeThenIn(DesktopHand hand, Vector3 place, Vector3 outwards) =>
        place + (outwards * MathF.Min(Vector3.ProjectOnPlane(hand.Position - place, outwards).Length, FarthestBeforeSlot));

    /// <summary>On a pile or a tray, things lie wherever they are put. What misses an ice cream cone falls.</summary>
    public static bool HasRoomAround(AttachPoint slot) => slot.ParentModifier is AttachPointSurfaceModifier or AttachPointRoundSurfaceModifier
        || (slot.ParentModifier is AttachPointStackModifier { IsTower: false } && slot.Transform.Forward.y > MostlyUp && !IsNarrow(slot.AttachItem));

    private static bool IsNarrow(AttachItem pile) => pile.Get<PhysicsItem>() is { } body && body.LocalBoundsNoChildren.Size.x < NarrowPile;

    public static AttachPoint FindPointFor(AttachPoint slot, AttachItem item)
    {
        foreach (var point in item.AttachPoints)
            if (point.IsFreeToBeChild && point.GetValidRelationToParent(slot) != null) return point;
        return null;
    }
}
