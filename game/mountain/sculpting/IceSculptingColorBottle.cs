using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Pours cold water of the colour that the dial showed when the bottle was taken.</summary>
public class IceSculptingColorBottle : PropertyItem
{
    // One each for every place of the dial.
    [Authored] private Material[] coloredMaterials = [];
    [Authored] private WorldItemData[] coloredWIDs = [];
    [Authored] private MeshRenderer[] showColorRenderers = [];
    [Authored] private GravityDispensingItem dispensingItem;

    [SaveAndLoad] private int colorIndex = -1; // none yet

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        if (colorIndex >= 0) SetColorIndex(colorIndex);
    }

    public void SetColorIndex(int index)
    {
        colorIndex = index;
        foreach (var shown in showColorRenderers) shown.SharedMaterial = coloredMaterials[index];
        dispensingItem.SetFluidToDispense(coloredWIDs[index]);
        StateChanged();
    }
}
