/*
 * Works out the platform and the hardware when they are first asked for and keeps them in a
 * per-world Findings object. The platform comes from the build's info, or from a file beside the
 * program when the build says PC, and the command line can turn SteamVR into Oculus. The hardware
 * follows from the platform and, for some platforms, from what Runtime reports, so a back end must
 * set Runtime before the first query. The questions about abilities and performance are answered
 * from these two, with Runtime's help for a few.
 */
using System.Globalization;

namespace QuillfenVR;

/// <summary>Knows on which platform and headset the game runs. Found out once, when somebody first asks.</summary>
public static class FenPlatformManager
{
    /// <summary>
    /// Used by IsRoomScale for the Rift: three sensors count as room scale, two don't.
    /// </summary>
    public const int MIN_OCULUS_CAMERAS_FOR_ROOMSCALE = 3;
    private const int Neo3Controllers = 5, Pico4Controllers = 6, FirstQuestOverLink = 4101;

    private const string BootConfig = "boot.config";
    /// <summary>
    /// The loader type is listed only to spare it the warning about unknown settings in
    /// ReadBootConfig; its value isn't read.
    /// </summary>
    private const string PCBootConfigSettingPrefix = "fen", PCBootConfigXRPlatformSetting = "fen-xr-platform", PCBootConfigXRLoaderTypeSetting = "fen-xr-loader-type";

    /// <summary>
    /// Compared whole. The entries with "Vive" or "VIVE_Pro" would also pass the Contains tests in
    /// GetSteamVRHardware, so the list alone decides only for "Index".
    /// </summary>
    private static readonly string[] STEAMVR_VIVE_MODEL_NUMS =
        ["Vive DVT", "Vive. MV", "Vive MV.", "Vive MV HTC LHR-00000000", "Vive MV", "Index", "VIVE_Pro MV", "VIVE_Pro PVT"];

    private static readonly PerWorld<Findings> Found = new(static () => new());

    private sealed class Findings
    {
        public HeadsetRuntime Runtime = new();
        /// <summary>
        /// None stands for "not found out yet" in Platform and Hardware, and makes the getters look
        /// again.
        /// </summary>
        public PlatformType Platform, OverriddenPlatform;
        public HardwareType Hardware;
        public PerformanceLevel? ForcedLevel;
        public (PlatformType Platform, bool IsViveport)? BootConfig;
    }

    /// <summary>To be set by a headset's back end before anybody asks.</summary>
    public static HeadsetRuntime Runtime { get => Found.Value.Runtime; set => Found.Value.Runtime = value; }

    public static PlatformType CurrentPlatform => GetCurrentPlatform();
    public static HardwareType CurrentHardware => GetCurrentHardware();

    /// <summary>The platform that gave way to another one, as the command line wanted it.</summary>
    public static PlatformType OverriddenPlatformType { get => Found.Value.OverriddenPlatform; set => Found.Value.OverriddenPlatform = value; }
    public static bool IsViveport => ReadBootConfig().IsViveport;

    // For what makes a build: the running game has found out long ago.
    public static void SetBuildInfoPlatform(PlatformType platform) => FenBuildInfo.CurrentPlatform = platform;
    public static void SetBuildInfoHardware(HardwareType hardware) => FenBuildInfo.CurrentHardware = hardware;

    /// <summary>What the file beside the program chooses, whether or not the build leaves it the choice.</summary>
    public static PlatformType GetXRLoaderPlatform() => ReadBootConfig().Platform;

    // ---- platform ----
    public static PlatformType GetCurrentPlatform()
    {
        var found = Found.Value;
        if (found.Platform != PlatformType.None) return found.Platform;

        // PC is only a marker: the file's choice replaces it with SteamVR or Oculus, so callers
        // never get PC back.
        found.Platform = FenBuildInfo.CurrentPlatform;
        if (found.Platform == PlatformType.None)
        {
            Log.Error("Platform setting was not found, defaulting to SteamVR.");
            found.Platform = PlatformType.SteamVR;
        }
        else if (found.Platform == PlatformType.PC) found.Platform = GetXRLoaderPlatform();

        // Comes after the fallback and the file, so SteamVR can give way however it was chosen.
        // Hardware is set along with the platform, so GetCurrentHardware returns Rift without
        // asking the runtime.
        if (found.Platform == PlatformType.SteamVR && IsOculusVrModeRequested(System.Environment.GetCommandLineArgs()))
        {
            Log.Info("Overridding platform to Oculus/Rift and will use Oculus+SteamVR core loader!");
            (found.OverriddenPlatform, found.Platform, found.Hardware) = (PlatformType.SteamVR, PlatformType.Oculus, HardwareType.Rift);
        }
        return found.Platform;
    }

