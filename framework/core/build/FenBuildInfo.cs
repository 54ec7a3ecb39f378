using System.Reflection;
using System.Text;

namespace QuillfenVR;

/// <summary>What this build was made for, and from which sources. Without the asset it is a plain build for the desktop.</summary>
public class FenBuildInfo : Asset
{
    private const string AssetName = "FenBuildInfo";
    private const BindingFlags OwnFields = BindingFlags.Instance | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    [Authored] private PlatformType _CurrentPlatform;
    [Authored] private HardwareType _CurrentHardware;
    [Authored] private PlasticChangeset _ChangesetUsedForThisBuild;
    [Authored] private bool _UseAudioDebugTool;
    [Authored] private bool _UseBakedScenes;
    [Authored] private ProgressionManager.GameModes _GameMode;

    private static readonly FenBuildInfo Missing = new() { _CurrentPlatform = PlatformType.SteamVR, _CurrentHardware = HardwareType.SteamVRCompatible };

    public static FenBuildInfo Instance => Assets.Load<FenBuildInfo>(AssetName);
    private static FenBuildInfo Current => Instance == null ? Missing : Instance;

    public static PlatformType CurrentPlatform => Current._CurrentPlatform;
    public static HardwareType CurrentHardware => Current._CurrentHardware;
    public static PlasticChangeset ChangesetUsedForThisBuild => Current._ChangesetUsedForThisBuild;
    public static bool UseAudioDebugTool => Current._UseAudioDebugTool;

    /// <summary>Scene names carry the name of a room layout.</summary>
    public static bool UseBakedScenes => Current._UseBakedScenes;
    public static ProgressionManager.GameModes GameMode => Current._GameMode;

    public override string ToString()
    {
        var listing = new StringBuilder("Runtime Build Settings:");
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
