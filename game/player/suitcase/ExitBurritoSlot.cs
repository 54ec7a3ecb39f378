using QuillfenVR;

/// <summary>A pocket that always has an exit burrito. There is never more than one of them: who reaches
/// into the empty pocket has a fresh one, and the last one is gone.</summary>
public class ExitBurritoSlot : Component
{
    [Authored] private AttachPoint exitBurritoAttachPoint;

    /// <summary>What one takes hold of while the pocket is empty.</summary>
    [Authored] private GrabbableItem exitBurritoGrabSpawner;
    [Authored] private OneShotEffect exitBurritoSpawnEffect;

    private ExitBurrito currentBurrito;

    private bool IsLoose => currentBurrito && !exitBurritoAttachPoint.HasChildren;

    protected override void OnEnabled()
    {
        exitBurritoAttachPoint.OnChildAttached += ShowHandle;
        exitBurritoAttachPoint.OnChildDetached += ShowHandle;
        exitBurritoGrabSpawner.OnGrabbed += HandOver;
        RefillBurritoIfNeeded();
        ShowHandle(null, null);
    }

    /// <summary>One that nobody has eaten goes with its pocket.</summary>
    protected override void OnDisabled()
    {
        exitBurritoAttachPoint.OnChildAttached -= ShowHandle;
        exitBurritoAttachPoint.OnChildDetached -= ShowHandle;
        exitBurritoGrabSpawner.OnGrabbed -= HandOver;
        if (IsLoose && !currentBurrito.GrabbableItem.IsCurrInHand) Destroy(currentBurrito.SceneObject);
    }

    private void ShowHandle(AttachPoint point, Attachment attachment) => exitBurritoGrabSpawner.SceneObject.SetActive(!exitBurritoAttachPoint.HasChildren);

    private void HandOver(GrabbableItem handle, InteractionHandController hand)
    {
        hand.TryRelease(applyReleaseForces: false, forced: true);
        if (IsLoose)
        {
            Puff(currentBurrito.Transform.Position);
            currentBurrito.OnShouldRespawn -= RefillBurritoIfNeeded;
            DestroyNow(currentBurrito.SceneObject);
        }
        RefillBurritoIfNeeded();
        hand.ReGrabGrabbable(currentBurrito.GrabbableItem);
    }

    /// <summary>A pocket that sleeps has time until somebody looks into it.</summary>
    public void RefillBurritoIfNeeded()
    {
        if (!SceneObject.ActiveInHierarchy) return;
        if (exitBurritoAttachPoint.HasChildren || exitBurritoAttachPoint.IsRefilling || (currentBurrito && currentBurrito.GrabbableItem.IsCurrInHand)) return;

        if (currentBurrito is not null) currentBurrito.OnShouldRespawn -= RefillBurritoIfNeeded;
        exitBurritoAttachPoint.ForceRefill(immediate: true, playAudio: true);
        currentBurrito = exitBurritoAttachPoint.FirstAttachedItem.Get<ExitBurrito>();
        currentBurrito.OnShouldRespawn += RefillBurritoIfNeeded;
        currentBurrito.Get<EdibleItem>().OnFullyConsumed += Burrito_OnFullyConsumed;
        Puff(exitBurritoAttachPoint.Transform.Position);
    }

    /// <summary>The visit ends: nobody needs another business card.</summary>
    private void Burrito_OnFullyConsumed(EdibleItem burrito, MouthController mouth)
    {
        if (GetAbove<BackpackController>().Alive is { } backpack)
            backpack.GetBelow<BusinessCreditCardHolder>(includeInactive: true).SetAttachPointInitialAndMinChildCount(0);
    }

    private void Puff(Vector3 place)
    {
        OneShotEffectManager.Instance?.PlayEffect(exitBurritoSpawnEffect, place);
    }
}
