using QuillfenVR.Audio;
using QuillfenVR.Brain;

/// <summary>Lets a boat smoke until it is mended.</summary>
public class BrainControlledModule_BoatFixing : BrainControlledModule
{
    [Authored] private ParticleSystem[] brokenSmoke = [];
    [Authored] private SoundClip breakAudioClip;

    public void BreakBoat(BrainEffectInstance requestingEffect)
    {
        foreach (var smoke in brokenSmoke) smoke.Play();
        AudioManager.Instance.Play(breakAudioClip, Transform.Position, 1f, 1f);
        Complete(requestingEffect);
    }

    public void FixBoat(BrainEffectInstance requestingEffect)
    {
        foreach (var smoke in brokenSmoke) smoke.Stop();
        Complete(requestingEffect);
    }
}
