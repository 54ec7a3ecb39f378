using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>A step of the boat's repair: a clean filter has to be in the slot.</summary>
public class BrainControlledModule_DiveBoat_Filter : BrainControlledModule
{
    [Authored] private AttachPoint attachPoint;
    [Authored] private GoalData subgoal;

    private bool isOpen, completed;

    protected override void OnStarted() => attachPoint.Enabled = isOpen;

    protected override void OnDestroyed()
    {
        attachPoint.OnAttached -= AttachPoint_OnAttached;
        base.OnDestroyed();
    }

    public void EnableFilterStep(BrainEffectInstance requestingEffect)
    {
        attachPoint.Enabled = isOpen = true;
        attachPoint.OnAttached -= AttachPoint_OnAttached;
        attachPoint.OnAttached += AttachPoint_OnAttached;
        Complete(requestingEffect);
    }

    private void AttachPoint_OnAttached(AttachPoint slot, Attachment attachment)
    {
        if (!completed && attachment.ChildItem.WorldItem.GetPropertyItem<LiquidChangingItem>() is { Clean: true }) CompleteGoal(attachment);
    }

    public void CompleteGoal(Attachment attachment)
    {
        completed = true;
        attachPoint.OnAttached -= AttachPoint_OnAttached;
        attachPoint.Enabled = isOpen = false; // and nobody takes out what it holds
        GoalManager.Instance.CompleteGoal(subgoal);
    }
}
