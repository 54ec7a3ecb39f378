/*
 * Plays the clip and sound for shutting or opening, and makes each coroutine last as long as its
 * clip. Who waits for it goes on only when the door has had time to finish.
 */
using System.Collections;
using QuillfenVR.Audio;

/// <summary>Its door shuts and opens by itself, around every change.</summary>
public class LooseContentsSwitcher_AnimatedDoor : LooseContentsSwitcher
{
    [Authored] private ClipPlayer doorAnimation;
    [Authored] private AnimationClip doorOpenClip, doorCloseClip;
    [Authored] private SoundClip doorOpenSoundClip, doorCloseSoundClip;

    protected override bool ShouldDoorsAnimateWhenSwitchingMode => true;
    protected override IEnumerator CloseDoorsAsync() => Play(doorCloseClip, doorCloseSoundClip);
    protected override IEnumerator OpenDoorsAsync() => Play(doorOpenClip, doorOpenSoundClip);

    private IEnumerator Play(AnimationClip clip, SoundClip sound)
    {
        doorAnimation.Play(clip.Name);
        if (sound != null) AudioManager.Instance?.Play(sound, doorAnimation.Transform.Position);
        // Starting the clip doesn't hold up the coroutine, so its length is waited out here.
        yield return Wait.Seconds(clip.Length);
    }
}
