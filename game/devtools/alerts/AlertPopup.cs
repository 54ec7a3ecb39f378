/*
 * Carries a question from being asked to the popup's destruction. Either form of DoAlert fills it
 * in through Ask, which makes it wait; when the slider locks at an end, Answer calls ForceClose,
 * which ends the waiting and starts the closing coroutine. ForceClose can also be called from
 * outside, and then no callback runs. Both check isWaiting first, so a question is answered or
 * closed only once.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

namespace Experimental;

/// <summary>A question that is answered by pushing a slider to one of its ends.</summary>
public class AlertPopup : Component
{
    private const float Smallest = 0.01f, AppearTime = 0.3f, AnswerTime = 0.1f, DisappearTime = 0.2f;

    [Authored] private Text mainLabel, yesLabel, noLabel;

    /// <summary>Yes is at its upper end.</summary>
    [Authored] private GrabbableSlider slider;
    [Authored] private SoundClip appearSound, disappearSound;

    private Action yesDelegate, noDelegate;
    private bool isWaiting, hasChoice;

    /// <summary>It has its answer, or needs none any more.</summary>
    public event Action<AlertPopup> OnFinished;

    public string ID { get; private set; }

    /// <summary>For its answer.</summary>
    public bool IsWaiting => isWaiting;

    public void DoAlert(string id, Vector3 position, Quaternion rotation, string text, string yesText, string noText, Action onYes, Action onNo)
    {
        Ask(id, position, rotation, text, yesText, onYes);
        noLabel.Value = noText;
        // Set only after Ask, whose CleanUp clears both delegates.
        noDelegate = onNo;
        hasChoice = true;
        slider.SetNormalizedAxisValue(0.5f);
    }

    public void DoAlert(string id, Vector3 position, Quaternion rotation, string text, string okText, Action onOk)
    {
        Ask(id, position, rotation, text, okText, onOk);
        noLabel.Value = "";
        hasChoice = false;
        // The slider goes to the lower end, where SelectNo does nothing without a choice, so that
        // pushing it up is what confirms.
        slider.TweenToNormalizedAxisValue(0f, AnswerTime);
    }

    private void Ask(string id, Vector3 position, Quaternion rotation, string text, string yesText, Action onYes)
    {
        ID = id;
        Transform.SetPose(position, rotation);
        CleanUp();
        (mainLabel.Value, yesLabel.Value) = (text, yesText);
        yesDelegate = onYes;
        isWaiting = true;
    }

    protected override void OnEnabled()
    {
        slider.OnUpperLocked += SelectYes;
        slider.OnLowerLocked += SelectNo;
        Transform.StopTweens();
        Transform.LocalScale = Vector3.One * Smallest;
        Transform.ScaleTo(1f, AppearTime).Ease(Easing.BounceOut);
        this.PlayHere(appearSound);
    }

    protected override void OnDisabled()
    {
        slider.OnUpperLocked -= SelectYes;
        slider.OnLowerLocked -= SelectNo;
        if (ID != null && !isWaiting) Destroy(SceneObject); // it was on its way out
    }

    private void SelectYes(GrabbableSlider at, bool isInitial) => Answer(yesDelegate);

    private void SelectNo(GrabbableSlider at, bool isInitial)
    {
        if (hasChoice) Answer(noDelegate);
    }

    private void Answer(Action answer)
    {
        if (!isWaiting) return;

        // Closing comes first, so the popup no longer waits when the callback runs, and the
        // callback can ask under the same id again. CleanUp empties the delegate fields, but the
        // one to call is already held in the parameter.
        ForceClose();
        answer?.Invoke();
    }

    /// <summary>Without an answer.</summary>
    public void ForceClose()
    {
        if (!isWaiting) return;

        CleanUp();
        Start(Close());
    }

    private void CleanUp()
    {
        isWaiting = false;
        if (slider.IsHeld) slider.Grabbable.CurrInteractableHand.TryRelease(applyReleaseForces: true, forced: true);
        yesDelegate = noDelegate = null;
    }

    private IEnumerator Close()
    {
        slider.Grabbable.Enabled = false;
        yield return Wait.Seconds(AnswerTime);
        Transform.StopTweens();
        Transform.ScaleTo(Smallest, DisappearTime).Ease(Easing.QuintIn);
        this.PlayHere(disappearSound);
        // Raised before the shrinking is over, while the object still exists for the listeners.
        OnFinished?.Invoke(this);
        yield return Wait.Seconds(DisappearTime);
        Destroy(SceneObject);
    }

    public void Shake(float strength, float seconds)
    {
        Transform.StopTweens();
        // The offset fades from strength to 0, so the scale settles at 1 even if the shaking cut
        // the appearing short. With a strength of 0.2, each axis starts somewhere between 0.8 and
        // 1.2.
        Tweens.Number(Transform, strength, 0f, seconds, left => Transform.LocalScale = Vector3.One + (SharedRandom.InsideSphere * left));
    }
}
