namespace QuillfenVR.Audio;

/// <summary>Decides how all sources reach the platform's sound. Platforms with a spatializer of their own derive from it.</summary>
public class QuillfenAudioImplementationLoader : Asset
{
    [Authored] private bool _isReverbRouted;

    public bool IsReverbRouted => _isReverbRouted;

    public virtual IAudioImplementation CreateAudioImplementation() => new EngineAudioImplementation();

    /// <summary>Runs once, when the audio manager starts.</summary>
    public virtual void Setup() { }
}
