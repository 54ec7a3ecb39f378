using QuillfenVR.Audio;

/// <summary>The lights of a party, and the cannons that throw confetti.</summary>
public class Demo_PartyController : Component
{
    [Authored] private ParticleSystem[] confettiParticles = [];
    [Authored] private SoundClip confettiClip;
    [Authored] private ParticleSystem PartyLights;

    /// <summary>Some lights wait for its song to begin in earnest.</summary>
    [Authored] private DEMO_PartyMusicPlayer musicQueueManager;

    public int ConfettiCount => confettiParticles.Length;

    /// <summary>The cannons' confetti wakes when they are loaded.</summary>
    protected override void OnEnabled()
    {
        foreach (var cannon in confettiParticles) cannon.SceneObject.SetActive(false);
        musicQueueManager.OnPartyStarted += PartyStarted;
    }

    protected override void OnDisabled() => musicQueueManager.OnPartyStarted -= PartyStarted;

    private void PartyStarted(DEMO_PartyMusicPlayer player) => PlayeAllEffects();

    public void PlayeAllEffects() => PartyLights.Play();

    /// <summary>Stops the lights in the air, and loads the cannons.</summary>
    public void PauseAllEffects()
    {
        foreach (var cannon in confettiParticles)
        {
            cannon.SceneObject.SetActive(true);
            cannon.Pause();
        }
        PartyLights.Pause();
    }

    public void SetLights(bool areOn)
    {
        PartyLights.SceneObject.SetActive(areOn);
        if (areOn) PlayeAllEffects();
    }

    /// <summary>Only a loaded one has any.</summary>
    public void ThrowConfetti(int cannon)
    {
        if (!confettiParticles[cannon].IsPaused) return;

        confettiParticles[cannon].Play();
        AudioManager.Instance.Play(confettiClip, confettiParticles[cannon].Transform);
    }
}
