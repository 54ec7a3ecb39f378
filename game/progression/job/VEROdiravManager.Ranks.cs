/*
 * Counts stars and turns their total into a title. AddStar raises the total and both task
 * counters, then checks the achievement and tells its listeners last, when all numbers are up to
 * date. GetRankName uses only the total, so resetting the counters costs no rank.
 */
using System.Globalization;
using QuillfenVR;

// Stars for good work, and the titles that come with them.
public partial class VEROdiravManager
{
    private const int StarsPerTask = 5;

    // Each rank has all the lower ones in it.
    [Authored]
    private string[] rankNames =
    [
        "Volunteer", "Intern", "Freelancer", "Subcontractor", "Contractor", "Contract worker", "Part-time worker", "Temployee", "Supercontractor", "Temp",
    ];
    [Authored]
    private string[] subRankNames =
    [
        "Subcontractor of the {0} ", "Driver for the {0}", "Caller of the {0}", "Bagger for the {0}", "Runner of the {0}", "Substitute {0}", "Trial {0}", "Associate {0}",
        "Junior {0}", "{0} I", "{0} II", "{0} III", "Senior {0}", "Supervising {0}", "{0} for the Directors", "Director of {0}s",
    ];

    private string cachedRankName = "";

    public void AddStar(int changeAmount = StarsPerTask)
    {
        starCount += changeAmount;
        // One task per call, whatever the number of stars.
        IncrementTasksUntilRankup();
        IncrementTasksUntilHired();
        StateChanged();
        CheckStarCountAchievement();
        OnStarCountChanged(starCount);
    }

    public void CheckStarCountAchievement()
    {
        if (starCount >= JustGettingSTARtedStarCount) AchievementManager.CompleteAchievement(AchievementManager.TidewickAchievement.JustGettingSTARted);
    }

    public void IncrementTasksUntilRankup() => tasksUntilRankup++;
    public void IncrementTasksUntilHired() => tasksUntilHired++;

    public void ResetTasksUntilRankup()
    {
        tasksUntilRankup = 0;
        StateChanged();
    }

    public void ResetTasksUntilHired()
    {
        tasksUntilHired = 0;
        StateChanged();
    }

    public int GetMaxRank() => rankNames.Length * subRankNames.Length;

    /// <summary>One rank for every five tasks; none at first.</summary>
    public string GetRankName()
    {
        // Whole divisions: 130 stars are 26 tasks and rank 5, "Runner of the Volunteer". Rank 17
        // starts the second round of sixteen, "Subcontractor of the Intern". Below rank 1 the
        // cached name is returned as it is.
        int rank = starCount / StarsPerTask / TaskCountUntilPlacard;
        // Ten names times sixteen forms end at rank 160; rank 161 gives "BufferOverflow_001".
        if (rank > GetMaxRank()) cachedRankName = string.Create(CultureInfo.InvariantCulture, $"BufferOverflow_{rank - GetMaxRank():X3}");
        else if (rank >= 1)
            cachedRankName = string.Format(CultureInfo.InvariantCulture, subRankNames[(rank - 1) % subRankNames.Length], rankNames[(rank - 1) / subRankNames.Length]);
        return cachedRankName;
    }
}
