/*
 * Turns two hand movements into one raising of a flag. Turns of the crank add up in amountCranked,
 * which poses the reveal clip directly; from 0.9 on the clip runs to its end by itself, and the
 * crank is hidden as soon as no hand holds it. Pulls on the rope change currentFlagHeight, from
 * which UpdateFlagPosition works out the flag's place, the rope's picture and whether the flag is
 * unfurled. Only that height is saved; a completed goal sets everything to its end at the start.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;

/// <summary>A pole that a crank brings out of its box, and a flag that goes up on a rope. At the top it unfurls.</summary>
public class FlagpoleController : PropertyItem
{
    private const float Risen = 0.9f, AtTop = 0.99f; // shares of the way

    // Set in the template.
    [Authored] private LoopingPullableController pullable;
    [Authored] private Transform flagTransform, minFlagLocation, maxFlagLocation;

    /// <summary>Metres of rope.</summary>
    [Authored] private float pullAmountToReachTop = 2f;
    [Authored] private Renderer ropeRenderer;

    /// <summary>How far the rope's picture runs for a metre.</summary>
    [Authored] private float ropeScrollSpeed = 1f;
    [Authored] private GrabbableHinge crankHinge;
    [Authored] private ClipPlayer flagAnimation, hideCrankAnimation;
    [Authored] private AnimationClip flagPoleRevealClip, flagUnfurlClip;
    [Authored] private SoundClip flagRevealSound, flagOpenSound, crankHideSound;

    /// <summary>Turns that bring the pole out all the way.</summary>
    [Authored] private float crankSpinsRequired = 5f;

    /// <summary>Whoever has done it once finds the flag up.</summary>
    [Authored] private GoalData completeSummitGoal;

    [SaveAndLoad] private float currentFlagHeight; // metres of rope
    /// <summary>
    /// amountCranked runs from 0 to 1 and serves as the normalized time of the reveal clip.
    /// </summary>
    private float amountCranked, lastCrankNormalizedAxisValue;
    private bool crankCompleted, wasAtTop;

    protected override void OnStarted()
    {
        bool isDone = GoalManager.Instance.IsGoalCompleted(completeSummitGoal);
        float pose = isDone ? 1f : 0f;
        flagAnimation.SetToNormalizedTimeAndSample(flagPoleRevealClip, pose);
        flagAnimation.SetToNormalizedTimeAndSample(flagUnfurlClip, pose);
        hideCrankAnimation.SetToNormalizedTimeAndSample(pose);
        if (isDone)
        {
            // Height has to be full before UpdateFlagPosition below, which places the flag by it
            // alone.
            currentFlagHeight = pullAmountToReachTop;
            crankHinge.Grabbable.Enabled = false;
            crankCompleted = true;
        }
        UpdateFlagPosition();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        pullable.OnPulledDistanceChanged += Pullable_OnPulledDistanceChanged;
        crankHinge.OnAxisValueChanged += CrankHinge_OnAxisValueChanged;
        crankHinge.Grabbable.OnReleasedWasNotSwappedBetweenHands += Crank_OnReleased;
        // Measured afresh here, so that a turn of the hinge while nobody listened doesn't count as
        // cranking.
        lastCrankNormalizedAxisValue = crankHinge.NormalizedAxisValue;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        pullable.OnPulledDistanceChanged -= Pullable_OnPulledDistanceChanged;
        crankHinge.OnAxisValueChanged -= CrankHinge_OnAxisValueChanged;
        crankHinge.Grabbable.OnReleasedWasNotSwappedBetweenHands -= Crank_OnReleased;
    }

    /// <summary>
    /// The height may have come from the save, and otherwise only a pull on the rope would move the
    /// flag to it.
    /// </summary>
    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        UpdateFlagPosition();
    }

    // ---- the flag ----
    private void Pullable_OnPulledDistanceChanged(LoopingPullableController rope, float change)
    {
        // Rope pulled beyond either end is lost: at 1.9 of 2 metres, a pull of 0.3 gives 2, and
        // 0.1 back gives 1.9 again.
        currentFlagHeight = Math.Clamp(currentFlagHeight + change, 0f, pullAmountToReachTop);
        StateChanged();
        UpdateFlagPosition();
    }

    private void UpdateFlagPosition()
    {
        float share = currentFlagHeight / pullAmountToReachTop;
        bool isAtTop = share > AtTop;
        // Acts only when the limit is crossed, so small pulls at the top don't repeat the sound.
        // As wasAtTop starts false, a flag first placed at the top counts as arriving.
        if (isAtTop != wasAtTop)
        {
            wasAtTop = isAtTop;
            if (isAtTop)
            {
                flagAnimation.PlayForwards(flagUnfurlClip);
                AudioManager.Instance.Play(flagOpenSound, flagTransform);
                WorldItem.Report(WorldEvents.ACTIVATED);
            }
            else flagAnimation.PlayBackwards(flagUnfurlClip);
        }
        // Past 0.99, or 1.98 of 2 metres, the flag snaps to the very top.
        flagTransform.LocalPosition = Vector3.Lerp(minFlagLocation.LocalPosition, maxFlagLocation.LocalPosition, isAtTop ? 1f : share);
        ropeRenderer.Material.SetTextureOffset(PropertyName.MainTexture, new Vector2(0f, ropeScrollSpeed * currentFlagHeight));
    }

    // ---- the crank ----
    private void CrankHinge_OnAxisValueChanged(LimitedIndirectGrabbableController hinge)
    {
        if (crankCompleted) return;

        float now = hinge.NormalizedAxisValue, change = now - lastCrankNormalizedAxisValue;
        if (MathF.Abs(change) > 0.5f) change = MathF.Abs(change) - 1f; // past the end of a turn it slips back a little, whichever way it goes
        lastCrankNormalizedAxisValue = now;
        // With 5 turns required, a tenth of a turn adds 0.02, and 0.9 is reached after 4.5. The
        // lower bound keeps a setting of 0 from dividing by zero.
        amountCranked = Maths.Clamp01(amountCranked + (change / MathF.Max(crankSpinsRequired, 0.01f)));
        flagAnimation.SetToNormalizedTimeAndSample(flagPoleRevealClip, amountCranked);
        if (amountCranked < Risen) return;

        // Set before the clip plays on, since a later turn would otherwise pose it by hand again.
        crankCompleted = true;
        flagAnimation.PlayForwards(flagPoleRevealClip, amountCranked);
        AudioManager.Instance.Play(flagRevealSound, flagTransform);
        // A crank still held stays until Crank_OnReleased.
        if (!crankHinge.Grabbable.IsCurrInHand) HideCrank();
    }

    private void Crank_OnReleased(GrabbableItem item, InteractionHandController hand)
    {
        if (crankCompleted) HideCrank();
    }

    private void HideCrank()
    {
        WorldItem.Report(WorldEvents.USED);
        // Enabled also tells whether the crank is still there, so sound and animation come once,
        // while USED is reported on each call.
        if (!crankHinge.Grabbable.Enabled) return;

        AudioManager.Instance.Play(crankHideSound, crankHinge.Transform);
        crankHinge.Grabbable.Enabled = false;
        hideCrankAnimation.PlayForwards();
    }
}
