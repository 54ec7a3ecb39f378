namespace QuillfenVR.Computer;

/// <summary>What the operating system knows a kind of hardware by: it takes what is plugged in at its ports, and serves the programs.</summary>
public abstract class ComputerDevice : Component
{
    /// <summary>Number of ports.</summary>
    [Authored] protected int maxHardwareConnections = 1;

    public int MaxHardwareConnections => maxHardwareConnections;

    public abstract void ConnectHardware(ComputerHardwareComponent hardware, int portIndex);
    public abstract void DisconnectHardware(ComputerHardwareComponent hardware);
    public virtual Type[] GetRelevantHardwareTypes() => [];
}
