/*
 * Shows objects once the active watch has received points for one goal. Enabling subscribes to the
 * watch and sets the objects from the manager's list of completed goals; after that, the watch's
 * event leads to Reveal, at once or after the delay.
 */
using QuillfenVR;

/// <summary>Things that are there once the player's watch has taken in a memory.</summary>
public class RevealObjectOnMemoryAcquired : Component
{
    [Authored] private GoalData goal;
    [Authored] private SceneObject[] objectsToReveal = [];

    /// <summary>Seconds after that.</summary>
    [Authored] private float revealDelay;

    private TidewickWatchController watch;

    protected override void OnEnabled()
    {
        var manager = TidewickWatchManager.Instance;
        // Kept in a field so that disabling unsubscribes from this same watch, even if another has
        // become the active one.
        watch = manager ? manager.ActiveWatch : null;
        if (watch) watch.OnWatchReceivedPointsForGoal += Watch_OnWatchReceivedPointsForGoal;
        else if (manager)
            Log.Error("TidewickWatchManager's instance does not have a ActiveWatch set. To receieve memories and advance the order cards, "
                + "please make sure a TidewickWatchController is set for the ActiveWatch on the TidewickWatchManager's instance.", this);
        else
            Log.Error("An instance of TidewickWatchManager does not exist. To receieve memories and advance the order cards, please make sure it exists.", this);
        // Hides as well as shows, and without the delay: a goal already on the list appears at
        // once.
        Show(manager && manager.GoalsCompleted.Contains(goal));
    }

    protected override void OnDisabled()
    {
        if (watch) watch.OnWatchReceivedPointsForGoal -= Watch_OnWatchReceivedPointsForGoal;
        // Drops a reveal still waiting for its delay, which would otherwise show the objects while
        // this is disabled.
        TimeManager.CancelInvoke(Reveal);
    }

    private void Watch_OnWatchReceivedPointsForGoal(GoalData received)
    {
        if (received != goal) return;

        if (revealDelay > 0f) TimeManager.Invoke(Reveal, revealDelay);
        else Reveal();
    }

    private void Reveal() => Show(true);

    private void Show(bool isThere)
    {
        foreach (var thing in objectsToReveal) thing.SetActive(isThere);
    }
}
