/// <summary>Shows the player from outside, in a corner of the window.</summary>
public class SpectatorModeSwitch : OptionSwitch
{
    protected override bool Setting
    {
        get => SpectatorInterfaceController.Instance.IsSpectating;
        set => SpectatorInterfaceController.Instance.SetSpectating(value);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        SpectatorInterfaceController.Instance.OnSpectatingChanged += SpectatingChanged;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (SpectatorInterfaceController.Instance) SpectatorInterfaceController.Instance.OnSpectatingChanged -= SpectatingChanged;
    }

    private void SpectatingChanged(bool isOn) => Show();
}
