/*
 * Keeps the link between a hand and its tool the same from both ends. SetTool stows the old tool,
 * frees the new one from any other user, then assigns it and listens for its release. When the
 * tool reports that release, the handler clears CurrentTool, whichever side began it. The static
 * methods find the ToolUser through the hand's WorldItem.
 */
namespace QuillfenVR;

/// <summary>Knows which tool a hand wears: one at most, and no other hand wears it.</summary>
public class ToolUser : PropertyItem
{
    public HandController HandController { get; private set; }
    public HandTool CurrentTool { get; private set; }
    public Handedness Handedness => HandController.Handedness;
    public InteractionHandController InteractionHandController => HandController == null ? null : HandController.InteractionHandController;

    private static ToolUser Of(WorldItem hand) => hand.GetPropertyItem<ToolUser>();
    private static List<HandController> Hands => Rig.Hands;

    public static bool IsHoldingTool(WorldItem hand) => Of(hand) is { } user && user.CurrentTool != null;
    public static bool CanStowCurrentTool(WorldItem hand) => IsHoldingTool(hand) && Of(hand).CurrentTool.CanStow;
    /// <summary>
    /// Null while that hand has no HandWorldItem, but Rig.Hands must hold a hand of this side, or
    /// First throws.
    /// </summary>
    public static ToolUser GetByHand(Handedness side) =>
        Hands.First(h => h.Handedness == side).InteractionHandController.HandWorldItem is { } hand ? Of(hand) : null;

    public static bool StowToolInHand(WorldItem hand)
    {
        if (!IsHoldingTool(hand)) return false;

        Of(hand).CurrentTool.Stow();
        return true;
    }

    public static void StowToolInHandOppositeTo(WorldItem hand)
    {
        if (Of(hand) is { } user && Hands.First(h => h != user.HandController).InteractionHandController.HandWorldItem is { } other) StowToolInHand(other);
    }

    /// <summary>
    /// Must come before Handedness is read, which goes through HandController without a null check.
    /// </summary>
    public void SetHandController(HandController hand) => HandController = hand;

    /// <summary>Takes a tool, out of the other hand if need be. What the hand wore is stowed first.</summary>
    public void SetTool(HandTool tool)
    {
        if (ReferenceEquals(tool, CurrentTool)) return;

        if (CurrentTool != null) CurrentTool.Stow();
        // The other hand's ToolUser hears of this through its own handler and clears its
        // CurrentTool.
        if (tool != null && tool.CurrentUser != null) tool.UnassignFromHand();
        CurrentTool = tool;
        if (tool == null) return;

        tool.AssignToHand(this);
        tool.OnUnassignedFromHand += CurrentTool_OnUnassignedFromHand;
    }

    private void CurrentTool_OnUnassignedFromHand(HandTool tool, ToolUser user)
    {
        if (tool != CurrentTool || user != this) return;

        // Taking the same tool again subscribes anew, so without this the handler would run twice.
        tool.OnUnassignedFromHand -= CurrentTool_OnUnassignedFromHand;
        CurrentTool = null;
    }
}
