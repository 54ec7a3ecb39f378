using QuillfenVR;

/// <summary>Picks what a counter brings up. A lamp for each notch shows which it is.</summary>
public class ToolChooserDial : Component
{
    [Authored] private ToolChooser chooser;
    [Authored] private LimitedIndirectGrabbableController hingeOrSlider;

    // One of each for a notch.
    [Authored] private SceneObject[] optionOnLights = [], optionOffLights = [];

    /// <summary>Whoever comes back finds the dial where it stood at first.</summary>
    [Authored] private bool forceSetSnapIndexOnEnable;

    private bool didStart;

    protected override void OnEnabled()
    {
        hingeOrSlider.OnReleasedAtSnapIndex += Dial_OnReleasedAtSnapIndex;
        if (forceSetSnapIndexOnEnable && didStart) hingeOrSlider.SetSnapIndex(hingeOrSlider.InitialSnapIndex, suppressEvents: true);
        Refresh(hingeOrSlider.InitialSnapIndex);
    }

    protected override void OnDisabled() => hingeOrSlider.OnReleasedAtSnapIndex -= Dial_OnReleasedAtSnapIndex;
    protected override void OnStarted() => didStart = true;
    private void Dial_OnReleasedAtSnapIndex(LimitedIndirectGrabbableController dial, int index) => Refresh(index);

    public void ManuallyRefresh() => Refresh(hingeOrSlider.CurrentSnapIndex);

    private void Refresh(int index)
    {
        chooser.RequestModeChange(index);
        for (int i = 0; i < optionOnLights.Length; i++) optionOnLights[i].SetActive(i == index);
        for (int i = 0; i < optionOffLights.Length; i++) optionOffLights[i].SetActive(i != index);
    }
}
