/// <summary>Shows the player from outside, in a corner of the window.</summary>
public class SpectatorModeSwitch : OptionSwitch
{
    /// <summary>Shines while somebody could watch.</summary>
    [Authored] private Renderer switchLight;
    [Authored] private Material onLightMaterial, offLightMaterial;

    protected override bool Setting
    {
        get => SpectatorInterfaceController.Instance.IsSpectating;
        // The light isn't touched here; it follows the controller's event.
        set => SpectatorInterfaceController.Instance.SetSpectating(value);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        // The event tells only of changes, so the first state is read here.
        ShowLight(Setting);
        SpectatorInterfaceController.Instance.OnSpectatingChanged += SpectatingChanged;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        SpectatorInterfaceController.Instance?.OnSpectatingChanged -= SpectatingChanged;
    }

    private void SpectatingChanged(bool isOn)
    {
        // This doesn't go round in circles: once the hinge agrees with Setting, OnSwitchFlipped
        // returns without setting it again.
        Show();
        ShowLight(isOn);
    }

    private void ShowLight(bool isOn) => switchLight.SharedMaterials = [isOn ? onLightMaterial : offLightMaterial];
}
