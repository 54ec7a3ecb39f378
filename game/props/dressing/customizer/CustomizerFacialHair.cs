/*
 * Runs the beard page while it is enabled: the base fills the grid, and each snap of the dial dyes
 * the beard and gives the pictures on the grid the same colour.
 */
using QuillfenVR;
using static QuillfenVR.PlayerAvatarController;

/// <summary>Beards, and their colour.</summary>
public class CustomizerFacialHair : CustomizerGridPart
{
    [Authored] private ColorDial colorDial;
    [Authored] private AvatarColorPaletteCollection beardColorPaletteCollection;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Grid.SetPartColor(Avatar.CustomizationData.BeardColorPalette.MainColor);
        Show(colorDial, beardColorPaletteCollection, ColorableAvatarPart.Beard);
        // Joined after Show, so a snap raised while the dial is being set would not dye the beard.
        colorDial.OnNextSnap += UpdateColor;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        colorDial.OnNextSnap -= UpdateColor;
    }

    private void UpdateColor(int index)
    {
        var palette = beardColorPaletteCollection.Datas[index];
        Dye(palette, ColorableAvatarPart.Beard);
        Grid.SetPartColor(palette.MainColor);
    }
}
