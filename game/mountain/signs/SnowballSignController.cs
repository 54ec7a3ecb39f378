/*
 * Handles one sign that falls at the first snow hit or goes through its lines before. Its
 * collision parts report to Hit, which checks a cooldown time shared with the other signs of the
 * world, moves the text on, and at the last hit lets the sign fall before raising its events and
 * completing its goal. RevealSign stands it up again, and isAboutToHide marks a fall that is still
 * to come.
 */
using QuillfenVR;

/// <summary>A sign that wants to be hit with snow. It falls at once, or has something to say first.</summary>
public class SnowballSignController : Component
{
    public enum ProgressionMode { SingleHit, TextProgression }

    private const float LastWords = 1f; // seconds

    /// <summary>Of all signs together: a ball that bursts hits only one of them.</summary>
    private static readonly PerWorld<float> LastHit = new(static () => float.MinValue);

    // Set in the template.
    [Authored] private WIDCollisionEvents[] widCollisionEvents = [];
    [Authored] private ClipPlayer signAnimation;
    [Authored] private AnimationClip hitAnimationClip, signRevealAnimationClip, hideAnimationClip;

    /// <summary>If there is one, this sign is done when that one is.</summary>
    [Authored] private SnowballSignController lastSignController;
    [Authored] private ProgressionMode progressionMode;
    [Authored] private Text textMesh;
    [Authored] private string[] signText = [];
    [Authored] private GoalData completeGoalWhenFinished;
    [Authored] private float hitCooldown = 0.5f; // seconds

    private int currentProgressIndex;
    private bool canBeHit = true, isAboutToHide;

    public event Action OnSignProgressed = delegate { };
    public event Action OnSignCompleted = delegate { };

    public SnowballSignController LastSignController => lastSignController;
    public string[] SignText => signText;

    protected override void OnEnabled()
    {
        foreach (var part in widCollisionEvents) part.OnHitWithWorldItem += Hit;
    }

    protected override void OnDisabled()
    {
        foreach (var part in widCollisionEvents) part.OnHitWithWorldItem -= Hit;
        // A fall still waiting for its timer is cancelled, and the sign goes straight to its
        // hidden pose instead.
        if (!isAboutToHide) return;

        TimeManager.CancelInvoke(PlayHide);
        isAboutToHide = false;
        HideSign();
    }

    public void RevealSign()
    {
        signAnimation.PlayForwards(signRevealAnimationClip);
        if (progressionMode == ProgressionMode.TextProgression) textMesh.Value = signText[0]; // it fell with its last words
        FullReset();
    }

    /// <summary>It lies in the snow.</summary>
    public void HideSign() => signAnimation.SetToNormalizedTimeAndSample(signRevealAnimationClip, 0f);

    public void FullReset() => (canBeHit, currentProgressIndex) = (true, 0);

    /// <summary>
    /// Needs at least one line. It leaves canBeHit alone, so a fallen sign also needs FullReset or
    /// RevealSign.
    /// </summary>
    public void ResetSignWithNewTextProgression(string[] newText)
    {
        (signText, currentProgressIndex) = (newText, 0);
        textMesh.Value = newText[0];
    }

    private void Hit(WorldItem ball)
    {
        if (!canBeHit || Time.Now < LastHit.Value + hitCooldown) return;

        if (signAnimation != null && hitAnimationClip != null) signAnimation.PlayForwards(hitAnimationClip);
        bool isDone = progressionMode == ProgressionMode.SingleHit || IsOutOfWords();
        // Comes before the events, so that if a listener resets the sign at once, canBeHit is not
        // cleared again afterwards.
        if (isDone) Fall();
        OnSignProgressed();
        if (isDone)
        {
            OnSignCompleted();
            if (completeGoalWhenFinished != null) GoalManager.Instance.CompleteGoal(completeGoalWhenFinished);
        }
        LastHit.Value = Time.Now;
    }

    private bool IsOutOfWords()
    {
        if (currentProgressIndex >= signText.Length) return false;
        if (++currentProgressIndex == signText.Length) return true;

        textMesh.Value = signText[currentProgressIndex];
        return false;
    }

    private void Fall()
    {
        canBeHit = false;
        // Without a hide clip the sign stays standing but takes no more hits.
        if (hideAnimationClip == null) return;

        if (progressionMode == ProgressionMode.SingleHit) PlayHide();
        else
        {
            isAboutToHide = true;
            TimeManager.Invoke(PlayHide, LastWords);
        }
    }

    private void PlayHide()
    {
        isAboutToHide = false;
        signAnimation.PlayForwards(hideAnimationClip);
    }
}
