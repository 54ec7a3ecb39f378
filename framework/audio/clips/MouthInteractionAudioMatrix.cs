/*
 * Picks a clip for an item that is bitten, drunk or licked. On loading, each of the three lists of
 * groups becomes a dictionary from kind to group; each getter then hands its dictionary and its
 * default array to Find, which draws from a group or from the default. For a kind that isn't null,
 * OnLoaded must have run first, because the dictionaries are null until then.
 */
namespace QuillfenVR.Audio;

/// <summary>Kinds of items that sound alike in a mouth.</summary>
public class ConsumptionSFXGroup
{
    public AudioClipsArray audioClipsArray = new();
    public List<WorldItemData> worldItemDatas = [];

    public List<WorldItemData> WorldItemDatas => worldItemDatas;
    /// <summary>
    /// The array remembers the last clip, so the kinds of a group take turns together: with three
    /// or more clips, biting one kind and then another doesn't repeat a clip.
    /// </summary>
    public SoundClip GetRandomAudioClip() => audioClipsArray.GetRandomAudioClip();
}

/// <summary>How each kind of item sounds when it is bitten, drunk or licked.</summary>
public class MouthInteractionAudioMatrix : Asset
{
    [Authored] private AudioClipsArray defaultBiteSFX = new(), defaultDrinkingSFX = new(), defaultLickingSFX = new();
    [Authored] private List<ConsumptionSFXGroup> biteSFXGroups = [], drinkingSFXGroups = [], lickingSFXGroups = [];

    private Dictionary<WorldItemData, ConsumptionSFXGroup> biteSFXGroupsQuicklookup, drinkingSFXGroupsQuicklookup, lickingSFXGroupsQuickLookup;

    protected override void OnLoaded()
    {
        biteSFXGroupsQuicklookup = BuildLookup(biteSFXGroups, "bite");
        drinkingSFXGroupsQuicklookup = BuildLookup(drinkingSFXGroups, "drinking");
        lickingSFXGroupsQuickLookup = BuildLookup(lickingSFXGroups, "licking");
    }

    private Dictionary<WorldItemData, ConsumptionSFXGroup> BuildLookup(List<ConsumptionSFXGroup> groups, string activity)
    {
        var lookup = new Dictionary<WorldItemData, ConsumptionSFXGroup>();
        foreach (var group in groups)
        {
            foreach (var kind in group.worldItemDatas)
            {
                // Gaps in the list are skipped, and a kind listed twice stays with the first
                // group.
                if (kind == null) Log.Warning($"Missing world item data in {activity}SFXGroup", this);
                else if (!lookup.TryAdd(kind, group)) Log.Info($"Duplicate worlditemdata in more than one {activity} sfx groups:{kind}");
            }
        }
        return lookup;
    }

    // The kind may be none.
    public SoundClip GetBiteAudioClip(WorldItemData worldItemData) => Find(biteSFXGroupsQuicklookup, worldItemData, defaultBiteSFX);
    public SoundClip GetDrinkingAudioClip(WorldItemData worldItemData) => Find(drinkingSFXGroupsQuicklookup, worldItemData, defaultDrinkingSFX);
    public SoundClip GetLickingAudioClip(WorldItemData worldItemData) => Find(lickingSFXGroupsQuickLookup, worldItemData, defaultLickingSFX);

    /// <summary>
    /// A group without clips gives null, not the default sound: the default is used only when the
    /// kind is null or in no group.
    /// </summary>
    private static SoundClip Find(Dictionary<WorldItemData, ConsumptionSFXGroup> lookup, WorldItemData kind, AudioClipsArray usual) =>
        kind != null && lookup.TryGetValue(kind, out var group) ? group.GetRandomAudioClip() : usual.GetRandomAudioClip();
}
