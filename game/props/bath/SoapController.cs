/*
 * Runs bubble particles while any part of the soap is under water. The event of the buoyancy
 * controller drives it, and particles that already play are left alone, so repeated events don't
 * restart them. Disabling stops them too.
 */
using QuillfenVR;

/// <summary>Soap that bubbles in water.</summary>
public class SoapController : Component
{
    [Authored] private BuoyancyBodyController buoyancyController;
    [Authored] private ParticleSystem underwaterPFX;

    protected override void OnEnabled() => buoyancyController.OnUnderwaterStateChange += BuoyancyController_OnUnderwaterStateChange;

    protected override void OnDisabled()
    {
        buoyancyController.OnUnderwaterStateChange -= BuoyancyController_OnUnderwaterStateChange;
        underwaterPFX.Stop();
    }

    private void BuoyancyController_OnUnderwaterStateChange(BuoyancyBodyController body)
    {
        if (!body.IsAnyPercentageUnderwater) underwaterPFX.Stop();
        else if (!underwaterPFX.IsPlaying) underwaterPFX.Play();
    }
}
