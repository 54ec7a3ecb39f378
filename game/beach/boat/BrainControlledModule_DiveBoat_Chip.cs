/*
 * Runs the repair step for the chip: EnableChipStep opens the slot and its door, and the base
 * class then passes on what is put in. ThingPutIn accepts only a repaired chip of the right data,
 * for which CompleteGoal closes the slot and completes the subgoal. The brain effect is completed
 * as soon as the step has opened, not when the chip is in.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Brain;

/// <summary>Wants back the chip from behind a little door, mended.</summary>
public class BrainControlledModule_DiveBoat_Chip : BoatSlotModule
{
    [Authored] private GoalData subGoalToComplete;
    [Authored] private WorldItemData validChipData;
    [Authored] private UniqueObjectData backpackUniqueObjectData;
    [Authored] private ClipPlayer navChipSlotAnimator;
    [Authored] private AnimationClip inAnimation, outAnimation;
    [Authored] private AudioSourceHelper audioSourceHelper;
    [Authored] private SoundClip slotDoorAudioClip;
    [Authored] private OneShotEffect incorrectChipEffect;

    /// <summary>
    /// Looks among the enabled items first, then in the backpack, whose contents are asked for
    /// separately.
    /// </summary>
    private bool IsThereAChip => WorldItemTrackingManager.Instance.GetCurrentNumberOfItems(validChipData, includeDisabled: false) > 0
        || (UniqueObjectManager.Instance.GetComponentByUniqueObjectData<WorldItem>(backpackUniqueObjectData) is { } backpack
            && BackpackController.DoesContainItem(backpack, validChipData, 1));

    protected override void OnCreated()
    {
        base.OnCreated();
        // The slot begins empty when the step is done or a chip is already about, so that it
        // doesn't hold a second one.
        if (GoalManager.Instance.IsGoalCompleted(subGoalToComplete) || IsThereAChip) attachPoint.InitialChildCount = 0;
    }

    public void EnableChipStep(BrainEffectInstance requestingEffect)
    {
        navChipSlotAnimator.PlayForwards(inAnimation);
        SetOpen(true);
        audioSourceHelper.Play(slotDoorAudioClip);
        OneShotEffectManager.Instance.PlayEffect(incorrectChipEffect, Transform.Position, Transform.Rotation, mute: true);
        Complete(requestingEffect);
    }

    protected override void ThingPutIn(Attachment attachment)
    {
        var chip = attachment.ChildItem.WorldItem;
        // A chip without a RepairableItem fails the pattern just as a broken one does. The slot
        // stays open after a wrong thing, so one can try again.
        if (chip.Data == validChipData && chip.GetPropertyItem<RepairableItem>() is { CurrentState: RepairableItem.States.Repaired }) CompleteGoal(attachment);
        else OneShotEffectManager.Instance.PlayEffect(incorrectChipEffect, Transform.Position, Transform.Rotation);
    }

    public void CompleteGoal(Attachment attachment)
    {
        // Closed before the goal is completed, so whatever that sets off finds the slot shut.
        SetOpen(false);
        GoalManager.Instance.CompleteGoal(subGoalToComplete);
        navChipSlotAnimator.PlayForwards(outAnimation);
        audioSourceHelper.Play(slotDoorAudioClip);
    }
}
