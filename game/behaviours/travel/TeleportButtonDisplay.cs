/*
 * Turns on the pictures that match what the player holds and turns off the others. It chooses once
 * when created and again whenever hand tracking starts or stops; others can ask for it through
 * UpdateDisplay.
 */
using QuillfenVR;

/// <summary>Shows how to go elsewhere, with a picture of what the player holds.</summary>
public class TeleportButtonDisplay : Component
{
    public enum ControllerType { Unknown, Vive, WindowsMR, Knuckles, Cosmos, Rift, RiftS, Quest, Quest2, Quest3, HandTracking, PSVR, PSVR2, Pico4, PicoNeo3 }

    public struct ControllerTeleportButtonDisplay
    {
        public ControllerType ControllerType;
        public SceneObject TeleportButtonDisplay;
    }

    /// <summary>The picture for unknown ones is that of mouse and keys.</summary>
    [Authored] private ControllerTeleportButtonDisplay[] _controllerTeleportButtonDisplays = [];

    private static bool IsAtDesktop => Input.Headset.Mover is not null;

    protected override void OnCreated()
    {
        Rig.OnHandTrackingUseChanged += Rig_OnHandTrackingUseChanged;
        UpdateDisplay();
    }

    protected override void OnDestroyed()
    {
        // Pairs with the subscription made at creation, so pictures follow even while this is
        // disabled.
        if (Rig) Rig.OnHandTrackingUseChanged -= Rig_OnHandTrackingUseChanged;
    }

    private void Rig_OnHandTrackingUseChanged(bool isUsed) => UpdateDisplay();

    public void UpdateDisplay()
    {
        // The order decides: hand tracking wins over the desktop, and the desktop over the
        // hardware. A Quest whose player uses bare hands gives HandTracking, not Quest.
        var held = Rig.IsUsingHandTracking ? ControllerType.HandTracking : IsAtDesktop ? ControllerType.Unknown : FenPlatformManager.CurrentHardware switch
        {
            HardwareType.Vive or HardwareType.SteamVRCompatible => ControllerType.Vive,
            HardwareType.Rift => ControllerType.Rift,
            HardwareType.Quest => ControllerType.Quest,
            HardwareType.WindowsMR => ControllerType.WindowsMR,
            HardwareType.PSVR => ControllerType.PSVR,
            HardwareType.PSVR2 => ControllerType.PSVR2,
            HardwareType.Pico4 => ControllerType.Pico4,
            HardwareType.PicoNeo3 => ControllerType.PicoNeo3,
            _ => ControllerType.Unknown,
        };
        // Goes through all entries, so that the picture shown before is turned off. Without an
        // entry for the type held, none stays on.
        foreach (var display in _controllerTeleportButtonDisplays)
            if (display.TeleportButtonDisplay != null) display.TeleportButtonDisplay.SetActive(display.ControllerType == held);
    }
}
