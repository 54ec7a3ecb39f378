/*
 * Lets a switch turn the onlookers' view on for a screen in the world, and has such a screen show
 * it. The switch passes its setting to the interface controller, asking for the picture outside
 * the window, and a teleport turns it off again. The screen follows the view manager's event, so
 * it reacts to whoever starts or ends the view.
 */
using QuillfenVR.Teleportation;

/// <summary>Shows the player on a screen near by, until they go elsewhere.</summary>
public class SpectatorLeverController : SpectatorModeSwitch
{
    protected override bool Setting
    {
        get => base.Setting;
        set
        {
            if (SpectatorInterfaceController.Instance.Alive is { } window) window.SetSpectating(value, inWindow: false);
            else Log.Error("The spectator interface controller does not exist. Can't change spectator mode.", this);
        }
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        TeleportManager.Instance.OnTeleport += PlayerLeft;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        TeleportManager.Instance?.OnTeleport -= PlayerLeft;
    }

    private void PlayerLeft(TeleportZone to, TeleportZone from)
    {
        // A view that already ran in the window stays there when the switch asks for it, so it
        // outlasts the teleport.
        if (!SpectatorInterfaceController.Instance.IsInWindow) Setting = false;
    }
}

/// <summary>Shows what the onlookers see, and nothing while there are none.</summary>
public class SpectatorCameraScreen : Component
{
    [Authored] private Picture picture;

    private static SpectatorViewManager Views => SpectatorViewManager.Instance;

    protected override void OnEnabled()
    {
        picture.Texture = Views.ViewTexture;
        // The event reports only later changes, so the present state is read here.
        picture.Enabled = Views.ViewActive;
        Views.ViewActiveChanged += Views_ViewActiveChanged;
    }

    protected override void OnDisabled()
    {
        if (Views) Views.ViewActiveChanged -= Views_ViewActiveChanged;
    }

    private void Views_ViewActiveChanged(bool isActive) => picture.Enabled = isActive;
}
