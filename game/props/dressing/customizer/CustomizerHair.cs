/*
 * Runs the hair page while it is enabled: the base puts the haircuts on the grid and has the
 * chosen one worn, two dials dye the hair and its second colour, and a switch flips it. Opening
 * first sets the controls from the avatar and then subscribes to them; closing unsubscribes. The
 * pictures on the grid follow the main colour only.
 */
using QuillfenVR;
using static QuillfenVR.PlayerAvatarController;

/// <summary>Haircuts, their colours, and to which side they fall.</summary>
public class CustomizerHair : CustomizerGridPart
{
    [Authored] private CustomizerSelector customizerSelector;
    [Authored] private ColorDial mainColorDial, altColorDial;
    [Authored] private AvatarColorPaletteCollection hairColorPaletteCollection;

    /// <summary>Turns hair to the other side in its first position.</summary>
    [Authored] private GrabbableHinge mirrorSwitch;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Grid.SetPartColor(Avatar.CustomizationData.HairColorPalette.MainColor);
        Show(mainColorDial, hairColorPaletteCollection, ColorableAvatarPart.Hair);
        Show(altColorDial, hairColorPaletteCollection, ColorableAvatarPart.Hair2);
        mainColorDial.OnNextSnap += UpdateHairColor;
        altColorDial.OnNextSnap += UpdateHair2Color;
        // Index 0 stands for flipped hair, just as Mirrored reads it. The two must agree, or the
        // switch would show the wrong side when the page opens.
        mirrorSwitch.SetSnapIndex(Avatar.GetHairFlipped() ? 0 : 1, suppressEvents: true);
        mirrorSwitch.OnSnapIndexSelected += Mirrored;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        mainColorDial.OnNextSnap -= UpdateHairColor;
        altColorDial.OnNextSnap -= UpdateHair2Color;
        mirrorSwitch.OnSnapIndexSelected -= Mirrored;
    }

    protected override void DisplayGrid_OnSelectionChanged(AvatarPartData part, int place)
    {
        base.DisplayGrid_OnSelectionChanged(part, place);
        customizerSelector.RefreshAnimation(instant: false); // not every haircut has a second colour
    }

    private void UpdateHairColor(int index)
    {
        var palette = hairColorPaletteCollection.Datas[index];
        // the tips go along until they get a colour of their own
        if (Avatar.CustomizationData.HairColor2Palette == null) Dye(palette, ColorableAvatarPart.Hair, ColorableAvatarPart.Hair2);
        else Dye(palette, ColorableAvatarPart.Hair);
        Grid.SetPartColor(palette.MainColor);
    }

    private void UpdateHair2Color(int index) => Dye(hairColorPaletteCollection.Datas[index], ColorableAvatarPart.Hair2);

    private void Mirrored(GrabbableHinge lever, int index)
    {
        Avatar.SetHairFlipped(index == 0, saveChange: true);
        var hair = Avatar.CustomizationData.HairPartDefinition;
        // The same haircut is taken off and worn again after the new side is stored, so it goes on
        // with that side already set.
        customizerController.ForceRemovePartObject(hair);
        customizerController.Wear(hair);
    }
}
