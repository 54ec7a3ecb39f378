/*
 * Describes a build by its platform, hardware, game mode, source changeset and switches, kept in
 * one asset. The static properties read through Current, which falls back to Missing when there is
 * no asset. Their setters hand the name of a backing field to TrySetRuntimeBuildSettingsProperty,
 * which writes to the loaded asset by reflection. On creation, BuildInfoLogger puts the asset's
 * ToString listing into the log.
 */
using System.Reflection;
using System.Text;

namespace QuillfenVR;

/// <summary>What this build was made for, and from which sources. Without the asset it is a plain build for the desktop.</summary>
public class FenBuildInfo : Asset
{
    private const string AssetName = "FenBuildInfo";
    /// <summary>
    /// Finds private instance fields declared in the class itself. ToString uses the same flags, so
    /// a new private field appears in the listing without further work, while the static Missing
    /// stays out.
    /// </summary>
    private const BindingFlags OwnFields = BindingFlags.Instance | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    [Authored] private PlatformType _CurrentPlatform;
    [Authored] private HardwareType _CurrentHardware;
    [Authored] private PlasticChangeset _ChangesetUsedForThisBuild;
    [Authored] private bool _UseAudioDebugTool;
    [Authored] private bool _UseBakedScenes;
    [Authored] private ProgressionManager.GameModes _GameMode;

    /// <summary>
    /// Fields not named here keep their defaults: without the asset the changeset is null and both
    /// switches are off.
    /// </summary>
    private static readonly FenBuildInfo Missing = new() { _CurrentPlatform = PlatformType.SteamVR, _CurrentHardware = HardwareType.SteamVRCompatible };

    public static FenBuildInfo Instance => Assets.Load<FenBuildInfo>(AssetName);
    private static FenBuildInfo Current => Instance == null ? Missing : Instance;

    // They are set by what makes a build, before it starts.
    public static PlatformType CurrentPlatform { get => Current._CurrentPlatform; set => TrySetRuntimeBuildSettingsProperty(nameof(_CurrentPlatform), value); }
    public static HardwareType CurrentHardware { get => Current._CurrentHardware; set => TrySetRuntimeBuildSettingsProperty(nameof(_CurrentHardware), value); }
    public static PlasticChangeset ChangesetUsedForThisBuild
    {
        get => Current._ChangesetUsedForThisBuild;
        set => TrySetRuntimeBuildSettingsProperty(nameof(_ChangesetUsedForThisBuild), value);
    }

    public static bool UseAudioDebugTool { get => Current._UseAudioDebugTool; set => TrySetRuntimeBuildSettingsProperty(nameof(_UseAudioDebugTool), value); }

    /// <summary>Scene names carry the name of a room layout.</summary>
    public static bool UseBakedScenes { get => Current._UseBakedScenes; set => TrySetRuntimeBuildSettingsProperty(nameof(_UseBakedScenes), value); }
    public static ProgressionManager.GameModes GameMode { get => Current._GameMode; set => TrySetRuntimeBuildSettingsProperty(nameof(_GameMode), value); }

    /// <summary>Sets a field of the loaded asset by its name, and tells whether that was possible.</summary>
    public static bool TrySetRuntimeBuildSettingsProperty<T>(string propertyName, T value)
    {
        // Takes the field's name, not the property's: _GameMode is found, GameMode is not. The
        // setters use nameof, so they follow when a field is renamed.
        if (typeof(FenBuildInfo).GetField(propertyName, OwnFields) is not { } field)
        {
            Log.Error($"Tried to set value of an unknown property name: {propertyName}\n If you're seeing this, there's a problem with the FenBuildInfo class or its editor.");
            return false;
        }
        // Writing needs the real asset, as Missing is only there to be read. The property setters
        // drop the returned false, so for them the log is the only sign of a failure.
        if (Instance == null)
        {
            Log.Error("Can't set variable -- FenBuildInfo instance is null!");
            return false;
        }
        field.SetValue(Instance, value);
        Log.Info($"FenBuildInfo: setting {propertyName} to {value}");
        return true;
    }

    public override string ToString()
    {
        var listing = new StringBuilder("Runtime Build Settings:");
        // Reflection promises no order of fields, so they are sorted by metadata token to keep the
        // listing steady.
        foreach (var field in GetType().GetFields(OwnFields).OrderBy(static f => f.MetadataToken)) listing.Append($"\n{field.Name} = {field.GetValue(this)}");
        return listing.ToString();
    }
}

/// <summary>A state of the sources.</summary>
public class PlasticChangeset
{
    private const string DEFAULT = "UpdateChangeset BTO not used for this build";

    public int number;
    public string label = DEFAULT;
    public string branchName = DEFAULT;
    public DateTime timeStamp;

    public override string ToString() => $"--Changeset Info--\nnumber: {number}\nlabel: {label}\nbranch: {branchName}\ntimestamp: {timeStamp}";
}

/// <summary>Writes the build's description to the log when the game starts.</summary>
public class BuildInfoLogger : Component
{
    protected override void OnCreated()
    {
        if (FenBuildInfo.Instance == null) Log.Error("Runtime Build Settings was not found!!", this);
        else Log.Info(FenBuildInfo.Instance.ToString(), this);
    }
}
