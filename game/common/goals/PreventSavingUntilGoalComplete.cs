using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Who has not got through the beginning yet starts again next time. It doesn't hold for those who only play about.</summary>
public class PreventSavingUntilGoalComplete : Component
{
    [Authored] private GoalData goalData;

    protected override void OnEnabled() => SaveStateManager.Instance.OnPreprocessSave += PreprocessSave;

    protected override void OnDisabled()
    {
        if (SaveStateManager.Instance) SaveStateManager.Instance.OnPreprocessSave -= PreprocessSave;
    }

    private void PreprocessSave(ProposedSave save)
    {
        bool isNormalGame = ProgressionManager.Instance && ProgressionManager.Instance.CurrentGameMode == ProgressionManager.GameModes.Normal;
        if (isNormalGame && GoalManager.Instance && !GoalManager.Instance.IsGoalCompleted(goalData)) save.SetShouldSave(false);
    }
}
