/*
 * Runs a board of snow targets and restores it from saved progress. An accepted contact plays the
 * clip of the part that is due and moves signPartProgress on; the last part leads to Complete,
 * which hides the sign and shows the next. ShowProgress rebuilds the board from the saved counters
 * at the start and after loading.
 */
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A board that shows one target after the other. The parts of each have to be hit with snow, in their order.</summary>
public class SnowSignGame : PropertyItem
{
    [Authored] private SnowSign[] snowSigns = [];
    [Authored] private float hitCooldown = 0.7f; // seconds
    [Authored] private List<WorldItemData> acceptedSnowWIDs = [];

    /// <summary>Takes the place of the first once all have been hit.</summary>
    [Authored] private SnowSign resetSign;

    [SaveAndLoad] private int signProgress, signPartProgress;
    [SaveAndLoad] private bool hasCompleted;
    private float lastHitTime = float.MinValue;

    [Serializable]
    public class SnowSignPart
    {
        /// <summary>The parts of the board that count.</summary>
        public List<Collider> acceptedColliders = [];
        public AnimationClip completeClip;
        public string optionalDisplayText = "";
    }

    [Serializable]
    public class SnowSign
    {
        public ClipPlayer animation;
        public AnimationClip showClip, hideClip;
        public GoalData goalData;
        public Text optionalTextMesh;
        public SnowSignPart[] parts = [];
    }

    protected override void OnContactBegan(Contact contact)
    {
        // The cooldown runs from the last accepted hit, since lastHitTime is set only at the end;
        // a ball that misses the due part does not start it.
        if (Time.Now < lastHitTime + hitCooldown || contact.OtherBody is not { } body || body.Get<WorldItem>() is not { } item) return;

        var sign = snowSigns[signProgress];
        var part = sign.parts[signPartProgress];
        if (!acceptedSnowWIDs.Contains(item.Data) || !part.acceptedColliders.Contains(contact.Own)) return;

        sign.animation.PlayForwards(part.completeClip);
        if (sign.optionalTextMesh != null) sign.optionalTextMesh.Value = part.optionalDisplayText;
        // With 3 parts, hits on 0 and 1 move on to the next part, and a hit on 2 completes the
        // sign.
        if (signPartProgress == sign.parts.Length - 1) Complete(sign);
        else
        {
            WorldItem.Report(WorldEvents.USED);
            signPartProgress++;
        }
        lastHitTime = Time.Now;
        StateChanged();
    }

    private void Complete(SnowSign sign)
    {
        WorldItem.Report(WorldEvents.ACTIVATED);
        if (sign.goalData != null) GoalManager.Instance.CompleteGoal(sign.goalData);
        sign.animation.PlayForwards(sign.hideClip);
        signPartProgress = 0;
        // With 4 signs, completing index 3 gives 4, so resetSign takes slot 0 and the round begins
        // again there. Later rounds put the same sign in once more, which changes nothing.
        if (++signProgress == snowSigns.Length)
        {
            (snowSigns[0], hasCompleted, signProgress) = (resetSign, true, 0);
        }
        var next = snowSigns[signProgress];
        foreach (var part in next.parts) next.animation.SetToNormalizedTimeAndSample(part.completeClip, 0f); // it may have been hit before
        next.animation.PlayForwards(next.showClip);
    }

    protected override void OnStarted() => ShowProgress();

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        ShowProgress();
    }

    private void ShowProgress()
    {
        // Poses are sampled, not played, so this can run again after loading. The old first sign
        // has to be hidden before it is replaced, as the array no longer leads to it afterwards.
        resetSign.animation.SetToNormalizedTimeAndSample(resetSign.hideClip, 1f);
        foreach (var sign in snowSigns) sign.animation.SetToNormalizedTimeAndSample(sign.hideClip, 1f); // also the one that is replaced now
        if (hasCompleted) snowSigns[0] = resetSign;
        // Saved by another version, they may lead past the end.
        if (signProgress >= snowSigns.Length || signPartProgress >= snowSigns[signProgress].parts.Length) (signProgress, signPartProgress) = (0, 0);
        var current = snowSigns[signProgress];
        current.animation.SetToNormalizedTimeAndSample(current.showClip, 1f);
        // With signPartProgress at 2, parts 0 and 1 are shown as hit and part 2 is due.
        for (int i = 0; i < signPartProgress; i++) current.animation.SetToNormalizedTimeAndSample(current.parts[i].completeClip, 1f);
    }
}
