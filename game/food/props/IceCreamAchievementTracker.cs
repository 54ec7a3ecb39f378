using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Counts ice creams until they are too many.</summary>
public class IceCreamAchievementTracker : PropertyItem
{
    private const float ChillTime = 2.4f, DeepestChill = 0.55f;

    private static readonly PerWorld<IceCreamAchievementTracker> instance = new();
    private static readonly Color Chill = new(0.62f, 0.88f, 1f);

    [Authored] private int numNecessaryToEat;
    [SaveAndLoad] private int currEaten;

    protected override void OnCreated()
    {
        base.OnCreated();
        if (instance.Value == null) instance.Value = this;
        else Log.Error("Multiple IceCreamAchievementTrackers found -- this is Not Good!", this);
    }

    public static void IceCreamEaten()
    {
        if (instance.Value is { } tracker && tracker) tracker.CountOne();
    }

    private void CountOne()
    {
        currEaten++;
        StateChanged();
        float share = MathF.Min((float)currEaten / numNecessaryToEat, 1f);
        if (ScreenFaderCustom.Instance is { } eyes && eyes) eyes.Fade(ChillTime, Chill with { a = DeepestChill * share }, fadeInColor: false, returnToClear: true);
        if (currEaten == numNecessaryToEat) AchievementManager.CompleteAchievement(AchievementManager.TidewickAchievement.BrainFreeze);
    }
}
