using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Counts ice creams until they are too many.</summary>
public class IceCreamAchievementTracker : PropertyItem
{
    private static readonly PerWorld<IceCreamAchievementTracker> instance = new();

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
        if (currEaten == numNecessaryToEat) AchievementManager.CompleteAchievement(AchievementManager.TidewickAchievement.BrainFreeze);
    }
}
