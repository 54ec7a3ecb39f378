namespace QuillfenVR;

// Things for both hands: whoever takes one has soon each in the hand on its own side. Tips wait before the player, and meet while they are used; weights follow the mouse.
public partial class DesktopPlayer
{
    private const float LeastApart = 0.16f; // from the middle
    private const float TipsApart = 0.045f, AtPartner = 0.06f, ShortestTouch = 0.09f; // metres, and seconds
    private const float TipsUp = 0.55f, TipsAhead = 0.5f;

    private static readonly Vector3 TipsMeet = new(0f, -0.17f, 0.52f);

    /// <summary>For the left and the right hand; none while no such thing is in use.</summary>
    private readonly GrabbableItem[] pair = new GrabbableItem[2];
    private float tipsTouchUntil;
    private bool hasBoth;

    /// <summary>The other hand uses what it holds, too: with the button that else changes hands.</summary>
    private bool UsesOtherHand => pair[0] is not null && controls.switchHands.IsDown;

    /// <summary>False without such a pair.</summary>
    private bool UsePair(float seconds)
    {
        if (pair[0] is null && !ChoosePair()) return false;
        if ((!controls.grab.IsDown && !isOnPoles) || !pair[0] || !pair[1] || (Hand.Held == null && OtherHand.Held == null) || (isOnPoles && ArePolesGone()))
        {
            Array.Clear(pair);
            isOnPoles = hasBoth = false;
            foreach (var hand in hands) hand.KeepsHold = false; // who lets go of one lets go of both
            return false;
        }
        wantedLean = Vector3.Zero;
        Hand.Guide.Wanted = null;
        bool areReady = Fetch(hands[0], pair[0], seconds) & Fetch(hands[1], pair[1], seconds);
        if (isOnPoles) Hand.KeepsHold = true;
        if (!areReady) return true;
        if (isOnPoles)
        {
            if (Hand.Held.Get<IPaddlesInPairs>() is not null) Paddle(seconds);
            else LeanOnPoles(seconds);
            return true;
        }

        // They were taken off a table, but are held up.
        if (!hasBoth && Hand.Held.Get<IWorksInPairs>().End is null) LookAt(rig.Origin.ToWorldPoint(HeadPosition + (Quaternion.Euler(UsualPitch, yaw, 0f) * Vector3.Forward)));
        hasBoth = true;
        if (controls.use.WentDown) tipsTouchUntil = Time.RealNow + ShortestTouch;
        bool touches = controls.use.IsDown || Time.RealNow < tipsTouchUntil;
        foreach (var hand in hands)
            if (hand.Held.Get<IWorksInPairs>().End is { } end) LeadToPartner(hand, end, touches, seconds);
            else Strike(hand, PoseOfMouse with { x = MathF.Max(PoseOfMouse.x, LeastApart) }, seconds);
        return true;
    }

    private bool ChoosePair()
    {
        if (!controls.grab.IsDown || OtherHand.Held != null || Hand.Held == null || Hand.Held.Get<IWorksInPairs>() is not { Partner: { } partner } || !partner) return false;

        var toPartner = rig.Origin.ToLocalPoint(partner.Transform.Position) - rig.Origin.ToLocalPoint(Hand.Held.Transform.Position);
        if (!CanReach(Shoulder(OtherHand), rig.Origin.ToLocalPoint(partner.Transform.Position))) return false;

        bool isPartnerRight = (Heading.Inverse * toPartner).x > 0f;
        (pair[0], pair[1]) = isPartnerRight ? (Hand.Held, partner) : (partner, Hand.Held);
        isOnPoles = Hand.Held.Get<ISteersInPairs>() is not null;
        return true;
    }

    /// <summary>True once the hand has it, if need be out of the other one.</summary>
    private bool Fetch(DesktopHand hand, GrabbableItem item, float seconds)
    {
        if (hand.Held == item) return true;
        if (hand.Held != null) return false; // the other hand comes for it

        var place = rig.Origin.ToLocalPoint(item.Transform.Position);
        hand.Guide.IsSoft = true;
        hand.Follow(place, Heading, seconds, 2f * CalmHand);
        if (Vector3.Distance(hand.Position, place) > AtPartner) return false;

        hand.Interaction.GrabGrabbable(item);
        item.WorldItem.GetPropertyItem<AttachItem>()?.PullOff();
        if (hand == OtherHand) hand.KeepsHold = true;
        return hand.Held == item;
    }

    private void LeadToPartner(DesktopHand hand, Ray end, bool touches, float seconds)
    {
        var palm = hand.Interaction.Transform;
        var into = HeadRotation * new Vector3(-hand.SideSign, TipsUp, TipsAhead).Normalized;
        var rotation = Quaternion.FromTo(hand.Rotation * palm.ToLocalDirection(end.direction), into) * hand.Rotation;
        var meeting = Eyes + (HeadRotation * (TipsMeet + new Vector3(touches ? 0f : hand.SideSign * TipsApart * 0.5f, 0f, 0f)));
        hand.Follow(meeting - (rotation * palm.ToLocalPoint(end.origin)), rotation, seconds);
    }
}
