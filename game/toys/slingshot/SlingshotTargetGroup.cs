/*
 * Shows or hides a set of targets depending on one goal. OnCreated gathers them and makes them
 * invisible; OnEnabled then applies the goal's present state without a fade, while a completion
 * heard later fades them in. SetTargetsActive stops a running fade before it starts the next, so
 * that two do not compete over the opacity.
 */
using System.Collections;
using QuillfenVR;

/// <summary>Targets that appear together, once a goal is complete.</summary>
public class SlingshotTargetGroup : Component
{
    private const float UntilTheyFade = 1f; // seconds

    [Authored] private GoalData unlockedSlingshotGoal;
    /// <summary>
    /// Has to be an object below this one: switching off this object itself would also end the
    /// listening for the goal.
    /// </summary>
    [Authored] private Transform targetsRoot;
    [Authored] private float fadeTargetsTime = 1.5f; // seconds

    private readonly List<SlingshotTarget> slingshotTargets = [];
    private Routine setTargetsActiveRoutine;

    protected override void OnCreated()
    {
        slingshotTargets.AddRange(Transform.AllBelow<SlingshotTarget>(includeInactive: true));
        SetTargetOpacityAndCleanupRemovedTargets(0f);
    }

    protected override void OnEnabled()
    {
        GoalManager.Instance.OnGoalCompleted += GoalCompleted;
        SetTargetsActive(GoalManager.Instance.IsGoalCompleted(unlockedSlingshotGoal), instant: true);
    }

    protected override void OnDisabled() => GoalManager.Instance?.OnGoalCompleted -= GoalCompleted;

    private void GoalCompleted(GoalData goal)
    {
        if (goal == unlockedSlingshotGoal) SetTargetsActive(true, instant: false);
    }

    public void SetTargetsActive(bool setActive, bool instant)
    {
        Stop(setTargetsActiveRoutine);
        if (slingshotTargets.Count > 0) setTargetsActiveRoutine = Start(Fade(setActive, instant));
    }

    private IEnumerator Fade(bool isIn, bool instant)
    {
        if (!instant) yield return Wait.Seconds(UntilTheyFade);

        targetsRoot.SceneObject.SetActive(true);
        float start = slingshotTargets.Count > 0 && slingshotTargets[0] ? slingshotTargets[0].Opacity : 0f, goal = isIn ? 1f : 0f;
        try
        {
            // An instant change starts the timer at its end, so the loop is skipped and the
            // finally block sets the result. Otherwise 0.75 of 1.5 seconds is half the way. A fade
            // time of zero skips the loop too, and with it the division.
            for (float timer = instant ? fadeTargetsTime : 0f; timer < fadeTargetsTime;)
            {
                timer += Time.Delta;
                SetTargetOpacityAndCleanupRemovedTargets(Maths.Lerp(start, goal, Maths.Clamp01(timer / fadeTargetsTime)));
                yield return null;
            }
        }
        finally
        {
            SetTargetOpacityAndCleanupRemovedTargets(goal);
            targetsRoot.SceneObject.SetActive(isIn);
        }
    }

    private void SetTargetOpacityAndCleanupRemovedTargets(float opacity)
    {
        // Targets can destroy themselves when they start, so dead ones leave the list before
        // SetOpacity is called on the rest.
        slingshotTargets.RemoveAll(static t => !t);
        foreach (var target in slingshotTargets) target.SetOpacity(opacity);
    }
}
