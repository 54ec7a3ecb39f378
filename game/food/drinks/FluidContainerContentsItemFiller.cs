/*
 * Keeps a ContentsItem in step with a collection zone: enabling copies the liquids that are there
 * now, and from then on the zone's two events add or remove one liquid at a time, until disabling
 * ends it.
 */
using QuillfenVR;

/// <summary>Tells who asks what an item contains of the liquids in it.</summary>
public class FluidContainerContentsItemFiller : Component
{
    [Authored] private ParticleCollectionZone fluidCollectionZone;
    [Authored] private ContentsItem contents;

    protected override void OnEnabled()
    {
        // Set anew each time, as changes while disabled were not heard.
        contents.SetContents(fluidCollectionZone.ParticleQuantities.Select(static q => q.FluidData));
        fluidCollectionZone.OnParticleTypeAdded += Zone_OnParticleTypeAdded;
        fluidCollectionZone.OnParticleTypeRemoved += Zone_OnParticleTypeRemoved;
    }

    protected override void OnDisabled()
    {
        fluidCollectionZone.OnParticleTypeAdded -= Zone_OnParticleTypeAdded;
        fluidCollectionZone.OnParticleTypeRemoved -= Zone_OnParticleTypeRemoved;
    }

    private void Zone_OnParticleTypeAdded(ParticleCollectionZone zone, WorldItemData fluid) => contents.AddContent(fluid);
    private void Zone_OnParticleTypeRemoved(ParticleCollectionZone zone, WorldItemData fluid) => contents.RemoveContent(fluid);
}
