/*
 * Turns the desk's knobs and buttons into settings of the sound filters. Each control's event
 * leads to one method that sets the filters and, for the buttons, their tint. The doubling button
 * and the vibe knob share one DJChorus, so each can end what the other began, and both paths
 * finish in ShowChorus to keep the button's colour true.
 */
using QuillfenVR;

/// <summary>Knobs that bend the desk's mix: one takes the highs away, one lets it waver, and buttons double it or let it rasp.</summary>
public class DJMusicEffectsController : Component
{
    private static readonly Color Off = new(0.95f, 0.41f, 0.29f), On = new(0.72f, 0.85f, 0.34f);

    /// <summary>One for each loudspeaker.</summary>
    [Authored] private LowPassFilter[] lowPass = [];
    [Authored] private ChorusFilter[] chorus = [];
    [Authored] private DistortionFilter[] distortion = [];

    // Hertz, from one end of the knob to the other.
    [Authored] private float minFreq = 120f, maxFreq = 22000f;
    [Authored] private Curve filterCurve = CommonCurves.SteepAcceleration;
    [Authored] private GrabbableHinge wooshKnob, vibeKnob;
    [Authored] private PushableButton chorusButton, distortionButton;
    [Authored] private MeshRenderer chorusButtonRenderer, distortionButtonRenderer;

    public DJChorus Chorus { get; private set; }
    public bool IsDistorted { get; private set; }

    protected override void OnCreated() => Chorus = new(chorus);

    protected override void OnEnabled()
    {
        wooshKnob.OnAxisValueChanged += RefreshLowPassFrequency;
        vibeKnob.OnAxisValueChanged += RefreshVibeMode;
        vibeKnob.Grabbable.OnGrabbed += VibeKnob_OnGrabbed;
        chorusButton.OnButtonPushed += ChorusButton_OnButtonPushed;
        distortionButton.OnButtonPushed += DistortionButton_OnButtonPushed;
        // The order matters: setting the chorus also ends vibe mode, so the knob is read last and
        // a knob left turned up takes hold again.
        SetChorus(isOn: false);
        SetDistortion(isOn: false);
        RefreshLowPassFrequency(wooshKnob);
        RefreshVibeMode(vibeKnob);
    }

    protected override void OnDisabled()
    {
        wooshKnob.OnAxisValueChanged -= RefreshLowPassFrequency;
        vibeKnob.OnAxisValueChanged -= RefreshVibeMode;
        vibeKnob.Grabbable.OnGrabbed -= VibeKnob_OnGrabbed;
        chorusButton.OnButtonPushed -= ChorusButton_OnButtonPushed;
        distortionButton.OnButtonPushed -= DistortionButton_OnButtonPushed;
    }

    private void RefreshLowPassFrequency(LimitedIndirectGrabbableController knob)
    {
        // With the default range, a curve value of 0.5 gives 120 + 0.5 * 21880 = 11060 Hz.
        foreach (var filter in lowPass) filter.Cutoff = Maths.Lerp(minFreq, maxFreq, filterCurve.Evaluate(knob.NormalizedAxisValue));
    }

    /// <summary>
    /// In vibe mode IsOn is false, so a push then switches from wavering to doubling.
    /// </summary>
    private void ChorusButton_OnButtonPushed(PushableButton button) => SetChorus(!Chorus.IsOn);
    private void DistortionButton_OnButtonPushed(PushableButton button) => SetDistortion(!IsDistorted);

    private void SetDistortion(bool isOn)
    {
        IsDistorted = isOn;
        distortionButtonRenderer.Tint = isOn ? On : Off;
        foreach (var filter in distortion) filter.Enabled = isOn;
    }

    private void SetChorus(bool isOn)
    {
        Chorus.Set(isOn);
        ShowChorus();
    }

    /// <summary>
    /// Taking hold of the knob applies its value even if it has not moved, so a knob at 0 switches
    /// a doubled sound off.
    /// </summary>
    private void VibeKnob_OnGrabbed(GrabbableItem knob, InteractionHandController hand) => RefreshVibeMode(vibeKnob);

    private void RefreshVibeMode(LimitedIndirectGrabbableController knob)
    {
        Chorus.Vibe(knob.NormalizedAxisValue);
        ShowChorus();
    }

    /// <summary>
    /// Lit for doubling only; while the knob lets the sound waver, the button shows Off.
    /// </summary>
    private void ShowChorus() => chorusButtonRenderer.Tint = Chorus.IsOn ? On : Off;
}
