/*
 * Gives each paint the palette colour of the same index, once at the start; paints beyond the
 * palette's end are left as they are and log an error each.
 */
using QuillfenVR;

/// <summary>Fills a row of paints from a palette.</summary>
public class SandBoxColorPickerController : Component
{
    [Authored] private ColorPickerItem[] colorPickers = [];
    [Authored] private ColorPalette colorPalette;

    protected override void OnStarted()
    {
        for (int i = 0; i < colorPickers.Length; i++)
        {
            if (i < colorPalette.Colors.Length) colorPickers[i].SetColor(colorPalette.Colors[i]);
            else Log.Error("Not enough colors in sandcastle color picker palette. Talk to Hobb for help", this);
        }
    }
}
