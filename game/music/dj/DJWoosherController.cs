/*
 * Plays a sound through a low pass filter whose cutoff follows an opening value from 0 to 1. Woosh
 * sets the cutoff and starts or stops the sound as it crosses Silent, and StopWooshAfterWait fades
 * it out after a pause. Both are called by the knob's events if there is a knob, and may be called
 * from outside. Any call of Woosh cancels a stop that is still waiting.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A rush of wind that opens with its knob, and dies down some time after that was let go.</summary>
public class DJWoosherController : Component
{
    private const float Silent = 30f; // Hz

    [Authored] private AudioSourceHelper wooshAudioSource;
    [Authored] private LowPassFilter lowPass;
    [Authored] private float minFreq, maxFreq = 22000f;

    /// <summary>None where a record moves it.</summary>
    [Authored] private GrabbableHinge wooshKnob;

    /// <summary>Seconds after the last move.</summary>
    [Authored] private float disableWaitTime = 1f;

    private Routine stopping;
    /// <summary>
    /// Whether the sound is meant to be heard; false as soon as a fade out begins.
    /// </summary>
    private bool isPlaying;

    protected override void OnEnabled()
    {
        if (wooshKnob == null) return;

        wooshKnob.OnAxisValueChanged += KnobMoved;
        wooshKnob.Grabbable.OnGrabbed += KnobGrabbed;
        wooshKnob.Grabbable.OnReleased += KnobReleased;
    }

    protected override void OnDisabled()
    {
        Woosh(0f);
        if (wooshKnob is null) return;

        wooshKnob.OnAxisValueChanged -= KnobMoved;
        wooshKnob.Grabbable.OnGrabbed -= KnobGrabbed;
        wooshKnob.Grabbable.OnReleased -= KnobReleased;
    }

    private void KnobMoved(LimitedIndirectGrabbableController knob)
    {
        // Moves of the knob without a hand on it make no sound.
        if (knob.IsHeld) Woosh(knob.NormalizedAxisValue);
    }

    /// <summary>It may be open still.</summary>
    private void KnobGrabbed(GrabbableItem knob, InteractionHandController hand) => Woosh(wooshKnob.NormalizedAxisValue);
    private void KnobReleased(GrabbableItem knob, InteractionHandController hand) => StopWooshAfterWait();

    /// <param name="value">How far it is open, from 0 to 1.</param>
    public void Woosh(float value)
    {
        Stop(stopping);
        float cutoff = Maths.Lerp(minFreq, maxFreq, Maths.Clamp01(value));
        lowPass.Cutoff = cutoff;
        // Goes on only when the cutoff has crossed Silent in either direction; other moves just
        // change the filter. With minFreq 0 and maxFreq 22000, a value of 0.001 gives 22 Hz and
        // stays silent, while 0.002 gives 44 Hz and starts it.
        if (cutoff > Silent == isPlaying) return;

        isPlaying = !isPlaying;
        // A fade still under way would otherwise go on changing the volume of the newly started
        // sound.
        wooshAudioSource.StopVolumeCurve();
        if (isPlaying)
        {
            wooshAudioSource.Play();
            wooshAudioSource.ApplyVolumeFadeToValue(1f, 0.3f);
        }
        else wooshAudioSource.Stop();
    }

    public void StopWooshAfterWait()
    {
        Stop(stopping);
        stopping = Start(StopAfterWait());
    }

    private IEnumerator StopAfterWait()
    {
        yield return Wait.Seconds(disableWaitTime);

        if (isPlaying) wooshAudioSource.FadeOutAndStop(0.2f);
        // The filter stays open, but with this false the next Woosh above Silent starts the sound
        // again, even at the same value.
        isPlaying = false;
    }
}
