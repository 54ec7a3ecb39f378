/*
 * Taking the tray and each update in the hand try to nest what is in the zone, so a thing that was
 * still sliding at first is taken once it rests. Letting go frees it all.
 */
using QuillfenVR;

/// <summary>What lies on a tray stays on it while a hand carries the tray.</summary>
public class LooseContentsMover : ContentsMover
{
    /// <summary>Metres a second, as seen from the tray.</summary>
    private const float FastestAtRest = 0.1f;

    [Authored] private GrabbableItem grabbable;
    [Authored] private BaseCollectionZone physicsItemZone;

    protected override void OnEnabled()
    {
        grabbable.OnGrabbed += Carried;
        grabbable.OnGrabbedUpdate += Carried;
        grabbable.OnReleased += Released;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        grabbable.OnGrabbed -= Carried;
        grabbable.OnGrabbedUpdate -= Carried;
        grabbable.OnReleased -= Released;
    }

    /// <summary>
    /// Speed is measured against the tray at the item's own place: on a tray moving at 2 m/s, an
    /// item at 2.05 the same way counts as resting, one at 2.2 doesn't.
    /// </summary>
    protected override bool CanNest(PhysicsItem item) =>
        base.CanNest(item)
        && !item.HasPhysicsItemParent
        && (item.PrimaryRigidbody.IsAsleep || (item.Velocity - TrayVelocityAt(item.Position)).Length <= FastestAtRest);

    private Vector3 TrayVelocityAt(Vector3 place) => grabbable.Rigidbody.Alive is { } tray ? tray.VelocityAt(place) : Vector3.Zero;

    private void Carried(GrabbableItem item, InteractionHandController hand) => NestAll(physicsItemZone);
    private void Released(GrabbableItem item, InteractionHandController hand) => UnnestAll();
}
