using QuillfenVR;
using QuillfenVR.Saving;

// What has been won. Sports are beaten set by set; each set is worth a memory.
public partial class SportsStationController
{
    [Authored] private SportSet[] sportSets = [];
    [Authored] private SportsBoardController sportsBoard;

    /// <summary>The goals of the sports beaten so far, in that order.</summary>
    private readonly List<GoalData> beatSportsGoalSequence = [];
    private int currSportSetIndex, numSportsBeatInCurrSet;

    [Serializable]
    public class SportSet
    {
        public int NumSports = 1;
        public GoalData CompletionGoal;
        public BotActionData CompletionVO;

        /// <summary>Seconds into those words at which the host hands over the memory, and where it hovers then.</summary>
        public float TimeIntoVOToEjectMemory;
        public UniqueObjectData HandOverMemoryPose;

        public bool IsCompleted => GoalManager.Instance.IsGoalCompleted(CompletionGoal);
    }

    public SportSet[] SportSets => sportSets;
    public SportSet CurrentSportSet => sportSets[currSportSetIndex];
    public int CurrentSportSetIndex => currSportSetIndex;
    public int NumSportsBeatInCurrentSet => numSportsBeatInCurrSet;

    [SaveAndLoad]
    private bool[] UnlockedSports
    {
        get => Array.ConvertAll(itemSportRelations, static r => r.Unlocked);
        set
        {
            for (int i = 0; i < Math.Min(value.Length, itemSportRelations.Length); i++)
                if (value[i]) UnlockSport(i);
        }
    }

    [SaveAndLoad]
    private int[] HighScores
    {
        get => Array.ConvertAll(itemSportRelations, static r => r.sport.HighScore);
        set
        {
            for (int i = 0; i < Math.Min(value.Length, itemSportRelations.Length); i++)
                if (value[i] > itemSportRelations[i].sport.InitialHighScore) itemSportRelations[i].sport.SetHighScore(value[i]);
        }
    }

    [SaveAndLoad]
    private GoalData[] BeatSportsGoalSequence
    {
        get => [.. beatSportsGoalSequence];
        set
        {
            beatSportsGoalSequence.Clear();
            currSportSetIndex = numSportsBeatInCurrSet = 0;
            foreach (var goal in value)
                if (goal != null && GoalManager.Instance.IsGoalCompleted(goal)) Count(goal);
            sportsBoard.initializeBoard(currSportSetIndex, 0, GetSportsBeaten());
        }
    }

    public void UnlockSport(int index) => itemSportRelations[index].Unlocked = true;

    /// <summary>In the order in which they were beaten.</summary>
    public SportController[] GetSportsBeaten() =>
        [.. beatSportsGoalSequence.Select(g => Array.Find(itemSportRelations, r => r.sport.GoalOnBeat == g)?.sport).Where(static s => s is not null)];

    private void SportHighScoreChanged(SportController sport, int highScore) => StateChanged();

    /// <summary>Returns the set that is complete by it, if one is.</summary>
    private SportSet CountAsBeaten(SportController sport)
    {
        var set = Count(sport.GoalOnBeat);
        StateChanged();
        return set;
    }

    private SportSet Count(GoalData beaten)
    {
        beatSportsGoalSequence.Add(beaten);
        var set = CurrentSportSet;
        if (++numSportsBeatInCurrSet != set.NumSports) return null;
        if (currSportSetIndex < sportSets.Length - 1) (currSportSetIndex, numSportsBeatInCurrSet) = (currSportSetIndex + 1, 0); // the last is never left
        return set;
    }

    private void ShowProgress(bool playsEffect)
    {
        sportsBoard.Refresh(GetSportsBeaten());
        if (playsEffect) OneShotEffectManager.Instance.PlayEffect(TidewickWatchManager.Instance.GeneralProgressEffect, sportsBoard.GetMostRecentSlotPosition());
    }
}
