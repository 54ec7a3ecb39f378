using QuillfenVR;

/// <summary>Knobs that bend the desk's mix: one takes the highs away, one lets it waver, and buttons double it or let it rasp.</summary>
public class DJMusicEffectsController : Component
{
    private const float LeastVibe = 0.1f; // Hz

    private static readonly Color Off = new(0.95f, 0.41f, 0.29f), On = new(0.72f, 0.85f, 0.34f);

    /// <summary>One for each loudspeaker.</summary>
    [Authored] private LowPassFilter[] lowPass = [];
    [Authored] private ChorusFilter[] chorus = [];
    [Authored] private DistortionFilter[] distortion = [];

    // Hertz, from one end of the knob to the other.
    [Authored] private float minFreq = 120f, maxFreq = 22000f, _MAXVIBE = 20f;
    [Authored] private Curve filterCurve = CommonCurves.SteepAcceleration;
    [Authored] private GrabbableHinge wooshKnob, vibeKnob;
    [Authored] private PushableButton chorusButton, distortionButton;
    [Authored] private MeshRenderer chorusButtonRenderer, distortionButtonRenderer;

    private bool isChorusOn, isVibeMode, isDistorted;

    public bool IsChorusOn => isChorusOn;
    public bool IsDistorted => isDistorted;

    protected override void OnEnabled()
    {
        wooshKnob.OnAxisValueChanged += RefreshLowPassFrequency;
        vibeKnob.OnAxisValueChanged += RefreshVibeMode;
        chorusButton.OnButtonPushed += ChorusButton_OnButtonPushed;
        distortionButton.OnButtonPushed += DistortionButton_OnButtonPushed;
        SetChorus(isOn: false);
        SetDistortion(isOn: false);
        RefreshLowPassFrequency(wooshKnob);
        RefreshVibeMode(vibeKnob);
    }

    protected override void OnDisabled()
    {
        wooshKnob.OnAxisValueChanged -= RefreshLowPassFrequency;
        vibeKnob.OnAxisValueChanged -= RefreshVibeMode;
        chorusButton.OnButtonPushed -= ChorusButton_OnButtonPushed;
        distortionButton.OnButtonPushed -= DistortionButton_OnButtonPushed;
    }

    private void RefreshLowPassFrequency(LimitedIndirectGrabbableController knob)
    {
        foreach (var filter in lowPass) filter.Cutoff = Maths.Lerp(minFreq, maxFreq, filterCurve.Evaluate(knob.NormalizedAxisValue));
    }

    private void ChorusButton_OnButtonPushed(PushableButton button) => SetChorus(!isChorusOn);
    private void DistortionButton_OnButtonPushed(PushableButton button) => SetDistortion(!isDistorted);

    private void SetDistortion(bool isOn)
    {
        isDistorted = isOn;
        distortionButtonRenderer.Tint = isOn ? On : Off;
        foreach (var filter in distortion) filter.Enabled = isOn;
    }

    private void SetChorus(bool isOn)
    {
        (isChorusOn, isVibeMode) = (isOn, false);
        chorusButtonRenderer.Tint = isOn ? On : Off;
        foreach (var filter in chorus) (filter.Enabled, filter.Rate, filter.Dry, filter.Depth, filter.Delay) = (isOn, 0.05f, 0.5f, 0.8f, 100f);
    }

    private void RefreshVibeMode(LimitedIndirectGrabbableController knob)
    {
        float rate = _MAXVIBE * filterCurve.Evaluate(knob.NormalizedAxisValue);
        if (rate < LeastVibe)
        {
            if (isVibeMode) SetChorus(isOn: false);
            return;
        }
        if (!isVibeMode)
        {
            SetChorus(isOn: false);
            isVibeMode = true;
            foreach (var filter in chorus) (filter.Enabled, filter.Dry, filter.Depth, filter.Delay) = (true, 0f, 1f, 40f);
        }
        foreach (var filter in chorus) filter.Rate = rate;
    }
}
