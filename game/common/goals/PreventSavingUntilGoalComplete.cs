using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Who has not got through the beginning yet starts again next time. It doesn't hold for those who only play about.</summary>
public class PreventSavingUntilGoalComplete : Component
{
    /// <summary>The beginning of the holiday, and that of the job.</summary>
    [Authored] private GoalData goalData, goalDataDLC;

    protected override void OnEnabled() => SaveStateManager.Instance.OnPreprocessSave += PreprocessSave;

    protected override void OnDisabled() => SaveStateManager.Instance?.OnPreprocessSave -= PreprocessSave;

    private void PreprocessSave(ProposedSave save)
    {
        if (!GoalManager.Instance || !ProgressionManager.Instance || !VEROdiravManager.Instance) return;
        if (!ProgressionManager.IsNormalGame) return;

        if (!GoalManager.Instance.IsGoalCompleted(VEROdiravManager.IsAtWork ? goalDataDLC : goalData)) save.SetShouldSave(false);
    }
}
