/*
 * Sets Enabled on one piece of hardware according to a plug, hinges and sliders, and to button
 * pushes. While this component is enabled, a change to a condition runs ApplyConditions, which
 * cuts the power when the conditions fail and, where there is no on button, gives it back when
 * they hold. With an on button, a push is what switches on: OnPushed checks the same conditions
 * and calls Refuse when they fail. Two frame numbers link the calls: one keeps a single push from
 * toggling twice, the other lets a cut be undone within its own frame.
 */
using QuillfenVR.Audio;

namespace QuillfenVR.Computer;

/// <summary>Switches a piece of hardware by buttons, by plugs and levers, or by both: then a button works only while they stand right.</summary>
public class ComputerHardwarePowerProvider : Component
{
    public delegate void FailedToTurnOnEventHandler(ComputerHardwarePowerProvider provider);

    [Authored] private ComputerHardwareComponent hardwareToPower;

    // Conditions.
    [Authored] private AttachPoint mustBeAttachedPoint;
    [Authored] private GrabbableHinge[] mustBeActivatedHinges = [];
    [Authored] private GrabbableSlider[] mustBeActivatedSliders = [];

    /// <summary>Both may be the same button.</summary>
    [Authored] private PushableButton onButton, offButton;
    [Authored] private OneShotEffect failedEffectPrefab;
    [Authored] private SoundClip failedClip;

    private int lastPowerToggleFrame = -1, lastCutOffFrame = -1;

    public event FailedToTurnOnEventHandler OnFailedToTurnOn;

    /// <summary>
    /// Whatever is not set counts as fulfilled: a missing plug, a null entry, an empty array. With
    /// nothing set the result is true, so a piece without an on button is simply on.
    /// </summary>
    public bool GetConditionalPowerState() =>
        (mustBeAttachedPoint == null || mustBeAttachedPoint.IsAttached)
        && Array.TrueForAll(mustBeActivatedHinges, static hinge => hinge == null || hinge.IsActivated)
        && Array.TrueForAll(mustBeActivatedSliders, static slider => slider == null || slider.IsActivated);

    protected override void OnCreated()
    {
        if (mustBeAttachedPoint != null) mustBeAttachedPoint._AwakeIfNeeded(); // with what is plugged in from the start
        // Without an on button this sets the piece on or off; with one it can only switch it off,
        // and a piece whose conditions hold keeps its authored state.
        ApplyConditions();
    }

    protected override void OnEnabled()
    {
        if (mustBeAttachedPoint != null)
        {
            mustBeAttachedPoint.OnAttached += PlugChanged;
            mustBeAttachedPoint.OnDetached += PlugChanged;
        }
        foreach (var hinge in mustBeActivatedHinges)
        {
            if (hinge == null) continue;

            hinge.OnHingeActivated += HingeChanged;
            hinge.OnHingeDeactivated += HingeChanged;
        }
        foreach (var slider in mustBeActivatedSliders)
        {
            if (slider == null) continue;

            slider.OnSliderActivated += SliderChanged;
            slider.OnSliderDeactivated += SliderChanged;
        }
        // In this order: one button for both switches on what is off, and the second call sees that it has done so.
        if (onButton != null) onButton.OnButtonPushed += OnPushed;
        if (offButton != null) offButton.OnButtonPushed += OffPushed;
    }

    protected override void OnDisabled()
    {
        if (mustBeAttachedPoint != null)
        {
            mustBeAttachedPoint.OnAttached -= PlugChanged;
            mustBeAttachedPoint.OnDetached -= PlugChanged;
        }
        foreach (var hinge in mustBeActivatedHinges)
        {
            if (hinge == null) continue;

            hinge.OnHingeActivated -= HingeChanged;
            hinge.OnHingeDeactivated -= HingeChanged;
        }
        foreach (var slider in mustBeActivatedSliders)
        {
            if (slider == null) continue;

            slider.OnSliderActivated -= SliderChanged;
            slider.OnSliderDeactivated -= SliderChanged;
        }
        if (onButton != null) onButton.OnButtonPushed -= OnPushed;
        if (offButton != null) offButton.OnButtonPushed -= OffPushed;
    }

    private void PlugChanged(AttachPoint point, Attachment attachment) => ApplyConditions();
    private void HingeChanged(GrabbableHinge hinge) => ApplyConditions();
    private void SliderChanged(GrabbableSlider slider) => ApplyConditions();

    private void ApplyConditions()
    {
        if (hardwareToPower == null) return;

        bool isAllowed = GetConditionalPowerState();
        // Noted only if the piece was on, so one that was already off stays off. With an on
        // button, a piece cut in frame 100 and allowed again in frame 100 comes back on; allowed
        // again in frame 101, it waits for a push.
        if (!isAllowed && hardwareToPower.Enabled) lastCutOffFrame = Time.FrameCount;
        // A saved game pulls out what was plugged in and plugs it in anew, within a frame. That switches nothing off.
        if (onButton == null || !isAllowed || lastCutOffFrame == Time.FrameCount) hardwareToPower.Enabled = isAllowed;
    }

    private void OnPushed(PushableButton button)
    {
        // None of these counts as a failed attempt, so no effect, sound or event follows.
        if (lastPowerToggleFrame == Time.FrameCount
            || hardwareToPower == null
            || hardwareToPower.Enabled
            || !hardwareToPower.SceneObject.ActiveInHierarchy)
        {
            return;
        }

        if (GetConditionalPowerState()) Switch(on: true);
        else Refuse();
    }

    private void OffPushed(PushableButton button)
    {
        if (lastPowerToggleFrame != Time.FrameCount && hardwareToPower != null && hardwareToPower.Enabled) Switch(on: false);
    }

    private void Switch(bool on)
    {
        lastPowerToggleFrame = Time.FrameCount;
        hardwareToPower.Enabled = on;
    }

    private void Refuse()
    {
        // onButton is set here, as only its push leads to this method.
        var place = onButton.Transform;
        // The effect is muted when failedClip is there to be heard in its stead.
        if (failedEffectPrefab != null) OneShotEffectManager.Instance.PlayEffect(failedEffectPrefab, place.Position, place.Rotation, mute: failedClip != null);
        if (failedClip != null) AudioManager.Instance.Play(failedClip, place.Position, volume: 1f, pitch: 1f);
        OnFailedToTurnOn?.Invoke(this);
    }
}
