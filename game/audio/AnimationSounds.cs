/*
 * Times sounds to animations. PlayAnimationSound finds the AnimationSoundData for a clip and
 * schedules one delayed PlaySoundEvent per entry, which plays through the position's own source or
 * the audio manager. The list of pending indexes links scheduling, cancelling and playing, and is
 * only valid for the current data. PlaySoundInAnimation works apart from this and plays a clip by
 * number.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>The sounds of one animation, each at its frame.</summary>
public class AnimationSoundData : Asset
{
    [Authored] private AnimationClip animationClip;
    [Authored] private List<AnimationSoundEvent> animationSoundEvents = [];

    public AnimationClip PhysicalAnimation => animationClip;
    public List<AnimationSoundEvent> AnimationSoundEvents => animationSoundEvents;
    public float GetTotalLength() => animationClip == null ? 0f : MathF.Max(animationClip.Length, 0f);
}

public class AnimationSoundEvent
{
    public int frame;
    public SoundClip audioClip;

    /// <summary>Which of the controller's positions it comes from.</summary>
    public int positionNumber;
    public AudioSourceHelper optionalPreset;
    public float volume = 1f, pitch = 1f;
}

/// <summary>Plays the sounds of whatever animation an object plays.</summary>
public class AnimationSoundController : Component
{
    public class SoundPosition
    {
        public Transform transform;

        /// <summary>Plays instead of one that the audio manager lends.</summary>
        public AudioSourceHelper audioSourceHelper;
    }

    [Authored] private SoundPosition[] positions = [];
    [Authored] private AnimationSoundData[] animationSounds = [];

    /// <summary>
    /// Indexes into the events of currentAnimationSound that have yet to play.
    /// </summary>
    private readonly List<int> currentlyInvokingAnimationSoundIndexes = [];
    private AnimationSoundData currentAnimationSound;

    /// <summary>What is still to come of the animation before is left out.</summary>
    public void PlayAnimationSound(AnimationClip clip)
    {
        // Must come before currentAnimationSound changes, or a pending index would pick a sound
        // from the new animation's list.
        StopAnimationSound();
        // If several entries have the same clip, the last one wins.
        currentAnimationSound = Array.FindLast(animationSounds, s => s.PhysicalAnimation == clip);
        if (currentAnimationSound == null || !IsActive) return;

        for (int i = 0; i < currentAnimationSound.AnimationSoundEvents.Count; i++)
        {
            currentlyInvokingAnimationSoundIndexes.Add(i); // one at frame 0 plays at once
            // Frame 15 of a clip with 30 frames a second sounds after half a second.
            TimeManager.Invoke(PlaySoundEvent, i, currentAnimationSound.AnimationSoundEvents[i].frame / clip.FrameRate);
        }
    }

    public void StopAnimationSound()
    {
        // Cancelling names the same method and index that were scheduled.
        foreach (int index in currentlyInvokingAnimationSoundIndexes) TimeManager.CancelInvoke(PlaySoundEvent, index);
        currentlyInvokingAnimationSoundIndexes.Clear();
    }

    protected override void OnDisabled() => StopAnimationSound();

    private void PlaySoundEvent(int index)
    {
        // An index no longer listed was cancelled, so its call does nothing; taking it out also
        // leaves StopAnimationSound only those still to come.
        if (!currentlyInvokingAnimationSoundIndexes.Remove(index)) return;

        var sound = currentAnimationSound.AnimationSoundEvents[index];
        // positionNumber must be a valid index into positions, as nothing checks it here.
        var position = positions[sound.positionNumber];
        var source = position.audioSourceHelper;
        if (source == null)
        {
            AudioManager.Instance.Play(sound.audioClip, sound.optionalPreset, position.transform, sound.volume, sound.pitch);
            return;
        }
        // Falling back to the default keeps the preset of an earlier sound from lingering on this
        // shared source; volume and pitch are likewise set anew for each sound.
        var preset = sound.optionalPreset != null ? sound.optionalPreset : AudioManager.Instance.MixerSettings.DefaultPreset;
        if (source.Preset != preset) source.Preset = preset;
        (source.VolumeScale, source.PitchScale) = (sound.volume, sound.pitch);
        source.Play(sound.audioClip);
    }
}

/// <summary>Plays a sound by its number, for events in animations.</summary>
public class PlaySoundInAnimation : Component
{
    [Authored] private SoundClip[] soundClipsArray = [];
    [Authored] private Transform soundLocation;
    [Authored] private AudioSourceHelper optionalAudioSourceHelper;

    public void PlayAudioclip(int clipNumber)
    {
        // A number outside the array is passed over in silence.
        if (!MathUtils.IsIndexInRange(soundClipsArray, clipNumber)) return;

        // The assigned source takes precedence, and soundLocation then has no effect; without
        // either, the sound comes from this object.
        if (optionalAudioSourceHelper != null) optionalAudioSourceHelper.Play(soundClipsArray[clipNumber]);
        else AudioManager.Instance.Play(soundClipsArray[clipNumber], soundLocation != null ? soundLocation : Transform);
    }
}
