/*
 * Opens a slot for a filter and completes the subgoal once a clean one is put in.
 */
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Wants a clean filter.</summary>
public class BrainControlledModule_DiveBoat_Filter : BoatSlotModule
{
    [Authored] private GoalData subgoal;

    public void EnableFilterStep(BrainEffectInstance requestingEffect)
    {
        SetOpen(true);
        Complete(requestingEffect);
    }

    protected override void ThingPutIn(Attachment attachment)
    {
        // Anything dirty, or without a LiquidChangingItem, is passed over in silence and the slot
        // stays open.
        if (attachment.ChildItem.WorldItem.GetPropertyItem<LiquidChangingItem>() is { Clean: true }) CompleteGoal(attachment);
    }

    public void CompleteGoal(Attachment attachment)
    {
        SetOpen(false);
        GoalManager.Instance.CompleteGoal(subgoal);
    }
}
