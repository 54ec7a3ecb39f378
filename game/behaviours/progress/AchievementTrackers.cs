using QuillfenVR;
using QuillfenVR.Brain;
using QuillfenVR.Saving;
using static QuillfenVR.AchievementManager;

/// <summary>Counts how often anything bounced on a mushroom, in all games.</summary>
public class MushroomAchievementTracker : AchievementTracker<MushroomAchievementTracker>
{
    [Authored] private int numNecessaryBounces;
    [SaveAndLoad] private int currBounces;

    public static void MushroomBounced() => Instance?.Count();

    /// <summary>For developers.</summary>
    public void LogAllEatenEdibles() => Log.Info($"Num bounces: {currBounces}", this);

    private void Count()
    {
        currBounces++;
        StateChanged();
        if (currBounces == numNecessaryBounces) CompleteAchievement(TidewickAchievement.MushyMusic);
    }
}

/// <summary>Knows which of all shirts the player has worn.</summary>
public class ShirtAchievementTracker : AchievementTracker<ShirtAchievementTracker>
{
    private readonly HashSet<int> allIds = [];
    [SaveAndLoad] private HashSet<int> idsWorn = [];

    /// <summary>There is such a shirt.</summary>
    public static void ShirtButtonCreated(int id) => Instance?.allIds.Add(id);
    public static void ShirtChosen(int id) => Instance?.Wear(id);

    /// <summary>For developers.</summary>
    public void LogAllEatenEdibles() => Log.Info($"Num worn: {idsWorn.Count}", this);

    private void Wear(int id)
    {
        idsWorn.Add(id);
        StateChanged();
        if (idsWorn.SetEquals(allIds)) CompleteAchievement(TidewickAchievement.LoveYourLook);
    }
}

/// <summary>Marks what counts as a creature.</summary>
public class CreatureAchievementTracker : PropertyItem;

/// <summary>Lets brains award achievements.</summary>
public class BrainControlledModule_Achievements : BrainControlledModule
{
    public void CompleteAchievement(BrainEffectInstance requestingEffect, TidewickAchievement achievement)
    {
        AchievementManager.CompleteAchievement(achievement);
        Complete(requestingEffect);
    }
}
