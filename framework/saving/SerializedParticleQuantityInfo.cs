/*
 * Carries one fluid's kind, colour and amount from a live vessel into the save, by taking over the
 * three values when it is constructed.
 */
namespace QuillfenVR.Saving;

/// <summary>What is saved of one fluid in a vessel.</summary>
[SaveAndLoadSupportedClass]
public class SerializedParticleQuantityInfo
{
    [SaveAndLoad] public WorldItemData FluidData;
    [SaveAndLoad] public Color MixedColor;

    /// <summary>Millilitres.</summary>
    [SaveAndLoad] public float Quantity;

    public SerializedParticleQuantityInfo() { }
    public SerializedParticleQuantityInfo(CollectedParticleQuantityInfo fluid) =>
        (FluidData, MixedColor, Quantity) = (fluid.FluidData, fluid.MixedColor, fluid.Quantity);

    /// <summary>
    /// A missing FluidData is printed as NULL, so it can be logged too.
    /// </summary>
    public override string ToString() =>
        $"{{SerializedParticleQuantityInfo: {Quantity}ML of {(FluidData == null ? "NULL" : FluidData.ItemName)}, Color: {MixedColor}}}";
}
