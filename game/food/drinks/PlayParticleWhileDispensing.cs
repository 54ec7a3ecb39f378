/*
 * Turns a particle system's emission on while a dispenser pours, and off when it stops or this
 * component is disabled.
 */
using QuillfenVR;

/// <summary>Froth, steam or spray for as long as something pours.</summary>
public class PlayParticleWhileDispensing : Component
{
    [Authored] private GravityDispensingItem dispenser;
    [Authored] private ParticleSystem particle;

    protected override void OnEnabled()
    {
        // The events tell only of changes, so a dispenser already pouring when this is enabled has
        // to be read once here.
        particle.IsEmissionOn = dispenser.IsDispensing;
        dispenser.OnBeganDispensing += Dispenser_OnBeganDispensing;
        dispenser.OnStoppedDispensing += Dispenser_OnStoppedDispensing;
    }

    protected override void OnDisabled()
    {
        dispenser.OnBeganDispensing -= Dispenser_OnBeganDispensing;
        dispenser.OnStoppedDispensing -= Dispenser_OnStoppedDispensing;
        particle.IsEmissionOn = false;
    }

    private void Dispenser_OnBeganDispensing(GravityDispensingItem item) => particle.IsEmissionOn = true;
    private void Dispenser_OnStoppedDispensing(GravityDispensingItem item) => particle.IsEmissionOn = false;
}
