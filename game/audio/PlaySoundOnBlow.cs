/*
 * Plays a clip, and particles if wished, from the start of a blow to its end. While enabled it
 * listens to the blowable item: BlowBegin gets a source from the audio manager and keeps it,
 * BlowEnd fades or stops it and lets go of it. The isBeingBlown flag pairs the two, so a repeated
 * begin, or an end without a begin, does nothing.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A thing that is heard when somebody blows into it, such as a whistle.</summary>
public class PlaySoundOnBlow : Component
{
    [Authored] private SoundClip audioClip;
    [Authored] private BlowableItem blowableItem;
    [Authored] private bool playParticle;
    [Authored] private ParticleSystem particle;
    [Authored] private bool loopUntilRelease;
    [Authored] private bool fadeInOnBlowStart;
    [Authored] private float fadeInTime = 1f;
    [Authored] private bool fadeOutOnBlowEnd;
    [Authored] private float fadeOutTime = 1f;

    private AudioSourceHelper tempAudioSourceHelper;
    private bool isBeingBlown;

    protected override void OnEnabled()
    {
        blowableItem.OnBlowBegin += BlowBegin;
        blowableItem.OnBlowEnd += BlowEnd;
        if (playParticle) particle.SceneObject.SetActive(false);
    }

    protected override void OnDisabled()
    {
        blowableItem.OnBlowBegin -= BlowBegin;
        blowableItem.OnBlowEnd -= BlowEnd;
        // The end event can no longer arrive, so a blow still going on is ended here.
        BlowEnd(blowableItem, null);
        // Comes after BlowEnd, which may just have scheduled this very call.
        TimeManager.CancelInvoke(DisableParticle);
    }

    private void BlowBegin(BlowableItem item, Transform mouth)
    {
        if (isBeingBlown) return;

        isBeingBlown = true;
        item.WorldItem.Report(WorldEvents.USED);
        if (playParticle)
        {
            // A hiding still due from the last blow would switch the particles off in the middle
            // of this one.
            TimeManager.CancelInvoke(DisableParticle);
            particle.SceneObject.SetActive(true);
            particle.Play();
        }
        tempAudioSourceHelper = AudioManager.Instance.PlayLooping(audioClip, MiscAudioDataManager.Instance.Get2DAudioPreset, Transform);
        if (tempAudioSourceHelper == null) return;

        tempAudioSourceHelper.Loop = loopUntilRelease;
        if (fadeInOnBlowStart && fadeInTime > 0f) tempAudioSourceHelper.ApplyVolumeCurve(CommonCurves.Ease, fadeInTime);
    }

    private void BlowEnd(BlowableItem item, Transform mouth)
    {
        if (!isBeingBlown) return;

        isBeingBlown = false;
        // The particles stay for fadeOutTime even when the sound is cut without a fade.
        if (playParticle) TimeManager.Invoke(DisableParticle, fadeOutTime);
        var sound = tempAudioSourceHelper;
        tempAudioSourceHelper = null;
        if (sound == null || sound.Clip != audioClip) return; // a short one has ended, and its source plays something else

        if (fadeOutOnBlowEnd && fadeOutTime > 0f) sound.FadeOutAndStop(fadeOutTime);
        else sound.Stop();
    }

    private void DisableParticle() => particle.SceneObject.SetActive(false);
}
