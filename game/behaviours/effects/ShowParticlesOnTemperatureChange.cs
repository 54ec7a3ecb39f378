/*
 * Starts a particle system when a whole-unit temperature event finds the item warmer than before
 * and strictly between two limits, and stops it at the first event that doesn't. Between events
 * nothing is checked, so the particles stay as they are.
 */
using QuillfenVR;

/// <summary>Shows that a thing is getting warmer, within a range of temperatures.</summary>
public class ShowParticlesOnTemperatureChange : Component
{
    // Degrees.
    [Authored] private float minTempToShowParticles, maxTempToShowParticles;
    [Authored] private TemperatureItem thisTemperatureItem;
    [Authored] private ParticleSystem particlesToShow;

    /// <summary>Is heard while they are seen.</summary>
    [Authored] private PlaySoundOnParticleEmission particleSoundScript;
    [Authored] private bool playOnHeating = true;

    private float prevTemp;
    private bool showingParticles;

    protected override void OnEnabled()
    {
        thisTemperatureItem.OnTemperatureChangeWholeUnit += TemperatureItem_OnTemperatureChangeWholeUnit;
        // Taken anew at each enabling, so that warming while this was off doesn't count as a rise.
        prevTemp = thisTemperatureItem.TemperatureCelsius;
    }

    protected override void OnDisabled() => thisTemperatureItem.OnTemperatureChangeWholeUnit -= TemperatureItem_OnTemperatureChangeWholeUnit;

    private void TemperatureItem_OnTemperatureChangeWholeUnit(TemperatureItem item)
    {
        float now = item.TemperatureCelsius;
        // With limits of 40 and 80, going from 50 to 51 shows them; 51 to 50, or 79 to 80,
        // doesn't.
        bool shows = playOnHeating && now > prevTemp && now > minTempToShowParticles && now < maxTempToShowParticles;
        prevTemp = now;
        // A steady rise would otherwise call Play again at each event.
        if (shows == showingParticles) return;

        showingParticles = shows;
        if (shows) particlesToShow.Play();
        else particlesToShow.Stop();
        if (particleSoundScript != null) particleSoundScript.activateSoundEmitter = shows;
    }
}
