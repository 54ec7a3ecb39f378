/*
 * Grows a column of light, with particles and a looping sound, and takes it away again. Show
 * restarts ShowAsync as a routine, while Hide stops that routine, hides the column at once and
 * leaves only the sound to fade. The particles and the sound may be left unset, but
 * lightColumnRoot is used without a check.
 */
using System.Collections;
using QuillfenVR.Audio;

namespace QuillfenVR.Teleportation;

/// <summary>A column of light that grows where the player will stand.</summary>
public class TeleportTargetMarkerController : Component
{
    private const float SoundFadeIn = 0.3f, SoundFadeOut = 0.25f;

    [Authored] private float growDuration = 1f;
    [Authored] private ParticleSystem lightPfx;
    [Authored] private Transform lightColumnRoot;

    // Size of the column while it grows.
    [Authored] private Curve lightColumnVerticalGrowthCurve = CommonCurves.Linear, lightColumnLateralGrowthCurve = CommonCurves.Linear;
    [Authored] private SoundClip teleportLoopingSound;

    private AudioSourceHelper loopingAudioSource;

    public void Show()
    {
        // A growth still under way would go on setting the scale against the new one.
        StopRoutines();
        Start(ShowAsync());
    }

    public void Hide()
    {
        StopRoutines();
        if (lightPfx != null) lightPfx.Stop();
        if (loopingAudioSource != null && loopingAudioSource.IsPlaying)
        {
            loopingAudioSource.FadeOutAndStop(CommonCurves.InverseEase, SoundFadeOut);
            AudioManager.Instance.SetTemporaryAudioSourceTargetTransform(loopingAudioSource, null);
        }
        // Letting go of the fading source makes a Show within those 0.25 seconds start a new loop,
        // not keep one that is about to stop.
        loopingAudioSource = null;
        lightColumnRoot.LocalScale = Vector3.Zero;
        lightColumnRoot.SceneObject.SetActive(false);
    }

    private IEnumerator ShowAsync()
    {
        lightColumnRoot.LocalScale = Vector3.Zero;
        lightColumnRoot.SceneObject.SetActive(true);
        if (lightPfx != null) lightPfx.Play();
        // On a second Show without a Hide between, the first loop is still held, so no other is
        // laid over it.
        if (loopingAudioSource == null && teleportLoopingSound != null)
        {
            loopingAudioSource = AudioManager.Instance.PlayLooping(teleportLoopingSound, Transform);
            if (loopingAudioSource != null) loopingAudioSource.ApplyVolumeCurve(CommonCurves.Linear, SoundFadeIn);
        }
        yield return Wait.Over(growDuration, way =>
        {
            float lateral = lightColumnLateralGrowthCurve.Evaluate(way);
            lightColumnRoot.LocalScale = new Vector3(lateral, lightColumnVerticalGrowthCurve.Evaluate(way), lateral);
        });
    }
}
