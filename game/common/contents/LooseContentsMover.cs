using QuillfenVR;

/// <summary>What lies on a tray stays on it while a hand carries the tray.</summary>
public class LooseContentsMover : ContentsMover
{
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

    protected override bool CanNest(PhysicsItem item) =>
        base.CanNest(item) && !item.HasPhysicsItemParent && (item.PrimaryRigidbody.IsAsleep || item.Velocity.Length <= FastestAtRest);

    private void Carried(GrabbableItem item, InteractionHandController hand) => NestAll(physicsItemZone);
    private void Released(GrabbableItem item, InteractionHandController hand) => UnnestAll();
}
