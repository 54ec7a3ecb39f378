/*
 * Shows the settings of one source on a flat panel and changes them by sliders and buttons.
 * Setting TargetAudioSourceHelper starts it: the name and curve are drawn at once, and OnFrame
 * then refreshes texts and the listener's mark in turn. Sliders and buttons write straight to the
 * source, and the panel learns of the change by comparing SourceState, as it does for changes made
 * elsewhere. Without a source the display goes back to its defaults once, and the controls do
 * nothing.
 */
using QuillfenVR.Audio;

/// <summary>Shows one sound source and changes it: how loud, how high, and how both follow the distance.</summary>
public class AudioDebugSourceManipulator : Component
{
    /// <summary>
    /// Looked up with the number of the DistanceCurve, so the order matters; the length also tells
    /// ToggleBetweenCurves where to begin again.
    /// </summary>
    private static readonly string[] CurveNames = ["Curve Type: Custom Rolloff", "Curve Type: Spatial Blend", "Curve Type: ReverbZoneMix", "Curve Type: Spread"];

    [Authored] private Text objectName, playOnStartText, outputText;
    [Authored] private UI_2DSlider volumeSlider, volumeScaleSlider, pitchSlider, pitchScaleSlider;
    [Authored] private UI_2DButton loopButton, curveButton, playButton, spatializedButton;

    /// <summary>The curve, drawn in a square of one by one.</summary>
    [Authored] private Line lineRenderer;

    /// <summary>Where the listener is on the curve; half of one to either side.</summary>
    [Authored] private Transform distanceLineRenderer;
    [Authored] private Text maxDistanceData;

    private DistanceCurve selectedSourceCurveType;
    /// <summary>
    /// The curve as last read, in metres. UpdateDistanceLine measures against it without reading
    /// the source's curve anew.
    /// </summary>
    private Curve currentCurve;
    private AudioSourceHelper targetAudioSourceHelper;
    private SourceState shown;
    /// <summary>
    /// Keeps ResetDisplay from writing the defaults in every frame without a source; setting a
    /// target clears it, even if that target is null.
    /// </summary>
    private bool isDisplayReset;
    private int frames;

    public AudioSourceHelper TargetAudioSourceHelper
    {
        set
        {
            (targetAudioSourceHelper, isDisplayReset, shown) = (value, false, default);
            // Null is allowed: the next frame finds no source and resets the display.
            if (value == null) return;

            objectName.Value = value.SceneObject.Name;
            OnGlobalCurveSettingChanged();
        }
    }

    protected override void OnEnabled()
    {
        volumeSlider.OnValueChanged += VolumeSlider_OnValueChanged;
        volumeScaleSlider.OnValueChanged += VolumeScaleSlider_OnValueChanged;
        pitchSlider.OnValueChanged += PitchSlider_OnValueChanged;
        pitchScaleSlider.OnValueChanged += PitchScaleSlider_OnValueChanged;
        loopButton.OnButtonGrabbed += OnButtonGrabbed;
        curveButton.OnButtonGrabbed += OnButtonGrabbed;
        playButton.OnButtonGrabbed += OnButtonGrabbed;
        spatializedButton.OnButtonGrabbed += OnButtonGrabbed;
        // A static event, so it would hold on to this panel for as long as it stayed subscribed;
        // OnDisabled takes it off.
        AudioDebugListManager.OnCurveChanged += OnGlobalCurveSettingChanged;
    }

    protected override void OnDisabled()
    {
        volumeSlider.OnValueChanged -= VolumeSlider_OnValueChanged;
        volumeScaleSlider.OnValueChanged -= VolumeScaleSlider_OnValueChanged;
        pitchSlider.OnValueChanged -= PitchSlider_OnValueChanged;
        pitchScaleSlider.OnValueChanged -= PitchScaleSlider_OnValueChanged;
        loopButton.OnButtonGrabbed -= OnButtonGrabbed;
        curveButton.OnButtonGrabbed -= OnButtonGrabbed;
        playButton.OnButtonGrabbed -= OnButtonGrabbed;
        spatializedButton.OnButtonGrabbed -= OnButtonGrabbed;
        AudioDebugListManager.OnCurveChanged -= OnGlobalCurveSettingChanged;
    }

    protected override void OnFrame()
    {
        // Asked each frame, since the source can go away while it is shown. With one, even frames
        // compare the texts and odd ones move the mark, so neither is done in every frame.
        if (targetAudioSourceHelper == null) ResetDisplay();
        else if (++frames % 2 == 0) UpdateText();
        else UpdateDistanceLine();
    }

    // ---- what is shown ----
    public void SetSelectedSourceCurveType(DistanceCurve type)
    {
        selectedSourceCurveType = type;
        OnGlobalCurveSettingChanged();
    }

    /// <summary>
    /// After the last curve comes the first: with four names, 3 + 1 gives 0.
    /// </summary>
    public void ToggleBetweenCurves() => SetSelectedSourceCurveType((DistanceCurve)(((int)selectedSourceCurveType + 1) % CurveNames.Length));

