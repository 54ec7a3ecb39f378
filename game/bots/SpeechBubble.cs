using QuillfenVR;

/// <summary>Shows what somebody says, on a card as large as the text. Off until then.</summary>
public class SpeechBubble : Component
{
    [Authored] private Text text;
    [Authored] private SpriteRenderer card;
    [Authored] private Vector2 padding = new(0.09f, 0.06f);

    /// <summary>Metres from the bubble's foot to the card.</summary>
    [Authored] private float footHeight = 0.1f;

    public void Show(string words)
    {
        text.Value = words;
        var size = text.TextBounds.Size;
        card.Size = new Vector2(size.x, size.y) + padding;
        // It grows upwards, so that it never covers the speaker.
        text.Transform.SetLocalPositionYOnly(footHeight + (card.Size.y * 0.5f));
        card.Transform.SetLocalPositionYOnly(footHeight + (card.Size.y * 0.5f));
        SceneObject.SetActive(true);
    }

    public void Hide() => SceneObject.SetActive(false);
}
