using QuillfenVR;

/// <summary>Pours cold water of the colour that the dial shows.</summary>
public class IceSculptingColorBottle : Component
{
    // One each for every place of the dial.
    [Authored] private Material[] coloredMaterials = [];
    [Authored] private WorldItemData[] coloredWIDs = [];
    [Authored] private MeshRenderer[] showColorRenderers = [];
    [Authored] private GravityDispensingItem dispensingItem;

    public void SetColorIndex(int index)
    {
        foreach (var shown in showColorRenderers) shown.SharedMaterial = coloredMaterials[index];
        dispensingItem.SetFluidToDispense(coloredWIDs[index]);
    }
}
