/*
 * Sets what a dispenser pours from the snap position of a slider, and shows the choice in a text
 * and on tinted renderers. Pick does the work, for the first choice in OnStarted and for later
 * ones through the slider's event. Without a slider Pick is never called, and nothing here touches
 * the dispenser.
 */
using QuillfenVR;

/// <summary>One spout, many drinks: a slider picks which.</summary>
public class SodaMachineController : Component
{
    private const float MillilitresPerSecond = 500f;

    [Authored] private GravityDispensingItem primaryDispenser;
    [Authored] private GrabbableSlider colorPickerSlider;
    [Authored] private Text textMesh;
    [Authored] private MeshRenderer[] additionalRenderersToColor = [];

    /// <summary>One for each snap of the slider.</summary>
    [Authored] private List<WorldItemData> sodaFluids = [];

    protected override void OnEnabled()
    {
        if (colorPickerSlider != null) colorPickerSlider.OnSnapIndexSelected += Slider_OnSnapIndexSelected;
    }

    protected override void OnStarted()
    {
        // A negative snap index becomes 0, the first fluid.
        if (colorPickerSlider != null) Pick(Math.Max(colorPickerSlider.CurrentSnapIndex, 0));
    }

    protected override void OnDisabled()
    {
        if (colorPickerSlider != null) colorPickerSlider.OnSnapIndexSelected -= Slider_OnSnapIndexSelected;
    }

    private void Slider_OnSnapIndexSelected(GrabbableSlider slider, int index) => Pick(index);

    private void Pick(int index)
    {
        // The list needs an entry for each index the slider can give, or this throws.
        var fluid = sodaFluids[index];
        if (textMesh != null) textMesh.Value = fluid.ItemFullName;
        foreach (var renderer in additionalRenderersToColor) renderer.Tint = fluid.OverallColor;
        primaryDispenser.SetFluidToDispense(fluid);
        primaryDispenser.DispenseQuantityMLPerSecond = MillilitresPerSecond;
    }
}
