/// <summary>Introduces somebody: a picture, a name and a few words.</summary>
public class Vurovu_Card : Component
{
    [Authored] private Text cardText;
    [Authored] private SpriteRenderer waffleRenderer, backgroundRenderer;

    public Vurovu_MatchData MatchData { get; private set; }

    /// <summary>
    /// The itemData has to be filled in before this call, since the name in the text is read from
    /// it.
    /// </summary>
    public void SetMatchData(Vurovu_MatchData matchData)
    {
        MatchData = matchData;
        cardText.Value = $"<b>{matchData.itemData.ItemFullName}, <size=5.5>{matchData.calorieCount}cal</size></b>\n<size=4>{matchData.bio}";
        // One sprite serves as both picture and backdrop.
        waffleRenderer.Sprite = backgroundRenderer.Sprite = matchData.waffleSprite;
    }
}
