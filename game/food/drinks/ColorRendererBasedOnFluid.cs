/*
 * Colours a mesh from particle hits: while enabled it listens to the impact zone, and each hit
 * passes its average colour to Show, which other code may also call directly.
 */
using QuillfenVR;

/// <summary>Shows the colour of the last liquid that hit it, and nothing before.</summary>
public class ColorRendererBasedOnFluid : Component
{
    [Authored] private MeshRenderer rendererToColor;
    [Authored] private ParticleImpactZone particleImpactZone;

    protected override void OnEnabled() => particleImpactZone.OnAnyParticleAppliedUpdate += Zone_OnAnyParticleApplied;
    protected override void OnDisabled() => particleImpactZone.OnAnyParticleAppliedUpdate -= Zone_OnAnyParticleApplied;

    private void Zone_OnAnyParticleApplied(ParticleImpactZone zone, ParticleImpactZone.ParticleImpactParams impact) => Show(impact.avgColor);

    public void Show(Color color)
    {
        // Nothing here switches it off again, so the colour stays.
        rendererToColor.Enabled = true;
        rendererToColor.Tint = color;
    }
}
