using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;

/// <summary>The board beside the water: counts how often the latest stone skips, and keeps the best throw.</summary>
public class SkippingManager : PropertyItem
{
    [Authored] private Text highScoreText, lastThrowText;
    [Authored] private SoundClip newHighScoreClip;

    /// <summary>One for each skip of a throw; the last one stays.</summary>
    [Authored] private SoundClip[] skipProgressSound = [];
    [Authored] private AudioSourceHelper skipProgressSource;
    [Authored] private int skipsToCompleteGoal, skipsToCompleteHandTrackingGoal;
    [Authored] private GoalData goalToComplete;

    [SaveAndLoad] private int maxSkips;
    private int lastThrowSkips;
    private SkippableItem lastSkippableItem;

    public int SkipsToCompleteGoal => Rig.IsUsingHandTracking ? skipsToCompleteHandTrackingGoal : skipsToCompleteGoal;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        RefreshLastThrow();
        RefreshHighScore();
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        RefreshHighScore();
    }

    /// <summary>Scores a stone's first skips, until it sinks. Whoever wants to beat that takes another one.</summary>
    public void RegisterSkippableItem(SkippableItem stone)
    {
        stone.OnSkip += Skippable_OnSkip;
        stone.OnFinishedSkipping += SkippableItem_OnFinishedSkipping;
    }

    private void Unregister(SkippableItem stone)
    {
        stone.OnSkip -= Skippable_OnSkip;
        stone.OnFinishedSkipping -= SkippableItem_OnFinishedSkipping;
    }

    /// <summary>An older stone that still skips says nothing any more, and one on a pond far away nothing yet.</summary>
    private void Skippable_OnSkip(SkippableItem stone, int count)
    {
        if (!IsActive) return;
        if (lastSkippableItem != null && lastSkippableItem != stone && stone.ReleaseTime <= lastSkippableItem.ReleaseTime) return;

        (lastSkippableItem, lastThrowSkips) = (stone, count);
        RefreshLastThrow();
        if (skipProgressSound.Length > 0) skipProgressSource.Play(skipProgressSound[Math.Min(count, skipProgressSound.Length) - 1]);
    }

    private void SkippableItem_OnFinishedSkipping(SkippableItem stone, int count)
    {
        if (!IsActive) return;

        Unregister(stone);
        if (count <= maxSkips) return;

        maxSkips = count;
        AudioManager.Instance.Play(newHighScoreClip, Transform);
        if (maxSkips >= SkipsToCompleteGoal) GoalManager.Instance.CompleteGoal(goalToComplete);
        RefreshHighScore();
        StateChanged();
    }

    private void RefreshLastThrow() => lastThrowText.Value = $"Last Throw:\n<size=86>{lastThrowSkips}</size>";

    private void RefreshHighScore() => highScoreText.Value = GoalManager.Instance.IsGoalCompleted(goalToComplete)
        ? $"High Score:\n<size=110>{maxSkips}</size>" : $"Score to Beat:\n<size=110>{SkipsToCompleteGoal - 1}</size>";
}
