using QuillfenVR.Desktop;
using QuillfenVR.Teleportation;
using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR;

// What every move may ask: where the player's eyes and hands are, in the play space, and what is before them.
public partial class DesktopPlayer
{
    private readonly RayHit[] hits = new RayHit[64];
    private (TeleportZone Place, DesktopHand Hand)? imagined; // where the player would stand, and the hand they would use

    internal DesktopHand[] Hands { get; private set; } = [];

    /// <summary>The one that points.</summary>
    internal DesktopHand Hand => imagined?.Hand ?? Hands[active];
    internal DesktopHand OtherHand => Hands[1 - active];

    internal DesktopControls Controls => controls;
    internal Vector2 PlaySpace => playSpace;
    internal Transform Dot => dot;

    /// <summary>The middle of the play space, in the world.</summary>
    internal Transform Origin => imagined?.Place.Transform ?? rig.Origin;

    /// <summary>How large the player is in the world.</summary>
    internal float Scale => rig.UniformScale;
    internal Camera Camera => rig.HMDCamera;
    internal HeadController Head => rig.Head;

    /// <summary>For as long as what is asked here is told as if the player had just arrived in a place, upright and with eyes ahead.</summary>
    internal bool IsImagining => imagined is not null;
    internal Vector3 HeadPosition => imagined is null ? new(Walking.Feet.x, Walking.EyesAt + Jumping.Height, Walking.Feet.y) : Vector3.Up * EyeHeight;
    internal Quaternion HeadRotation => Heading * Quaternion.Euler(imagined?.Place.FirstLookDown ?? View.Pitch, 0f, 0f);
    internal Quaternion Heading => Quaternion.Euler(0f, imagined is null ? View.Yaw : 0f, 0f);

    /// <summary>The player bends towards what is a little too far away, or too low.</summary>
    internal Vector3 Eyes => HeadPosition + Posture.LeanOfHead;

    internal Vector3 Shoulder(DesktopHand hand) => HeadPosition + Posture.Lean + (Heading * new Vector3(0.17f * hand.SideSign, -0.24f, 0f));

    /// <summary>The slope of a line of sight through the upper edge of the picture.</summary>
    internal float SlopeOfView => MathF.Tan(rig.HMDCamera.FieldOfView * 0.5f * Maths.ToRadians);

    /// <summary>The direction in which the player sees a spot of the picture.</summary>
    internal Vector3 Sight(Vector2 spot) => (HeadRotation * new Vector3(spot.x * SlopeOfView, spot.y * SlopeOfView, 1f)).Normalized;

    /// <summary>How far from the eyes the hand holds what it has no place for.</summary>
    internal float HoldDistance { get; set; } = UsualHold;

    /// <summary>A camera, at its screen.</summary>
    internal bool LooksThrough { get; set; }

    /// <summary>The hand would lie before what the player looks at.</summary>
    internal bool HidesHand { get; set; }

    /// <summary>The way of an open hand's fingers.</summary>
    internal Vector3 FingersTowards(Vector3 way) => (Heading * Vector3.Forward * 0.75f) + (way * 0.6f);

    internal Quaternion TurnOf(DesktopHand hand, Vector3 ahead) =>
        IsAimed(hand.Held) ? Quaternion.LookRotation(ahead, Vector3.Up) * hand.Turn : hand.Carrying(Heading);

    /// <summary>Let go as the hand holds it, it would stand on a thin end: a lollipop, or a stick that came out of its holder upright.</summary>
    internal bool HasToLieDown(DesktopHand hand)
    {
        var held = hand.Held.PhysicsItem;
        var size = held.LocalBounds.extents;
        return FallsOver(held)
            || (IsStick(size)
                && !IsAimed(held)
                && !StaysInAir(held)
                && LongSideOf(size) is var along && along != Vector3.Up
                && MathF.Abs((hand.Carrying(Heading) * hand.Interaction.TurnInGrip * along).y) > MostlyUp);
    }

    internal Vector3 MiddleOf(PhysicsItem thing) => Origin.ToLocalPoint(thing.Middle);

    /// <summary>What one touches who comes down onto the middle of a thing. False where something is over that.</summary>
    internal bool FindTop(GrabbableItem thing, out RayHit top)
    {
        top = default;
        return thing && !IsTethered(thing) && FindSurface(MiddleOf(thing.PhysicsItem) + (Vector3.Up * SmallItem), Vector3.Down, out top, SmallItem) && ItemAt(top) == thing;
    }

    /// <summary>The first thing that the pointer meets, in the play space. Hands, and what they hold, carry along and wear, are
    /// looked through; with a full hand also what a host gives back, for whom the next thing may be.</summary>
    /// <param name="rack">Only what hangs on this counts.</param>
    /// <param name="pastThings">Looks through what somebody could take away.</param>
    internal bool FindSurface(
        Vector3 eye, Vector3 way, out RayHit nearest, float farthest = FarthestSight, int layers = 0, GrabbableItem rack = null, bool pastThings = false)
    {
        var origin = Origin;
        int count = Physics.RaycastAll(origin.ToWorldPoint(eye), origin.ToWorldDirection(way), hits, farthest, layers == 0 ? Touchable : layers);
        nearest = default;
        float distance = float.PositiveInfinity;
        for (int i = 0; i < count; i++)
        {
            if (hits[i].Distance >= distance
                || (rack != null && !HangsOn(hits[i].Collider, rack))
                || (pastThings && ItemOn(hits[i].Collider) is PickupableItem)
                || IsHeld(hits[i].Collider)
                || LiesOnHeld(hits[i].Body)
                || (Hand.Held != null && hits[i].Body?.Get<PickupableItem>() is { IsOffered: true }))
            {
                continue;
            }

            nearest = hits[i];
            distance = nearest.Distance;
        }
        if (float.IsPositiveInfinity(distance)) return false;

        nearest = InPlaySpace(nearest);
        return true;
    }

    internal RayHit InPlaySpace(RayHit inWorld)
    {
        (inWorld.Point, inWorld.Normal) = (Origin.ToLocalPoint(inWorld.Point), Origin.ToLocalDirection(inWorld.Normal));
        return inWorld;
    }

    internal bool IsHeld(Collider collider)
    {
        if ((!Wrist.IsWanted && collider.GetAbove<HandFollower>() is not null)
            || collider.GetAbove<HeadFollower>() is not null
            || Wearing.IsWorn(collider)
            || collider.GetAbove<HandTool>() is { CurrentUser: not null })
        {
            return true;
        }

        return Hand.Held.Alive is { } item
            && (item.PhysicsItem.AllColliders.Contains(collider)
                || collider.Transform.IsBelow(item.Transform)
                || (collider.Body is { } body && body == item.Rigidbody));
    }

    private bool LiesOnHeld(Body body) =>
        IsLoose(body)
        && Hand.Held is PickupableItem held
        && held
        && held.PhysicsItem != null
        && held.PhysicsItem.Carries(body);
}
