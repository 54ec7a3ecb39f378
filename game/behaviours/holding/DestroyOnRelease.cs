using QuillfenVR;

/// <summary>Can be taken once; let go, it is gone after a while.</summary>
public class DestroyOnRelease : Component
{
    [Authored] private GrabbableItem grabbable;
    [Authored] private float delay = 2f;
    [Authored] private OneShotEffect destroyParticle;

    private bool waitingOnDestroy;

    protected override void OnEnabled()
    {
        if (!waitingOnDestroy) grabbable.OnReleasedWasNotSwappedBetweenHands += Grabbable_OnLetGo;
    }

    protected override void OnDisabled() => grabbable.OnReleasedWasNotSwappedBetweenHands -= Grabbable_OnLetGo;

    protected override void OnDestroyed()
    {
        if (waitingOnDestroy) TimeManager.CancelInvoke(DestroyNow);
    }

    private void Grabbable_OnLetGo(GrabbableItem item, InteractionHandController hand)
    {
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
