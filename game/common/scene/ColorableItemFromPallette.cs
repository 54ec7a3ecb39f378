using QuillfenVR;

/// <summary>Paints a row of things in the colours of a palette, round and round.</summary>
public class ColorableItemFromPallette : Component
{
    [Authored] private ColorPalette palette;
    [Authored] private List<ColorableItem> itemsToColor = [];

    protected override void OnStarted()
    {
        for (int i = 0; i < itemsToColor.Count; i++) itemsToColor[i].ChangeColor(palette.Colors[i % palette.Colors.Length]);
    }
}
