/*
 * Plays ring particles and a hum for a bot, as Play and Stop ask for and as the distance given to
 * UpdateDistanceFromPlayer allows. These methods only set flags and then call ApplyPlayingState,
 * which compares what is wanted with what is playing and changes the difference. An enabled effect
 * is also registered with BotHoverEffectsManager, which calls KillParticlesNearBot to take away
 * rings that have reached the body.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>The rings of light that a bot hovers on, and their hum.</summary>
public class BotHoverEffect : Component
{
    // Rings that rise into the bot's body would shine through it.
    private const float BodyHeight = 0.3f, BodyRadius = 0.3f;

    // Set in the template.
    [Authored] private ParticleSystem ringParticles, dotParticles;
    [Authored] private AudioSourceHelper levitateAudioSourceHelper;
    [Authored] private float levitateSoundPitchMin = 0.5f, levitateSoundPitchMax = 1.1f;
    [Authored] private float lowPerfParticleMaxDistance = 10f, highPerfParticleMaxDistance = 999f;

    /// <summary>
    /// The first is what was asked for, the second what the distance allows; rings need both.
    /// </summary>
    private bool areParticlesPlaying = true, areParticlesNearby = true, isApplicationQuitting;
    /// <summary>
    /// Null until a distance has come in, so the first one counts as a change whichever way it
    /// turns out.
    /// </summary>
    private bool? isFarFromPlayer;

    protected override void OnCreated()
    {
        if (levitateAudioSourceHelper != null) levitateAudioSourceHelper.Pitch = SharedRandom.Range(levitateSoundPitchMin, levitateSoundPitchMax);
        Stop(clear: true);
    }

    protected override void OnEnabled()
    {
        if (FenPlatformManager.IsPerformanceLevelBelowStandard && dotParticles != null) dotParticles.SceneObject.SetActive(false);
        BotHoverEffectsManager.Instance?.RegisterController(this);
    }

    protected override void OnDisabled()
    {
        BotHoverEffectsManager.Instance?.UnregisterController(this);
    }

    protected override void OnQuitting() => isApplicationQuitting = true;

    public void Play()
    {
        areParticlesPlaying = true;
        ApplyPlayingState();
    }

    /// <param name="clear">Otherwise the last rings fade by themselves.</param>
    public void Stop(bool clear)
    {
        areParticlesPlaying = false;
        ApplyPlayingState();
        if (clear && ringParticles != null) ringParticles.Clear();
    }

    private void ApplyPlayingState()
    {
        bool plays = areParticlesPlaying && areParticlesNearby;
        // The hum has a limit of its own, the range of its source, so rings may be seen where
        // nothing is heard.
        Hum(plays && isFarFromPlayer != true);
        if (ringParticles == null || plays == ringParticles.IsPlaying) return;

        if (plays) ringParticles.Play();
        else ringParticles.Stop();
    }

    private void Hum(bool plays)
    {
        if (levitateAudioSourceHelper == null) return;

        // While the headset is off, all sounds wait.
        bool hums = levitateAudioSourceHelper is { IsPlaying: true } or { EngineAudioSource.IsPaused: true };
        // A paused source counts as humming: it isn't started a second time, but it can still be
        // stopped.
        if (plays == hums) return;

        // On an inactive object nothing is started, and as the state is read from the source, a
        // later call tries again.
        if (!plays) levitateAudioSourceHelper.Stop();
        else if (SceneObject.ActiveInHierarchy) levitateAudioSourceHelper.Play();
    }

    public void UpdateDistanceFromPlayer(float distance)
    {
        if (isApplicationQuitting) return;

        // With a range of 10 metres, 12 is far and 10 is not. Without a source the bot counts as
        // far too.
        bool isFar = levitateAudioSourceHelper == null
            || levitateAudioSourceHelper.EngineAudioSource == null
            || levitateAudioSourceHelper.MaxDistance < distance;
        if (isFar != isFarFromPlayer)
        {
            isFarFromPlayer = isFar;
            // On the weakest level a far bot leaves the manager's list, where its turns would be
            // wasted, since KillParticlesNearBot returns at once for it.
            if (FenPlatformManager.GetPerformanceLevel() == PerformanceLevel.VeryLowMobile && BotHoverEffectsManager.Instance)
            {
                if (isFar) BotHoverEffectsManager.Instance.UnregisterController(this);
                else BotHoverEffectsManager.Instance.RegisterController(this);
            }
        }
        areParticlesNearby = distance <= (FenPlatformManager.IsPerformanceLevelBelowStandard ? lowPerfParticleMaxDistance : highPerfParticleMaxDistance);
        ApplyPlayingState();
    }

    public void KillParticlesNearBot()
    {
        if (isFarFromPlayer == true || !areParticlesPlaying || !areParticlesNearby) return;

        if (ringParticles == null)
        {
            Log.Error("ringParticles is null inside BotHoverEffect KillParticlesNearBot", this);
            return;
        }
        // In the world, the sphere reaches from the bot's origin to 0.6 metres above it: its
        // middle is 0.3 up, and its radius is 0.3.
        var body = Transform.Position + (Transform.Up * BodyHeight);
        // Unless the particles stay in the world, their positions are local to the system, and
        // both points must be in the same space to be compared.
        if (!ringParticles.StaysInWorld) body = ringParticles.Transform.ToLocalPoint(body);
        // Taken by reference, so that the particle itself changes and not a copy.
        foreach (ref var particle in ringParticles.Particles)
            if (Vector3.Distance(particle.position, body) < BodyRadius) particle.remaining = 0f;
    }
}
