/*
 * Breaks and mends a boat at the request of brain effects, each of which is completed within the
 * same call. The flag isBroken outlasts a disabling, and OnEnabled starts the smoke again from it.
 */
using QuillfenVR.Audio;
using QuillfenVR.Brain;

/// <summary>Lets a boat smoke until it is mended.</summary>
public class BrainControlledModule_BoatFixing : BrainControlledModule
{
    [Authored] private ParticleSystem[] brokenSmoke = [];
    [Authored] private SoundClip breakAudioClip;

    private bool isBroken;

    /// <summary>Whoever comes back finds it smoking still.</summary>
    protected override void OnEnabled()
    {
        if (isBroken) Smoke();
    }

    private void Smoke()
    {
        foreach (var smoke in brokenSmoke) smoke.Play();
    }

    public void BreakBoat(BrainEffectInstance requestingEffect)
    {
        isBroken = true;
        Smoke();
        this.PlayHere(breakAudioClip);
        Complete(requestingEffect);
    }

    public void FixBoat(BrainEffectInstance requestingEffect)
    {
        // Cleared as well as stopping the smoke, or the next enabling would start it again.
        isBroken = false;
        foreach (var smoke in brokenSmoke) smoke.Stop();
        Complete(requestingEffect);
    }
}
