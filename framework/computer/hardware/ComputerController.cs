using System.Collections;

namespace QuillfenVR.Computer;

/// <summary>The main unit: starts the operating system when it is switched on, and hands it what is plugged in.</summary>
public class ComputerController : ComputerHardwareComponent
{
    [Authored] private UniqueObjectData osData;
    [Authored] private ComputerHardwareArray[] hardwareArrays = [];

    private ComputerOS os;
    private Routine bootCoroutine;
    private bool wasAsleep;

    public bool IsStarting => bootCoroutine is { IsRunning: true } || (os != null && os.IsStarting);

    private bool IsRunning => os != null && os.IsActive;

    /// <summary>Nobody has switched it off: its place sleeps, and the system with it.</summary>
    private bool IsAsleep => Enabled && os.IsAsleep;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        // Whoever comes back finds it as it was: nothing is loaded then.
        if (!wasAsleep) AnalyticsManager.CustomEvent(AnalyticsEvents.RESORT_LOADED, AnalyticsEvents.RESORT_LOADED);
        bootCoroutine = Start(Boot());
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        Stop(bootCoroutine);
        wasAsleep = os != null && IsAsleep;
        foreach (var array in hardwareArrays)
        {
            if (array == null) continue;

            array.OnHardwareConnected -= Connected;
            array.OnHardwareDisconnected -= Disconnected;
            if (os != null && !IsAsleep) ForEachPiece(array, (piece, _) => os.DisconnectHardware(piece));
        }
        if (os != null && !os.IsGlobal && !IsAsleep) os.Shutdown();
    }

    private IEnumerator Boot()
    {
        yield return null;
        // Not when created: the system may wake later than its main unit.
        if (os == null) os = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<ComputerOS>(osData);
        if (os == null) yield break;

        os.SceneObject.SetActive(true);
        yield return null;
        foreach (var array in hardwareArrays)
        {
            if (array == null) continue;

            ForEachPiece(array, os.ConnectHardware);
            array.OnHardwareConnected += Connected;
            array.OnHardwareDisconnected += Disconnected;
        }
    }

    private static void ForEachPiece(ComputerHardwareArray array, Action<ComputerHardwareComponent, int> act)
    {
        for (int port = 0; port < array.Size; port++)
            if (array.GetConnectedHardware(port) is { } piece) act(piece, port);
    }

    private void Connected(ComputerHardwareComponent hardware, int port)
    {
        if (IsRunning) os.ConnectHardware(hardware, port);
    }

    private void Disconnected(ComputerHardwareComponent hardware, int port)
    {
        if (IsRunning) os.DisconnectHardware(hardware);
    }
}
