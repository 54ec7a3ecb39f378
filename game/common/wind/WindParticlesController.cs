namespace QuillfenVR.Environment;

/// <summary>What the wind blows along: leaves, spray, snow.</summary>
public class WindParticlesController : WindListener
{
    [Authored] private ParticleSystem pfx;

    // Over the wind's speed, where 1 is full wind: how much of the system's own rate and speed there is.
    [Authored] private Curve emissionCurve = new(CommonCurves.Linear.Keys);
    [Authored] private Curve speedCurve = new(CommonCurves.Linear.Keys);

    private VariedFloat origPfxStartSpeedMult, origPfxRateOverTimeMult;

    protected override void OnCreated() => (origPfxStartSpeedMult, origPfxRateOverTimeMult) = (pfx.Speed, pfx.Rate);

    protected override void WindSampler_OnWindChanged(WindSampler sampler, Vector3 wind)
    {
        if (wind == Vector3.Zero) pfx.Stop();
        else ReflectNormalizedWind(wind / WindManager.MAX_WIND_SPEED);
    }

    private void ReflectNormalizedWind(Vector3 normWind)
    {
        float speed = normWind.Length, emission = emissionCurve.Evaluate(speed);
        pfx.Transform.Rotation = Quaternion.LookRotation(normWind);
        if (emission <= 0f)
        {
            pfx.Stop();
            return;
        }
        pfx.Play();
        pfx.Rate = origPfxRateOverTimeMult * emission;
        pfx.Speed = origPfxStartSpeedMult * speedCurve.Evaluate(speed);
    }
}
