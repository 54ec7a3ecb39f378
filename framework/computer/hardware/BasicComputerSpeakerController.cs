/*
 * Plays each layer on its own AudioSourceHelper, made in OnCreated, so that layers can sound
 * together. PlaySound sets up the layer's source and starts a routine that watches it; once the
 * sound has run out, the routine raises OnSoundFinished. StopSound ends that routine too, so a
 * sound that is stopped early isn't reported. What a source plays at is the layer's volume times
 * HardwareVolume.
 */
using System.Collections;
using QuillfenVR.Audio;

namespace QuillfenVR.Computer;

/// <summary>A loudspeaker with a source for each layer of sound.</summary>
public class BasicComputerSpeakerController : ComputerSpeaker
{
    /// <summary>Where the sound comes from.</summary>
    [Authored] private Transform sourceLocation;

    /// <summary>Its settings are taken over.</summary>
    [Authored] private AudioSourceHelper sourcePreset;

    private readonly AudioSourceHelper[] sources = new AudioSourceHelper[ComputerSoundDevice.NUM_SOUND_LAYERS];
    private readonly Routine[] waitForSoundFinishedCoroutines = new Routine[ComputerSoundDevice.NUM_SOUND_LAYERS];
    /// <summary>
    /// Layer volumes before the knob is applied, kept so that SetHardwareVolume can work from them:
    /// 0.8 with the knob at 0.5 gives 0.4, and with the knob back at 1 gives 0.8 again.
    /// </summary>
    private readonly float[] sourceVolumes = new float[ComputerSoundDevice.NUM_SOUND_LAYERS];

    public override event SoundFinishedHandler OnSoundFinished;

    /// <summary>The speaker's own knob.</summary>
    public float HardwareVolume { get; private set; } = 1f;

    public void SetHardwareVolume(float volume)
    {
        HardwareVolume = volume;
        for (int i = 0; i < sources.Length; i++) sources[i].Volume = sourceVolumes[i] * volume;
    }

    public override void PlaySound(int layer, SoundClip clip, float volume, float pitch, bool looping)
    {
        // Also ends the old routine, which would otherwise go on watching the same source and
        // report the new sound as well.
        StopSound(layer);
        var source = sources[layer];
        source.Paused = false;
        source.Clip = clip;
        SetVolume(layer, volume);
        source.Pitch = pitch;
        source.Loop = looping;
        source.Play();
        // Listeners must subscribe before PlaySound: with none, no routine starts and the end of
        // this sound goes unreported.
        if (OnSoundFinished is not null) waitForSoundFinishedCoroutines[layer] = Start(WaitForSoundFinished(source, layer));
    }

    public override void StopSound(int layer)
    {
        Stop(waitForSoundFinishedCoroutines[layer]);
        sources[layer].Stop();
    }

    public override void StopAllSounds()
    {
        for (int i = 0; i < sources.Length; i++) StopSound(i);
    }

    public override void SetPaused(int layer, bool paused)
    {
        // Leaves an idle source alone. Paused is checked too because a paused source doesn't count
        // as playing and could otherwise not be resumed.
        if (sources[layer].IsPlaying || sources[layer].Paused) sources[layer].Paused = paused;
    }

    public override void SetVolume(int layer, float volume)
    {
        sourceVolumes[layer] = volume;
        sources[layer].Volume = HardwareVolume * volume;
    }

    public override void SetPitch(int layer, float pitch) => sources[layer].Pitch = pitch;
    public override void SetLooping(int layer, bool looping) => sources[layer].Loop = looping;
    public override AudioSourceHelper GetSource(int layer) => sources[layer];

    protected override void OnCreated()
    {
        for (int i = 0; i < sources.Length; i++)
        {
            sources[i] = new SceneObject($"Source_{i}", Transform).Add<AudioSourceHelper>();
            sources[i].Transform.MatchPositionAndRotation(sourceLocation != null ? sourceLocation : Transform);
            sources[i].Preset = sourcePreset;
            sourceVolumes[i] = 1f;
        }
    }

    private IEnumerator WaitForSoundFinished(AudioSourceHelper source, int layer)
    {
        // A paused source says that it doesn't play.
        while (source.IsPlaying || source.Paused) yield return null;
        OnSoundFinished?.Invoke(this, layer);
    }
}