    /// <summary>
    /// The two words must be neighbours, in any case: "game.exe -vrmode Oculus" matches at i = 2,
    /// while "-vrmode=oculus" is a single word and doesn't. Fewer than two words give false.
    /// </summary>
    internal static bool IsOculusVrModeRequested(string[] words)
    {
        for (int i = 1; i < words.Length; i++)
            if (words[i - 1].Equals("-vrmode", StringComparison.OrdinalIgnoreCase) && words[i].Equals("oculus", StringComparison.OrdinalIgnoreCase))
                return true;
        return false;
    }

    /// <summary>For builds that leave the choice of the runtime to a file beside the program. It is read once, also when that fails.</summary>
    private static (PlatformType Platform, bool IsViveport) ReadBootConfig()
    {
        if (Found.Value.BootConfig is { } known) return known;

        var choice = (Platform: PlatformType.SteamVR, IsViveport: false);
        // A missing file throws an IOException too, so it is logged and leaves SteamVR without
        // Viveport. If reading breaks off midway, the choice made so far stands.
        try
        {
            foreach (string line in File.ReadLines(Path.Combine(Folders.Program, BootConfig)))
            {
                // The line is lowered first, so names match in any case. Lines without "=" and
                // names without the prefix are passed over silently; anything after a second "="
                // is ignored.
                if (line.ToLowerInvariant().Split('=') is not [var name, var value, ..]
                    || !name.StartsWith(PCBootConfigSettingPrefix, StringComparison.Ordinal))
                {
                    continue;
                }

                if (name == PCBootConfigXRPlatformSetting)
                {
                    // "fen-xr-platform=1" chooses Oculus, and 2 chooses SteamVR with IsViveport
                    // set. Other numbers and unreadable values keep the choice so far; of several
                    // valid lines, the last wins.
                    choice = int.TryParse(value, NumberStyles.Integer, CultureInfo.InvariantCulture, out int number) ? number switch
                    {
                        0 => (PlatformType.SteamVR, false),
                        1 => (PlatformType.Oculus, false),
                        2 => (PlatformType.SteamVR, true),
                        _ => choice,
                    } : choice;
                }
                else if (name != PCBootConfigXRLoaderTypeSetting) Log.Warning($"Unknown Fen boot.cfg setting found! Setting ignored! Name: {name}");
            }
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            Log.Error($"Failed to load boot.cfg! Exception: {fault.Message}");
        }
        Found.Value.BootConfig = choice;
        return choice;
    }

    // ---- hardware ----
    public static HardwareType GetCurrentHardware()
    {
        // Must come before the look at Hardware, because finding the platform may set the hardware
        // as well.
        var platform = GetCurrentPlatform();
        var found = Found.Value;
        if (found.Hardware != HardwareType.None) return found.Hardware;

        // A result of None isn't remembered in effect: the next query asks the runtime and logs
        // again, so a Pico whose controller type becomes known later is still recognised.
        found.Hardware = GetRuntimeHardwareType(platform);
        Log.Info($"Runtime Hardware Type: {found.Hardware}");
        return found.Hardware;
    }

