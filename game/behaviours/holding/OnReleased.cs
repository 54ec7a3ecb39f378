/*
 * Two reactions to an item that is let go and not just passed to the other hand. One turns gravity
 * on; the other makes the item ungrabbable, waits, then plays an optional effect and destroys its
 * object.
 */
using QuillfenVR;

/// <summary>What hung in the air falls once the player has had it.</summary>
public class AddGravityOnReleaseNotSwapped : Component
{
    [Authored] private PickupableItem pickupable;

    protected override void OnEnabled() => pickupable.OnReleasedWasNotSwappedBetweenHands += Pickupable_OnLetGo;
    protected override void OnDisabled() => pickupable.OnReleasedWasNotSwappedBetweenHands -= Pickupable_OnLetGo;

    private void Pickupable_OnLetGo(GrabbableItem item, InteractionHandController hand)
    {
        if (item.Rigidbody != null) item.Rigidbody.UseGravity = true;
    }
}

/// <summary>Can be taken once; let go, it is gone after a while.</summary>
public class DestroyOnRelease : Component
{
    [Authored] private GrabbableItem grabbable;
    [Authored] private float delay = 2f;
    [Authored] private OneShotEffect destroyParticle;

    private bool waitingOnDestroy;

    protected override void OnEnabled()
    {
        // Once the wait has begun, enabling the component again must not subscribe again, or
        // another release could schedule a second destruction.
        if (!waitingOnDestroy) grabbable.OnReleasedWasNotSwappedBetweenHands += Grabbable_OnLetGo;
    }

    protected override void OnDisabled() => grabbable.OnReleasedWasNotSwappedBetweenHands -= Grabbable_OnLetGo;

    protected override void OnDestroyed()
    {
        // If the object goes before the delay is up, the pending call is withdrawn, so DestroyNow
        // doesn't run on something already destroyed.
        if (waitingOnDestroy) TimeManager.CancelInvoke(DestroyNow);
    }

    private void Grabbable_OnLetGo(GrabbableItem item, InteractionHandController hand)
    {
        // OnDisabled removes the handler again later, which does nothing when it is already gone.
        grabbable.OnReleasedWasNotSwappedBetweenHands -= Grabbable_OnLetGo;
        grabbable.Enabled = false;
        waitingOnDestroy = true;
        TimeManager.Invoke(DestroyNow, delay);
    }

    private void DestroyNow()
    {
        if (destroyParticle != null) OneShotEffectManager.Instance.PlayEffect(destroyParticle, Transform.Position, Transform.Rotation, mute: true);
        Destroy(SceneObject);
    }
}
