/*
 * Brings a ladder down when a GrabberHookController attached to latchSurface raises OnQuickReel,
 * which the rod does before it detaches the hook. ComeDown completes the goal and starts
 * UnrollLadder, which plays the animation and ends in Show. OnEnabled reads the same goal to
 * decide which of the two ladders is there.
 */
using System.Collections;
using QuillfenVR;

/// <summary>A ladder, rolled up where nobody can reach it. A hook that is pulled away from it brings it down, and opens the way up.</summary>
public class FallingLadderController : Component
{
    /// <summary>Where a hook holds on.</summary>
    [Authored] private AttachPoint latchSurface;
    [Authored] private ClipPlayer ladderAnimation;
    [Authored] private SceneObject rolledUpLadder, unrolledLadder;

    /// <summary>Complete once it is down, and it never rolls up again.</summary>
    [Authored] private GoalData goal;

    protected override void OnEnabled()
    {
        latchSurface.OnChildAttached += ListenTo;
        latchSurface.OnChildDetached += StopListeningTo;
        // The event tells only of hooks that attach from now on, so one that hangs here already is
        // picked up by hand.
        foreach (var attachment in latchSurface.Attachments) ListenTo(latchSurface, attachment);
        Show(goal.IsComplete);
    }

    protected override void OnDisabled()
    {
        latchSurface.OnChildAttached -= ListenTo;
        latchSurface.OnChildDetached -= StopListeningTo;
        foreach (var attachment in latchSurface.Attachments) StopListeningTo(latchSurface, attachment);
    }

    private void ListenTo(AttachPoint point, Attachment attachment)
    {
        if (attachment.ChildItem.TryGet(out GrabberHookController hook)) hook.OnQuickReel += ComeDown;
    }

    private void StopListeningTo(AttachPoint point, Attachment attachment)
    {
        if (attachment.ChildItem.TryGet(out GrabberHookController hook)) hook.OnQuickReel -= ComeDown;
    }

    private void ComeDown(GrabberHookController hook)
    {
        if (goal.IsComplete) return;

        // Completed before the animation: a second yank then stops at the check above, and if this
        // is switched off halfway, the next OnEnabled shows the ladder down.
        GoalManager.Instance.CompleteGoal(goal);
        Start(UnrollLadder());
    }

    private IEnumerator UnrollLadder()
    {
        rolledUpLadder.SetActive(false);
        ladderAnimation.SceneObject.SetActive(true);
        ladderAnimation.Play();
        try
        {
            yield return Wait.Seconds(ladderAnimation.Clip.Length);
        }
        finally
        {
            // Runs as well when the routine is disposed during the wait; the check is for an
            // animation that has been destroyed by then.
            if (ladderAnimation) Show(isDown: true);
        }
    }

    private void Show(bool isDown)
    {
        ladderAnimation.SceneObject.SetActive(false);
        latchSurface.Enabled = !isDown;
        rolledUpLadder.SetActive(!isDown);
        unrolledLadder.SetActive(isDown);
    }
}
