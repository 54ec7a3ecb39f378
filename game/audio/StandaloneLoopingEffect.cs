using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Particles and a sound that go on until told to stop, and grow with one value: the sparks of a grindstone, the spray of a hose.</summary>
public class StandaloneLoopingEffect : Component
{
    private const float FadeTime = 0.3f;

    [Authored] private ParticleSystem[] particleSystems = [];

    // Factors over the main value.
    [Authored] private Curve emissionScaleCurve = CommonCurves.One;
    [Authored] private Gradient colorScaleGradient = new();
    [Authored] private SoundClip audioClip;
    [Authored] private AudioSourceHelper audioPreset;
    [Authored] private Curve volumeScaleCurve = CommonCurves.One;
    [Authored] private Curve pitchScaleCurve = CommonCurves.One;

    private VariedFloat[] origRates = [];
    private VariedColor[] origColors = [];
    private float origVolume = 1f, origPitch = 1f;
    private AudioSourceHelper audioSource;

    protected override void OnCreated()
    {
        foreach (var system in particleSystems)
        {
            if (!system.Loops) Log.Warning($"LoopingEffect '{Name}' has a non-looping particle system, which is not allowed. Ignoring for now.", this);
            system.StaysInWorld = true;
        }
        origRates = Array.ConvertAll(particleSystems, static s => s.Rate);
        origColors = Array.ConvertAll(particleSystems, static s => s.Color);
    }

    // The sound is lent, and would go on without it.
    protected override void OnDisabled()
    {
        if (audioSource != null) audioSource.Stop();
        audioSource = null;
    }

    public virtual void Play(bool mute = false)
    {
        foreach (var system in particleSystems)
        {
            system.Stop();
            system.Play();
        }
        if (!mute && audioClip != null)
        {
            if (audioSource != null) audioSource.Stop();
            audioSource = AudioManager.Instance.PlayLooping(audioClip, audioPreset, Transform);
        }
        if (audioSource != null) (origVolume, origPitch) = (audioSource.Volume, audioSource.Pitch);
    }

    public virtual void Stop()
    {
        foreach (var system in particleSystems) system.Stop();
        if (audioSource != null) audioSource.FadeOutAndStop(CommonCurves.InverseEase, FadeTime);
        audioSource = null;
    }

    /// <param name="value">Usually 0 to 1.</param>
    public void SetMainValue(float value)
    {
        float emission = emissionScaleCurve.Evaluate(value);
        var tint = colorScaleGradient.Evaluate(value);
        for (int i = 0; i < particleSystems.Length; i++)
        {
            particleSystems[i].Rate = origRates[i] * emission;
            particleSystems[i].Color = origColors[i] * tint;
        }
        if (audioSource == null) return;

        audioSource.Volume = origVolume * volumeScaleCurve.Evaluate(value);
        audioSource.Pitch = origPitch * pitchScaleCurve.Evaluate(value);
    }
}
