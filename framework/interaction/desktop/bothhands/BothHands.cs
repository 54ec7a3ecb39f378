namespace QuillfenVR.Desktop;

/// <summary>Both buttons with two empty hands: these close side by side, and part as the mouse is moved.</summary>
internal sealed class BothHands(DesktopPlayer player)
{
    private const float Touching = 0.07f, Apart = 0.75f; // metres between the hands
    private const float ApartPerPush = 0.5f;

    private static readonly Vector3 BeforeChest = new(0f, -0.12f, 0.45f);

    private float gap; // 0 while each hand is on its own
    private bool areClosed;
    private bool isDue; // both buttons went down, but the hand hasn't closed yet

    /// <summary>They have met, and hold whatever was between them.</summary>
    public bool AreClosed => gap > 0f && areClosed;

    public bool AreFree =>
        player.Hand.Held == null
        && player.OtherHand.Held == null
        && player.Hand.Interaction.IsInteractionActive
        && player.OtherHand.Interaction.IsInteractionActive;

    /// <summary>Both buttons are down, whichever was first, and there was nothing to take: the hands close.</summary>
    public bool Begin()
    {
        var (grab, other) = (player.Controls.grab, player.Controls.switchHands);
        isDue = grab.IsDown && other.IsDown && AreFree && (isDue || grab.WentDown || other.WentDown);
        if (!isDue || !player.Hand.IsClosed || player.Clicks.IsOnItsWay) return isDue && grab.WentDown; // it shows a moment later

        (gap, areClosed, isDue) = (Touching, false, false);
        player.Posture.StandUpright();
        return true;
    }

    /// <summary>False once a button was let go.</summary>
    public bool Lead(float seconds)
    {
        if (gap == 0f) return false;

        if (!player.Controls.grab.IsDown || !player.Controls.switchHands.IsDown || !AreFree)
        {
            gap = 0f;
            return false;
        }
        foreach (var hand in player.Hands)
        {
            (hand.Guide.Wanted, hand.Guide.Offer, hand.Guide.IsSoft, hand.Guide.IsIdle) = (null, null, true, false);
            hand.Follow(player.Eyes + (player.HeadRotation * (BeforeChest + new Vector3(hand.SideSign * gap * 0.5f, 0f, 0f))), player.HeadRotation, seconds);
        }
        areClosed |= Vector3.Distance(player.Hand.Position, player.OtherHand.Position) < Touching * 1.1f;
        return true;
    }

    /// <summary>What the mouse is pushed goes into the gap, not to the pointer.</summary>
    public Vector2 Part(Vector2 push)
    {
        if (gap == 0f) return push;

        if (areClosed) gap = MathF.Min(gap + (MathF.Abs(push.x) * ApartPerPush), Apart);
        return Vector2.Zero;
    }
}
