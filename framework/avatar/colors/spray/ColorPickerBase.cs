/*
 * Holds one colour, which subclasses may overwrite or override and SprayColorizerBase reads.
 */
namespace QuillfenVR;

/// <summary>Offers a colour.</summary>
public class ColorPickerBase : Component
{
    [Authored] protected Color selectedColor;

    public virtual Color SelectedColor => selectedColor;
}
