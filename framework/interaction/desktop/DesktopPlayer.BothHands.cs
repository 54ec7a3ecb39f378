namespace QuillfenVR;

// Both buttons with two empty hands: these close side by side, and part as the mouse is moved.
public partial class DesktopPlayer
{
    private const float Touching = 0.07f, Apart = 0.75f; // metres between the hands
    private const float ApartPerPush = 0.5f;

    private static readonly Vector3 BeforeChest = new(0f, -0.12f, 0.45f);

    private float gapOfBoth; // 0 while each hand is on its own
    private bool areBothClosed;

    private bool AreBothFree => Hand.Held == null && OtherHand.Held == null && Hand.Interaction.IsInteractionActive && OtherHand.Interaction.IsInteractionActive;

    private void BringHandsTogether()
    {
        (gapOfBoth, areBothClosed) = (Touching, false);
        wantedLean = Vector3.Zero;
    }

    /// <summary>False once a button was let go.</summary>
    private bool PartHands(float seconds)
    {
        if (gapOfBoth == 0f) return false;

        if (!controls.grab.IsDown || !controls.switchHands.IsDown || !AreBothFree)
        {
            gapOfBoth = 0f;
            return false;
        }
        foreach (var hand in hands)
        {
            (hand.Guide.Wanted, hand.Guide.Offer, hand.Guide.IsSoft) = (null, null, true);
            hand.Follow(Eyes + (HeadRotation * (BeforeChest + new Vector3(hand.SideSign * gapOfBoth * 0.5f, 0f, 0f))), HeadRotation, seconds);
        }
        areBothClosed |= Vector3.Distance(Hand.Position, OtherHand.Position) < Touching * 1.1f;
        return true;
    }

    /// <summary>What the mouse is pushed goes into the gap, not to the pointer.</summary>
    private Vector2 Part(Vector2 push)
    {
        if (gapOfBoth == 0f) return push;

        if (areBothClosed) gapOfBoth = MathF.Min(gapOfBoth + (MathF.Abs(push.x) * ApartPerPush), Apart);
        return Vector2.Zero;
    }
}
