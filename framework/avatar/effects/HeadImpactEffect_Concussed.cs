using QuillfenVR.Audio;

namespace QuillfenVR;

/// <summary>A hard knock on the head, and for a moment all is far too bright.</summary>
public class HeadImpactEffect_Concussed : HeadImpactEffectBase
{
    [Authored] private float effectDuration = 1f;

    // Of the bloom at the moment of the knock. It goes back to what it was.
    [Authored] private float peakThreshold, peakIntensity = 2.5f, peakBlurSize = 5.5f;

    /// <summary>Pillows and the like.</summary>
    [Authored] private SurfaceTypeData[] softSurfaceTypes = [];

    private Bloom bloom;
    private (float Threshold, float Intensity, float BlurSize) atRest;
    private float timeElapsed;

    protected override void OnStarted()
    {
        bloom = Rig.CameraTransform.Get<Bloom>();
        atRest = (bloom.Threshold, bloom.Intensity, bloom.BlurSize);
    }

    public override bool HandleImpact(Contact contact)
    {
        if (contact.OtherBody == null
            || contact.Impulse.LengthSquared < MinImpactForceSquared
            || SurfaceOf(contact.Other) is not { } surface
            || softSurfaceTypes.Contains(surface))
        {
            return false;
        }

        timeElapsed = 0f;
        return IsActive = true;
    }

    private static SurfaceTypeData SurfaceOf(Collider collider) =>
        collider.GetAbove<WorldItem>().Alive is { } item ? item.SurfaceTypeData : collider.Get<SurfaceTypeController>().Alive is { } named ? named.Data : null;

    protected override void OnFrame()
    {
        if (!IsActive) return;

        timeElapsed += Time.Delta;
        float t = Maths.Clamp01(timeElapsed / effectDuration);
        bloom.Threshold = Maths.Lerp(peakThreshold, atRest.Threshold, t);
        bloom.Intensity = Maths.Lerp(peakIntensity, atRest.Intensity, t);
        bloom.BlurSize = Maths.Lerp(peakBlurSize, atRest.BlurSize, t);
        IsActive = t < 1f;
    }
}
