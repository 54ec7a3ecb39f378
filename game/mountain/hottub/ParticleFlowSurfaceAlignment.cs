/// <summary>Turns bubbles so that they go with the current.</summary>
public class ParticleFlowSurfaceAlignment : Component
{
    [Authored] private List<ParticleSystem> pfxSystems = [];
    [Authored] private FlowSurface surface;

    /// <summary>How likely a particle is turned in each frame.</summary>
    [Authored] private float particleAlignChance = 1f;

    /// <summary>1 turns them at once; with more they overshoot.</summary>
    [Authored] private float particleAlignAlpha = 0.5f;

    public void AddParticleSystem(ParticleSystem system)
    {
        if (!pfxSystems.Contains(system)) pfxSystems.Add(system);
        else Log.Warning("Tried to add same particle system to flow alignment twice. Ignoring duplicate addition.", this);
    }

    protected override void OnFrame()
    {
        foreach (var system in pfxSystems)
            foreach (ref var particle in system.Particles)
            {
                if (SharedRandom.Value > particleAlignChance) continue;

                var place = system.StaysInWorld ? particle.position : system.Transform.ToWorldPoint(particle.position);
                var way = surface.GetFlowVectorAtWorldPointWithoutForceMultiplier(place, interpolate: false);
                if (!system.StaysInWorld) way = system.Transform.ToLocalDirection(way);
                particle.velocity += particleAlignAlpha * ((way * particle.velocity.Length) - particle.velocity);
            }
    }
}
