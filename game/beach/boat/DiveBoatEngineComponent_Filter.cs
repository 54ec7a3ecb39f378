/*
 * Completes this engine part when a clean filter is attached to its slot, then locks the filter in
 * and plays the closing animation.
 */
using QuillfenVR;

/// <summary>Wants a clean filter, and keeps it.</summary>
public class DiveBoatEngineComponent_Filter : DiveBoatEngineComponentController
{
    [Authored] private AttachPoint filterAttachPoint;
    [Authored] private ClipPlayer filterAnimation;
    [Authored] private AnimationClip openAnimation, closeAnimation;

    protected override void OnEnabled()
    {
        filterAttachPoint.OnChildAttached += FilterAttachPoint_OnChildAttached;
        // Jumps to the end of the matching clip, so the housing stands open or closed at once
        // without being seen to move.
        if (IsComplete && filterAnimation) filterAnimation.SetToNormalizedTimeAndSample(closeAnimation, 1f);
        else if (filterAnimation) filterAnimation.SetToNormalizedTimeAndSample(openAnimation, 1f);
    }

    protected override void OnDisabled() => filterAttachPoint.OnChildAttached -= FilterAttachPoint_OnChildAttached;

    private void FilterAttachPoint_OnChildAttached(AttachPoint slot, Attachment attachment)
    {
        // Anything without the liquid property, or not clean, stays in the slot without an effect.
        if (attachment.ChildItem.WorldItem.GetPropertyItem<LiquidChangingItem>() is not { Clean: true }) return;

        if (IsComplete) KeepFilter(); // it comes out of a saved game
        else CompleteComponent();
    }

    public override void CompleteComponent()
    {
        base.CompleteComponent();
        KeepFilter();
        if (filterAnimation) filterAnimation.PlayForwards(closeAnimation);
    }

    private void KeepFilter()
    {
        // With its pickup component disabled the filter cannot be taken out again; an empty slot
        // is simply passed over.
        if (filterAttachPoint.FirstAttachedItem is { PickupableItem: { } filter }) filter.Enabled = false;
    }
}
