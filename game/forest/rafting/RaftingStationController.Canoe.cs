/*
 * Raises and sinks the paddle's holder and the board, and keeps labels and strike markers in step
 * with the ride. Taking the paddle in both hands starts a ride or takes up a waiting one; letting
 * go of it returns it, makes the ride wait or ends it. The two hidden flags hold the wanted state
 * at once, while a routine for each part moves it there, and a new wish stops the old routine
 * first.
 */
using System.Globalization;
using QuillfenVR;

// What the canoe has to show: the paddle on its holder, and the board with progress and strikes.
public partial class RaftingStationController
{
    private const float SmallestMarker = 0.01f, SecondsToLight = 1f;

    /// <summary>
    /// The index is the percentage, so there are 101 texts for 0 to 100, made once instead of
    /// during the ride.
    /// </summary>
    private static readonly string[] progressStrings = [.. Enumerable.Range(0, 101).Select(static p => string.Create(CultureInfo.InvariantCulture, $"COMPLETE:\n<size=3>{p}%"))];

    [Authored] private AttachPoint paddleAttachPoint;

    // Each raises its part; backwards it sinks again.
    [Authored] private ClipPlayer CanoeAnimation, paddleRevealAnimation, raftBoardRevealAnimation;
    [Authored] private OneShotEffect paddleDestroyOneShot;
    [Authored] private Text progressLabel, highscoreLabel;

    /// <summary>One for each mistake that there is to make.</summary>
    [Authored] private Transform[] strikeIndicators = [];

    private RaftingPaddleController paddle;
    private Routine paddleHideRoutine, raftBoardHideRoutine;
    private bool paddleIsHidden = true, isBoardHidden = true;
    private bool isPaddleAside; // the guest's hands are elsewhere, and the ride waits for them
    /// <summary>
    /// Matches no percentage, so that the first refresh writes its text.
    /// </summary>
    private int lastUsedProgress = -1;

    // ---- the paddle ----

    private void FetchPaddle()
    {
        if (!paddleAttachPoint.HasChildren) paddleAttachPoint.ForceRefill(immediate: true, playAudio: false);
        paddle = paddleAttachPoint.FirstAttachedItem.WorldItem.GetPropertyItem<RaftingPaddleController>();
        paddle.OnBothControlPointsGrabbed += Paddle_OnBothControlPointsGrabbed;
        paddle.OnBothControlPointsReleased += Paddle_OnBothControlPointsReleased;
        paddle.SetGrabbability(!paddleIsHidden);
    }

    private void Paddle_OnBothControlPointsGrabbed(RaftingPaddleController taken)
    {
        if (!IsRideInProgress) StartRide();
        else if (isPaddleAside)
        {
            isPaddleAside = false;
            SetPaddleHolderHidden(true);
        }
    }

    /// <summary>Once everything has set out, nobody needs it any more.</summary>
    private void Paddle_OnBothControlPointsReleased(RaftingPaddleController dropped)
    {
        // Once the last thing has set out, the ride goes on without the paddle. Before that, a
        // paused desktop player makes it wait, and anyone else ends it.
        if (!rideRunning) ForceReturnPaddle();
        else if (DesktopPlayer.HasPaused) LayPaddleAside();
        else if (StopRide(cancelled: true)) EndAs(RaftingCompletionState.DroppedPaddle);
    }

    /// <summary>On its rest, which is there at once: the hands may soon be back.</summary>
    private void LayPaddleAside()
    {
        isPaddleAside = true;
        // A holder still on its way would overwrite the pose set below. The flag has to become
        // false as well, or SetPaddleHolderHidden(true) would do nothing when the paddle is taken
        // up again.
        Stop(paddleHideRoutine);
        paddleIsHidden = false;
        paddleRevealAnimation.SetToNormalizedTimeAndSample(1f);
        ForceReturnPaddle();
        paddle.SetGrabbability(true);
    }

