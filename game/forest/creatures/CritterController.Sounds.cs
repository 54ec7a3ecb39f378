/*
 * Plays the idle and flocking sounds as a chain: PlayNextAfter sets a timer, the timer calls
 * PlayNextIntermittantSound, and PlayClip sets the next timer when it is done. CurrentState picks
 * the clips, so a state starts the chain on entry or stops it. Grab, flee and warning sounds go
 * straight through Play.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

// Now and then one hears from it.
public partial class CritterController
{
    private const float SOUND_CUTOFF_DISTANCE = 8f;

    [Authored] private AudioSourceHelper audioSourceHelper;
    [Authored] private MinMaxRangedFloat pitchShiftRange = new(0.8f, 1.1f);
    [Authored] private SoundClip grabClip;
    [Authored] private SoundClip[] fleeClip = [], idleClips = [], flockingClips = [];

    // Seconds from one sound to the next.
    [Authored] private MinMaxRangedFloat timeRangePerIdleSound = new(10f, 45f), timeRangePerFlockingSound = new(10f, 45f);

    /// <summary>
    /// True only while a timer is pending, so that there is something to cancel.
    /// </summary>
    private bool isIntermittentSoundInvokeSent;
    private Routine clipRoutine;
    private SoundClip currentlyLoadedClip;

    /// <summary>The sounds of its present state, and the time from one to the next.</summary>
    private (SoundClip[] Clips, MinMaxRangedFloat Gap) Utterances => CurrentState switch
    {
        CritterState.Idling => (idleClips, timeRangePerIdleSound),
        CritterState.Flocking => (flockingClips, timeRangePerFlockingSound),
        _ => ([], default),
    };

    public void StartPlayingIntermittantSounds(float additionalTime)
    {
        // Ends the old chain first, or two would run side by side. additionalTime puts off the
        // first sound, as after a warning clip.
        StopPlayingIntermittantSounds();
        if (Utterances is { Clips.Length: > 0 } present) PlayNextAfter(present.Gap.GetRandomInRange() + additionalTime);
    }

    public void StopPlayingIntermittantSounds()
    {
        if (isIntermittentSoundInvokeSent) TimeManager.CancelInvoke(PlayNextIntermittantSound);
        isIntermittentSoundInvokeSent = false;
        Stop(clipRoutine);
        clipRoutine = null;
    }

    public void PlayNextIntermittantSound()
    {
        isIntermittentSoundInvokeSent = false;
        // With the critter switched off, or in a state without clips, the chain ends here until
        // StartPlayingIntermittantSounds is called again.
        if (!IsActive || Utterances is not { Clips.Length: > 0 } present) return;

        var clip = MathUtils.Random(present.Clips);
        clipRoutine = Start(PlayClip(clip, present.Gap.GetRandomInRange()));
    }

    public bool IsWithinSoundRange() => (playerEyeTransform.Position - Transform.Position).LengthSquared <= SOUND_CUTOFF_DISTANCE * SOUND_CUTOFF_DISTANCE;

    private void PlayNextAfter(float seconds)
    {
        TimeManager.Invoke(PlayNextIntermittantSound, seconds);
        isIntermittentSoundInvokeSent = true;
    }

    /// <summary>Its samples are there only while it is heard.</summary>
    private IEnumerator PlayClip(SoundClip clip, float gap)
    {
        // Out of earshot nothing is loaded, but the chain goes on and tries again after the gap.
        if (IsWithinSoundRange())
        {
            try
            {
                currentlyLoadedClip = clip;
                clip.Load();
                while (clip.State == SoundClipState.Loading) yield return null;

                gap += clip.Length;
                Play(clip);
                while (audioSourceHelper.IsPlaying) yield return null;
            }
            finally
            {
                currentlyLoadedClip?.Unload();
                currentlyLoadedClip = null;
            }
        }
        // After the try, not in the finally: a stopped routine must not set another timer.
        PlayNextAfter(gap);
    }

    private void Play(SoundClip clip)
    {
        audioSourceHelper.PitchScale = pitchShiftRange.GetRandomInRange();
        audioSourceHelper.Play(clip);
    }
}
