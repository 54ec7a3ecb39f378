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

    protected override void OnEnabled() => musicQueueManager.OnPartyStarted += PartyStarted;
    protected override void OnDisabled() => musicQueueManager.OnPartyStarted -= PartyStarted;

    private void PartyStarted(DEMO_PartyMusicPlayer player) => PartyLights.Play();

    public void SetLights(bool areOn) => PartyLights.SceneObject.SetActive(areOn);

    public void ThrowConfetti(int cannon)
    {
        confettiParticles[cannon].Play();
        AudioManager.Instance.Play(confettiClip, confettiParticles[cannon].Transform);
    }
}
