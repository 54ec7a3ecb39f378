using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>Something to achieve. It is complete when all its subgoals are, and completing it completes them.</summary>
[Content(Home = "Goals")]
[CreateAssetPathDataLookup]
public class GoalData : Asset
{
    [Authored] private string friendlyName = "";
    [Authored] private GoalData[] subgoals = [];
    [Authored] private bool givesMemory;
    [Authored] private Sprite memorySprite;
    [Authored] private Color memoryBackgroundColor = Color.White;
    [Authored] private AchievementManager.TidewickAchievement achievementToUnlock = AchievementManager.TidewickAchievement.None;
    [Authored] private bool _completesPSNActivity;
    [Authored] private string _psnActivityObjectId;

    public string FriendlyName => friendlyName.Length > 0 ? friendlyName : StringUtils.SplitIntoWordsByCase(Name);
    public GoalData[] Subgoals => subgoals;

    /// <summary>Memories are what the player's watch counts.</summary>
    public bool GivesMemory => givesMemory;
    public Sprite MemorySprite => memorySprite;
    public Color MemoryBackgroundColor => memoryBackgroundColor;
    public bool GivesAchievement => achievementToUnlock != AchievementManager.TidewickAchievement.None;
    public AchievementManager.TidewickAchievement AchievementToUnlock => achievementToUnlock;
    public bool CompletesPSNActivity => _completesPSNActivity;
    public string PSNActivityObjectID => _psnActivityObjectId;
    public bool IsComplete => GoalManager.Instance && GoalManager.Instance.IsGoalCompleted(this);
}

/// <summary>A goal that is shown as a task, with pictures and a count.</summary>
[CreateAssetPathDataLookup]
public class SubtaskGoalData : GoalData
{
    [Authored] private Sprite primarySprite;
    [Authored] private Sprite optionalSecondarySprite;
    [Authored] private int amount;
    [Authored] private bool showAmount;

    public Sprite PrimarySprite => primarySprite;
    public Sprite OptionalSecondarySprite => optionalSecondarySprite;
    public int Amount => amount;
    public bool ShowAmount => showAmount;
}

/// <summary>Goals whose completion is shown as one.</summary>
public class GoalListData : Asset
{
    [Authored] private GoalData[] goals = [];

    /// <summary>Instead of naming them: those that belong to this one.</summary>
    [Authored] private GoalData allOf;

    public GoalData[] Goals => allOf != null ? allOf.Subgoals : goals;
}
