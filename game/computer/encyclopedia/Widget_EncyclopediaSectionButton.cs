using QuillfenVR;
using QuillfenVR.UI;

/// <summary>Opens a section.</summary>
public class Widget_EncyclopediaSectionButton : Component
{
    [Authored] private UIButton button;
    [Authored] private Text labelText;

    /// <summary>For sections that have a picture.</summary>
    [Authored] private SpriteRenderer graphicRenderer;

    /// <summary>For painted letters, one for each.</summary>
    [Authored] private Sprite[] graphicSprites = [];

    private FittedPicture graphic;
    private string label = "";

    public UIButton Button => button;

    /// <summary>Its object's name, until somebody sets another.</summary>
    public string Label => label.Length > 0 ? label : Name;

    public void SetLabel(string text)
    {
        label = text;
        if (labelText != null) labelText.Value = text;
    }

    public void SetGraphicIndex(int index)
    {
        if (MathUtils.IsIndexInRange(graphicSprites, index)) SetSprite(graphicSprites[index]);
    }

    public void SetSprite(Sprite sprite)
    {
        if (graphicRenderer == null) return;

        graphic ??= new(graphicRenderer);
        graphic.Show(sprite);
    }
}
