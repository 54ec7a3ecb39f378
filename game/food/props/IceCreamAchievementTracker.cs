/*
 * Each eaten ice cream raises a saved count and, where there are eyes to fade, chills the view,
 * until the count reaches the number that completes the achievement.
 */
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Counts ice creams until they are too many.</summary>
public class IceCreamAchievementTracker : AchievementTracker<IceCreamAchievementTracker>
{
    private const float ChillTime = 2.4f, DeepestChill = 0.55f;

    private static readonly Color Chill = new(0.62f, 0.88f, 1f);

    [Authored] private int numNecessaryToEat;
    [SaveAndLoad] private int currEaten;

    public static void IceCreamEaten() => Instance?.CountOne();

    private void CountOne()
    {
        currEaten++;
        StateChanged();
        // With 4 needed, the first gives 0.25 and so an alpha of 0.55 * 0.25 = 0.1375; past 4 the
        // share stays 1.
        float share = MathF.Min((float)currEaten / numNecessaryToEat, 1f);
        if (ScreenFaderCustom.Instance.Alive is { } eyes)
            eyes.Fade(ChillTime, Chill with { a = DeepestChill * share }, fadeInColor: false, returnToClear: true);
        if (currEaten == numNecessaryToEat) AchievementManager.CompleteAchievement(AchievementManager.TidewickAchievement.BrainFreeze);
    }
}
