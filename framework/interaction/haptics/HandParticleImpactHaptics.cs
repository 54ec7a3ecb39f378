/*
 * Turns fluid landing in the impact zone into one short vibration whose strength follows the
 * amount landed in the current frame. It listens only while enabled, and each impact restarts the
 * same haptic object, so steady flow keeps it going.
 */
namespace QuillfenVR;

/// <summary>The hand feels the liquid that runs over it.</summary>
public class HandParticleImpactHaptics : Component
{
    [Authored] private ParticleImpactZone particleImpactZone;
    [Authored] private HapticsController hapticController;
    [Authored] private float pulseRateMultplierBasedOnQuantity = 10f;

    private readonly HapticInfoObject particleHandImpactHaptic = new(100f, 0.01f);
    private int lastFrameParticleImpactApplied;

    /// <summary>
    /// A new haptic object counts as running, so it is stopped until fluid lands.
    /// </summary>
    protected override void OnCreated() => particleHandImpactHaptic.DeactiveHaptic();
    protected override void OnEnabled() => particleImpactZone.OnAnyParticleAppliedUpdate += Feel;
    protected override void OnDisabled() => particleImpactZone.OnAnyParticleAppliedUpdate -= Feel;

    /// <summary>All that lands within a frame adds up.</summary>
    private void Feel(ParticleImpactZone zone, ParticleImpactZone.ParticleImpactParams impact)
    {
        hapticController.Play(particleHandImpactHaptic);
        // Only a frame's first impact clears the sum: with a multiplier of 10, amounts 2 and 3 in
        // one frame give 20, then 50.
        if (lastFrameParticleImpactApplied != Time.FrameCount)
        {
            particleHandImpactHaptic.PulseRateMicroSec = 0f;
            lastFrameParticleImpactApplied = Time.FrameCount;
        }
        particleHandImpactHaptic.PulseRateMicroSec += impact.totalAmountOfFluid * pulseRateMultplierBasedOnQuantity;
    }
}
