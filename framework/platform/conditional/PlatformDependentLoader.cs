/*
 * On creation, checks the current platform and hardware against two flag masks and, when both
 * agree, loads each listed template from the asset store and puts a copy under this object's own
 * parent. The decision is made once, in OnCreated, and isn't revisited. A path that can't be
 * resolved or loaded is logged and skipped, so the ones after it still load.
 */
namespace QuillfenVR;

/// <summary>Adds copies of templates beside itself on some platforms and hardware.</summary>
public class PlatformDependentLoader : Component
{
    private const string AssetStore = "/Resources/";

    [Authored] private Platform platforms;
    /// <summary>
    /// Minus one sets all bits, so hardware excludes nothing until it is narrowed; platforms starts
    /// at 0 and admits nothing.
    /// </summary>
    [Authored] private Hardware hardware = (Hardware)(-1);

    /// <summary>Paths in the project; what follows "/Resources/" is the template's name.</summary>
    [Authored] private string[] templatePaths = [];
    [Authored] private bool flagDontDestroy;

    /// <summary>
    /// Matched by name in IsMeant: a platform type without a namesake here, such as Apple, fails
    /// TryParse and loads nothing.
    /// </summary>
    [Flags]
    public enum Platform { SteamVR = 1, Oculus = 2, PSVR = 4, Daydream = 8, PSVR2 = 16, Pico = 32, Moohan = 64, ViveWave = 128 }

    /// <summary>
    /// Unlike Platform, read with Enum.Parse, which throws on an unknown name, so a new
    /// HardwareType needs a namesake here.
    /// </summary>
    [Flags]
    public enum Hardware
    {
        SteamVRCompatible = 1, Rift = 2, PSVR = 4, DaydreamView = 8, WindowsMR = 16, Quest = 32, Vive = 64, PSVR2 = 128,
        Pico4 = 256, Moohan = 512, ViveXRElite = 1024, visionOS = 2048, PicoNeo3 = 4096,
    }

    /// <summary>The template's name in the asset store; null for a path that leads elsewhere.</summary>
    public static string GetResourcesPath(string templatePath)
    {
        // "Assets/Resources/UI/Menu.asset" gives "UI/Menu": the first "/Resources/" counts, and
        // everything from the first dot after it is dropped.
        int start = templatePath.IndexOf(AssetStore, StringComparison.Ordinal);
        if (start < 0) return null;

        string path = templatePath[(start + AssetStore.Length)..];
        int ending = path.IndexOf('.');
        return ending < 0 ? path : path[..ending];
    }

    protected override void OnCreated()
    {
        if (!IsMeant()) return;

        foreach (string path in templatePaths ?? []) Load(path);
    }

    // Flags and types share their names.
    private bool IsMeant() =>
        Enum.TryParse(FenPlatformManager.CurrentPlatform.ToString(), out Platform platform) && platforms.HasFlag(platform)
        && (FenPlatformManager.CurrentHardware is HardwareType.None or HardwareType.visionOS
            || hardware.HasFlag(Enum.Parse<Hardware>(FenPlatformManager.CurrentHardware.ToString())));

    private void Load(string templatePath)
    {
        string path = GetResourcesPath(templatePath);
        if (string.IsNullOrEmpty(path))
        {
            Log.Error($"Invalid Resources path encountered for template. Load skipped! Template Path: {templatePath}", this);
            return;
        }
        var template = Assets.Load<SceneObject>(path);
        if (template == null)
        {
            Log.Error($"Failed to load template from Resources! Template Path: {templatePath}; Resources Path: {path}", this);
            return;
        }
        var copy = template.Copy(Transform.Parent);
        copy.Name = template.Name;
        if (flagDontDestroy) World.Current.Scenes.Keep(copy);
    }
}
