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

/// <summary>What the game runs on.</summary>
public static class FenPlatformManager
{
    private static PerformanceLevel? overridePerformanceLevel;

    public static PlatformType CurrentPlatform => PlatformType.SteamVR;
    public static HardwareType CurrentHardware => HardwareType.SteamVRCompatible;
    public static PlatformType GetCurrentPlatform() => CurrentPlatform;
    public static HardwareType GetCurrentHardware() => CurrentHardware;
    public static bool IsUsingQuestLink() => false;
    public static bool IsAndroidMobile() => CurrentHardware is HardwareType.DaydreamView or HardwareType.Quest or HardwareType.Pico4 or HardwareType.Moohan or HardwareType.ViveXRElite;

    /// <summary>The player can walk about. Headsets that need base stations for it count as if they had none.</summary>
    public static bool IsRoomScale => CurrentPlatform == PlatformType.Daydream || CurrentHardware is HardwareType.PSVR or HardwareType.WindowsMR
        or HardwareType.Quest or HardwareType.Vive or HardwareType.PSVR2 or HardwareType.Pico4 or HardwareType.Moohan or HardwareType.ViveXRElite
        or HardwareType.visionOS or HardwareType.PicoNeo3;

    public static PerformanceLevel GetPerformanceLevel() => overridePerformanceLevel ?? (IsAndroidMobile() ? PerformanceLevel.VeryLowMobile : PerformanceLevel.Standard);
    public static bool IsPerformanceLevelBelowStandard => GetPerformanceLevel() < PerformanceLevel.Standard;

    public static void SetOverridePerformanceLevel(bool enable, PerformanceLevel level) => overridePerformanceLevel = enable ? level : null;
}
