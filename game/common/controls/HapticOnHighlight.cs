/*
 * Gives the hand a short pulse when the item becomes selected, unless it is already held or was
 * let go within the last second. Each release stamps the time, and each selection is compared with
 * that stamp. It listens from its start until its destruction.
 */
using QuillfenVR;

/// <summary>A hand feels that it could take this item now; but not the hand that has just put it down.</summary>
public class HapticOnHighlight : Component
{
    private const float SecondsAfterRelease = 1f;

    [Authored] private PickupableItem pickupable;
    [Authored] private float hapticLength = 0.1f, hapticStrength = 800f;

    /// <summary>
    /// Minus infinity makes the time since release infinite, so the first selection already passes
    /// the one-second test.
    /// </summary>
    private float releaseTime = float.NegativeInfinity;

    protected override void OnStarted()
    {
        if (!pickupable) pickupable = Get<PickupableItem>();
        pickupable.InteractableItem.OnSelected += Highlighted;
        pickupable.OnReleased += Released;
    }

    protected override void OnDestroyed()
    {
        if (pickupable is null || !pickupable.InteractableItem) return;

        pickupable.InteractableItem.OnSelected -= Highlighted;
        pickupable.OnReleased -= Released;
    }

    private void Released(GrabbableItem item, InteractionHandController hand) => releaseTime = Time.Now;

    private void Highlighted(InteractableItem item)
    {
        if (Time.Now - releaseTime > SecondsAfterRelease && !pickupable.IsCurrInHand)
            item.CurrSelectingInteractionHandControllers[0].HapticsController.BeginBasicHaptic(hapticStrength, hapticLength);
    }
}
