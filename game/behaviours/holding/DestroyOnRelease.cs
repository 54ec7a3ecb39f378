using QuillfenVR;

/// <summary>Let go, it can't be taken again, and is gone after a while.</summary>
public class DestroyOnRelease : Component
{
    [Authored] private GrabbableItem grabbable;
    [Authored] private float delay = 2f;
    [Authored] private float slowestThrow; // metres a second: what is let go slower was put down, and stays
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
        if (item.Rigidbody is { } body && body.Velocity.Length < slowestThrow) return;

        grabbable.OnReleasedWasNotSwappedBetweenHands -= Grabbable_OnLetGo;
        grabbable.Enabled = false;
        waitingOnDestroy = true;
        Add<LaidOutAnew>(); // whoever quits now doesn't find it the next day
        TimeManager.Invoke(DestroyNow, delay);
    }

    private void DestroyNow()
    {
        if (destroyParticle != null) OneShotEffectManager.Instance.PlayEffect(destroyParticle, Transform.Position, Transform.Rotation, mute: true);
        Destroy(SceneObject);
    }
}
