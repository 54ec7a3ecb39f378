/*
 * Follows the piece while it is held and notes whether it is within stow range of the shoulder.
 * Feel keeps that note up to date, and LetGo acts on the last one, stowing the tool in the hand
 * opposite to the one that let go.
 */
using QuillfenVR;

/// <summary>Belongs to a tool that the other hand wears: let go of over the shoulder, it puts that away.</summary>
public class ToolDetachablePiece : PropertyItem
{
    private readonly HapticInfoObject haptic = new(HandTool.HAPTICS_GRAB_PULSE_RATE_MICRO_SEC, HandTool.HAPTICS_GRAB_LENGTH_SECONDS);
    private PickupableItem held;
    private bool isInShoulderStowRange;

    public static bool Exists(WorldItem item) => item.GetPropertyItem<ToolDetachablePiece>() is not null;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        held = Get<PickupableItem>();
        held.OnGrabbedUpdate += Feel;
        held.OnReleasedWasNotSwappedBetweenHands += LetGo;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        held.OnGrabbedUpdate -= Feel;
        held.OnReleasedWasNotSwappedBetweenHands -= LetGo;
    }

    private void Feel(GrabbableItem item, InteractionHandController hand)
    {
        // Compared with the last update, so the hand feels one pulse on entering the range and not
        // one for every update spent in it.
        bool wasInRange = isInShoulderStowRange;
        isInShoulderStowRange = BackpackShoulderZone.IsInStowRange(Transform.Position, useLargeStowRange: false);
        if (isInShoulderStowRange && !wasInRange) hand.HapticsController.Play(haptic);
    }

    private void LetGo(GrabbableItem item, InteractionHandController hand)
    {
        if (isInShoulderStowRange) ToolUser.StowToolInHandOppositeTo(hand.HandWorldItem);
        // Cleared, so that a new grab within range pulses again.
        isInShoulderStowRange = false;
    }
}
