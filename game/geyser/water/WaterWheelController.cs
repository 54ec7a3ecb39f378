using QuillfenVR;

/// <summary>Falling water spins it, and flows on from it.</summary>
public class WaterWheelController : WaterRelay
{
    private const float FastEnough = 0.6f, AtRest = 0.01f; // of its top speed
    private const float FrameRate = 90f;

    /// <summary>Degrees in 1/90 second.</summary>
    [Authored] private float maxSpinSpeed;
    [Authored] private Vector3 spinAxis = Vector3.Forward;

    /// <summary>Seconds of steady water.</summary>
    [Authored] private float timeToGetToMaxSpeed = 3f;

    /// <summary>What is left of its speed after 1/90 second.</summary>
    [Authored] private float wheelDecayRate = 0.9f;
    [Authored] private Transform wheelRigidbody;

    private float currentSpinSpeed;

    /// <summary>It spins fast.</summary>
    public bool Activated { get; private set; }

    protected override void WaterArrived(ParticleImpactZone zone, ParticleImpactZone.ParticleImpactParams water)
    {
        base.WaterArrived(zone, water);
        currentSpinSpeed = MathF.Min(currentSpinSpeed + (maxSpinSpeed * Time.Delta / timeToGetToMaxSpeed), maxSpinSpeed);
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        float frames = Time.Delta * FrameRate;
        Activated = currentSpinSpeed > maxSpinSpeed * FastEnough;
        if (currentSpinSpeed == 0f) return;

        wheelRigidbody.LocalRotation *= Quaternion.AngleAxis(currentSpinSpeed * frames, spinAxis);
        if (currentSpinSpeed > maxSpinSpeed * AtRest) currentSpinSpeed *= MathF.Pow(wheelDecayRate, frames);
    }
}
