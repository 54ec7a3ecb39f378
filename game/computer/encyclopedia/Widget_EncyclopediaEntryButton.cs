using QuillfenVR.UI;

/// <summary>Opens the page of a kind of item.</summary>
public class Widget_EncyclopediaEntryButton : Component
{
    [Authored] private UIContainer container;
    [Authored] private UIButton button;
    [Authored] private SpriteRenderer iconRenderer;
    [Authored] private Text labelText;

    private FittedPicture icon;

    public EncyclopediaEntry Entry { get; private set; }
    public UIContainer Container => container;
    public UIButton Button => button;

    public void SetEntry(EncyclopediaEntry entry, bool hideLocked)
    {
        Entry = entry;
        icon ??= new(iconRenderer);
        icon.Show(entry.Icon);
        Refresh(hideLocked);
    }

    /// <param name="hideLocked">Of what the player hasn't met there is only an outline.</param>
    public void Refresh(bool hideLocked)
    {
        bool isHidden = hideLocked && !Entry.IsUnlocked;
        labelText.Value = isHidden ? "???" : Entry.worldItemData.ItemFullName;
        iconRenderer.Color = isHidden ? Color.Black : Color.White;
        button.IsUIEnabled = !isHidden;
    }
}
