using static QuillfenVR.Desktop.Measures;

namespace QuillfenVR.Desktop;

/// <summary>Things for both hands: whoever takes one has soon each in the hand on its own side. Tips wait
/// before the player, and meet while they are used; weights follow the mouse.</summary>
internal sealed partial class Pairs(DesktopPlayer player)
{
    private const float TipsApart = 0.045f, AtPartner = 0.06f, ShortestTouch = 0.09f; // metres, and seconds
    private const float TipsUp = 0.55f, TipsAhead = 0.5f;
    private const string ForBothHands = "this takes both hands";

    private static readonly Vector3 TipsMeet = new(0f, -0.17f, 0.52f);

    /// <summary>For the left and the right hand; none while no such thing is in use.</summary>
    private readonly GrabbableItem[] pair = new GrabbableItem[2];
    private readonly (Vector3 Item, Quaternion Turn)[] stood = new (Vector3, Quaternion)[2]; // in the play space
    private float tipsTouchUntil, letGoAt;
    private bool hasBoth, stoodFree;

    public bool AreInUse => pair[0] is not null;

    /// <summary>The other hand uses what it holds, too: with the button that else changes hands.</summary>
    public bool UsesOtherHand => AreInUse && player.Controls.switchHands.IsDown;

    /// <summary>False without such a pair.</summary>
    public bool Lead(float seconds)
    {
        if (!AreInUse && !ChoosePair()) return false;
        if (PutsBack(seconds)) return true;
        if ((!player.Controls.grab.IsDown && !IsOnPoles)
            || !pair[0]
            || !pair[1]
            || (player.Hand.Held == null && player.OtherHand.Held == null && !isTakingAgain)
            || (IsOnPoles && ArePolesGone()))
        {
            LetGo();
            player.Clicks.IsRelieved = player.Hand.Held == null && player.Controls.grab.IsDown; // ski poles go back by themselves
            if (player.Clicks.IsRelieved) player.Reaching.Lower();
            return false;
        }
        player.Posture.StandUpright();
        player.Hand.Guide.Wanted = null;
        bool areReady = Fetch(player.Hands[0], pair[0], seconds) & Fetch(player.Hands[1], pair[1], seconds);
        if (IsOnPoles) player.Hand.HoldOn(ForBothHands);
        if (!areReady) return true;

        isTakingAgain = false;
        if (IsOnPoles)
        {
            if (player.Hand.Held.Get<IPaddlesInPairs>() is not null) Paddle(seconds);
            else LeanOnPoles(seconds);
            return true;
        }

        // They were taken off a table, but are held up.
        if (!hasBoth && player.Hand.Held.Get<IWorksInPairs>().End is null)
            player.LookAt(player.Origin.ToWorldPoint(player.HeadPosition + (Quaternion.Euler(View.UsualPitch, player.View.Yaw, 0f) * Vector3.Forward)));
        hasBoth = true;
        if (player.Controls.use.WentDown) tipsTouchUntil = Time.RealNow + ShortestTouch;
        bool touches = player.Controls.use.IsDown || Time.RealNow < tipsTouchUntil;
        foreach (var hand in player.Hands)
            if (hand.Held.Get<IWorksInPairs>().End is { } end) LeadToPartner(hand, end, touches, seconds);
            else player.Posing.Strike(hand, player.Posing.PoseOfMouse with { x = MathF.Max(player.Posing.PoseOfMouse.x, Posing.LeastApart) }, seconds);
        return true;
    }

    /// <summary>Whoever lets go looks at a play, and not at the stools from which the puppets came: there they stand again.</summary>
    private bool PutsBack(float seconds)
    {
        if (player.Controls.grab.IsDown) letGoAt = Time.RealNow;
        if (player.Controls.grab.IsDown
            || IsOnPoles
            || !hasBoth
            || !stoodFree
            || Time.RealNow > letGoAt + MostSecondsOnTheWay)
        {
            return false;
        }

        bool areThere = true;
        for (int i = 0; i < pair.Length; i++)
        {
            var (hand, (item, turn)) = (player.Hands[i], stood[i]);
            if (!pair[i] || hand.Held != pair[i] || !player.Posture.CanReach(player.Shoulder(hand), item)) return false;

            var (position, rotation) = hand.PoseToBring(item, turn);
            hand.Follow(hand.AcrossThenDown(position), rotation, seconds, LandingHand);
            hand.HoldOn(ForBothHands);
            areThere &= Vector3.Distance(hand.Position, position) < Landed;
        }
        // The hands open where they are, and leave a frame later: else they would take along what they hold.
        if (areThere) LetGo();
        return true;
    }

