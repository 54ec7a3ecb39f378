using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>Whoever presses the button while something flies at them, and points roughly there, catches it.</summary>
internal sealed class Catching(DesktopPlayer player)
{
    private const float BesidePointer = 0.5f, InPalm = 0.1f; // metres
    private const float Flying = 1.2f; // metres a second, towards the player
    private const float SecondsAhead = 0.045f; // by which a hand comes late
    private const float JustThrown = 1f; // seconds

    private readonly Collider[] aroundPointer = new Collider[64];
    private GrabbableItem coming;

    /// <summary>The hand goes out to meet it. False when nothing comes.</summary>
    public bool Lead(DesktopHand hand, in Aim aim, float seconds)
    {
        bool isMeant = player.Clicks.IsPressing && player.Clicks.IsRecent && !player.Clicks.IsForOtherHand && !player.IsBatting;
        if (!isMeant || !Comes(coming)) coming = isMeant && !MeansOther(hand, aim) ? Find(aim) : null;
        if (coming == null) return false;

        var rotation = Quaternion.LookRotation(player.FingersTowards(aim.Way), Vector3.Up);
        var (shoulder, palm, thing) = (player.Shoulder(hand), rotation * hand.GrabPoint, player.MiddleOf(coming.PhysicsItem));
        var ahead = thing + (player.Origin.ToLocalVector(coming.Rigidbody.Velocity) * SecondsAhead);
        hand.Guide.IsSoft = true;
        hand.Follow(shoulder + Vector3.ClampLength(ahead - palm - shoulder, Reach), rotation, seconds);
        if (Vector3.Distance(hand.Position + palm, thing) < InPalm) hand.Interaction.GrabGrabbable(coming);
        return true;
    }

    /// <summary>Something else is under the pointer, be it a step away. What a host wears is so only for who stands right before them.</summary>
    private bool MeansOther(DesktopHand hand, in Aim aim) =>
        hand.Guide.Presses || (hand.Guide.Wanted is { } wanted && !Comes(wanted) && !(aim.Touches && IsOutOfReachOnHost(hand, aim.Hit)));

    private bool IsOutOfReachOnHost(DesktopHand hand, in RayHit hit) => Greeting.IsHost(hit) && !player.Posture.CanReach(player.Shoulder(hand), hit.Point);

    private GrabbableItem Find(in Aim aim)
    {
        var (from, way) = (player.Origin.ToWorldPoint(aim.Eye), player.Origin.ToWorldDirection(aim.Way));
        int count = Physics.OverlapCapsule(from, from + (way * FarthestSight), BesidePointer, aroundPointer, Touchable);
        for (int i = 0; i < count; i++)
            if (ItemOn(aroundPointer[i]) is { } item && Comes(item)) return item;
        return null;
    }

    /// <summary>Not what falls, or what the player has just thrown.</summary>
    private bool Comes(GrabbableItem thing) =>
        thing.Alive is PickupableItem { Enabled: true, IsCurrInHand: false, Rigidbody: { IsKinematic: false } body }
        && !IsTethered(thing)
        && Time.Now > thing.TimeOfLastRelease + JustThrown
        && Vector3.Dot(body.Velocity, MathUtils.SetY(player.Origin.ToWorldPoint(player.Eyes) - body.WorldCenterOfMass, 0f).Normalized) > Flying;
}
