namespace QuillfenVR.Environment;

/// <summary>Cloth on a pole: it turns with the wind, ripples along its joints, and droops in a lull. Also does for wind socks and vanes.</summary>
public class WindFlag : Component, IManualUpdate
{
    [Authored] private WindSampler windSampler;

    /// <summary>The joints from the pole outwards, each inside the one before. Their z points along the cloth.</summary>
    [Authored] private Transform[] joints = [];

    /// <summary>Metres a second at which it flies level.</summary>
    [Authored] private float levelAt = 5f;

    // Degrees: how far it hangs down in a calm, and how far each joint swings to either side in that wind.
    [Authored] private float droop = 60f;
    [Authored] private float ripple = 16f;

    /// <summary>Waves a second.</summary>
    [Authored] private float rippleSpeed = 1.3f;

    /// <summary>Seconds until it has followed the wind.</summary>
    [Authored] private float inertia = 0.5f;

    private float heading, headingSpeed, strength, strengthSpeed, phase;

    protected override void OnEnabled() => UpdateManager.RegisterManualUpdate(this);
    protected override void OnDisabled() => UpdateManager.UnRegisterManualUpdate(this);

    protected override void OnStarted() => heading = HeadingOf(windSampler.LastSampledWind);

    void IManualUpdate.ManualUpdate()
    {
        var wind = windSampler.LastSampledWind;
        if (wind != Vector3.Zero) heading = Maths.SmoothDampAngle(heading, HeadingOf(wind), ref headingSpeed, inertia);
        strength = Maths.SmoothDamp(strength, Maths.Clamp01(wind.Length / levelAt), ref strengthSpeed, inertia);
        phase += Time.Delta * rippleSpeed * (0.4f + (0.6f * strength)) * MathF.Tau;
        Transform.Rotation = Quaternion.AngleAxis(heading, Vector3.Up);
        for (int i = 0; i < joints.Length; i++)
            joints[i].LocalRotation = Quaternion.Euler(droop * (1f - strength) / joints.Length, ripple * strength * MathF.Sin(phase - (i * 1.25f)), 0f);
    }

    private static float HeadingOf(Vector3 wind) => MathF.Atan2(wind.x, wind.z) * Maths.ToDegrees;
}
