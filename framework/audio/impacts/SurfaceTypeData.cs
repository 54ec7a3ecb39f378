namespace QuillfenVR.Audio;

/// <summary>A material that things are made of: decides how they sound when they meet.</summary>
public class SurfaceTypeData : Asset
{
    [Authored] private string friendlyName = "";
    [Authored] private SoundMaterial sound = SoundMaterial.Wood;

    public string SurfaceTypeName => Name;
    public string FriendlyName => friendlyName.Length > 0 ? friendlyName : StringUtils.SplitIntoWordsByCase(Name);

    /// <summary>What it rings like, where no sound has been chosen for a pair.</summary>
    public SoundMaterial Sound => sound;
}

/// <summary>Gives scenery that is no item a surface type.</summary>
public class SurfaceTypeController : Component
{
    [Authored] private SurfaceTypeData surfaceTypeData;

    public SurfaceTypeData Data => surfaceTypeData;
    public string SurfaceTypeName => surfaceTypeData == null ? "" : surfaceTypeData.SurfaceTypeName;
}
