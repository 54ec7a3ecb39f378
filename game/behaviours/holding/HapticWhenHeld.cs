/*
 * Adds one haptic to the hand that grabs an item and drives its pulse rate from a looping curve.
 * Manual updates are registered on grab and unregistered on release, so the curve advances only in
 * between.
 */
using QuillfenVR;

/// <summary>Purrs, ticks or rattles in the hand that holds it.</summary>
public class HapticWhenHeld : Component, IManualUpdate
{
    private const float PulseLength = 0.1f;

    /// <summary>Pulse rate over seconds, again and again.</summary>
    [Authored] private Curve hapticCurve = new();
    [Authored] private float intensityMultiplier = 1f;
    [Authored] private GrabbableItem grabbableItem;

    private readonly HapticInfoObject hapticInfoObject = new(0f, PulseLength);
    /// <summary>
    /// t isn't reset on a grab: the curve goes on from where the last hold left it.
    /// </summary>
    private float duration, t;

    protected override void OnCreated()
    {
        duration = hapticCurve.TotalTime();
        hapticInfoObject.SetAsPermanent();
    }

    protected override void OnEnabled()
    {
        grabbableItem.OnGrabbed += GrabbableItem_OnGrabbed;
        grabbableItem.OnReleased += GrabbableItem_OnReleased;
    }

    protected override void OnDisabled()
    {
        grabbableItem.OnGrabbed -= GrabbableItem_OnGrabbed;
        grabbableItem.OnReleased -= GrabbableItem_OnReleased;
        // The release can no longer be heard once the handlers are off, so it is played out here;
        // otherwise the haptic and the updates would outlast the component's being enabled.
        if (grabbableItem.IsCurrInHand) GrabbableItem_OnReleased(grabbableItem, grabbableItem.CurrInteractableHand);
    }

    private void GrabbableItem_OnGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        if (!hand.HapticsController.ContainsHaptic(hapticInfoObject)) hand.HapticsController.AddNewHaptic(hapticInfoObject);
        UpdateManager.RegisterManualUpdate(this);
    }

    private void GrabbableItem_OnReleased(GrabbableItem item, InteractionHandController hand)
    {
        UpdateManager.UnRegisterManualUpdate(this);
        hand.HapticsController.RemoveHaptic(hapticInfoObject);
    }

    public void ManualUpdate()
    {
        // With a curve of 2 seconds, 1.95 plus a frame of 0.1 wraps to 0.05. A curve without
        // length stays at 0, as a remainder by zero would give NaN.
        t = duration > 0f ? (t + Time.Delta) % duration : 0f;
        hapticInfoObject.PulseRateMicroSec = hapticCurve.Evaluate(t) * intensityMultiplier;
        hapticInfoObject.Restart();
    }
}
