/*
 * Listens to an impact zone while enabled and lets a spawned particle system emit one particle at
 * the first of every few hits by either of two fluids.
 */
using QuillfenVR;

/// <summary>Foams a little with every so many drops of shampoo.</summary>
public class ShampooPFXController : Component
{
    [Authored] private BaseTemplateSpawner pfxSpawner;
    [Authored] private ParticleImpactZone particleImpactZone;
    [Authored] private WorldItemData shampooData, hairGelData;
    [Authored] private int particlesAppliedBeforeEmitting = 3;

    private ParticleSystem pfx;
    private int particlesApplied;

    protected override void OnCreated()
    {
        if (pfxSpawner != null) pfx = pfxSpawner.SpawnObject().GetBelow<ParticleSystem>();
        else Log.Error("Serialized BasePrefabSpawner not set in ShampooPFXController.", this);
    }

    protected override void OnEnabled() => particleImpactZone.OnSpecificParticleAppliedUpdate += Fluid_OnApplied;
    protected override void OnDisabled() => particleImpactZone.OnSpecificParticleAppliedUpdate -= Fluid_OnApplied;

    private void Fluid_OnApplied(ParticleImpactZone zone, WorldItemData fluid, float amount, Vector3 position)
    {
        // The counter is read before it goes up, so with 3 the 1st, 4th and 7th hits foam. The
        // fluid test comes first, which keeps other fluids from moving the counter.
        if ((fluid == shampooData || fluid == hairGelData) && particlesApplied++ % particlesAppliedBeforeEmitting == 0 && pfx != null) pfx.Emit(1);
    }
}
