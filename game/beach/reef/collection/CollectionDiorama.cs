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

    protected override void OnCreated() => entriesCompleted = new bool[entries.Length];

    protected override void Refresh(bool immediate)
    {
        int next = trophyAttachPoints.Count(static p => p.MinChildCount == 1);
        for (int i = 0; i < entries.Length; i++)
        {
            if (entriesCompleted[i] || !GoalManager.Instance.IsGoalCompleted(entries[i].GoalData)) continue;

            entriesCompleted[i] = true;
            if (next < trophyAttachPoints.Length) Place(entries[i].TrophyPrefab, trophyAttachPoints[next++], immediate);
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

    private static void Place(SceneObject trophy, AttachPoint place, bool immediate)
    {
        place.ChildPrefabs.Clear();
        place.ChildPrefabs.Add(trophy);
        place.InitialChildCount = place.MinChildCount = 1;
        place.SerializeChildAttachments = false; // from now on it never runs out; until then it keeps what a guest puts there
        if (!place.HasChildren) place.ForceRefill(immediate, playAudio: true);
        if (!immediate) OneShotEffectManager.Instance.PlayEffect(TidewickWatchManager.Instance.GeneralProgressEffect, place.Transform.Position);
    }
}
