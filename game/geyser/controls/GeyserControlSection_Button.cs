/*
 * Flips a single control with each push and shows its state on the lamps; when restored, only the
 * lamps are left to do, as Active is set by then.
 */
using QuillfenVR;

/// <summary>Each push turns it on or off.</summary>
public class GeyserControlSection_Button : GeyserControlSection
{
    [Authored] private PushableButton button;
    [Authored] private MeshRenderer[] renderers = [];
    [Authored] private Material activeMaterial, inactiveMaterial;

    protected override void OnEnabled() => button.OnButtonPushed += ButtonPushed;
    protected override void OnDisabled() => button.OnButtonPushed -= ButtonPushed;

    protected override float[] Parts => [Active ? 1f : 0f];
    protected override void Show(int part, float progress) => Light(on: true);

    private void ButtonPushed(PushableButton pushed)
    {
        // Comes before Become, which changes Active: afterwards the same expression would give the
        // old state.
        Light(!Active);
        Become(!Active);
    }

    private void Light(bool on)
    {
        foreach (var lamp in renderers) lamp.SharedMaterial = on ? activeMaterial : inactiveMaterial;
    }
}
