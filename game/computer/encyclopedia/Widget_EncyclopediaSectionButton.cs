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

    private QuillfenVR.UI.PictureFrame graphic;

    public UIButton Button => button;
    public string Label { get; private set; } = "";

    public void SetLabel(string text) => Label = labelText.Value = text;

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
