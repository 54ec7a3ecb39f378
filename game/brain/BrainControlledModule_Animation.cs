/*
 * Starts, blends, samples and stops clips on one ClipPlayer and tells the brain when each effect
 * is done. Playing goes through CompleteAtEnd, which either completes the effect at once or keeps
 * it in waitingEffect while a routine waits for the length of the clip. Only one effect waits at a
 * time: a new clip, a stop or a cancelled callback ends the wait. Sampling completes at once.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Plays clips for a brain. An effect completes when its clip has ended, or at once if that goes on for ever.</summary>
public class BrainControlledModule_Animation : BrainControlledModule
{
    [Authored] private ClipPlayer targetAnimation;

    /// <summary>Plays the sounds that belong to a clip.</summary>
    [Authored] private AnimationSoundController animationSoundController;
    /// <summary>
    /// Checked in Play, and so for both directions; CrossFadeAnimation and SampleAnimation pay no
    /// heed to it.
    /// </summary>
    [Authored] private bool onlyPlayOnce;

    private bool hasPlayed;
    private Routine waitForAnimCoroutine;
    private BrainEffectInstance waitingEffect;

    public ClipPlayer Animation => targetAnimation;

    protected override void OnDisabled()
    {
        base.OnDisabled();
        // Kept aside because StopWaitingForAnimation clears the field.
        var effect = waitingEffect;
        StopWaitingForAnimation();
        Complete(effect); // nobody waits for who sleeps
    }

    public override void CancelCallbackForEffect(BrainEffectInstance effect)
    {
        base.CancelCallbackForEffect(effect);
        // Only the wait ends; the clip plays on. An effect that is not the waiting one leaves the
        // wait alone.
        if (effect == waitingEffect) StopWaitingForAnimation();
    }

    /// <summary>Plays the default clip.</summary>
    public void Play(BrainEffectInstance requestingEffect)
    {
        if (onlyPlayOnce && hasPlayed)
        {
            // Nothing plays, but the effect is completed all the same, so that the brain does not
            // wait for it.
            Complete(requestingEffect);
            return;
        }
        hasPlayed = true;
        targetAnimation.Play();
        CompleteAtEnd(requestingEffect, targetAnimation.Clip);
    }

    [BrainEffectSettings(IsDefault = true)]
    public void PlayAnimation(BrainEffectInstance requestingEffect, AnimationClip animationClip) =>
        PlayFrom(requestingEffect, animationClip, start: 0f, speed: 1f);

    /// <summary>
    /// Starts at the end, 1, and runs at speed -1 towards 0.
    /// </summary>
    public void PlayAnimationBackwards(BrainEffectInstance requestingEffect, AnimationClip animationClip) =>
        PlayFrom(requestingEffect, animationClip, start: 1f, speed: -1f);

    private void PlayFrom(BrainEffectInstance effect, AnimationClip clip, float start, float speed)
    {
        // Changes the default clip for good: a later Play without a clip plays this one.
        targetAnimation.Clip = clip;
        var state = targetAnimation[clip.Name];
        (state.Speed, state.NormalizedTime) = (speed, start);
        Play(effect);
    }

    public void CrossFadeAnimation(BrainEffectInstance requestingEffect, AnimationClip animationClip, float crossFadeLength)
    {
        // The player finds clips by name, so this one must be added before the fade can ask for
        // it.
        targetAnimation.AddClip(animationClip);
        targetAnimation.CrossFade(animationClip.Name, crossFadeLength);
        CompleteAtEnd(requestingEffect, animationClip);
    }

    /// <summary>Shows one moment of a clip, from 0 to 1; of the default clip when none is given.</summary>
    public void SampleAnimation(BrainEffectInstance requestingEffect, AnimationClip animationClip, float normalizedTime)
    {
        targetAnimation.SetToNormalizedTimeAndSample(animationClip, normalizedTime);
        Complete(requestingEffect);
    }

    /// <summary>
    /// Null stands for the default clip.
    /// </summary>
    public void RandomizePlaybackTime(BrainEffectInstance requestingEffect) => SampleAnimation(requestingEffect, null, SharedRandom.Value);

    public void StopAnimation(BrainEffectInstance requestingEffect)
    {
        StopWaitingForAnimation();
        targetAnimation.Stop();
        Complete(requestingEffect);
    }

    /// <summary>
    /// Forgets the effect without completing it; a caller that wants it completed has to take it
    /// first, as OnDisabled does.
    /// </summary>
    private void StopWaitingForAnimation()
    {
        Stop(waitForAnimCoroutine);
        waitingEffect = null;
    }

    private void CompleteAtEnd(BrainEffectInstance effect, AnimationClip clip)
    {
        StopWaitingForAnimation();
        if (animationSoundController != null) animationSoundController.PlayAnimationSound(clip);
        // A loop has no end to wait for, and an inactive object can't run the routine, so in both
        // cases the effect completes now.
        if (clip.Wrap is ClipWrap.Loop or ClipWrap.PingPong || !SceneObject.ActiveInHierarchy)
        {
            Complete(effect);
            return;
        }
        waitingEffect = effect;
        waitForAnimCoroutine = Start(WaitForAnimation(clip));
    }

    private IEnumerator WaitForAnimation(AnimationClip clip)
    {
        // Speeds 1 and -1 take equally long: a clip of 2 seconds played backwards reaches its
        // start after 2 seconds.
        yield return Wait.Seconds(clip.Length);
        var state = targetAnimation[clip.Name];
        // Only a Hold clip that ran forwards is left on, to keep its last pose.
        if (clip.Wrap != ClipWrap.Hold || state.Speed < 0f) targetAnimation.Stop(clip.Name);
        state.Speed = 1f; // the next time it runs forwards, whoever plays it
        // The field is emptied before Complete, since the brain may answer with a new clip whose
        // effect would otherwise be wiped out.
        var effect = waitingEffect;
        waitingEffect = null;
        Complete(effect);
    }
}
