using QuillfenVR;

namespace QuillfenVR
{
    /// <summary>Takes the worst of its speed from what falls into water or shoots out of it.</summary>
    public class LimitVelocityWhenEnteringBuoyancy : Component
    {
        [Authored] private BuoyancyBodyController buoyancyBodyController;

        /// <summary>Metres a second along each axis.</summary>
        [Authored] private Vector3 velocityClamp = new(3f, 3f, 3f);

        protected override void OnEnabled() => buoyancyBodyController.OnUnderwaterStateChange += LimitVelocity;
        protected override void OnDisabled() => buoyancyBodyController.OnUnderwaterStateChange -= LimitVelocity;

        private void LimitVelocity(BuoyancyBodyController body)
        {
            if (body.PhysicsItem.HasRigidbody)
                body.PhysicsItem.PrimaryRigidbody.Velocity = Vector3.Max(-velocityClamp, Vector3.Min(velocityClamp, body.PhysicsItem.Velocity));
        }
    }

    /// <summary>Shows bubbles while a body is under water, such as the player's head.</summary>
    public class UnderwaterEyeController : Component
    {
        [Authored] private ParticleSystem underwaterBubbles;
        [Authored] private BuoyancyBodyController buoyancyBodyController;

        protected override void OnCreated() => underwaterBubbles.Stop();
        protected override void OnEnabled() => buoyancyBodyController.OnUnderwaterStateChange += ShowBubbles;
        protected override void OnDisabled() => buoyancyBodyController.OnUnderwaterStateChange -= ShowBubbles;

        private void ShowBubbles(BuoyancyBodyController body)
        {
            if (body.IsAnyPercentageUnderwater) underwaterBubbles.Play();
            else underwaterBubbles.Stop();
        }
    }
}

/// <summary>Carries the water and what floats in it along with a basin that the player holds.</summary>
public class BuoyancyAreaMover : Component
{
    [Authored] private GrabbableItem grabbable;
    [Authored] private BuoyancyFluidArea fluidArea;
    [Authored] private PickupableItemCollectionZone pickupableZone;

    private Vector3 prevPosition;
    private Quaternion prevRotation = Quaternion.Identity;

    protected override void OnStarted()
    {
        grabbable.OnGrabbed += Grabbable_OnGrabbed;
        grabbable.OnReleased += Grabbable_OnReleased;
        Enabled = false;
    }

    protected override void OnEnabled() => (prevPosition, prevRotation) = (Transform.Position, Transform.Rotation);

    protected override void OnDestroyed()
    {
        grabbable.OnGrabbed -= Grabbable_OnGrabbed;
        grabbable.OnReleased -= Grabbable_OnReleased;
    }

    private void Grabbable_OnGrabbed(GrabbableItem item, InteractionHandController hand) => Enabled = true;
    private void Grabbable_OnReleased(GrabbableItem item, InteractionHandController hand) => Enabled = false;

    protected override void OnPhysicsStep()
    {
        var (position, rotation) = (Transform.Position, Transform.Rotation);
        if (position == prevPosition && rotation == prevRotation) return;

        fluidArea.ForceRefreshFluidPlane();
        var turn = rotation * prevRotation.Inverse;
        foreach (var item in pickupableZone.CollectionList)
        {
            // They turn with the basin where they are; the water takes them round if it must.
            if (item.Rigidbody is { IsKinematic: false } body && body) body.MoveTo(body.Position + position - prevPosition, (turn * body.Rotation).Normalized);
        }
        (prevPosition, prevRotation) = (position, rotation);
    }
}

/// <summary>No two bubbles are of one size.</summary>
public class BuoyancyBubbleMeshController : Component
{
    [Authored] private Transform[] scalers = [];

    private float initialScale = 1f;

    protected override void OnCreated()
    {
        if (scalers.Length > 0) initialScale = scalers[0].LocalScale.x;
    }

    protected override void OnEnabled()
    {
        float factor = SharedRandom.Range(0.85f, 1.1f);
        foreach (var scaler in scalers) scaler.LocalScale = Vector3.One * (initialScale * factor);
    }
}
