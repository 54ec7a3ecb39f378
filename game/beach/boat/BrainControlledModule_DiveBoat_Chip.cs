using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Brain;

/// <summary>A step of the boat's repair: the chip behind a little door has to be mended elsewhere, and brought back.</summary>
public class BrainControlledModule_DiveBoat_Chip : BrainControlledModule
{
    [Authored] private GoalData subGoalToComplete;
    [Authored] private AttachPoint attachPoint;
    [Authored] private WorldItemData validChipData;
    [Authored] private UniqueObjectData backpackUniqueObjectData;
    [Authored] private ClipPlayer navChipSlotAnimator;
    [Authored] private AnimationClip inAnimation, outAnimation;
    [Authored] private AudioSourceHelper audioSourceHelper;
    [Authored] private SoundClip slotDoorAudioClip;
    [Authored] private OneShotEffect incorrectChipEffect;

    private bool isOpen, completed;

    private bool IsThereAChip => WorldItemTrackingManager.Instance.GetCurrentNumberOfItems(validChipData, includeDisabled: false) > 0
        || (UniqueObjectManager.Instance.GetComponentByUniqueObjectData<WorldItem>(backpackUniqueObjectData) is { } backpack && BackpackController.DoesContainItem(backpack, validChipData, 1));

    protected override void OnCreated()
    {
        base.OnCreated();
        if (GoalManager.Instance.IsGoalCompleted(subGoalToComplete) || IsThereAChip) attachPoint.InitialChildCount = 0;
    }

    protected override void OnStarted() => attachPoint.Enabled = isOpen;

    protected override void OnDestroyed()
    {
        attachPoint.OnAttached -= AttachPoint_OnAttached;
        base.OnDestroyed();
    }

    public void EnableChipStep(BrainEffectInstance requestingEffect)
    {
        navChipSlotAnimator.PlayForwards(inAnimation);
        attachPoint.Enabled = isOpen = true;
        audioSourceHelper.Play(slotDoorAudioClip);
        OneShotEffectManager.Instance.PlayEffect(incorrectChipEffect, Transform.Position, Transform.Rotation, mute: true);
        attachPoint.OnAttached -= AttachPoint_OnAttached;
        attachPoint.OnAttached += AttachPoint_OnAttached;
        Complete(requestingEffect);
    }

    private void AttachPoint_OnAttached(AttachPoint slot, Attachment attachment)
    {
        if (completed) return;

        var chip = attachment.ChildItem.WorldItem;
        if (chip.Data == validChipData && chip.GetPropertyItem<RepairableItem>() is { CurrentState: RepairableItem.States.Repaired }) CompleteGoal(attachment);
        else OneShotEffectManager.Instance.PlayEffect(incorrectChipEffect, Transform.Position, Transform.Rotation);
    }

    public void CompleteGoal(Attachment attachment)
    {
        completed = true;
        GoalManager.Instance.CompleteGoal(subGoalToComplete);
        navChipSlotAnimator.PlayForwards(outAnimation);
        audioSourceHelper.Play(slotDoorAudioClip);
        attachPoint.OnAttached -= AttachPoint_OnAttached;
        attachPoint.Enabled = isOpen = false; // and nobody takes out what it holds
    }
}
