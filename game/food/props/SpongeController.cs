/*
 * Keeps one weight, in percent, that rises with particle hits and otherwise drifts toward what the
 * water around it calls for. Hits arrive by event and set a flag; ManualUpdate reads and clears
 * it, then sets the drip rate and redraws. Enabling registers it with the update manager, without
 * which the weight would neither drift nor show.
 */
using QuillfenVR;

/// <summary>Soaks up water: it swells, gets darker, and drips until it is dry.</summary>
public class SpongeController : Component, IManualUpdate
{
    private const float DrippingFrom = 0.05f;

    /// <summary>The share of the way to what the water makes of it, in a <see cref="Time.UsualStep"/>.</summary>
    private const float Follows = 0.00326f;
    private static readonly PropertyName colorPropID = "_Color";

    [Authored] private MeshRenderer rendererToTint;
    [Authored] private Color colorWhenWet = Color.White;
    [Authored] private float scaleMultipleWhenWet = 1f;
    [Authored] private BuoyancyBodyController buoyancyBodyController;
    [Authored] private ParticleSystem dripParticles;
    [Authored] private ParticleImpactZone impactZone;

    /// <summary>Percent a second, under a jet.</summary>
    [Authored] private float weightPerDrip = 7f;

    private readonly PropertyBlock look = new();
    /// <summary>
    /// The shown weight starts at -1, which no real weight comes near, so that the first update
    /// draws.
    /// </summary>
    private float currentWeight, shownWeight = -1f;
    private bool drippedThisFrame;

    protected override void OnEnabled()
    {
        UpdateManager.RegisterManualUpdate(this);
        impactZone.OnAnyParticleAppliedUpdate += Fluid_OnApplied;
    }

    protected override void OnDisabled()
    {
        UpdateManager.UnRegisterManualUpdate(this);
        impactZone.OnAnyParticleAppliedUpdate -= Fluid_OnApplied;
    }

    private void Fluid_OnApplied(ParticleImpactZone zone, ParticleImpactZone.ParticleImpactParams impact)
    {
        currentWeight += weightPerDrip * Time.Delta;
        drippedThisFrame = true;
    }

    public void ManualUpdate()
    {
        float underwater = buoyancyBodyController != null ? buoyancyBodyController.PercentageUnderwater : 0f;
        // After a hit the target is the weight itself, so nothing dries in that update. Otherwise
        // half under water is enough for 100, and a quarter gives 50.
        float target = drippedThisFrame ? currentWeight : Math.Clamp(200f * underwater, 0f, 100f);
        // Raising to the number of usual steps keeps the pace independent of the frame rate: one
        // step closes 0.326% of the gap, two steps 0.651%.
        currentWeight += (target - currentWeight) * (1f - MathF.Pow(1f - Follows, Time.Delta / Time.UsualStep));
        dripParticles.Rate = currentWeight > DrippingFrom && underwater < DrippingFrom ? (currentWeight * 0.5f) - DrippingFrom : 0f;
        drippedThisFrame = false;
        if (MathF.Abs(currentWeight - shownWeight) > 0.01f) Show(Maths.Clamp01(currentWeight / 100f));
    }

    private void Show(float wetness)
    {
        shownWeight = currentWeight;
        look.SetColor(colorPropID, Color.Lerp(Color.White, colorWhenWet, wetness));
        rendererToTint.SetPropertyBlock(look);
        Transform.LocalScale = Vector3.One * Maths.Lerp(1f, scaleMultipleWhenWet, wetness);
    }
}
