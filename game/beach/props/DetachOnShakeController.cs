/*
 * Drops what hangs on the attach point when a shake is detected while a hand holds this item, and
 * pushes the first attachment along the hand's velocity.
 */
using QuillfenVR;

/// <summary>Shaken in a hand, it flings off what is on it.</summary>
public class DetachOnShakeController : Component
{
    [Authored] private AttachPoint attachPoint;
    [Authored] private ShakingController shakingController;

    private PickupableItem pickupable;

    protected override void OnCreated() => pickupable = Get<PickupableItem>();
    protected override void OnEnabled() => shakingController.OnShakeDetected += Shaken;
    protected override void OnDisabled() => shakingController.OnShakeDetected -= Shaken;

    private void Shaken(ShakingController shaking)
    {
        if (!attachPoint.HasChildren || pickupable.CurrInteractableHand.Alive is not { } hand) return;

        // Picked before the detach, while the attach point still lists it.
        var flung = attachPoint.Attachments[0].ChildItem;
        attachPoint.ForceDetachChildren(playEffects: true);
        // As an impulse, it gives a heavy item less speed than a light one.
        flung.PhysicsItem.PrimaryRigidbody.AddForce(hand.GrabbedItemCurrVelocity * Time.UsualStep, ForceKind.Impulse);
    }
}
