namespace QuillfenVR;

/// <summary>Switches the renderers of particle systems off while there is nothing to draw.</summary>
public class GlobalParticleLifeTracker : SingletonBehaviour<GlobalParticleLifeTracker>
{
    [Authored] private bool _enableDebugLogs;

    private readonly Dictionary<ParticleSystem, ParticleRenderer> _systemToRenderer = [];

    public void RegisterParticleSystem(ParticleSystem system) => _systemToRenderer[system] = system.Get<ParticleRenderer>();
    public void UnregisterParticleSystem(ParticleSystem system) => _systemToRenderer.Remove(system);

    protected override void OnFrame()
    {
        int alive = 0;
        foreach (var (system, renderer) in _systemToRenderer)
        {
            bool isAlive = system.IsPlaying || system.Count > 0;
            if (isAlive) alive++;
            // One that was hidden shows again when its system plays, not for single particles.
            if (renderer != null) renderer.Enabled = system.IsPlaying || (renderer.Enabled && isAlive);
        }
        if (_enableDebugLogs) Log.Info($"<color=blue>GlobalParticleLifeTracker:</color> {_systemToRenderer.Count} systems ({alive} alive)", this);
    }

    protected override void OnDisabled()
    {
        foreach (var renderer in _systemToRenderer.Values)
            if (renderer != null) renderer.Enabled = true;
    }
}
