/*
 * Keeps the tint of a fog marker equal to the combined colour of the fluid in a particle zone.
 * Adding and removing both end in Recolor, which sets the tint and then informs the marker's
 * manager. OnEnabled calls it too, to catch up with what changed while nobody was subscribed.
 */
using QuillfenVR;
using QuillfenVR.Environment;

/// <summary>Under water it looks as the water does.</summary>
public class ChangeWaterColorBasedOnPCZ : Component
{
    [Authored] private ParticleCollectionZone particleCollectionZone;
    [Authored] private EnvironmentSettingsMarker fogSettingsMarker;

    protected override void OnEnabled()
    {
        particleCollectionZone.OnParticlesBeingRemoved += Recolor;
        particleCollectionZone.OnParticleQuantityUnitAdded += Added;
        Recolor(particleCollectionZone);
    }

    protected override void OnDisabled()
    {
        particleCollectionZone.OnParticlesBeingRemoved -= Recolor;
        particleCollectionZone.OnParticleQuantityUnitAdded -= Added;
    }

    private void Added(ParticleCollectionZone zone, WorldItemData fluid) => Recolor(zone);

    private void Recolor(ParticleCollectionZone zone)
    {
        fogSettingsMarker.FogTint = zone.CalculateCombinedFluidColor(forceRecalculation: false);
        fogSettingsMarker.InformManagerOfChanges();
    }
}
