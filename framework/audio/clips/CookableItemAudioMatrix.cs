/*
 * Maps each kind of food to the element that holds its sounds. On loading, the authored array is
 * turned into a dictionary; after that, callers ask for an element by kind and draw a cooked,
 * burnt or sizzle clip from it. Kinds that no element lists share one fallback element.
 */
namespace QuillfenVR.Audio;

/// <summary>How some kinds of food sound while they cook, when they are done, and when they burn.</summary>
public class CookableAudioElement
{
    public SoundClip[] cookedClips = [], burntClips = [], sizzleClips = [];
    public WorldItemData[] worldItemDatas = [];

    // None where there are no clips.
    public SoundClip GetCookedSound() => Draw(cookedClips);
    public SoundClip GetBurntSound() => Draw(burntClips);
    public SoundClip GetSizzleSound() => Draw(sizzleClips);

    private static SoundClip Draw(SoundClip[] clips) => clips.Length == 0 ? null : MathUtils.Random(clips);
}

/// <summary>The cooking sounds of each kind of food.</summary>
public class CookableItemAudioMatrix : Asset
{
    [Authored] private CookableAudioElement fallbackCookableSounds = new();
    [Authored] private CookableAudioElement[] cookableAudioArray = [];

    private readonly Dictionary<WorldItemData, CookableAudioElement> cookableElementsIndex = [];

    public CookableAudioElement FallbackCookableSounds => fallbackCookableSounds;

    protected override void OnLoaded()
    {
        cookableElementsIndex.Clear();
        foreach (var element in cookableAudioArray)
        {
            if (element.worldItemDatas is null) Log.Warning("Missing world item data in CookableItemAudioMatrix", this);
            // A null list counts as empty. When two elements list the same kind, the earlier one
            // in the array keeps it, since TryAdd refuses the later.
            foreach (var kind in element.worldItemDatas ?? [])
                if (kind != null && !cookableElementsIndex.TryAdd(kind, element))
                    Log.Info($"Duplicate worlditemdata in more than one cookableItem sfx groups:{kind}");
        }
    }

    /// <summary>
    /// A null kind must not reach the dictionary, which throws on a null key.
    /// </summary>
    public CookableAudioElement GetCookableAudioElement(WorldItemData itemData) =>
        itemData != null ? cookableElementsIndex.GetValueOrDefault(itemData, fallbackCookableSounds) : fallbackCookableSounds;
}