    /// <summary>The source may reach farther now, or less far.</summary>
    private void OnGlobalCurveSettingChanged()
    {
        // The list can announce a change while no source is chosen.
        if (targetAudioSourceHelper == null) return;

        curveButton.SetLabel(CurveNames[(int)selectedSourceCurveType]);
        // Read before the drawing, the span and the mark, which all rest on it.
        currentCurve = ShownCurve.Read(targetAudioSourceHelper, selectedSourceCurveType);
        ShownCurve.Draw(lineRenderer, currentCurve);
        maxDistanceData.Value = SourceState.Number(ShownCurve.Span(currentCurve));
        UpdateDistanceLine();
    }

    public void UpdateDistanceLine()
    {
        var listener = AudioManager.Instance.CurrentAudioListener;
        if (listener == null) return;

        float distance = Vector3.Distance(listener.Transform.Position, targetAudioSourceHelper.Transform.Position);
        // The square reaches from -0.5 to 0.5 here: a listener 5 metres away on a curve of 20 is
        // at 0.25 - 0.5 = -0.25. Beyond the span the mark stops at the right edge. Only x is
        // changed, so the mark keeps its height and depth.
        distanceLineRenderer.LocalPosition = distanceLineRenderer.LocalPosition with { x = Maths.Clamp01(distance / ShownCurve.Span(currentCurve)) - 0.5f };
    }

    public void UpdateText()
    {
        var state = SourceState.Of(targetAudioSourceHelper);
        if (state == shown) return;

        // Compared before shown is overwritten, or the old reach would be lost. The curve is
        // measured in metres, so another reach means reading and drawing it again.
        if (state.Reach != shown.Reach) OnGlobalCurveSettingChanged();
        shown = state;
        volumeSlider.Label.Value = SourceState.Number(state.Volume);
        volumeScaleSlider.Label.Value = SourceState.Number(state.VolumeScale);
        pitchSlider.Label.Value = SourceState.Number(state.Pitch);
        pitchScaleSlider.Label.Value = SourceState.Number(state.PitchScale);
        outputText.Value = state.OutputName;
        loopButton.Label.Color = SourceState.Light(state.IsLooping);
        playButton.Label.Color = SourceState.Light(state.IsPlaying);
        spatializedButton.Label.Color = SourceState.Light(state.IsSpatialized);
        playOnStartText.Color = SourceState.Light(state.PlaysWhenEnabled);
    }

    public void ResetDisplay()
    {
        // Only the first frame without a source gets past this.
        if (isDisplayReset) return;

        isDisplayReset = true;
        objectName.Value = "Object Name";
        outputText.Value = "Output";
        volumeSlider.Label.Value = volumeScaleSlider.Label.Value = pitchSlider.Label.Value = pitchScaleSlider.Label.Value = maxDistanceData.Value = "1.0";
        loopButton.Label.Color = playButton.Label.Color = spatializedButton.Label.Color = playOnStartText.Color = Color.White;
    }

    // ---- hands ----
    private void VolumeSlider_OnValueChanged(float delta)
    {
        // The slider tells only the way it was dragged and springs back afterwards, so the sum is
        // kept in the source itself. A volume of 0.9 dragged by 0.3 stops at 1.
        if (targetAudioSourceHelper != null) targetAudioSourceHelper.Volume = Math.Clamp(targetAudioSourceHelper.Volume + delta, 0f, 1f);
    }

    private void VolumeScaleSlider_OnValueChanged(float delta)
    {
        if (targetAudioSourceHelper != null) targetAudioSourceHelper.VolumeScale = Math.Clamp(targetAudioSourceHelper.VolumeScale + delta, 0f, 1f);
    }

    private void PitchSlider_OnValueChanged(float delta)
    {
        // Pitch may go up to 2, twice the normal one: 1.8 dragged by 0.5 gives 2.
        if (targetAudioSourceHelper != null) targetAudioSourceHelper.Pitch = Math.Clamp(targetAudioSourceHelper.Pitch + delta, 0f, 2f);
    }

    private void PitchScaleSlider_OnValueChanged(float delta)
    {
        if (targetAudioSourceHelper != null) targetAudioSourceHelper.PitchScale = Math.Clamp(targetAudioSourceHelper.PitchScale + delta, 0f, 2f);
    }

    private void OnButtonGrabbed(UI_2DButton button)
    {
        if (targetAudioSourceHelper == null) return;

        // One handler serves the buttons, so the one that was grabbed is told by comparing
        // references.
        if (button == loopButton) targetAudioSourceHelper.Loop = !targetAudioSourceHelper.Loop;
        else if (button == curveButton) ToggleBetweenCurves();
        else if (button == playButton) TogglePlaying(targetAudioSourceHelper);
    }

    /// <summary>
    /// Shared with the mixing desk, so a press means the same on both. The source must not be null;
    /// OnButtonGrabbed sees to that here.
    /// </summary>
    public static void TogglePlaying(AudioSourceHelper source)
    {
        if (source.IsPlaying) source.Stop();
        else source.Play();
    }
}
