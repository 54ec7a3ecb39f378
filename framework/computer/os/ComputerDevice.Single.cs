namespace QuillfenVR.Computer;

/// <summary>A device that serves one piece of hardware at a time. A second one is ignored.</summary>
public abstract class ComputerDevice<T> : ComputerDevice where T : ComputerHardwareComponent
{
    /// <summary>The connected piece, or none.</summary>
    public T Hardware { get; private set; }

    public sealed override Type[] GetRelevantHardwareTypes() => [typeof(T)];

    public sealed override void ConnectHardware(ComputerHardwareComponent hardware, int portIndex)
    {
        if (Hardware != null || hardware is not T piece) return;

        Hardware = piece;
        OnConnected(piece);
    }

    public sealed override void DisconnectHardware(ComputerHardwareComponent hardware)
    {
        if (hardware == null || !ReferenceEquals(hardware, Hardware)) return;

        OnDisconnecting(Hardware);
        Hardware = null;
    }

    /// <summary>Subscribe to the piece here.</summary>
    protected abstract void OnConnected(T hardware);

    /// <summary>Leave it here.</summary>
    protected abstract void OnDisconnecting(T hardware);
}
