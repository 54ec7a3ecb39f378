namespace QuillfenVR;

/// <summary>Where poured liquid can arrive: a cup, a plant, a hand. Its colliders say so with a <see cref="ParticleImpactZonePointer"/>.</summary>
public class ParticleImpactZone : Component
{
    /// <summary>One arrival, all fluids together.</summary>
    public readonly record struct ParticleImpactParams(float totalAmountOfFluid, float temperatureCelsius, Color avgColor, Vector3 pos);

    [Authored] private ParticleCollectionZone particleCollectionZone;
    [Authored] private bool useAutomaticImpactParticleEffect = true;

    /// <summary>For each fluid that arrives: which, how many millilitres, and where.</summary>
    public event Action<ParticleImpactZone, WorldItemData, float, Vector3> OnSpecificParticleAppliedUpdate;
    public event Action<ParticleImpactZone, ParticleImpactParams> OnAnyParticleAppliedUpdate;

    /// <summary>Keeps what arrives; none where liquid only has an effect.</summary>
    public ParticleCollectionZone ParticleCollectionZone => particleCollectionZone;

    /// <summary>Whether arriving liquid splashes.</summary>
    public bool UseAutomaticImpactParticleEffect => useAutomaticImpactParticleEffect;

    public void ApplyFluidImpact(FluidImpactParticleManager.FluidImpactDetails impact)
    {
        var fluids = impact.Fluids;
        if (particleCollectionZone != null)
            foreach (var fluid in fluids)
                particleCollectionZone.ApplyParticleQuantity(fluid.FluidData, fluid.MixedColor, fluid.Quantity, impact.temperatureCelsius);
        if (OnSpecificParticleAppliedUpdate is { } each)
            foreach (var fluid in fluids) each(this, fluid.FluidData, fluid.Quantity, impact.pos);
        OnAnyParticleAppliedUpdate?.Invoke(this, new(impact.totalAmountOfFluid, impact.temperatureCelsius, impact.particleColor, impact.pos));
    }
}

/// <summary>Makes a collider part of a place where poured liquid can arrive.</summary>
public class ParticleImpactZonePointer : Component
{
    [Authored] private ParticleImpactZone particleImpactZone;

    public ParticleImpactZone ParticleImpactZone => particleImpactZone;

    public void SetImpactZone(ParticleImpactZone zone) => particleImpactZone = zone;
}
