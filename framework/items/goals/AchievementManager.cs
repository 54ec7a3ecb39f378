namespace QuillfenVR;

/// <summary>Unlocks the game's achievements. The desktop has no service for them, so they only go into the log.</summary>
public static class AchievementManager
{
    /// <summary>Services know them by their numbers.</summary>
    public enum TidewickAchievement
    {
        None = -1,
        ThisTidewickBroughtToYouBy = 9,
        MandatorySocialization = 10,
        FishIcing = 13,
        MushyMusic = 14,
        LoveYourLook = 16,
        PermissionGranted = 17,
        JustGettingSTARted = 20,
        NonEmployeeReview = 21,
        BrainFreeze = 22,
        NumberOneStan = 23,
        ShipShape = 24,
        TreasureFound = 25,
    }

    public static void CompleteAchievement(TidewickAchievement achievement) => Log.Info($"Completed Achievement: {(int)achievement} -- {achievement}");
    public static void CompleteAchievement(int number) => CompleteAchievement((TidewickAchievement)number);
}
