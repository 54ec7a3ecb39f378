using QuillfenVR.Audio;

/// <summary>Starts sounds each at a moment of its own, so that a crowd of them doesn't go in step.</summary>
public class AudiosourceRandomStartpoints : Component
{
    [Authored] private AudioSourceHelper[] audioSourceHelpers = [];
    [Authored] private bool playOnEnable = true;

    protected override void OnEnabled()
    {
        if (playOnEnable) StartAllAudioSources();
    }

    public void StartAllAudioSources()
    {
        foreach (var source in audioSourceHelpers)
        {
            if (source.IsPlaying) continue;

            source.Play();
            source.PlayFromAnywhere();
        }
    }

    public void StopAllAudioSources()
    {
        foreach (var source in audioSourceHelpers) source.Stop();
    }
}
