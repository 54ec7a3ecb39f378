using System.Collections;

namespace QuillfenVR;

/// <summary>Plays a clip when something attaches, which can't be taken off again until the clip is over.</summary>
public class PlayAnimationOnAttach : Component
{
    [Authored] private ClipPlayer attachAnimation;
    [Authored] private AttachPoint attachPoint;

    /// <summary>Mostly the one that the scene starts with.</summary>
    [Authored] private bool ignoreInitialAttach = true;

    /// <summary>Whether it can be taken after the clip.</summary>
    [Authored] private bool enableOnFinish = true;
    [Authored] private bool resetOnDetach = true;

    private bool initialAttachComplete;
    private Routine disableCoroutine;
    private PickupableItem currentAnimatingPickupable;

    protected override void OnEnabled()
    {
        attachPoint.OnAttached += AttachPoint_OnAttached;
        attachPoint.OnDetached += AttachPoint_OnDetached;
    }

    protected override void OnDisabled()
    {
        attachPoint.OnAttached -= AttachPoint_OnAttached;
        attachPoint.OnDetached -= AttachPoint_OnDetached;
        Settle();
    }

    private void AttachPoint_OnAttached(AttachPoint point, Attachment attachment)
    {
        if (initialAttachComplete || !ignoreInitialAttach)
        {
            Settle();
            attachAnimation.PlayForwards();
            if (attachPoint.FirstAttachedItem.Alive is { } item && item.PickupableItem.Alive is { } pickupable)
                disableCoroutine = Start(KeepUntilPlayed(pickupable));
        }
        initialAttachComplete = true;
    }

    private void AttachPoint_OnDetached(AttachPoint point, Attachment attachment)
    {
        if (!resetOnDetach) return;

        Settle();
        attachAnimation.Stop();
        attachAnimation.SetToNormalizedTimeAndSample(0f);
    }

    private IEnumerator KeepUntilPlayed(PickupableItem pickupable)
    {
        currentAnimatingPickupable = pickupable;
        pickupable.Enabled = false;
        yield return Wait.Seconds(attachAnimation.Clip.Length);

        currentAnimatingPickupable = null;
        if (pickupable != null) pickupable.Enabled = enableOnFinish;
    }

    /// <summary>Lets go of an item whose clip won't end.</summary>
    private void Settle()
    {
        Stop(disableCoroutine);
        if (currentAnimatingPickupable != null) currentAnimatingPickupable.Enabled = true;
        currentAnimatingPickupable = null;
    }
}

/// <summary>Plays a clip when a point begins to refill itself.</summary>
public class PlayAnimationOnRefill : Component
{
    [Authored] private ClipPlayer refillAnimation;
    [Authored] private AnimationClip refillAnimationClip;
    [Authored] private AttachPoint attachPoint;
    [Authored] private bool ignoreInitialRefill = true;

    private bool initialRefillComplete;

    protected override void OnEnabled() => attachPoint.OnRefillStarted += AttachPoint_OnRefillStarted;
    protected override void OnDisabled() => attachPoint.OnRefillStarted -= AttachPoint_OnRefillStarted;

    private void AttachPoint_OnRefillStarted(AttachPoint point, Attachment attachment)
    {
        if (initialRefillComplete || !ignoreInitialRefill) refillAnimation.PlayForwards(refillAnimationClip);
        initialRefillComplete = true;
    }
}
