/*
 * Drives one engine source on a host object and keeps its own count of real playing time beside
 * it. AddToHost has to come first: without a source, Play and ApplyPreset only log an error, and
 * the properties passed through to it ignore what is set. Play starts a new TimeKeeper, Paused
 * halts and resumes it together with the source, and Stop drops it.
 */
using QuillfenVR.Utils;

namespace QuillfenVR.Audio;

/// <summary>Plays through the engine's own source on the same object.</summary>
public class EngineAudioImplementation : IAudioImplementation
{
    private static readonly DistanceCurve[] Curves = [DistanceCurve.ReverbMix, DistanceCurve.SpatialBlend, DistanceCurve.Spread, DistanceCurve.Rolloff];

    /// <summary>
    /// Null before AddToHost and after RemoveFromHost; the properties that read from it then give
    /// 0, false or null.
    /// </summary>
    private SoundSource audioSource;
    /// <summary>
    /// Null until the first Play and after a Stop that had something to stop. A sound that runs out
    /// by itself leaves it counting until the next Play.
    /// </summary>
    private TimeKeeper realTimeKeeper;
    private bool paused;

    public SoundSource EngineAudioSource => audioSource;
    public bool IsPlaying => audioSource != null && audioSource.IsPlaying;
    public float RealTime => realTimeKeeper is null ? 0f : realTimeKeeper.Time;

    public bool Enabled
    {
        get => audioSource != null && audioSource.Enabled;
        set
        {
            if (audioSource != null) audioSource.Enabled = value;
        }
    }

    public bool Paused
    {
        get => paused;
        set
        {
            // Setting the same value again is ignored, so the source and the time keeper are
            // paused and resumed in step.
            if (audioSource == null || paused == value) return;

            paused = value;
            if (value)
            {
                audioSource.Pause();
                realTimeKeeper?.Pause();
            }
            else
            {
                audioSource.Resume();
                realTimeKeeper?.Unpause();
            }
        }
    }

    public float Time
    {
        get => audioSource == null ? 0f : audioSource.Time;
        set
        {
            if (audioSource != null) audioSource.Time = value;
        }
    }

    public bool Spatialize
    {
        get => audioSource != null && audioSource.Spatialize;
        set
        {
            if (audioSource != null) audioSource.Spatialize = value;
        }
    }

    public float Volume
    {
        get => audioSource == null ? 0f : audioSource.Volume;
        set
        {
            if (audioSource != null) audioSource.Volume = value;
        }
    }

    public float Pitch
    {
        get => audioSource == null ? 0f : audioSource.Pitch;
        set
        {
            if (audioSource != null) audioSource.Pitch = value;
        }
    }

    public SoundClip Clip
    {
        get => audioSource == null ? null : audioSource.Clip;
        set
        {
            if (audioSource != null) audioSource.Clip = value;
        }
    }

    public void AddToHost(SceneObject host)
    {
        // One implementation serves one host, so moving to another destroys the source on the old
        // one.
        if (audioSource != null && audioSource.SceneObject != host) RemoveFromHost();
        if (audioSource != null) return;

        // A source that is already on the host is taken over with its settings as they are; only a
        // new one gets the defaults.
        if (!host.TryGet(out audioSource))
        {
            audioSource = host.Add<SoundSource>();
            AudioSourceHelper.ApplyDefaultSettings(audioSource);
        }
        Enabled = true;
    }

    public void RemoveFromHost()
    {
        EngineObject.Destroy(audioSource);
        // Cleared at once, because AddToHost tests this field right after and would otherwise not
        // look for a source on the new host.
        audioSource = null;
    }

    public void Play() => Play(null);

    public void Play(SoundClip clip)
    {
        // Ends a paused sound too, so that the clip is not exchanged under one that is still held.
        Stop();
        if (audioSource == null)
        {
            Log.Error("Attempted to play a clip using an AudioImplementation with no host");
            return;
        }
        if (clip != null) audioSource.Clip = clip;
        audioSource.Play();
        realTimeKeeper = new TimeKeeper();
        paused = false; // a sound that starts is not paused, whatever the one before was
    }

    public void Stop()
    {
        // A paused source does not count as playing but still has to be stopped. With no source
        // both tests fail, so this also returns for null.
        if (!IsPlaying && audioSource is not { IsPaused: true }) return;

        audioSource.Stop();
        realTimeKeeper = null;
    }

    public void ApplyPreset(AudioSourceHelper preset)
    {
        if (audioSource == null)
        {
            Log.Error("Attempted to apply preset to an AudioImplementation with no host");
            return;
        }
        if (!preset.TryGet(out SoundSource from))
        {
            Log.Error($"The sound preset {preset.Name} has no SoundSource to take settings from", preset);
            return;
        }
        audioSource.Output = from.Output;
        // The defaults go in before the preset's values, which would otherwise be overwritten. The
        // clip is not copied; it has to be set or handed to Play.
        AudioSourceHelper.ApplyDefaultSettings(audioSource);
        audioSource.BypassFilters = from.BypassFilters;
        audioSource.BypassReverb = from.BypassReverb;
        audioSource.Doppler = from.Doppler;
        audioSource.Loop = from.Loop;
        audioSource.MaxDistance = from.MaxDistance;
        audioSource.MinDistance = from.MinDistance;
        audioSource.Mute = from.Mute;
        audioSource.Pan = from.Pan;
        audioSource.Pitch = from.Pitch;
        audioSource.PlayOnEnable = from.PlayOnEnable;
        audioSource.Spread = from.Spread;
        audioSource.Volume = from.Volume;
        audioSource.ReverbMix = from.ReverbMix;
        // Taken from the preset's helper, not from its engine source like the others.
        audioSource.Spatialize = preset.Spatialize;
        foreach (var curve in Curves) AudioSourceHelper.CopyCurve(from, audioSource, curve);
        audioSource.Rolloff = from.Rolloff;
    }
}
