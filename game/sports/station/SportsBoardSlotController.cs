/// <summary>An empty ring, until a sport has been won.</summary>
public class SportsBoardSlotController : Component
{
    [Authored] private SpriteRenderer ringRenderer, iconRenderer, checkmark;

    private SportController sport;

    public bool IsFilled => sport is not null;

    public void Fill(SportController won) => Show(won, won.SportIcon);
    public void Clear() => Show(null, null);

    private void Show(SportController won, Sprite icon)
    {
        // Has to be set first, since IsFilled reads it below: a sport hides the ring and shows
        // icon and checkmark, null does the reverse.
        sport = won;
        ringRenderer.Enabled = !IsFilled;
        iconRenderer.Enabled = checkmark.Enabled = IsFilled;
        iconRenderer.Sprite = icon;
    }
}
