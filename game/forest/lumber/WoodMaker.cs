/*
 * Lets a lever drive a press. Lever movement only sets a flag; the next physics step wakes the
 * sleeping bodies in the zone and sets the clip to the lever's position. When the lever locks at
 * its upper end, the item on the plate gets a WoodItem, which does the rest.
 */
using QuillfenVR;

/// <summary>A press. At the end of its lever's way, what lies on the plate is made of wood.</summary>
public class WoodMaker : Component
{
    [Authored] private GrabbableHinge lever;
    [Authored] private AttachPoint itemAttach;

    /// <summary>The lever moves the press along the clip.</summary>
    [Authored] private ClipPlayer makerAnimation;
    [Authored] private AnimationClip stampClip;
    [Authored] private OneShotEffect dehydrate1FX;

    /// <summary>What lies about here feels the press.</summary>
    [Authored] private BaseCollectionZone wakeupZone;

    private bool animationDirty;

    protected override void OnEnabled()
    {
        lever.OnAxisValueChanged += Lever_OnAxisValueChanged;
        lever.OnUpperLocked += Lever_OnUpperLocked;
    }

    protected override void OnDisabled()
    {
        lever.OnAxisValueChanged -= Lever_OnAxisValueChanged;
        lever.OnUpperLocked -= Lever_OnUpperLocked;
    }

    private void Lever_OnAxisValueChanged(LimitedIndirectGrabbableController moved) => animationDirty = true;

    protected override void OnPhysicsStep()
    {
        if (!animationDirty) return;

        // Cleared before the work, so several moves between two steps cost one sample.
        animationDirty = false;
        foreach (var entry in wakeupZone.ActivePhysicsItemsTriggerInfo)
            if (entry.PhysicsItem is { HasRigidbody: true, PrimaryRigidbody: { IsAsleep: true } sleeper }) sleeper.Wake();
        makerAnimation.SetToNormalizedTimeAndSample(stampClip, lever.NormalizedAxisValue);
    }

    private void Lever_OnUpperLocked(GrabbableHinge locked, bool isInitial)
    {
        // A lock that is reported as initial is no stroke of the press, and an empty plate has
        // nothing to change.
        if (isInitial || itemAttach.FirstAttachedItem is not { } item) return;

        // An item that is wooden already gets no second WoodItem, but the effect still plays.
        if (!item.TryGet(out WoodItem _)) item.Add<WoodItem>();
        if (dehydrate1FX != null) OneShotEffectManager.Instance?.PlayEffect(dehydrate1FX, itemAttach.Transform.Position);
    }
}
