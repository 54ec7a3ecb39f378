/*
 * Turns poured soda and vinegar into an eruption of particles. Each pour adds to one of two
 * amounts, and the first that leaves both above zero starts a single routine, which uses up both
 * in steps until one is gone. What is left of the other stays for the next pour.
 */
using System.Collections;
using QuillfenVR;

/// <summary>A volcano for the table: soda and vinegar make it erupt, as long as there is some of both.</summary>
public class VolcanoDiorama : Component
{
    private const float SecondsBetweenSteps = 1f / 30f, UsedUp = 5f, Full = 100f, MostParticles = 100f, MostSpeed = 3f;

    [Authored] private ParticleImpactZone impactZone;
    [Authored] private WorldItemData bakingSodaData, vinegarData;
    [Authored] private ParticleSystem eruptionParticles;

    private float bakingSodaAmount, vinegarAmount;
    private bool isPlayingEruption;

    protected override void OnEnabled()
    {
        impactZone.OnSpecificParticleAppliedUpdate += ImpactZone_OnSpecificParticleAppliedUpdate;
        Erupt(0f);
    }

    protected override void OnDisabled()
    {
        impactZone.OnSpecificParticleAppliedUpdate -= ImpactZone_OnSpecificParticleAppliedUpdate;
        // Cleared here so that a pour after the next enabling can start an eruption; the two
        // amounts are kept.
        isPlayingEruption = false;
    }

    private void ImpactZone_OnSpecificParticleAppliedUpdate(ParticleImpactZone zone, WorldItemData fluid, float amount, Vector3 place)
    {
        if (fluid == bakingSodaData) bakingSodaAmount += amount;
        else if (fluid == vinegarData) vinegarAmount += amount;
        if (bakingSodaAmount > 0f && vinegarAmount > 0f && !isPlayingEruption) Start(PlayEruption());
    }

    private IEnumerator PlayEruption()
    {
        isPlayingEruption = true;
        while (bakingSodaAmount > 0f && vinegarAmount > 0f)
        {
            // The mean of both sets the strength: soda 100 and vinegar 50 give 0.75, so a rate of
            // 75 and a speed of 2.25. After ten steps the vinegar is gone and 50 of soda is left.
            Erupt(Maths.Clamp01((bakingSodaAmount + vinegarAmount) * 0.5f / Full));
            (bakingSodaAmount, vinegarAmount) = (MathF.Max(0f, bakingSodaAmount - UsedUp), MathF.Max(0f, vinegarAmount - UsedUp));
            yield return Wait.Seconds(SecondsBetweenSteps);
        }
        Erupt(0f);
        isPlayingEruption = false;
    }

    private void Erupt(float level) => (eruptionParticles.Rate, eruptionParticles.Speed) = (level * MostParticles, level * MostSpeed);
}
