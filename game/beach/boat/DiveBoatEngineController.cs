/*
 * Listens to its parts and, when one reports completion and none is left open, plays a sound and
 * completes the engine's goal.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>An engine that runs once all its parts are in order.</summary>
public class DiveBoatEngineController : Component
{
    [Authored] private GoalData goal;
    [Authored] private DiveBoatEngineComponentController[] components = [];
    [Authored] private SoundClip engineCompleteClip;

    private bool engineComplete;

    protected override void OnEnabled()
    {
        foreach (var component in components) component.OnComponentComplete += Component_OnComponentComplete;
    }

    protected override void OnDisabled()
    {
        foreach (var component in components) component.OnComponentComplete -= Component_OnComponentComplete;
    }

    private void Component_OnComponentComplete(DiveBoatEngineComponentController component)
    {
        // With three parts the first two reports end here and the third goes on. Parts found
        // complete at creation raise no event, but do count in this check.
        if (engineComplete || !Array.TrueForAll(components, static c => c.IsComplete)) return;

        engineComplete = true;
        this.PlayHere(engineCompleteClip);
        GoalManager.Instance.CompleteGoal(goal);
    }
}
