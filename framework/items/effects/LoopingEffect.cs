/*
 * Runs an effect of looping particles and a looping sound until it is told to stop. Play starts
 * both, Stop lets the particles die out and the sound fade, and a delayed routine then switches
 * the object off. The base class holds the sound only between Play and Stop, and derived classes
 * adjust it through TempAudioSource. BasicLoopingEffect records the authored rates and colours on
 * creation and the sound's volume and pitch on Play, then scales them in SetMainValue, so values
 * should be set after Play.
 */
using System.Collections;
using QuillfenVR.Audio;

namespace QuillfenVR;

/// <summary>An effect that lasts until it is stopped, and follows two values. Play templates through <see cref="LoopingEffectManager"/>.</summary>
public abstract class LoopingEffect : Component
{
    [Authored] protected ParticleSystem[] particleSystems = [];
    [Authored] private SoundClip audioClip;
    [Authored] private AudioSourceHelper audioPreset;
    [Authored] private float audioFadeOutTime = 0.25f;
    [Authored] private float initialMainValue = 1f, initialSecondaryValue = 1f;

    /// <summary>
    /// The pending switch-off, kept so that Play can cancel it.
    /// </summary>
    private Routine delayedDeactivateCoroutine;
    /// <summary>
    /// Longest life that a particle of any of the systems can have, in seconds; 0 without systems.
    /// </summary>
    private float deactivationDelay;

    /// <summary>
    /// Only offered to callers: Play doesn't apply it.
    /// </summary>
    public float InitialMainValue => initialMainValue;
    public float InitialSecondaryValue => initialSecondaryValue;

    /// <summary>The sound, while it plays.</summary>
    protected AudioSourceHelper TempAudioSource { get; set; }

    protected override void OnCreated()
    {
        foreach (var system in particleSystems)
        {
            // This only warns; the system is still played and stopped with the others.
            if (!system.Loops) Log.Warning($"LoopingEffect '{Name}' has a non-looping particle system, which is not allowed. Ignoring for now.", this);
            system.StaysInWorld = true;
            deactivationDelay = MathF.Max(deactivationDelay, system.Life.High);
        }
    }

    // Somebody may switch off the place with all that plays there: the sound is lent, and would go on.
    protected override void OnDisabled()
    {
        // Cuts the sound at once. One that Stop is fading is no longer held here, so its fade
        // isn't cut short.
        if (TempAudioSource != null) TempAudioSource.Stop();
        TempAudioSource = null;
    }

    public virtual void SetMainValue(float x) { }
    public virtual void SetSecondaryValue(float x) { }

    /// <summary>
    /// Doesn't switch the object on again, so after a finished Stop the caller must do that.
    /// </summary>
    public virtual void Play(bool mute = false)
    {
        // Without this, an effect stopped with a delay of 2 seconds and played again after 1 would
        // vanish a second later.
        Stop(delayedDeactivateCoroutine);
        delayedDeactivateCoroutine = null;
        foreach (var system in particleSystems)
        {
            system.Stop();
            system.Play();
        }
        if (mute || audioClip == null || !AudioManager.Instance) return;

        // If Play is called twice without Stop, the earlier source would otherwise play on with
        // nobody holding it.
        if (TempAudioSource != null) TempAudioSource.Stop();
        TempAudioSource = AudioManager.Instance.PlayLooping(audioClip, audioPreset, Transform);
    }

    /// <summary>What has been emitted lives on; then the copy rests.</summary>
    public virtual void Stop()
    {
        foreach (var system in particleSystems) system.Stop();
        if (TempAudioSource != null) TempAudioSource.FadeOutAndStop(audioFadeOutTime);
        TempAudioSource = null;
        // If the object or one above it is off already, no wait is started.
        if (SceneObject.ActiveInHierarchy) delayedDeactivateCoroutine = Start(DeactivateLater());
    }

    private IEnumerator DeactivateLater()
    {
        yield return Wait.Seconds(deactivationDelay);

        delayedDeactivateCoroutine = null;
        // This also brings about OnDisabled.
        SceneObject.SetActive(false);
    }
}

/// <summary>Its main value drives how many particles there are, in which colour, and the sound.</summary>
public class BasicLoopingEffect : LoopingEffect
{
    /// <summary>
    /// Like the other curves, gives a factor for the authored value, not the value itself. The
    /// default is 1 throughout and changes nothing.
    /// </summary>
    [Authored] private Curve emissionScaleCurve = Curve.Line(0f, 1f, 1f, 1f);
    [Authored] private bool allowChangingColors = true;
    [Authored] private Gradient colorScaleGradient = new(Color.White, Color.White);
    [Authored] private Curve volumeScaleCurve = Curve.Line(0f, 1f, 1f, 1f);
    [Authored] private Curve pitchScaleCurve = Curve.Line(0f, 1f, 1f, 1f);

    /// <summary>
    /// Same order as particleSystems. Scaling starts from these each time; scaling the current rate
    /// by 0.5 twice would leave a quarter.
    /// </summary>
    private VariedFloat[] origEmissionRates;
    private VariedColor[] origColors;
    private float origVolume = 1f, origPitch = 1f;

    protected override void OnCreated()
    {
        base.OnCreated();
        origEmissionRates = Array.ConvertAll(particleSystems, static s => s.Rate);
        origColors = Array.ConvertAll(particleSystems, static s => s.Color);
    }

    public override void Play(bool mute = false)
    {
        base.Play(mute);
        // Read before SetMainValue can scale the new source, so these are its unscaled values.
        if (TempAudioSource != null) (origVolume, origPitch) = (TempAudioSource.Volume, TempAudioSource.Pitch);
    }

    public override void SetMainValue(float x)
    {
        float emission = emissionScaleCurve.Evaluate(x);
        var color = colorScaleGradient.Evaluate(x);
        for (int i = 0; i < particleSystems.Length; i++)
        {
            // An authored rate of 20 with a curve value of 0.5 gives 10, however often it is set.
            particleSystems[i].Rate = origEmissionRates[i] * emission;
            if (allowChangingColors) particleSystems[i].Color = origColors[i] * color;
        }
        // Particles follow the value even when the effect is muted or has no sound.
        if (TempAudioSource == null) return;

        TempAudioSource.Volume = origVolume * volumeScaleCurve.Evaluate(x);
        TempAudioSource.Pitch = origPitch * pitchScaleCurve.Evaluate(x);
    }
}
