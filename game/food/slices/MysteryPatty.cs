/*
 * Makes a patty take after a source item: it stores the item's state and takes on its colour,
 * contents and name. The state is saved; after loading, a temporary item is built from it and run
 * through the same method, so a loaded patty gets its look the same way as a new one. A colorer,
 * if the patty has one, spreads the colour over three groups of renderers.
 */
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A patty of something that nobody knows how to slice. It has that thing's colour, and keeps what it was.</summary>
public class MysteryPattyController : PropertyItem
{
    [SaveAndLoad] private WorldItemState pattiedItemState;

    public WorldItemState PattiedItemState => pattiedItemState;

    public void SetPattiedItemState(WorldItem source)
    {
        pattiedItemState = source.BuildWorldItemState(representsInstance: true);
        var color = source.OverallColor;
        WorldItem.AddOverrideColor(color, this);
        if (Get<MysteryPattyColorer>() is { } colorer) colorer.SetMysteryPattyColor(color);
        // The source's own kind goes in first, then whatever was inside it at any depth.
        if (WorldItem.GetPropertyItem<ContentsItem>() is { } contents)
        {
            contents.AddContent(source.Data);
            if (source.GetPropertyItem<ContentsItem>() is { } inner) contents.AddContents(inner.GetContentsRecursive());
        }
        WorldItem.SetNameAffix(new AffixAndType(source.ItemName, NameAffixes.Name), this);
        StateChanged();
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        // Nothing stored, or nothing that can be built from it, leaves the patty as it is.
        if (pattiedItemState?.InstantiateItemFromSerializedInfo() is not { } source) return;

        SetPattiedItemState(source);
        // The built item only lends its data and would otherwise stay in the world; it goes last
        // because the method above reads from it.
        Destroy(source.SceneObject);
    }
}

/// <summary>Tints the parts of a patty after one colour: each group its own way.</summary>
public class MysteryPattyColorer : PropertyItem
{
    [Authored] private MeshRenderer[] mainPattyRenderers = [];
    [Authored] private bool usePredefinedColorForMainPatty;
    [Authored] private Color mainPattyColor = new(0.839f, 0.373f, 0.145f);
    [Authored] private bool setSaturationForMainPatty;
    [Authored] private float saturationForMainPatty;

    [Authored] private MeshRenderer[] primaryBitsRenderers = [];
    [Authored] private bool usePredefinedColorForPrimaryBits;
    [Authored] private Color primaryBitsColor = new(0f, 1f, 0f);
    [Authored] private bool setSaturationForPrimaryBits;
    [Authored] private float saturationForPrimaryBits;

    [Authored] private MeshRenderer[] secondaryBitsRenderers = [];
    [Authored] private bool usePredefinedColorForSecondaryBits;
    [Authored] private Color secondaryBitsColor = Color.White;
    [Authored] private bool setSaturationForSecondaryBits;
    [Authored] private float saturationForSecondaryBits;

    public void SetMysteryPattyColor(Color color)
    {
        Tint(mainPattyRenderers, usePredefinedColorForMainPatty ? mainPattyColor : color, setSaturationForMainPatty, saturationForMainPatty);
        Tint(primaryBitsRenderers, usePredefinedColorForPrimaryBits ? primaryBitsColor : color, setSaturationForPrimaryBits, saturationForPrimaryBits);
        Tint(secondaryBitsRenderers, usePredefinedColorForSecondaryBits ? secondaryBitsColor : color, setSaturationForSecondaryBits, saturationForSecondaryBits);
    }

    /// <summary>
    /// Hue and value survive and the saturation is replaced, on predefined colours too: pure green
    /// at 0.5 becomes (0.5, 1, 0.5). Without the flag the colour is used unchanged.
    /// </summary>
    private static void Tint(MeshRenderer[] renderers, Color color, bool setsSaturation, float saturation)
    {
        if (setsSaturation)
        {
            var (hue, _, value) = color.ToHsv();
            color = Color.FromHsv(hue, saturation, value);
        }
        foreach (var renderer in renderers) renderer.Tint = color;
    }
}
