/*
 * Turns a rising particle count into sounds. OnFrame compares the count with the one it saw last,
 * takes a rise as one step however many particles came out, and after particlesPerSound such steps
 * plays a random clip, at once or after a delay. The sound goes through optionalAudioSource if
 * there is one, otherwise through the AudioManager with the preset.
 */
using QuillfenVR.Audio;

namespace QuillfenVR;

/// <summary>Is heard as often as particles come out: crackling sparks, popping bubbles.</summary>
public class PlaySoundOnParticleEmission : Component
{
    [Authored] private AudioSourceHelper optionalAudioSource, optionalPRESET;
    [Authored] private SoundClip[] audioClips = [];
    [Authored] private ParticleSystem particleSystemEmmitter;

    /// <summary>Frames with new particles from one sound to the next.</summary>
    [Authored] private int particlesPerSound = 1;
    [Authored] private float minVolume = 1f, maxVolume = 1f, minPitch = 1f, maxPitch = 1f;
    [Authored] private float delayFromEmission;
    [Authored] private bool startOnAwake;

    private int currentParticleCount, particleCounter;

    /// <summary>Others switch it with their particles.</summary>
    public bool activateSoundEmitter;

    protected override void OnStarted()
    {
        // Particles already out at the start don't count as new.
        currentParticleCount = particleSystemEmmitter.Count;
        activateSoundEmitter |= startOnAwake;
    }

    protected override void OnFrame()
    {
        if (!activateSoundEmitter) return;

        int count = particleSystemEmmitter.Count;
        // With particlesPerSound 3, counts of 0, 5, 5, 7, 6, 9 rise at 5, 7 and 9, and the sound
        // comes at 9. New particles that only make up for vanished ones go unnoticed.
        if (count > currentParticleCount && ++particleCounter >= particlesPerSound)
        {
            particleCounter = 0;
            // Clip, volume and pitch are drawn when the delay is over, not now.
            if (delayFromEmission > 0f) TimeManager.Invoke(PlaySound, delayFromEmission);
            else PlaySound();
        }
        currentParticleCount = count;
    }

    private void PlaySound()
    {
        var clip = MathUtils.Random(audioClips);
        float volume = SharedRandom.Range(minVolume, maxVolume), pitch = SharedRandom.Range(minPitch, maxPitch);
        if (optionalAudioSource == null)
        {
            AudioManager.Instance.Play(clip, optionalPRESET, Transform.Position, volume, pitch);
            return;
        }
        (optionalAudioSource.VolumeScale, optionalAudioSource.PitchScale) = (volume, pitch);
        optionalAudioSource.Clip = clip;
        optionalAudioSource.Play();
    }
}