    /// <summary>
    /// Asks Runtime afresh and stores nothing; GetCurrentHardware does the remembering. The guarded
    /// Pico cases take the two known controller types, and the bare one after them reports the
    /// rest.
    /// </summary>
    public static HardwareType GetRuntimeHardwareType(PlatformType platform)
    {
        switch (platform)
        {
            case PlatformType.SteamVR: return GetSteamVRHardware();
            case PlatformType.Oculus: return Runtime.IsMobile ? HardwareType.Quest : HardwareType.Rift;
            case PlatformType.PSVR: return HardwareType.PSVR;
            case PlatformType.Daydream: return HardwareType.DaydreamView;
            case PlatformType.PSVR2: return HardwareType.PSVR2;
            case PlatformType.Pico when Runtime.ControllerType == Neo3Controllers: return HardwareType.PicoNeo3;
            case PlatformType.Pico when Runtime.ControllerType == Pico4Controllers: return HardwareType.Pico4;
            case PlatformType.Pico:
                Log.Error($"PICO controller device support not implemented for {Runtime.ControllerType}");
                return HardwareType.None;
            case PlatformType.Moohan: return HardwareType.Moohan;
            case PlatformType.ViveWave: return HardwareType.ViveXRElite;
            case PlatformType.Apple: return HardwareType.visionOS;
            default:
                Log.Error($"No hardware defined for platform {platform}.");
                return HardwareType.None;
        }
    }

    private static HardwareType GetSteamVRHardware()
    {
        string model = Runtime.ModelNumber;
        // The tracking system outranks the model, so "holographic" means WindowsMR whatever the
        // model number says. The model tests below are case-sensitive, and a model that fails them
        // counts as SteamVRCompatible.
        if (Runtime.TrackingSystem == "holographic") return HardwareType.WindowsMR;
        if (Runtime.TrackingSystem == "oculus") return HardwareType.Rift;

        bool isVive = STEAMVR_VIVE_MODEL_NUMS.Contains(model) || model.Contains("Vive", StringComparison.Ordinal)
            || model.Contains("VIVE_Pro", StringComparison.Ordinal) || model.Contains("Pimax", StringComparison.Ordinal);
        return isVive ? HardwareType.Vive : HardwareType.SteamVRCompatible;
    }

    public static bool IsAndroidMobile() =>
        CurrentHardware is HardwareType.DaydreamView or HardwareType.Quest or HardwareType.Pico4 or HardwareType.Moohan or HardwareType.ViveXRElite;

    /// <summary>A headset that stands alone is connected to a PC.</summary>
    public static bool IsUsingQuestLink() => CurrentPlatform switch
    {
        PlatformType.SteamVR => Runtime.ModelNumber.Contains("quest", StringComparison.OrdinalIgnoreCase),
        PlatformType.Oculus => Runtime.HeadsetType == FirstQuestOverLink,
        _ => false,
    };

    public static bool GetShouldVisualizeControllerTrackingLoss() => CurrentHardware == HardwareType.Vive || IsAndroidMobile();

    // ---- abilities ----

    /// <summary>The player can walk about.</summary>
    public static bool IsRoomScale => CurrentHardware switch
    {
        HardwareType.PSVR or HardwareType.WindowsMR or HardwareType.Quest or HardwareType.Vive or HardwareType.PSVR2 or HardwareType.Pico4
            or HardwareType.Moohan or HardwareType.ViveXRElite or HardwareType.visionOS or HardwareType.PicoNeo3 => true,
        HardwareType.Rift => Runtime.TrackingSensors >= MIN_OCULUS_CAMERAS_FOR_ROOMSCALE,
        _ => CurrentPlatform == PlatformType.Daydream,
    };

    /// <summary>
    /// Compares the enum's numbers, so PerformanceLevel has to stay ordered from weak to strong.
    /// </summary>
    public static bool IsPerformanceLevelBelowStandard => GetPerformanceLevel() < PerformanceLevel.Standard;

    /// <summary>
    /// A forced level wins before the headset is even looked up. Otherwise Quest gives
    /// VeryLowMobile, PSVR BelowAverage and Rift Standard.
    /// </summary>
    public static PerformanceLevel GetPerformanceLevel() => Found.Value.ForcedLevel
        ?? (IsAndroidMobile() ? PerformanceLevel.VeryLowMobile : CurrentPlatform == PlatformType.PSVR ? PerformanceLevel.BelowAverage : PerformanceLevel.Standard);

    /// <summary>
    /// With enable false, level is ignored and the headset decides again.
    /// </summary>
    public static void SetOverridePerformanceLevel(bool enable, PerformanceLevel level) => Found.Value.ForcedLevel = enable ? level : null;
}
