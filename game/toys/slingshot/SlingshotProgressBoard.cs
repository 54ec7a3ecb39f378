using QuillfenVR;

/// <summary>Counts the targets hit, place by place, and shows where the next ones are.</summary>
public class SlingshotProgressBoard : Component
{
    [Authored] private Text titleLabel;
    [Authored] private SceneObject ForestIcon, BeachIcon, MountainIcon, OtherTargetIcon, MountainTargetIcon;

    /// <summary>Forest, beach, mountain.</summary>
    [Authored] private SlingshotProgressBoardStage[] stages = [];

    /// <summary>The stage where it stands: as long as targets are left there, it counts those.</summary>
    [Authored] private int ownStage;

    /// <summary>For each stage that lies elsewhere, what shows the way there.</summary>
    [Authored] private SceneObject[] ways = [];

    [Serializable]
    public class SlingshotProgressBoardStage
    {
        public GoalData targetListGoal, showNextSetGoal;

        public GoalData TargetListGoal => targetListGoal;
        public GoalData ShowNextSetGoal => showNextSetGoal;
    }

    protected override void OnEnabled()
    {
        GoalManager.Instance.OnGoalCompleted += GoalCompleted;
        Refresh();
    }

    protected override void OnDisabled() => GoalManager.Instance?.OnGoalCompleted -= GoalCompleted;

    private void GoalCompleted(GoalData goal) => Refresh();

    public void Refresh()
    {
        int stage = IsOpen(stages[ownStage]) ? ownStage : Array.FindIndex(stages, IsOpen);
        ShowIcons(stage);
        for (int i = 0; i < ways.Length; i++) ways[i]?.SetActive(i == stage);
        if (stage < 0)
        {
            titleLabel.Value = "All Targets\n<size=1.4>Done!</size>";
            return;
        }
        var list = stages[stage].targetListGoal;
        int hit = GoalManager.Instance.GetNumCompletedSubgoals(list, recursive: false, onlyMemories: false);
        titleLabel.Value = $"{list.FriendlyName}\n<size=1.4>{hit} / {list.Subgoals.Length}</size>";
    }

    private static bool IsOpen(SlingshotProgressBoardStage stage) => !GoalManager.Instance.IsGoalCompleted(stage.showNextSetGoal);

    private void ShowIcons(int stage)
    {
        ForestIcon.SetActive(stage == 0);
        BeachIcon.SetActive(stage == 1);
        MountainIcon.SetActive(stage == 2);
        OtherTargetIcon.SetActive(stage is 0 or 1);
        MountainTargetIcon.SetActive(stage == 2);
    }
}