    public void ForceReturnPaddle()
    {
        if (!paddle)
        {
            FetchPaddle();
            return;
        }
        paddle.ForceReleaseFromHands();
        if (paddle.AttachItem.ParentPoint == paddleAttachPoint) return;

        // Played before the paddle is attached, while its position is still where it was dropped.
        OneShotEffectManager.Instance.PlayEffect(paddleDestroyOneShot, paddle.Transform.Position);
        paddle.AttachItem.ForceAttachTo(paddleAttachPoint, playEffects: false, mute: true);
    }

    public void SetPaddleHolderHidden(bool hidden)
    {
        if (hidden == paddleIsHidden) return;

        paddleIsHidden = hidden;
        // A paddle that isn't in both hands goes back first, so that it travels with the holder.
        // This also fetches one if there is none, which MoveHolder relies on.
        if (!paddle || !paddle.IsHeldWithBothHands) ForceReturnPaddle();
        Stop(paddleHideRoutine);
        paddleHideRoutine = Start(MoveHolder());
    }

    private System.Collections.IEnumerator MoveHolder()
    {
        // Nobody can take it from a moving holder; it can be grabbed again only when the holder is
        // fully up. A paddle in both hands is left alone.
        if (!paddle.IsHeldWithBothHands) paddle.SetGrabbability(false);
        if (!paddleIsHidden) CanoeAnimation.PlayForwards();
        yield return paddleRevealAnimation.PoseOverItsLength(raises: !paddleIsHidden);

        if (!paddleIsHidden) paddle.SetGrabbability(true);
    }

    // ---- the board ----

    public void SetRaftingBoardHidden(bool hidden)
    {
        // Comes before the early return, so that a board already in view starts from 0% too.
        if (!hidden) RefreshProgressLabel(0);
        if (hidden == isBoardHidden) return;

        isBoardHidden = hidden;
        Stop(raftBoardHideRoutine);
        raftBoardHideRoutine = Start(raftBoardRevealAnimation.PoseOverItsLength(raises: !hidden));
    }

    /// <summary>
    /// Sets flags and poses together without a routine, so that a later call to show either part
    /// counts as a change.
    /// </summary>
    private void HideAtOnce()
    {
        (paddleIsHidden, isBoardHidden) = (true, true);
        paddleRevealAnimation.SetToNormalizedTimeAndSample(0f);
        raftBoardRevealAnimation.SetToNormalizedTimeAndSample(0f);
        if (paddle) paddle.SetGrabbability(false);
    }

    private void RecordProgress(int level)
    {
        // With 31 of 62 seconds gone this is 50. The limits keep it a valid index for
        // progressStrings.
        int percent = Math.Clamp((int)MathF.Round(Maths.Clamp01(songTime / songTotalTime) * 100f), 0, 100);
        RefreshProgressLabel(percent);
        if (percent <= HighScores[level]) return;

        // Writes into the array, so the setter of HighScores doesn't run; the label follows when
        // CleanUpRide refreshes it.
        HighScores[level] = percent;
        StateChanged();
    }

    private void RefreshProgressLabel(int percent)
    {
        if (percent == lastUsedProgress) return;

        lastUsedProgress = percent;
        progressLabel.Value = progressStrings[percent];
    }

    private void RefreshHighscoreLabel(int level) =>
        highscoreLabel.Value = level >= 0 && level < HighScores.Length ? string.Create(CultureInfo.InvariantCulture, $"Your Best\n{HighScores[level]}%") : "";

    private void RefreshStrikeIndicators()
    {
        for (int i = 0; i < strikeIndicators.Length; i++)
        {
            var marker = strikeIndicators[i];
            bool isLit = i < numStrikes;
            // Markers that are already right are skipped, or each new strike would make the
            // earlier ones bounce again.
            if (marker.SceneObject.ActiveSelf == isLit) continue;

            marker.SceneObject.SetActive(isLit);
            marker.StopTweens();
            if (!isLit) continue;

            marker.LocalScale = Vector3.One * SmallestMarker;
            marker.ScaleTo(1f, SecondsToLight).Ease(Easing.BounceOut);
        }
    }
}
