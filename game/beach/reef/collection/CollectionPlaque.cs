/*
 * Keeps two objects for each entry, one for locked and one for unlocked, in step with GoalManager,
 * and supplies the clips to read out. Enabling it refreshes them quietly; after that, each
 * completed goal refreshes them with effects.
 */
using QuillfenVR;

/// <summary>Shows what has been found and what hasn't, and reads it out.</summary>
public class CollectionPlaque : TalkingPlaque
{
    [Authored] private CollectionPlaqueEntry[] entries = [];

    // Said first and last.
    [Authored] private SoundClip startVO, endVO;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        GoalManager.Instance.OnGoalCompleted += GoalCompleted;
        // Catches up with goals completed while it wasn't listening, without a burst of effects
        // for old finds.
        RefreshStateBasedOnGoals(withEffects: false);
    }

    protected override void OnDisabled()
    {
        GoalManager.Instance?.OnGoalCompleted -= GoalCompleted;
        base.OnDisabled();
    }

    private void GoalCompleted(GoalData goal) => RefreshStateBasedOnGoals(withEffects: true);

    private void RefreshStateBasedOnGoals(bool withEffects)
    {
        foreach (var entry in entries)
        {
            var found = entry.ContentWhenUnlocked;
            // Compared before SetActive below, while the object still shows the old state: only an
            // entry that has just changed gets the effect.
            if (withEffects && entry.IsUnlocked != found.ActiveSelf)
                OneShotEffectManager.Instance.PlayEffect(TidewickWatchManager.Instance.GeneralProgressEffect, found.Transform.Position);
            found.SetActive(entry.IsUnlocked);
            entry.ContentWhenLocked.SetActive(!entry.IsUnlocked);
        }
    }

    /// <summary>Each line is chosen when its turn comes.</summary>
    protected override IEnumerable<SoundClip> ChooseWords()
    {
        yield return startVO;
        foreach (var entry in entries) yield return entry.IsUnlocked ? entry.UnlockedVO : entry.LockedVO;
        yield return endVO;
    }
}
