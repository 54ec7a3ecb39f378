/*
 * Plays a set of particle systems together with one randomly chosen clip, and raises OnStopped
 * when the longer of the two is over. Play starts a timed wait; its routine is held only while an
 * effect runs, which tells OnDisabled whether an end still has to be announced. Playing again
 * drops the earlier wait without raising the event.
 */
using System.Collections;
using QuillfenVR.Audio;

namespace QuillfenVR;

/// <summary>A short burst of particles with a sound, as of a splash or a snap. Play templates through <see cref="OneShotEffectManager"/>.</summary>
public class OneShotEffect : Component
{
    [Authored] private ParticleSystem[] particleSystems = [];

    /// <summary>One of them is heard.</summary>
    [Authored] private SoundClip[] audioClips = [];
    [Authored] private AudioSourceHelper audioPreset;
    [Authored] private bool randomizeAudioPitch = true;
    [Authored] private MinMaxRangedFloat pitchRandomizationRange = new(0.8f, 1.1f);

    private Routine waitForStopCoroutine;
    private float maxPfxDuration;
    private VariedColor[] mainColors = [];

    /// <summary>It has finished, or was switched off before.</summary>
    public event Action<OneShotEffect> OnStopped;

    protected override void OnCreated()
    {
        // Kept in the order of particleSystems before Play first overwrites them, so that a run
        // without a given colour gets the authored ones back.
        mainColors = Array.ConvertAll(particleSystems, static s => s.Color);
        foreach (var system in particleSystems)
        {
            maxPfxDuration = MathF.Max(maxPfxDuration, system.Duration);
            if (!system.Loops) continue;

            Log.Warning($"OneShotEffect '{Name}' has a looping particle system, which is not allowed. Turning off looping for now.", this);
            system.Loops = false;
        }
        for (int i = 0; i < audioClips.Length; i++)
            if (audioClips[i] == null) Log.Error($"AudioClip #{i} on {this} is null", this);
    }

    protected override void OnEnabled()
    {
        if (!GlobalParticleLifeTracker.Instance) return;

        foreach (var system in particleSystems) GlobalParticleLifeTracker.Instance.RegisterParticleSystem(system);
    }

    protected override void OnDisabled()
    {
        if (GlobalParticleLifeTracker.Instance)
            foreach (var system in particleSystems) GlobalParticleLifeTracker.Instance.UnregisterParticleSystem(system);
        if (waitForStopCoroutine == null) return;

        OnStopped?.Invoke(this);
        ForgetWait();
    }

    public void Play(bool mute = false) => Play(null, mute);

    /// <param name="color">Of all particles, this time; none for their own.</param>
    public void Play(Color? color, bool mute = false)
    {
        // The wait of an earlier run would otherwise end this one too soon.
        ForgetWait();
        for (int i = 0; i < particleSystems.Length; i++)
        {
            particleSystems[i].Color = color ?? mainColors[i];
            particleSystems[i].Stop();
            particleSystems[i].Play();
        }
        // PlaySound both starts the clip and tells how long it lasts, so muting leaves out both.
        float duration = mute ? maxPfxDuration : MathF.Max(maxPfxDuration, PlaySound());
        waitForStopCoroutine = Start(WaitForStop(duration));
    }

    /// <summary>Returns how many seconds will be heard.</summary>
    private float PlaySound()
    {
        if (audioClips.Length == 0 || MathUtils.Random(audioClips) is not { } clip || !AudioManager.Instance) return 0f;

        float pitch = randomizeAudioPitch ? pitchRandomizationRange.GetRandomInRange() : 1f;
        AudioManager.Instance.Play(clip, audioPreset, Transform.Position, 1f, pitch);
        // A clip of 2 seconds at pitch 0.8 lasts 2 / 0.8 = 2.5 seconds. With particles of 1.5
        // seconds, Play then waits 2.5.
        return clip.Length / pitch;
    }

    private IEnumerator WaitForStop(float seconds)
    {
        yield return Wait.Seconds(seconds);

        // Cleared before the event: a listener may switch the object off, and OnDisabled would
        // then raise OnStopped a second time.
        waitForStopCoroutine = null;
        OnStopped?.Invoke(this);
    }

    private void ForgetWait()
    {
        Stop(waitForStopCoroutine);
        waitForStopCoroutine = null;
    }
}
