/*
 * Fills a champion's banner with a sport's name, material and icon through Init, and with a score
 * whenever UpdateScore is called.
 */
using System.Globalization;

/// <summary>Hangs there for the champion of a sport.</summary>
public class SportsBannerController : Component
{
    [Authored] private SpriteRenderer iconRenderer;
    [Authored] private MeshRenderer bannerRenderer;
    [Authored] private Text labelText, scoreText;

    public void Init(Material material, string sportName, Sprite icon)
    {
        labelText.Value = $"{sportName}\nCHAMPION";
        bannerRenderer.SharedMaterial = material;
        iconRenderer.Sprite = icon;
    }

    public void UpdateScore(int score)
    {
        // A banner without a score text is allowed and just shows none.
        if (scoreText != null) scoreText.Value = score.ToString(CultureInfo.InvariantCulture);
    }
}
