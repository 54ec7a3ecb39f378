using QuillfenVR;

/// <summary>Takes on the colour of what is poured over it, little by little.</summary>
public class ColorFromParticleImpact : Component
{
    /// <summary>The share of the way that a second of pouring brings it.</summary>
    [Authored] private float colorRate = 0.2f;
    [Authored] private ParticleCollectionZone impactZone;
    [Authored] private ColorableItem colorable;

    protected override void OnEnabled() => impactZone.OnParticleIsCollecting += ImpactZone_OnParticleIsCollecting;
    protected override void OnDisabled() => impactZone.OnParticleIsCollecting -= ImpactZone_OnParticleIsCollecting;

    private void ImpactZone_OnParticleIsCollecting(ParticleCollectionZone zone, WorldItemData fluid, float amount) =>
        colorable.ChangeColor(Color.Lerp(colorable.CurrentColor, fluid.OverallColor, colorRate * Time.Delta));
}
