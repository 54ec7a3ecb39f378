namespace QuillfenVR;

/// <summary>Lets the <see cref="GlobalParticleLifeTracker"/> hide a particle system while it has no particles.</summary>
public class ParticleLifeTracking : Component
{
    [Authored] private ParticleSystem _particleSystem;

    protected override void OnCreated()
    {
        if (_particleSystem == null) _particleSystem = Get<ParticleSystem>();
    }

    protected override void OnEnabled()
    {
        if (_particleSystem != null) GlobalParticleLifeTracker.Instance?.RegisterParticleSystem(_particleSystem);
    }

    protected override void OnDisabled()
    {
        if (_particleSystem != null) GlobalParticleLifeTracker.Instance?.UnregisterParticleSystem(_particleSystem);
    }
}
