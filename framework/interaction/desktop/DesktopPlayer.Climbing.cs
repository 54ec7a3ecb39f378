namespace QuillfenVR;

// Hand over hand up a wall: whoever lets go of the button holds on until the other hand has the next hold.
public partial class DesktopPlayer
{
    private const float LeastSlant = 0.1f, AtHold = 0.14f, OverEyes = 0.12f, MostLeanOnWall = 0.35f; // metres; climbers look a little up

    private Vector3 handOnHold, seenAtGrab, wallBeforeEyes;

    /// <summary>An empty hand passes other rocks on its way.</summary>
    private bool IsBetweenHolds => Hand.Held == null && (HoldOf(OtherHand) is not null || (Hand.Guide.Wanted is { } item && item && item.Get<IHoldsOn>() is not null));

    private void HangOn()
    {
        if (controls.grab.WentUp && HoldOf(Hand) is not null)
        {
            SwitchHands();
            OtherHand.StaysInPlace = true;
        }
        else if (OtherHand.KeepsHold && HoldOf(Hand) is not null && HoldOf(OtherHand) is not null) OtherHand.KeepsHold = false;
    }

    private static IHoldsOn HoldOf(DesktopHand hand) => hand.Held is { } held && held ? held.Get<IHoldsOn>() : null;

    /// <summary>Whoever points at a hold means it: the hand closes around it, whatever else is near.</summary>
    private bool ReachForHold(DesktopHand hand, in Aim aim, float seconds)
    {
        var (_, _, touches, hit) = aim;
        if (!touches || ItemAt(hit) is not { Enabled: true } item || item.Get<IHoldsOn>() is not { } hold) return false;

        var place = rig.Origin.ToLocalPoint(item.Transform.Position);
        var shoulder = Shoulder(hand);
        if (Vector3.Distance(shoulder, place) > Reach + MostLeanOnWall) return false;

        LeanTowards(shoulder, place);
        var rotation = Quaternion.LookRotation(Vector3.Up - rig.Origin.ToLocalDirection(hold.Outwards), Vector3.Up);
        var there = place - (rotation * GrabPoint(hand));
        hand.Guide.IsSoft = true; // other rocks are no obstacles
        hand.Follow(there, rotation, seconds);
        if (controls.grab.IsDown && item == clickedItem && Vector3.Distance(hand.Position, there) < AtHold) hand.Interaction.GrabGrabbable(item);
        return true;
    }

    private void TakeHoldOfWall(DesktopHand hand, in Aim aim)
    {
        if (HoldOf(hand) is not { } hold) return;

        var place = rig.Origin.ToLocalPoint(hand.Held.Transform.Position);
        (handOnHold, seenAtGrab) = (hand.Position, place);
        seenAtGrab = SpotOnWall(aim, rig.Origin.ToLocalDirection(hold.Outwards));
        wallBeforeEyes = MathUtils.SetY(HeadPosition + Vector3.Project(place - HeadPosition, rig.Origin.ToLocalDirection(hold.Outwards)), HeadPosition.y + OverEyes);
    }

    /// <summary>The hand goes up and down with the pointer, and nowhere else: a hold has its place on the wall.</summary>
    private bool PullDown(DesktopHand hand, in Aim aim, float seconds)
    {
        if (HoldOf(hand) is not { } hold) return false;

        float pulled = SpotOnWall(aim, rig.Origin.ToLocalDirection(hold.Outwards)).y - seenAtGrab.y;
        hand.Follow(handOnHold + (Vector3.Up * pulled), rotationAtGrab, seconds);
        return true;
    }

    /// <summary>The wall fills the view, and the pointer gets all over it.</summary>
    private void WatchWall()
    {
        if (HoldOf(Hand) is null && HoldOf(OtherHand) is null) return;

        (watched, wantedLean) = (wallBeforeEyes, Vector3.ClampLength(MathUtils.SetY(wantedLean, 0f), MostLeanOnWall));
    }

    private Vector3 SpotOnWall(in Aim aim, Vector3 outwards)
    {
        var (eye, way) = aim;
        float approach = MathF.Min(Vector3.Dot(way, outwards), -LeastSlant);
        return eye + (way * (Vector3.Dot(seenAtGrab - eye, outwards) / approach));
    }
}
