namespace QuillfenVR;

/// <summary>Stored in data assets by number.</summary>
public enum PlatformType { None, SteamVR, Oculus, PSVR, Daydream, PC, PSVR2, Pico, Moohan, ViveWave, Apple }

/// <summary>Stored in data assets by number.</summary>
public enum HardwareType
{
    None, SteamVRCompatible, Rift, PSVR, DaydreamView, WindowsMR, Quest, Vive, PSVR2, Pico4, Moohan, ViveXRElite, visionOS, PicoNeo3,
}

/// <summary>Lower is weaker.</summary>
public enum PerformanceLevel { Standard = 0, BelowAverage = -1, VeryLowMobile = -2 }

/// <summary>What the runtime of a headset tells of it. On a desktop, where mouse and keys play the headset, that is nothing.</summary>
public record HeadsetRuntime
{
    public string TrackingSystem { get; init; } = "";
    public string ModelNumber { get; init; } = "";

    /// <summary>Sensors or base stations around the player.</summary>
    public int TrackingSensors { get; init; }
    public int ControllerType { get; init; }
    public int HeadsetType { get; init; }
    public bool IsMobile { get; init; }
}
