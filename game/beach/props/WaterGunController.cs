using QuillfenVR;

/// <summary>How full a water gun is: pumped under water it fills, pumped in the air it empties. The log tells.</summary>
public class WaterGunController : Component
{
    private const float Full = 100f;

    [Authored] private BuoyancyBodyController buoyancyBodyController;
    [Authored] private float underwaterPercentageToStartFilling = 0.5f;
    [Authored] private GrabbableSlider pump;

    /// <summary>Percent a second, while the pump moves.</summary>
    [Authored] private float fillRate = 60f, dispenseRate = 60f;

    private float prevPumpPosition;

    public float PercentFilled { get; private set; }

    protected override void OnEnabled() => prevPumpPosition = pump.NormalizedAxisValue;

    protected override void OnFrame()
    {
        float pumpPosition = pump.NormalizedAxisValue, before = PercentFilled;
        bool isUnderWater = buoyancyBodyController.PercentageUnderwater >= underwaterPercentageToStartFilling;
        if (isUnderWater && pumpPosition < prevPumpPosition) PercentFilled = MathF.Min(PercentFilled + (fillRate * Time.Delta), Full);
        else if (!isUnderWater && pumpPosition > prevPumpPosition) PercentFilled = MathF.Max(PercentFilled - (dispenseRate * Time.Delta), 0f);
        prevPumpPosition = pumpPosition;
        if (PercentFilled != before) Log.Info($"percentage underwater {buoyancyBodyController.PercentageUnderwater} {PercentFilled}", this);
    }
}
