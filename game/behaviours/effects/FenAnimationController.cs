/*
 * Plays a hit clip on contact and goes back to the idle clip after a wait that each accepted hit
 * starts anew. Hits within the cooldown are ignored. Disabling cancels the wait and, if the hit
 * clip is still set, returns to idle right away.
 */
using QuillfenVR;

/// <summary>Winces when it is struck, and goes on with what it did after a while.</summary>
public class FenAnimationController : Component
{
    private const float SecondsToCalmDown = 5f;

    [Authored] private ClipPlayer _animation;
    [Authored] private AnimationClip hitClip, idleClip;
    [Authored] private float hitCooldown = 0.3f;

    /// <summary>
    /// Makes the first contact pass, as the time since then is infinite.
    /// </summary>
    private float lastHitTime = float.NegativeInfinity;

    protected override void OnDisabled()
    {
        TimeManager.CancelInvoke(ReturnToIdle);
        if (_animation && _animation.Clip == hitClip) ReturnToIdle();
    }

    protected override void OnContactBegan(Contact contact)
    {
        if (!IsActive || Time.Now - lastHitTime <= hitCooldown) return;

        lastHitTime = Time.Now;
        _animation.Stop();
        Play(hitClip);
        TimeManager.CancelInvoke(ReturnToIdle);
        // Counts from the latest hit: a clip of 1 second brings idle back after 6. The earlier
        // call is cancelled first, or it would cut this wait short.
        TimeManager.Invoke(ReturnToIdle, hitClip.Length + SecondsToCalmDown);
    }

    private void ReturnToIdle() => Play(idleClip);

    private void Play(AnimationClip clip)
    {
        _animation.Clip = clip;
        _animation.Play();
    }
}
