/*
 * Moves a monitor between its resting point and a floating pose, and shows one screen on it at a
 * time. Movement and content run apart: the deployment routine drives deploymentRatio, from which
 * Place works out the pose, while the timing routine only counts down the timer. Each new screen
 * goes through Clear first, except the timer, which joins the topics already shown. Falling asleep
 * ends both and puts the monitor back at rest.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A screen that floats up before whoever performs, and tells them what to do.</summary>
public class TheaterTeleprompterController : Component
{
    private const float CountdownSeconds = 3f;

    // Set in the scene. The monitor stands where it will float; it waits at its resting point.
    [Authored] private float deployDuration = 3f, recallDuration = 3f;
    [Authored] private SoundClip deployClip, recallClip;
    [Authored] private Transform monitor, monitorRestingPoint;
    [Authored] private ParticleSystem[] hoverPfx = [];

    // What it shows, one screen at a time.
    [Authored] private SceneObject topicScreen, feedbackScreen, countdownScreen, timer;
    [Authored] private SpriteRenderer topicSpriteRendererOne, topicSpriteRendererTwo;

    /// <summary>Holds the signs of which one stands between the topics.</summary>
    [Authored] private Transform mathSignParent;
    [Authored] private Text feedbackText, countdownText, timerText;

    private Vector3 deployedPosition, baseSpriteScale;
    private Quaternion deployedRotation;
    private TheaterController theater;
    private Routine deployment, timing;
    /// <summary>
    /// deploymentRatio is 0 at rest and 1 afloat. It outlives the routines, so a recall after half
    /// the rise starts at 0.5 and takes half of recallDuration.
    /// </summary>
    private float deploymentRatio, baseSpriteWidth;

    internal void _SetTheater(TheaterController owner) => theater = owner;

    protected override void OnCreated()
    {
        // The authored pose has to be read before the monitor is moved to its resting point, or
        // the place where it should float would be lost.
        Clear();
        (deployedPosition, deployedRotation) = (monitor.Position, monitor.Rotation);
        monitor.SetPose(monitorRestingPoint.Position, monitorRestingPoint.Rotation);
        (baseSpriteScale, baseSpriteWidth) = (topicSpriteRendererOne.Transform.LocalScale, topicSpriteRendererOne.Sprite.Size.x);
    }

    protected override void OnDisabled()
    {
        Stop(deployment);
        Clear();
        foreach (var effect in hoverPfx) effect.Stop();
        deploymentRatio = 0f;
        // At ratio 0 the turn has no weight, so any rotation would do here.
        Place(deployedRotation);
    }

    // ---- up and down ----

    public void Deploy()
    {
        Stop(deployment);
        deployment = Start(Rise());
    }

    public void Recall()
    {
        Stop(deployment);
        if (IsActive) deployment = Start(Sink());
    }

    private IEnumerator Rise()
    {
        PlaySound(deployClip);
        foreach (var effect in hoverPfx) effect.Play();
        // Doesn't end by itself: once the ratio has reached 1, it goes on turning the monitor
        // after the performer until Recall, another Deploy or OnDisabled stops it.
        while (true)
        {
            deploymentRatio = MathF.Min(deploymentRatio + (Time.Delta / deployDuration), 1f);
            Place(FacePerformer());
            yield return null;
        }
    }

    private IEnumerator Sink()
    {
        Clear();
        // The facing is taken once, so the monitor no longer follows the performer on its way
        // down.
        for (var turn = FacePerformer(); deploymentRatio > 0f;)
        {
            deploymentRatio = MathF.Max(deploymentRatio - (Time.Delta / recallDuration), 0f);
            Place(turn);
            yield return null;
        }
        foreach (var effect in hoverPfx) effect.Stop();
        PlaySound(recallClip);
    }

    private void Place(Quaternion turn) => monitor.SetPose(
        Vector3.Lerp(monitorRestingPoint.Position, deployedPosition, CommonCurves.Ease.Evaluate(deploymentRatio)),
        Quaternion.Slerp(monitorRestingPoint.Rotation, turn, deploymentRatio));

    /// <summary>Its screens are seen from behind its z.</summary>
    private Quaternion FacePerformer() =>
        theater.ActivePerformance is { PerformerTransform: { } performer } ? Quaternion.LookRotation(monitor.Position - performer.Position) : deployedRotation;

    private void PlaySound(SoundClip clip)
    {
        if (clip != null) AudioManager.Instance.Play(clip, monitor);
    }

    // ---- screens ----

    public void Clear()
    {
        // A timer that is stopped midway never reaches the end of CountDown, where it would hide
        // itself, so its screen is switched off below. A countdown from ShowCountdownAsync belongs
        // to whoever started it and is not stopped here.
        Stop(timing);
        foreach (var screen in new[] { topicScreen, feedbackScreen, countdownScreen, timer }) screen.SetActive(false);
        foreach (var sign in mathSignParent.Children) sign.SceneObject.SetActive(false);
        timerText.Value = "";
    }

    public void ShowWaitScreen(string text)
    {
        Clear();
        feedbackText.Value = text;
        feedbackScreen.SetActive(true);
    }

    public void ShowTopicScreen(WorldItemData topicDataOne, WorldItemData topicDataTwo) =>
        ShowTopicScreen(topicDataOne, topicDataTwo, SharedRandom.Range(0, mathSignParent.ChildCount));

    /// <summary>
    /// The index must be that of a child of mathSignParent; Clear has hidden the other signs, so
    /// just this one shows.
    /// </summary>
    public void ShowTopicScreen(WorldItemData topicDataOne, WorldItemData topicDataTwo, int mathSignIndex)
    {
        Clear();
        topicScreen.SetActive(true);
        Show(topicSpriteRendererOne, topicDataOne.ItemIcon);
        Show(topicSpriteRendererTwo, topicDataTwo.ItemIcon);
        mathSignParent.Children[mathSignIndex].SceneObject.SetActive(true);
    }

    /// <summary>All as wide as the first one was.</summary>
    private void Show(SpriteRenderer renderer, Sprite icon)
    {
        renderer.Sprite = icon;
        // Scales from the size kept at creation, so repeated calls don't add up: with a base width
        // of 2, an icon 4 wide is shown at half the base scale, in height too. Without an icon the
        // scale stays as it was.
        if (icon != null) renderer.Transform.LocalScale = baseSpriteScale * (baseSpriteWidth / icon.Size.x);
    }

    /// <summary>Three, two, one. To be awaited.</summary>
    public IEnumerator ShowCountdownAsync()
    {
        // This method is no iterator itself, so the old screen goes at the call and not when the
        // countdown is first stepped.
        Clear();
        return CountDown(countdownScreen, countdownText, CountdownSeconds);
    }

    /// <summary>
    /// Runs beside the caller; the routine is kept so that Clear can stop it when the next screen
    /// comes early.
    /// </summary>
    public void ShowTimerAsync(float duration) => timing = Start(CountDown(timer, timerText, duration)).WaitForGuest();

    private static IEnumerator CountDown(SceneObject screen, Text text, float seconds)
    {
        screen.SetActive(true);
        // Takes whole seconds: 3 shows 3, 2, 1 and lasts three seconds, and 2.5 also takes three
        // steps, at 2.5, 1.5 and 0.5. Zero or less hides the screen again without a wait.
        for (float left = seconds; left > 0f; left--)
        {
            text.Value = $"{MathF.Round(left)}";
            yield return Wait.Seconds(1f);
        }
        screen.SetActive(false);
    }
}
