/*
 * Gives each shirt part its button once, and on every enabling sets the dial to the colour being
 * worn; turning the dial then recolours the shirt and saves it.
 */
using QuillfenVR;
using static QuillfenVR.PlayerAvatarController;

/// <summary>A button for each shirt, and a dial for its colour.</summary>
public class ShirtChooserController : Component
{
    [Authored] private ShirtChooserButton[] buttons = [];
    [Authored] private AvatarPartCollection bustCollection;
    [Authored] private ColorDial colorDial;
    [Authored] private AvatarColorPaletteCollection shirtColorPalette;

    private static PlayerAvatarController Avatar => Rig.Head.Avatar;

    protected override void OnCreated()
    {
        // Needs at least as many buttons as parts. Numbers start at 1.
        for (int i = 0; i < bustCollection.Parts.Length; i++) buttons[i].SetPartData(bustCollection.Parts[i], i + 1);
    }

    protected override void OnEnabled()
    {
        int worn = Array.IndexOf(shirtColorPalette.Datas, Avatar.CustomizationData.ShirtColorPalette);
        // A colour missing from the palette gives -1, which becomes the first entry. Show raises
        // no snap, so opening changes no colour.
        colorDial.Show(shirtColorPalette, Math.Max(worn, 0));
        colorDial.OnNextSnap += ColorDialSnap;
    }

    protected override void OnDisabled() => colorDial.OnNextSnap -= ColorDialSnap;

    private void ColorDialSnap(int index) => Avatar.UpdatePartColor(shirtColorPalette.Datas[index], ColorableAvatarPart.Shirt, 0f, saveChange: true);
}
