namespace QuillfenVR;

/// <summary>One kind of fluid: how much of it there is, and what colour it has become by mixing with its own kind.</summary>
public sealed class CollectedParticleQuantityInfo
{
    private readonly CombinedColorBuilder colorBuilder = new();

    public WorldItemData FluidData { get; private set; }
    public Color MixedColor { get; private set; }

    /// <summary>Millilitres.</summary>
    public float Quantity { get; private set; }

    /// <summary>Adds so much in a colour of its own, or takes some away.</summary>
    public void AddFluid(float quantityML, Color fluidColor)
    {
        Quantity += quantityML;
        if (quantityML > 0f)
        {
            colorBuilder.Clear();
            colorBuilder.AddColor(MixedColor, Quantity - quantityML, Quantity);
            colorBuilder.AddColor(fluidColor, quantityML, Quantity);
        }
        MixedColor = colorBuilder.GetCombinedResult();
    }

    public void SetEmpty()
    {
        Quantity = 0f;
        colorBuilder.Clear();
    }

    /// <summary>Sets all three without mixing.</summary>
    public void SetValuesDirectly(WorldItemData data, Color color, float quantityML) => (FluidData, MixedColor, Quantity) = (data, color, quantityML);
}
