using QuillfenVR;

// Tools that the player has earned, and what sits on the side of the better hand.
public partial class BackpackController
{
    [Authored] private BackpackToolSlot[] toolSlots = [];
    [Authored] private HandednessTransform[] handednessTransforms = [];

    /// <summary>What is only on one side of it, as a strap with its buckle.</summary>
    [Authored] private SceneObject leftHandBackpackModel, rightHandBackpackModel;

    public BackpackToolSlot GetToolSlot(ToolType type) => Array.Find(toolSlots, s => s.ToolType == type);

    private BackpackToolSlot SlotOf(WorldItem tool) => Array.Find(toolSlots, s => s.Item == tool);

    /// <summary>Hangs the tools where the free hand finds them, and buckles the backpack there.</summary>
    public void SetHandedness(Handedness side)
    {
        foreach (var part in handednessTransforms) part.SetHandedness(side);
        leftHandBackpackModel.SetActive(side == Handedness.Left);
        rightHandBackpackModel.SetActive(side != Handedness.Left);
    }

    private void UnlockWhatIsEarned()
    {
        foreach (var slot in toolSlots) slot.SetUnlocked(slot.UnlockGoal == null || slot.UnlockGoal.IsComplete);
        ShowEmptyPockets();
    }

    private void GoalManager_OnGoalCompleted(GoalData goal)
    {
        if (goal == CameraGoal || Array.Exists(toolSlots, s => s.UnlockGoal == goal)) UnlockWhatIsEarned();
        if (goal == PutAwayGoal) ShowZipper();
    }
}
