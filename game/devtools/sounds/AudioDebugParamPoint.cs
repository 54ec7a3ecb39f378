/*
 * Stands for one key of the shown curve: grabbing it passes its index to the desk, which makes
 * that key the chosen one and colours the points to match.
 */
using QuillfenVR;

/// <summary>A key on the drawn curve; to grab it is to choose it.</summary>
public class AudioDebugParamPoint : Component
{
    [Authored] private GrabbableItem grabbable;
    [Authored] private MeshRenderer thisRenderer;
    [Authored] private Color selectedColor = Color.Red, unselectedColor = Color.White;

    private AudioDebugMixingConsole mixingConsole;
    private int indexNumber;

    protected override void OnEnabled() => grabbable.OnGrabbed += Choose;
    protected override void OnDisabled() => grabbable.OnGrabbed -= Choose;

    /// <summary>
    /// Must come before the first grab, since Choose needs the desk. The index stays valid because
    /// the desk reuses its points in order.
    /// </summary>
    public void InitializeParamPoint(AudioDebugMixingConsole console, int index) => (mixingConsole, indexNumber) = (console, index);
    public void SetEnableSelectedMode(bool isSelected) => thisRenderer.Tint = isSelected ? selectedColor : unselectedColor;

    private void Choose(GrabbableItem item, InteractionHandController hand) => mixingConsole.SetSelectedParameterPoint(indexNumber);
}
