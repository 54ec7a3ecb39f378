using QuillfenVR;

/// <summary>Levers and a button for the water cannon.</summary>
public class ShipWaterGunPanel : Component
{
    [Authored] private ShipWaterGunController gun;
    [Authored] private GrabbableHinge yawLever, pitchLever;

    /// <summary>Degrees of the cannon from one end of a lever to the other.</summary>
    [Authored] private FloatRange yaw = new(-45f, 45f), pitch = new(0f, 45f);
    [Authored] private PushableButton shootButton;
    [Authored] private ShipTerminalController terminal;

    protected override void OnEnabled() => shootButton.OnButtonPushed += ShootButton_OnButtonPushed;
    protected override void OnDisabled() => shootButton.OnButtonPushed -= ShootButton_OnButtonPushed;

    // The cannon doesn't listen while it shoots.
    protected override void OnFrame()
    {
        if (gun.HasWater) gun.Aim(yaw.Lerp(yawLever.NormalizedAxisValue), pitch.Lerp(pitchLever.NormalizedAxisValue), immediate: false);
    }

    private void ShootButton_OnButtonPushed(PushableButton button)
    {
        if (gun.HasWater) gun.Shoot();
        else terminal.ShowError("NO POWER");
    }
}
