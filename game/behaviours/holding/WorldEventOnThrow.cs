using System.Collections;
using QuillfenVR;

/// <summary>Reports that an item was thrown, and not just put down.</summary>
public class WorldEventOnThrow : Component
{
    [Authored] private PickupableItem pickupable;

    /// <summary>Metres a second.</summary>
    [Authored] private float leastSpeed = 1.5f;

    protected override void OnEnabled() => pickupable.OnReleasedWasNotSwappedBetweenHands += Pickupable_OnLetGo;
    protected override void OnDisabled() => pickupable.OnReleasedWasNotSwappedBetweenHands -= Pickupable_OnLetGo;

    private void Pickupable_OnLetGo(GrabbableItem item, InteractionHandController hand)
    {
        if (IsActive) Start(ReportThrow());
    }

    private IEnumerator ReportThrow()
    {
        yield return null; // the hand gives it its speed last
        if (!pickupable.IsCurrInHand && pickupable.Rigidbody is { } body && body.Velocity.Length >= leastSpeed) pickupable.WorldItem.Report(WorldEvents.THROWN);
    }
}
