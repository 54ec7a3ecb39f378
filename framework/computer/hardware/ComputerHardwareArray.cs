/*
 * Keeps a table of hardware by port number and reports when a piece there comes into use or goes
 * out of it. OnCreated sizes the table from the first authored list that has entries, or else from
 * the sockets; after that TrackHardware and UntrackHardware change it as plugs come and go. Being
 * tracked and being switched on are separate: a piece that is off keeps its port, and its own
 * OnEnabledStateChanged is passed on as a connect or disconnect. ComputerController reads the
 * table at boot and then follows the two events.
 */
namespace QuillfenVR.Computer;

/// <summary>A row of ports, each with a piece that belongs there, or a socket to plug one into.</summary>
public class ComputerHardwareArray : Component
{
    public delegate void HardwareHandler(ComputerHardwareComponent hardware, int portIndex);

    // Pieces that belong here, one for each port: given, by their identities, or spawned. The first list that has any counts.
    [Authored] private ComputerHardwareComponent[] initialHardware = [];
    [Authored] private UniqueObjectData[] initialHardwareDatas = [];
    [Authored] private BaseTemplateSpawner[] initialHardwareSpawners = [];

    /// <summary>One socket for each port.</summary>
    [Authored] private AttachPoint[] hardwareAttachPoints = [];

    private ComputerHardwareComponent[] trackedHardware = [];

    /// <summary>A piece is at its port and switched on.</summary>
    public event HardwareHandler OnHardwareConnected;
    public event HardwareHandler OnHardwareDisconnected;

    /// <summary>
    /// Set in OnCreated, and it need not match the number of sockets: with two initial pieces and
    /// three sockets it is 2, and what is plugged into the third socket is ignored.
    /// </summary>
    public int Size => trackedHardware.Length;

    /// <summary>The piece at a port if it is switched on, or none.</summary>
    public ComputerHardwareComponent GetConnectedHardware(int portIndex) => trackedHardware[portIndex].Alive is { } piece && piece.IsActive ? piece : null;

    /// <summary>What is plugged into a socket, or none.</summary>
    public static ComputerHardwareComponent GetAttachedHardware(AttachPoint socket) =>
        socket.HasChildren && socket.FirstAttachedPoint.TryGet<AttachPointComputerHardwarePointer>(out var plug) ? plug.Hardware : null;

    public void TrackHardware(ComputerHardwareComponent hardware, int portIndex)
    {
        if (hardware == null || !MathUtils.IsIndexInRange(trackedHardware, portIndex)) return;

        trackedHardware[portIndex] = hardware;
        hardware.OnEnabledStateChanged += HardwareSwitched;
        if (hardware.IsActive) OnHardwareConnected?.Invoke(hardware, portIndex);
    }

    public void UntrackHardware(ComputerHardwareComponent hardware)
    {
        int port = hardware is null ? -1 : Array.IndexOf(trackedHardware, hardware);
        if (port < 0) return;

        hardware.OnEnabledStateChanged -= HardwareSwitched;
        // Cleared before the event, so a listener that reads this port finds it empty. A piece
        // that is off raises nothing here, since its disconnect was told when it went off.
        trackedHardware[port] = null;
        if (hardware.IsActive) OnHardwareDisconnected?.Invoke(hardware, port);
    }

    protected override void OnCreated()
    {
        if (initialHardware.Length > 0) Fill(initialHardware, static piece => piece);
        else if (initialHardwareDatas.Length > 0)
            Fill(initialHardwareDatas, UniqueObjectManager.Instance.GetComponentByUniqueObjectData<ComputerHardwareComponent>);
        else if (initialHardwareSpawners.Length > 0)
            Fill(initialHardwareSpawners, static s => s.LastSpawnedObject == null ? null : s.LastSpawnedObject.Get<ComputerHardwareComponent>());
        else trackedHardware = new ComputerHardwareComponent[hardwareAttachPoints.Length];
    }

    protected override void OnEnabled()
    {
        for (int i = 0; i < hardwareAttachPoints.Length; i++)
        {
            var socket = hardwareAttachPoints[i];
            if (socket == null) continue;

            TrackHardware(GetAttachedHardware(socket), i);
            socket.OnChildAttached += Plugged;
            socket.OnChildDetached += Unplugged;
        }
    }

    protected override void OnDisabled()
    {
        foreach (var socket in hardwareAttachPoints)
        {
            if (socket == null) continue;

            UntrackHardware(GetAttachedHardware(socket));
            socket.OnChildAttached -= Plugged;
            socket.OnChildDetached -= Unplugged;
        }
    }

    protected override void OnDestroyed()
    {
        // Pieces tracked without a socket are not let go in OnDisabled, so they still hold this
        // handler.
        foreach (var piece in trackedHardware)
            if (piece is not null) piece.OnEnabledStateChanged -= HardwareSwitched;
    }

    private void Fill<T>(T[] from, Func<T, ComputerHardwareComponent> find) where T : EngineObject
    {
        // The table must have its length first, because TrackHardware turns down ports outside it.
        // A missing entry leaves its port empty and moves no other.
        trackedHardware = new ComputerHardwareComponent[from.Length];
        for (int i = 0; i < from.Length; i++)
            if (from[i] != null) TrackHardware(find(from[i]), i);
    }

    private void Plugged(AttachPoint socket, Attachment attachment) => TrackHardware(GetAttachedHardware(socket), Array.IndexOf(hardwareAttachPoints, socket));

    private void Unplugged(AttachPoint socket, Attachment attachment)
    {
        int port = Array.IndexOf(hardwareAttachPoints, socket);
        // Asks the table and not the socket, which may have let go of the plug already.
        if (port < trackedHardware.Length) UntrackHardware(trackedHardware[port]);
    }

    private void HardwareSwitched(ComputerHardwareComponent hardware, bool isOn)
    {
        // The piece stays in the table either way. One at port 2 that goes off raises
        // OnHardwareDisconnected with 2, and OnHardwareConnected with 2 when it comes back.
        int port = Array.IndexOf(trackedHardware, hardware);
        if (port >= 0) (isOn ? OnHardwareConnected : OnHardwareDisconnected)?.Invoke(hardware, port);
    }
}
