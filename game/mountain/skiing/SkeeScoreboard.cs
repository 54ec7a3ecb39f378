using System.Globalization;

/// <summary>How far one has skied, and what there is to beat.</summary>
public class SkeeScoreboard : Component
{
    [Authored] private Text distanceScoreText, highScoreTitle, highScoreText;

    public void SetDistanceScore(int score) => distanceScoreText.Value = Write(score);
    public void SetHighScore(int score, string title) => (highScoreText.Value, highScoreTitle.Value) = (Write(score), title);

    private static string Write(int number) => number.ToString(CultureInfo.InvariantCulture);
}
