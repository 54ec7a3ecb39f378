using QuillfenVR;

/// <summary>A pocket that always has an exit burrito. There is never more than one of them: when it comes out of the pocket, the last one is gone.</summary>
public class ExitBurritoSlot : Component
{
    [Authored] private AttachPoint exitBurritoAttachPoint;
    [Authored] private OneShotEffect exitBurritoSpawnEffect;

    private ExitBurrito currentBurrito;

    protected override void OnEnabled() => RefillBurritoIfNeeded();

    /// <summary>One that nobody has eaten goes with its pocket.</summary>
    protected override void OnDisabled()
    {
        if (currentBurrito && !exitBurritoAttachPoint.HasChildren && !currentBurrito.GrabbableItem.IsCurrInHand) Destroy(currentBurrito.SceneObject);
    }

    public void RefillBurritoIfNeeded()
    {
        if (exitBurritoAttachPoint.HasChildren || exitBurritoAttachPoint.IsRefilling || (currentBurrito && currentBurrito.GrabbableItem.IsCurrInHand)) return;

        if (currentBurrito is not null) currentBurrito.OnShouldRespawn -= RefillBurritoIfNeeded;
        exitBurritoAttachPoint.ForceRefill(immediate: true, playAudio: true);
        currentBurrito = exitBurritoAttachPoint.FirstAttachedItem.Get<ExitBurrito>();
        currentBurrito.OnShouldRespawn += RefillBurritoIfNeeded;
        if (OneShotEffectManager.Instance) OneShotEffectManager.Instance.PlayEffect(exitBurritoSpawnEffect, exitBurritoAttachPoint.Transform.Position, Quaternion.Identity);
    }
}