    /// <summary>Of both.</summary>
    private void LetGo()
    {
        PutDown();
        hasBoth = false;
        foreach (var hand in player.Hands) hand.LetGo();
    }

    /// <summary>Whoever puts down one of two weights is done with both, also where each hand has kept its own.</summary>
    public void NoteLeft(GrabbableItem thing)
    {
        if (thing.Alive?.Get<IWorksInPairs>() is { Partner: { } partner } && partner == player.OtherHand.Held) player.OtherHand.LetGo();
    }

    /// <summary>Both hands are on their own again.</summary>
    public void PutDown()
    {
        Array.Clear(pair);
        IsOnPoles = isTakingAgain = false;
    }

    private bool ChoosePair()
    {
        if (!player.Controls.grab.IsDown
            || player.OtherHand.Held != null
            || player.Hand.Held == null
            || player.Hand.Held.Get<IWorksInPairs>() is not { Partner: { } partner }
            || !partner)
        {
            return false;
        }

        var toPartner = player.Origin.ToLocalPoint(partner.Transform.Position) - player.Origin.ToLocalPoint(player.Hand.Held.Transform.Position);
        if (!player.Posture.CanReach(player.Shoulder(player.OtherHand), player.Origin.ToLocalPoint(partner.Transform.Position))) return false;

        bool isPartnerRight = (player.Heading.Inverse * toPartner).x > 0f;
        (pair[0], pair[1]) = isPartnerRight ? (player.Hand.Held, partner) : (partner, player.Hand.Held);
        for (int i = 0; i < pair.Length; i++)
            stood[i] = (player.Origin.ToLocalPoint(pair[i].Transform.Position), player.Origin.Rotation.Inverse * pair[i].Transform.Rotation);
        stoodFree = partner.WorldItem.GetPropertyItem<AttachItem>() is not { HasParent: true };
        IsOnPoles = player.Hand.Held.Get<ISteersInPairs>() is not null;
        if (IsOnPoles) player.Hand.Held.WorldItem.GetPropertyItem<AttachItem>()?.PullOff(); // it may be held up without a pull out of its hook
        return true;
    }

    /// <summary>True once the hand has it, if need be out of the other one.</summary>
    private bool Fetch(DesktopHand hand, GrabbableItem item, float seconds)
    {
        if (hand.Held == item) return true;
        if (hand.Held != null) return false; // the other hand comes for it

        var place = player.Origin.ToLocalPoint(item.Transform.Position);
        hand.Guide.IsSoft = true;
        hand.Follow(place, player.Heading, seconds, 2f * CalmHand);
        if (Vector3.Distance(hand.Position, place) > AtPartner) return false;

        player.TakenByHand[Array.IndexOf(player.Hands, hand)].Expect(item);
        hand.Interaction.GrabGrabbable(item);
        item.WorldItem.GetPropertyItem<AttachItem>()?.PullOff();
        if (hand == player.OtherHand) hand.HoldOn(ForBothHands);
        return hand.Held == item;
    }

    private void LeadToPartner(DesktopHand hand, Ray end, bool touches, float seconds)
    {
        var palm = hand.Interaction.Transform;
        var into = player.HeadRotation * new Vector3(-hand.SideSign, TipsUp, TipsAhead).Normalized;
        var rotation = Quaternion.FromTo(hand.Rotation * palm.ToLocalDirection(end.direction), into) * hand.Rotation;
        var meeting = player.Eyes + (player.HeadRotation * (TipsMeet + new Vector3(touches ? 0f : hand.SideSign * TipsApart * 0.5f, 0f, 0f)));
        hand.Follow(meeting - (rotation * palm.ToLocalPoint(end.origin)), rotation, seconds);
    }
}
