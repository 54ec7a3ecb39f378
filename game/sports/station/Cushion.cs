using QuillfenVR;

/// <summary>Takes the speed out of what falls onto it, so that also a bouncing ball stays there.</summary>
public class Cushion : Component
{
    [Authored] private BaseCollectionZone zone;

    /// <summary>The part of its speed up and down that it keeps at each touch.</summary>
    [Authored] private float kept = 0.12f;

    /// <summary>Metres a second: with more it would roll over the rim.</summary>
    [Authored] private float mostAside = 0.8f;

    protected override void OnEnabled() => zone.OnItemEnterTrigger += Catch;
    protected override void OnDisabled() => zone.OnItemEnterTrigger -= Catch;

    private void Catch(PhysicsItem item, BaseCollectionZone touched)
    {
        if (item.GrabbableItem is { IsCurrInHand: true } || item.PrimaryRigidbody is not { IsKinematic: false } body) return;

        body.Velocity = MathUtils.SetY(Vector3.ClampLength(MathUtils.SetY(body.Velocity, 0f), mostAside), body.Velocity.y * kept);
    }
}
