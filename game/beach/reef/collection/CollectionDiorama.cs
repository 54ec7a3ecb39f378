using System.Collections;
using QuillfenVR;

/// <summary>A shelf with a trophy for each goal, in the order in which they are reached. The first few reveal a second shelf.</summary>
public class CollectionDiorama : GoalListener
{
    [Authored] private CollectionDioramaEntry[] entries = [];
    [Authored] private int countInFirstSet = 3;

    // Reached with the first set, and with all.
    [Authored] private GoalData setOneGoal, setTwoGoal;
    [Authored] private AttachPoint[] trophyAttachPoints = [];
    [Authored] private ClipPlayer secondSetAppearAnimation;

    private bool[] entriesCompleted = [];

    protected override void OnCreated()
    {
        entriesCompleted = new bool[entries.Length];
        foreach (var place in trophyAttachPoints) place.OnChildAttached += Place_OnChildAttached;
    }

    private void Place_OnChildAttached(AttachPoint place, Attachment attachment)
    {
        if (place is { MinChildCount: 1, AttachItem.IsBeingRestored: true }) Start(LeaveToGuest(place));
    }

    /// <summary>A saved game has put back what a guest had left there: the place's own trophy goes to the next one.</summary>
    private IEnumerator LeaveToGuest(AttachPoint place)
    {
        yield return null; // so have others

        var trophy = place.ChildPrefabs[0];
        place.ChildPrefabs.Clear();
        place.InitialChildCount = place.MinChildCount = 0;
        place.SerializeChildAttachments = true;
        Place(trophy, immediate: true);
    }

    protected override void Refresh(bool immediate)
    {
        for (int i = 0; i < entries.Length; i++)
        {
            if (entriesCompleted[i] || !GoalManager.Instance.IsGoalCompleted(entries[i].GoalData)) continue;

            entriesCompleted[i] = true;
            Place(entries[i].TrophyPrefab, immediate);
        }
        int completed = entriesCompleted.Count(static done => done);
        bool isFirstSetNew = completed >= countInFirstSet && !GoalManager.Instance.IsGoalCompleted(setOneGoal);
        if (isFirstSetNew) GoalManager.Instance.CompleteGoal(setOneGoal);
        if (completed == entries.Length) GoalManager.Instance.CompleteGoal(setTwoGoal);

        bool hasFirstSet = GoalManager.Instance.IsGoalCompleted(setOneGoal);
        if (immediate) secondSetAppearAnimation.SetToNormalizedTimeAndSample(hasFirstSet ? 1f : 0f);
        else if (!hasFirstSet) secondSetAppearAnimation.SetToNormalizedTimeAndSample(0f);
        else if (isFirstSetNew) secondSetAppearAnimation.Play();
    }

    /// <summary>On the first free place. What a guest has put onto one makes room only for the last trophy.</summary>
    private void Place(SceneObject trophy, bool immediate)
    {
        var free = Array.FindAll(trophyAttachPoints, static p => p.MinChildCount == 0);
        if ((Array.Find(free, static p => !p.HasChildren) ?? free.FirstOrDefault()) is not { } place) return;

        place.ForceDetachChildren(playEffects: false);
        place.ChildPrefabs.Clear();
        place.ChildPrefabs.Add(trophy);
        place.InitialChildCount = place.MinChildCount = 1;
        place.SerializeChildAttachments = false; // from now on it never runs out; until then it keeps what a guest puts there
        place.ForceRefill(immediate, playAudio: true);
        if (!immediate) OneShotEffectManager.Instance.PlayEffect(TidewickWatchManager.Instance.GeneralProgressEffect, place.Transform.Position);
    }
}
