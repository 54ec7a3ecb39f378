using QuillfenVR.Audio;

/// <summary>Music of its own, such as a tape's: while it is on, the place's own music is silent.</summary>
public class ExternalMusic : Component
{
    private const float FadeOutTime = 0.5f;

    [Authored] private AudioSourceHelper source;

    protected override void OnEnabled() => MusicManager.Instance.AddExternalAudioSource(source, stopMusic: true, FadeOutTime);

    protected override void OnDisabled()
    {
        MusicManager.Instance?.RemoveExternalAudioSource(source, resumeDefaultMusic: true);
    }
}
