using QuillfenVR.UI;

/// <summary>Opens a section.</summary>
public class Widget_EncyclopediaSectionButton : Component
{
    [Authored] private UIButton button;
    [Authored] private Text labelText;

    public UIButton Button => button;
    public string Label { get; private set; } = "";

    public void SetLabel(string text) => Label = labelText.Value = text;
}
