using static QuillfenVR.Audio.ImpactAudioData;

namespace QuillfenVR.Audio;

/// <summary>Which sounds belong to which pairs of things: items, surfaces, or anything.</summary>
public class ImpactAudioMatrix : Asset
{
    [Authored] private List<SurfaceTypeData> surfaceTypeAudioPriority = [];
    [Authored] private List<ImpactAudioData> impactAudioDataCollection = [];

    private readonly Dictionary<(ImpactVsTypes, int, int), ImpactAudioData> impactAudioDictionary = [];

    /// <summary>The surfaces that are heard above others, the strongest first.</summary>
    public List<SurfaceTypeData> SurfaceTypeAudioPriority => surfaceTypeAudioPriority;
    public List<ImpactAudioData> ImpactAudioDataCollection => impactAudioDataCollection;

    protected override void OnLoaded() => Init();

    /// <summary>Makes all pairings of the collection findable.</summary>
    public void Init()
    {
        impactAudioDictionary.Clear();
        foreach (var data in impactAudioDataCollection)
            if (!impactAudioDictionary.TryAdd(data.GetKey(), data)) Log.Error($"{Name} has the pairing {data.GetKey()} more than once: the first counts", this);
    }

    /// <summary>The closest pairing for an item that hit something, if it has sounds of this type.
    /// The other thing may be an item, a surface or neither.</summary>
    public ImpactAudioData GetAppropriateImpactAudioData(
        ImpactAudioTypes type, WorldItemData worldItemData, SurfaceTypeData worldItemSurfaceType, WorldItemData otherWorldItemData, SurfaceTypeData otherSurfaceType)
    {
        if (worldItemData == null) return null;

        return Fitting(Find(ImpactVsTypes.WorldItemVsWorldItem, worldItemData, otherWorldItemData))
            ?? Fitting(
                Stronger(
                    Find(ImpactVsTypes.WorldItemVsSurfaceType, worldItemData, otherSurfaceType),
                    Find(ImpactVsTypes.WorldItemVsSurfaceType, otherWorldItemData, worldItemSurfaceType)))
            ?? Fitting(Stronger(Find(ImpactVsTypes.WorldItemVsAnything, worldItemData), Find(ImpactVsTypes.WorldItemVsAnything, otherWorldItemData)))
            ?? Fitting(Find(ImpactVsTypes.SurfaceTypeVsSurfaceType, worldItemSurfaceType, otherSurfaceType))
            ?? Fitting(Stronger(Find(ImpactVsTypes.SurfaceTypeVsAnything, worldItemSurfaceType), Find(ImpactVsTypes.SurfaceTypeVsAnything, otherSurfaceType)))
            ?? impactAudioDictionary.GetValueOrDefault(Key(ImpactVsTypes.AnythingVsAnything));

        ImpactAudioData Fitting(ImpactAudioData data) => data is not null && data.DoesAudioClipImpactTypeExist(type) ? data : null;

        // Of two, that of the side whose surface is heard above the other; of equals the first.
        ImpactAudioData Stronger(ImpactAudioData own, ImpactAudioData others) =>
            own is null || (others is not null && GetSurfaceTypePriority(worldItemSurfaceType) < GetSurfaceTypePriority(otherSurfaceType)) ? others : own;
    }

    /// <summary>0 for a surface that isn't listed, more the higher it stands.</summary>
    public int GetSurfaceTypePriority(SurfaceTypeData surface)
    {
        int place = surface == null ? -1 : surfaceTypeAudioPriority.IndexOf(surface);
        return place < 0 ? 0 : surfaceTypeAudioPriority.Count - place;
    }

    private ImpactAudioData Find(ImpactVsTypes type, Asset only) => only == null ? null : impactAudioDictionary.GetValueOrDefault(Key(type, only));

    private ImpactAudioData Find(ImpactVsTypes type, Asset first, Asset second) =>
        first == null || second == null ? null : impactAudioDictionary.GetValueOrDefault(Key(type, first, second));
}
