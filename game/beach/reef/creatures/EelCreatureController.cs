/*
 * Plays one motion and sound when enabled and another on Bite, both through Show. EelFeedZone
 * switches its object on, calls Bite and switches it off again.
 */
using QuillfenVR.Audio;

/// <summary>Rises wherever it is switched on, and can bite.</summary>
public class EelCreatureController : Component
{
    private const float Blend = 0.1f;

    [Authored] private ClipPlayer anim;
    [Authored] private AnimationClip riseAnimClip, biteAnimClip;
    [Authored] private AudioSourceHelper audioSource;
    [Authored] private SoundClip riseAudioClip, biteAudioClip;
    [Authored] private ParticleSystem bitePfx;

    protected override void OnEnabled() => Show(riseAnimClip, riseAudioClip);

    public void Bite()
    {
        Show(biteAnimClip, biteAudioClip);
        if (bitePfx != null) bitePfx.Play();
    }

    private void Show(AnimationClip motion, SoundClip sound)
    {
        // Sound is optional, but the motion isn't: its Name is read unchecked.
        if (audioSource != null && sound != null) audioSource.Play(sound);
        anim.CrossFade(motion.Name, Blend);
    }
}
