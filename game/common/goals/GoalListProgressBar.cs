using QuillfenVR;

/// <summary>Shows how much of a zone's goals is done, as a bar and in percent; or that the zone is still locked.</summary>
public class GoalListProgressBar : Component
{
    [Authored] private GoalListData goalList;
    [Authored] private Transform scaler;

    /// <summary>The bar's size at 0 %; at 100 % it is 1.</summary>
    [Authored] private Vector3 minimumScale;

    /// <summary>None: it was never locked.</summary>
    [Authored] private GoalData zoneUnlockGoalData;
    [Authored] private Text titleLabel, progressLabel;

    private string originalTitle;

    protected override void OnEnabled()
    {
        GoalManager.Instance.OnStateChanged += GoalStateChanged;
        if (originalTitle is not null) GoalStateChanged(); // much may have been done while nobody saw it
    }

    protected override void OnDisabled() => GoalManager.Instance?.OnStateChanged -= GoalStateChanged;

    protected override void OnStarted()
    {
        originalTitle = titleLabel.Value;
        GoalStateChanged();
    }

    private void GoalStateChanged()
    {
        bool isOpen = zoneUnlockGoalData == null || GoalManager.Instance.IsGoalCompleted(zoneUnlockGoalData);
        if (originalTitle is not null) titleLabel.Value = isOpen ? originalTitle : "ZONE LOCKED";
        Show(isOpen ? GoalManager.Instance.GetGoalListCompletionAmount(goalList) : 0f);
    }

    private void Show(float share)
    {
        scaler.LocalScale = Vector3.Lerp(minimumScale, Vector3.One, share);
        progressLabel.Value = $"{MathF.Round(share * 100f)}%";
    }
}
