using QuillfenVR;

/// <summary>Glows and heats as far as its dial is turned up, and takes its time about it.</summary>
public class StoveRing : Component
{
    private const float SecondsToHeat = 3f;
    private static readonly PropertyName EmissionColor = "_EmissionColor";

    [Authored] private LimitedIndirectGrabbableController dial;
    [Authored] private TemperatureModifierArea heat;
    [Authored] private MeshRenderer ring;

    /// <summary>Beside the dial: a pan hides the ring.</summary>
    [Authored] private MeshRenderer lamp;
    [Authored] private float hottestCelsius = 180f, fastestTransfer = 4f;
    [Authored] private Color glow = new(1f, 0.36f, 0.12f);

    private readonly PropertyBlock look = new();
    private float warmth = -1f;

    protected override void OnFrame()
    {
        float wanted = dial.NormalizedAxisValue;
        if (warmth == wanted) return;

        warmth = warmth < 0f ? wanted : Maths.MoveTowards(warmth, wanted, Time.Delta / SecondsToHeat);
        heat.SetTemperatureCelsius(MathF.Round(Maths.Lerp(TemperatureManager.ROOM_TEMPERATURE_CELSIUS, hottestCelsius, warmth)));
        heat.SetTransferSpeedMultiplier(Maths.Lerp(1f, fastestTransfer, warmth));
        look.SetColor(EmissionColor, glow * warmth);
        ring.SetPropertyBlock(look);
        if (lamp != null) lamp.SetPropertyBlock(look);
    }
}
