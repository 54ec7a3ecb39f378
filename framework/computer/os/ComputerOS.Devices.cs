/*
 * Keeps the installed devices in order and routes a plugged-in piece to the first one that accepts
 * its type. InstallDevice also fills four quick-access slots, and the keyboard and mouse that get
 * theirs are subscribed to the handlers that pass input to programs; UninstallDevice undoes both.
 * Further devices of a kind stay in the list, where GetDevice and the matching of hardware go by
 * order. Devices must be installed before hardware is connected, as a piece that finds no device
 * is dropped and not remembered.
 */
namespace QuillfenVR.Computer;

/// <summary>The devices, and the hardware that is handed to them.</summary>
public partial class ComputerOS
{
    private readonly List<ComputerDevice> devices = [];
    private ComputerKeyboardDevice keyboardDevice;
    private ComputerMouseDevice mouseDevice;
    private ComputerGraphicsDevice graphicsDevice;
    private ComputerSoundDevice soundDevice;

    // The first installed device of each kind, or none.
    public ComputerKeyboardDevice KeyboardDevice => keyboardDevice;
    public ComputerMouseDevice MouseDevice => mouseDevice;
    public ComputerGraphicsDevice GraphicsDevice => graphicsDevice;
    public ComputerSoundDevice SoundDevice => soundDevice;

    /// <summary>The first device of this kind, or none.</summary>
    public T GetDevice<T>() where T : class
    {
        foreach (var device in devices)
            if (device is T found) return found;
        return null;
    }

    public bool HasDevice<T>() where T : class => GetDevice<T>() is not null;

    public void InstallDevice(ComputerDevice device)
    {
        devices.Add(device);
        // Fails for a wrong kind as well as for a slot already taken, so a second keyboard falls
        // through the whole chain and gets no handlers.
        if (TrySetSpecialDevice(device, ref keyboardDevice))
        {
            keyboardDevice.OnKeyDown += KeyDown;
            keyboardDevice.OnKeyUp += KeyUp;
        }
        else if (TrySetSpecialDevice(device, ref mouseDevice))
        {
            mouseDevice.OnPositionChanged += MouseMoved;
            mouseDevice.OnButtonDown += MouseButtonDown;
            mouseDevice.OnButtonUp += MouseButtonUp;
        }
        else if (!TrySetSpecialDevice(device, ref graphicsDevice)) TrySetSpecialDevice(device, ref soundDevice);
    }

    public void UninstallDevice(ComputerDevice device)
    {
        devices.Remove(device);
        if (TryUnsetSpecialDevice(device, ref keyboardDevice))
        {
            // The slot is null by now, so the handlers are taken off through the argument.
            var keyboard = (ComputerKeyboardDevice)device;
            keyboard.OnKeyDown -= KeyDown;
            keyboard.OnKeyUp -= KeyUp;
        }
        else if (TryUnsetSpecialDevice(device, ref mouseDevice))
        {
            var mouse = (ComputerMouseDevice)device;
            mouse.OnPositionChanged -= MouseMoved;
            mouse.OnButtonDown -= MouseButtonDown;
            mouse.OnButtonUp -= MouseButtonUp;
        }
        else if (!TryUnsetSpecialDevice(device, ref graphicsDevice)) TryUnsetSpecialDevice(device, ref soundDevice);
    }

    public static bool TrySetSpecialDevice<T>(ComputerDevice device, ref T slot) where T : ComputerDevice
    {
        if (slot != null || device is not T special) return false;

        slot = special;
        return true;
    }

    public static bool TryUnsetSpecialDevice<T>(ComputerDevice device, ref T slot) where T : ComputerDevice
    {
        // Compares references, so a device that did not get the slot leaves it alone.
        if (slot is null || !ReferenceEquals(slot, device)) return false;

        slot = null;
        return true;
    }

    /// <summary>Offers a piece to the first device that takes its kind.</summary>
    public void ConnectHardware(ComputerHardwareComponent hardware, int portIndex)
    {
        // No match ends quietly, but a port out of range is logged: a device with one connection
        // takes port 0 only.
        if (FindDeviceFor(hardware) is not { } device) return;

        if (portIndex >= 0 && portIndex < device.MaxHardwareConnections) device.ConnectHardware(hardware, portIndex);
        else Log.Error("Hardware connection port index out of bounds.", device);
    }

    public void DisconnectHardware(ComputerHardwareComponent hardware) => FindDeviceFor(hardware)?.DisconnectHardware(hardware);

    private ComputerDevice FindDeviceFor(ComputerHardwareComponent hardware)
    {
        // Install order decides, and the first match is final: a later device of the same kind is
        // not tried if that one is full. Null hardware matches nothing.
        foreach (var device in devices)
            foreach (var type in device.GetRelevantHardwareTypes())
                if (type.IsInstanceOfType(hardware)) return device;
        return null;
    }
}
