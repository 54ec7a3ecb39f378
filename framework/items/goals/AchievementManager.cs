/*
 * Writes one log line for each achievement it is given and remembers nothing, so a repeated call
 * logs again. GoalManager calls it when a goal that carries an achievement becomes complete.
 */
namespace QuillfenVR;

/// <summary>Unlocks the game's achievements. The desktop has no service for them, so they only go into the log.</summary>
public static class AchievementManager
{
    /// <summary>Services know them by their numbers.</summary>
    public enum TidewickAchievement
    {
        /// <summary>
        /// The default in GoalData, where GivesAchievement compares against it, so such a goal
        /// never reaches CompleteAchievement.
        /// </summary>
        None = -1,
        BreakfastOfChampions = 0,
        SandInEveryPocket = 1,
        ComplimentsToTheChef = 2,
        AllHandsOnDeck = 3,
        OldEnoughToPlay = 4,
        StandingOvation = 5,
        DoNotDisturb = 6,
        TalkOfTheTown = 7,
        ChanceOfEverything = 8,
        ThisTidewickBroughtToYouBy = 9,
        MandatorySocialization = 10,
        TheWorldIsYourOyster = 11,
        IsThisRealGaming = 12,
        FishIcing = 13,
        MushyMusic = 14,
        YoureANatural = 15,
        LoveYourLook = 16,
        PermissionGranted = 17,
        DidYouKnow = 18,
        AnEyeForIt = 19,
        JustGettingSTARted = 20,
        NonEmployeeReview = 21,
        BrainFreeze = 22,
        NumberOneStan = 23,
        ShipShape = 24,
        TreasureFound = 25,
        OutOfTheWoods = 26,
    }

    public static void CompleteAchievement(TidewickAchievement achievement) => Log.Info($"Completed Achievement: {(int)achievement} -- {achievement}");
    /// <summary>
    /// The cast doesn't check the range: a number without a member, such as 40, is logged as "40 --
    /// 40".
    /// </summary>
    public static void CompleteAchievement(int number) => CompleteAchievement((TidewickAchievement)number);
}
