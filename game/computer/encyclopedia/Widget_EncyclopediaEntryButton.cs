using QuillfenVR.UI;

/// <summary>Opens the page of a kind of item.</summary>
public class Widget_EncyclopediaEntryButton : Component
{
    [Authored] private UIContainer container;
    [Authored] private UIButton button;
    [Authored] private SpriteRenderer iconRenderer;
    [Authored] private Text labelText;

    private QuillfenVR.UI.PictureFrame icon;

    public EncyclopediaEntry Entry { get; private set; }
    public UIContainer Container => container;
    public UIButton Button => button;

    public void SetEntry(EncyclopediaEntry entry)
    {
        Entry = entry;
        labelText.Value = entry.worldItemData.ItemFullName;
        icon ??= new(iconRenderer);
        icon.Show(entry.Icon);
    }
}
