/*
 * Switches scene objects on a board to match which goals and subgoals are complete. Creation first
 * shows everything as incomplete; once GoalManager is found, at creation or at the start, the
 * board subscribes and reads the whole state, which it reads again whenever it is enabled. Later
 * completions arrive through the event and change only the pairs with that goal, with an effect
 * for goals if wanted.
 */
using QuillfenVR;

/// <summary>What a goal's completion shows, and what it hides.</summary>
public abstract class BoardEntry
{
    [Authored] private SceneObject[] objectsToEnableOnComplete = [], objectsToDisableOnComplete = [];

    public SceneObject[] ObjectsToEnableOnComplete => objectsToEnableOnComplete;

    public void SetCompleteState(bool state)
    {
        // The two lists get opposite states, so false also takes a completion back.
        objectsToEnableOnComplete.SetActive(state);
        objectsToDisableOnComplete.SetActive(!state);
    }
}

public class GoalPair : BoardEntry
{
    [Authored] public GoalData goal;
}

public class SubgoalPair : BoardEntry
{
    [Authored] public GoalData subgoal;
}

/// <summary>A board on which the player sees what has been achieved.</summary>
public class GoalBoard : Component
{
    [Authored] private GoalPair[] goalPairs = [];
    [Authored] private SubgoalPair[] subgoalPairs = [];

    /// <summary>Goals appear with the effect; subgoals do without it.</summary>
    [Authored] private bool useProgressionEffectWhenAppearing;

    private bool areEventsAttached;

    public GoalPair[] GoalPairs => goalPairs;
    public SubgoalPair[] SubgoalPairs => subgoalPairs;
    public bool UseProgressionEffectWhenAppearing => useProgressionEffectWhenAppearing;

    protected override void OnCreated()
    {
        foreach (var pair in goalPairs) pair.SetCompleteState(false);
        foreach (var pair in subgoalPairs) pair.SetCompleteState(false);
        TryToAttachEvents();
    }

    protected override void OnEnabled() => Refresh();
    protected override void OnStarted() => TryToAttachEvents();

    // Listens for its whole life, also while it is hidden.
    private void TryToAttachEvents()
    {
        // GoalManager may not exist yet at creation, so the start tries again; the flag keeps a
        // second call from subscribing twice.
        if (areEventsAttached || !GoalManager.Instance) return;

        areEventsAttached = true;
        GoalManager.Instance.OnGoalCompleted += GoalCompleted;
        // Goals completed before the subscription are caught up here, without the effect.
        Refresh();
    }

    protected override void OnDestroyed()
    {
        if (areEventsAttached) GoalManager.Instance?.OnGoalCompleted -= GoalCompleted;
    }

    private void Refresh()
    {
        if (!GoalManager.Instance) return;

        foreach (var pair in goalPairs) pair.SetCompleteState(GoalManager.Instance.IsGoalCompleted(pair.goal));
        foreach (var pair in subgoalPairs) pair.SetCompleteState(GoalManager.Instance.IsGoalCompleted(pair.subgoal));
    }

    private void GoalCompleted(GoalData completedGoalData)
    {
        foreach (var pair in goalPairs)
        {
            // The loop goes on after a match, because several pairs may share one goal.
            if (pair.goal != completedGoalData) continue;

            if (useProgressionEffectWhenAppearing) Celebrate(pair);
            pair.SetCompleteState(true);
        }
        foreach (var pair in subgoalPairs)
            if (pair.subgoal == completedGoalData) pair.SetCompleteState(true);
    }

    private static void Celebrate(GoalPair pair)
    {
        // Without either manager only the effect is left out; the caller still shows the goal.
        if (!TidewickWatchManager.Instance || !OneShotEffectManager.Instance) return;

        foreach (var thing in pair.ObjectsToEnableOnComplete)
            OneShotEffectManager.Instance.PlayEffect(TidewickWatchManager.Instance.GeneralProgressEffect, thing.Transform.Position);
    }
}
