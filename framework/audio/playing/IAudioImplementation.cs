namespace QuillfenVR.Audio;

/// <summary>How an <see cref="AudioSourceHelper"/> reaches the platform's sound.</summary>
public interface IAudioImplementation
{
    bool Enabled { get; set; }
    bool Paused { get; set; }

    /// <summary>False while paused.</summary>
    bool IsPlaying { get; }

    /// <summary>Seconds into the clip.</summary>
    float Time { get; set; }

    /// <summary>Real seconds since the sound started, without its pauses.</summary>
    float RealTime { get; }
    bool Spatialize { get; set; }
    float Volume { get; set; }
    float Pitch { get; set; }

    /// <summary>The platform's own source; none where nothing is played.</summary>
    SoundSource EngineAudioSource { get; }
    SoundClip Clip { get; set; }

    void AddToHost(SceneObject host);
    void RemoveFromHost();
    void Play();

    /// <param name="clip">None plays the present one.</param>
    void Play(SoundClip clip);
    void Stop();

    /// <summary>Takes over the settings of the source on a preset's object.</summary>
    void ApplyPreset(AudioSourceHelper preset);
}
