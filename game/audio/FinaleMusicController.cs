using QuillfenVR.Audio;

/// <summary>Plays the music of the finale in place of all other. There is one; others give way.</summary>
public class FinaleMusicController : Component
{
    private static readonly PerWorld<FinaleMusicController> Registered = new();

    [Authored] private AudioSourceHelper musicAudioSourceHelper;

    /// <summary>None until the first one has come into the world.</summary>
    public static FinaleMusicController Instance => Registered.Value;

    public bool IsMusicPlaying { get; private set; }

    protected override void OnStarted()
    {
        if (Registered.Value == null) Registered.Value = this;
        else if (Registered.Value != this) Destroy(SceneObject);
    }

    public void StartFinaleMusic()
    {
        if (IsMusicPlaying) return;

        IsMusicPlaying = true;
        musicAudioSourceHelper.VolumeScale = 1f;
        Transform.SetParent(MusicManager.Instance.Transform); // it outlasts its scene
        musicAudioSourceHelper.Play();
        MusicManager.Instance.AddExternalAudioSource(musicAudioSourceHelper, stopMusic: true, 0.25f);
    }

    public void FadeOutAndStopFinaleMusic(float fadeOutTime)
    {
        musicAudioSourceHelper.FadeOutAndStop(fadeOutTime);
        MusicManager.Instance?.RemoveExternalAudioSource(musicAudioSourceHelper, resumeDefaultMusic: true);
        IsMusicPlaying = false;
    }
}
