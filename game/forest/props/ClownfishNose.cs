/*
 * Each grab starts Honk, which plays the sound and scales the nose along a curve, then restores
 * its size.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A nose that honks when it is squeezed.</summary>
public class ClownfishNose : Component
{
    [Authored] private GrabbableItem grabbable;
    [Authored] private Transform nose;
    [Authored] private SoundClip honkSound;

    /// <summary>Factors of its size, over the honk's seconds.</summary>
    [Authored] private Curve honkTween;

    private Routine honkRoutine;

    protected override void OnEnabled() => grabbable.OnGrabbed += Grabbable_OnGrabbed;
    protected override void OnDisabled() => grabbable.OnGrabbed -= Grabbable_OnGrabbed;

    private void Grabbable_OnGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        StartOnce(ref honkRoutine, Honk());
    }

    private IEnumerator Honk()
    {
        // Each step multiplies this one size, so the factors don't pile up.
        var baseScale = nose.LocalScale;
        try
        {
            AudioManager.Instance.Play(honkSound, nose);
            // The last key's time is the length of the honk, so the curve needs at least one key.
            float seconds = honkTween.Keys[^1].time;
            yield return Wait.Over(seconds, way => nose.LocalScale = baseScale * honkTween.Evaluate(way * seconds));
        }
        finally
        {
            // The nose may be destroyed before the routine ends.
            if (nose) nose.LocalScale = baseScale;
        }
    }
}
