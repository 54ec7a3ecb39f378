namespace QuillfenVR.Audio;

/// <summary>The sounds of one pairing of things that meet. Its kind tells which of the items and surfaces count.</summary>
public class ImpactAudioData
{
    public enum ImpactAudioTypes { Impact, SlowImpact, Slide }

    public enum ImpactVsTypes
    {
        WorldItemVsWorldItem,
        WorldItemVsSurfaceType,
        WorldItemVsAnything,
        SurfaceTypeVsSurfaceType,
        SurfaceTypeVsAnything,
        AnythingVsAnything,
    }

    public SoundClip[] impactAudioClips = [null];
    public SoundClip[] slowImpactAudioClips = [];
    public SoundClip slideAudioClip;
    public ImpactVsTypes impactVsType;
    public WorldItemData worldItemData1, worldItemData2;
    public SurfaceTypeData surfaceTypeData1, surfaceTypeData2;

    private int lastRetrievedImpactAudioClipIndex = -1, lastRetrievedSlowImpactAudioClipIndex = -1;

    /// <summary>A clip of this kind, with three or more never the same twice in a row. Hard ones stand in for slow ones that are missing.</summary>
    public SoundClip GetAudioClipByType(ImpactAudioTypes type) => type switch
    {
        ImpactAudioTypes.Slide => slideAudioClip,
        ImpactAudioTypes.SlowImpact when HasFirst(slowImpactAudioClips) =>
            AudioClipsArray.Draw(slowImpactAudioClips, ref lastRetrievedSlowImpactAudioClipIndex),
        _ => AudioClipsArray.Draw(impactAudioClips, ref lastRetrievedImpactAudioClipIndex),
    };

    public bool DoesAudioClipImpactTypeExist(ImpactAudioTypes type) => type switch
    {
        ImpactAudioTypes.Slide => slideAudioClip != null,
        ImpactAudioTypes.SlowImpact when HasFirst(slowImpactAudioClips) => true,
        _ => HasFirst(impactAudioClips),
    };

    /// <summary>What tells this pairing from all others. Two of the same sort may stand in either order.</summary>
    public (ImpactVsTypes, int, int) GetKey() => impactVsType switch
    {
        ImpactVsTypes.WorldItemVsWorldItem => Key(impactVsType, worldItemData1, worldItemData2),
        ImpactVsTypes.WorldItemVsSurfaceType => Key(impactVsType, worldItemData1, surfaceTypeData1),
        ImpactVsTypes.WorldItemVsAnything => Key(impactVsType, worldItemData1),
        ImpactVsTypes.SurfaceTypeVsSurfaceType => Key(impactVsType, surfaceTypeData1, surfaceTypeData2),
        ImpactVsTypes.SurfaceTypeVsAnything => Key(impactVsType, surfaceTypeData1),
        _ => Key(ImpactVsTypes.AnythingVsAnything),
    };

    internal static (ImpactVsTypes, int, int) Key(ImpactVsTypes type, Asset first = null, Asset second = null)
    {
        int a = first == null ? 0 : first.Id, b = second == null ? 0 : second.Id;
        bool isSymmetric = type is ImpactVsTypes.WorldItemVsWorldItem or ImpactVsTypes.SurfaceTypeVsSurfaceType;
        return isSymmetric && a > b ? (type, b, a) : (type, a, b);
    }

    private static bool HasFirst(SoundClip[] clips) => clips.Length > 0 && clips[0] != null;
}
