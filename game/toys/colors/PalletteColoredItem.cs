/*
 * Keeps a colour as a number and hands it to the renderer as a float in a property block, on
 * enabling, on loading and on request alike.
 */
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Wears one of eight colours, which its material knows by number. Without a choice it takes any.</summary>
public class PalletteColoredItem : PropertyItem
{
    /// <summary>
    /// Red is 0 and Blue 7, so MaxIndex comes to 8, the count of colours. Saves hold the number, so
    /// a colour put in between would shift what they mean.
    /// </summary>
    public enum PaletteColorIndex { Unknown = -1, Red, Purple, Pink, Orange, Green, Yellow, Teal, Blue, MaxIndex }

    private static readonly PropertyName Property = "_PaletteIndex";

    [Authored] private MeshRenderer meshRenderer;

    private int paletteIndex = (int)PaletteColorIndex.Unknown;

    public MeshRenderer MeshRenderer => meshRenderer;

    [SaveAndLoad] public int PaletteIndex { get => paletteIndex; set => SetPaletteIndex(value); }

    protected override void OnEnabled()
    {
        // A number that was set or loaded before stays; only Unknown leads to a draw.
        if (paletteIndex == (int)PaletteColorIndex.Unknown) SetPaletteIndex(SharedRandom.Range(0, (int)PaletteColorIndex.MaxIndex));
        base.OnEnabled();
    }

    public void SetPaletteIndex(PaletteColorIndex paletteColorIndex) => SetPaletteIndex((int)paletteColorIndex);

    public void SetPaletteIndex(int newPaletteIndex)
    {
        if (meshRenderer != null)
        {
            // Read first, so that whatever else the block holds survives the write.
            var look = new PropertyBlock();
            meshRenderer.GetPropertyBlock(look);
            look.SetFloat(Property, newPaletteIndex);
            meshRenderer.SetPropertyBlock(look);
        }
        paletteIndex = newPaletteIndex;
        StateChanged();
    }
}
