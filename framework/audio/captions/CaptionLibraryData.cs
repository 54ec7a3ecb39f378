/*
 * Finds the timed captions for a sound clip in one language, and holds the list of languages and
 * their fonts. CaptionsOf has two ways to answer: until the full dictionary exists it searches
 * clip by clip and remembers each result, and afterwards it reads that dictionary alone. Building
 * the dictionary goes through Entries, which first turns the spoken lines into entries. On both
 * ways this library's captions come before those of the added library.
 */
namespace QuillfenVR.Audio;

/// <summary>All captions of one language. Its name ends in the language's code: <c>CaptionLibraryData-ja-JP</c>.</summary>
/// <remarks>A <see cref="SpokenLine"/> is read when it is first heard. Only who asks for all has all gathered, which takes long.</remarks>
[Content(Home = "Captions")]
public partial class CaptionLibraryData : Asset
{
    [Authored] private CaptionLibraryFontData fontData;
    [Authored] private CaptionLibraryComboData comboData;
    [Authored] private CaptionLibraryData addedCaptionLibraryData;
    [Authored] private int maxCharsPerLine = SpeechCaptionTimingData.MAX_CHARS_PER_LINE;
    [Authored] private int maxLinesPerCaption = SpeechCaptionTimingData.MAX_LINES_PER_CAPTION;
    /// <summary>
    /// Goes with the maximum and the reading rate into captions as they are made. Lists already
    /// remembered or gathered keep the values they were made with.
    /// </summary>
    [Authored] private float minCaptionDuration = SpeechCaptionTimingData.MIN_CAPTION_DURATION;
    [Authored] private float maxCaptionDuration = SpeechCaptionTimingData.MAX_CAPTION_DURATION;
    [Authored] private float charReadingRate = SpeechCaptionTimingData.CHAR_READING_RATE;
    [Authored] private List<CaptionLibraryEntry> entries = [];

    /// <summary>
    /// Entries grows the authored list in place, so without this flag each access would append the
    /// spoken lines again.
    /// </summary>
    private bool isGathered;
    /// <summary>
    /// Empty results are kept too, so a clip without captions is searched for once.
    /// </summary>
    private readonly Dictionary<SoundClip, List<SpeechCaptionTimingData>> heard = [];
    /// <summary>
    /// Null until built. From then on CaptionsOf no longer looks at heard or searches for single
    /// lines.
    /// </summary>
    private Dictionary<SoundClip, List<SpeechCaptionTimingData>> audioClipToCaptionTimingsDictionary;
    private Dictionary<SoundClip, CaptionLibraryComboEntry> audioClipToComboDictionary;

    public CaptionLibraryFontData FontData => fontData;
    public CaptionLibraryComboData ComboData => comboData;

    /// <summary>Has the captions that this library lacks.</summary>
    public CaptionLibraryData AddedCaptionLibraryData => addedCaptionLibraryData;
    public int MaxCharsPerLine => maxCharsPerLine;
    public int MaxLinesPerCaption => maxLinesPerCaption;
    public float MinCaptionDuration => minCaptionDuration;
    public float MaxCaptionDuration => maxCaptionDuration;
    public float CharReadingRate => charReadingRate;
    /// <summary>
    /// Takes what follows the first hyphen, so "CaptionLibraryData-ja-JP" gives "ja-JP". Without a
    /// hyphen IndexOf gives -1, and the whole name is returned.
    /// </summary>
    public string CultureCode => Name[(Name.IndexOf('-') + 1)..];

    public Dictionary<SoundClip, List<SpeechCaptionTimingData>> AudioClipToCaptionTimingsDictionary
    {
        get
        {
            if (audioClipToCaptionTimingsDictionary is null && Entries is not null) BuildAudioClipToCaptionTimingsDictionary(false);
            return audioClipToCaptionTimingsDictionary;
        }
    }

    public Dictionary<SoundClip, CaptionLibraryComboEntry> AudioClipToComboDictionary
    {
        get
        {
            if (audioClipToComboDictionary is not null) return audioClipToComboDictionary;

            // Without combo data the field stays null here, and the next line makes it an empty
            // dictionary, so callers get no null.
            if (comboData != null) comboData.BuildAudioClipToCaptionTimingsDictionary(out audioClipToComboDictionary);
            return audioClipToComboDictionary ??= [];
        }
    }

    private List<CaptionLibraryEntry> Entries
    {
        get
        {
            if (isGathered || entries is null) return entries;

            isGathered = true;
            // Spoken lines go behind the authored entries, which therefore win when both have the
            // same clip.
            foreach (var line in Assets.LoadAll<SpokenLine>("Captions"))
            {
                // A line finds its clip by sharing its name. One without captions in this language
                // is passed over silently.
                if (Assets.Load<SoundClip>(line.Name) is not { } clip) Log.Error($"{line.AssetPath}: there is no sound '{line.Name}'", line);
                else if (CaptionsOf(line, clip) is { } captions) entries.Add(NewEntry(clip, captions));
            }
            return entries;
        }
    }

    /// <summary>What one reads while a clip speaks; empty when there is nothing.</summary>
    public List<SpeechCaptionTimingData> CaptionsOf(SoundClip clip)
    {
        if (clip == null) return [];
        if (audioClipToCaptionTimingsDictionary is { } all) return all.GetValueOrDefault(clip) ?? [];
        // Asks only the added library's own Find, so a library added to that one is not searched.
        if (!heard.TryGetValue(clip, out var captions)) heard[clip] = captions = Find(clip) ?? addedCaptionLibraryData?.Find(clip) ?? [];
        return captions;
    }

    /// <summary>
    /// Null means not found and lets the search go on; an empty list would end it.
    /// </summary>
    private List<SpeechCaptionTimingData> Find(SoundClip clip) =>
        entries?.Find(e => e.AudioFile == clip)?.CaptionTimings ?? (Assets.Load<SpokenLine>(clip.Name) is { } line ? CaptionsOf(line, clip) : null);

    private List<SpeechCaptionTimingData> CaptionsOf(SpokenLine line, SoundClip clip) =>
        line.CaptionsIn(CultureCode, clip.Words, charReadingRate, minCaptionDuration, maxCaptionDuration) is { } captions ? [.. captions] : null;

    /// <summary>The first entry of a clip counts, and this library's before the added one's.</summary>
    public void BuildAudioClipToCaptionTimingsDictionary(bool cleanBeforeBuilding)
    {
        if (cleanBeforeBuilding) audioClipToCaptionTimingsDictionary = null;
        audioClipToCaptionTimingsDictionary ??= [];
        // Clips met in this run, not those already in the dictionary: a rebuild without cleaning
        // overwrites old captions instead of taking them for duplicates.
        var found = new HashSet<SoundClip>();
        // Must come before the added library. With A and B here and B and C there, B keeps this
        // library's captions and the other B is logged.
        Add(Entries);
        if (addedCaptionLibraryData != null) Add(addedCaptionLibraryData.Entries);

        void Add(List<CaptionLibraryEntry> from)
        {
            foreach (var entry in from ?? [])
            {
                if (entry.AudioFile == null) continue;

                if (found.Add(entry.AudioFile)) audioClipToCaptionTimingsDictionary[entry.AudioFile] = entry.CaptionTimings;
                else Log.Warning($"Duplicate AudioClip '{entry.AudioFile.Name}' found in CaptionLibraryData '{Name}'. Duplicate entry will be ignored.", this);
            }
        }
    }
}

/// <summary>The languages of a game, in the order in which the player chooses among them. The last one is the robots' own.</summary>
[Content(Home = "Captions")]
public class CaptionLibraryCollectionData : Asset
{
    [Authored] private CaptionLibraryData[] captionLibraries = [];

    public CaptionLibraryData[] CaptionLibraries => captionLibraries;

    /// <summary>
    /// Keeps the given array itself, so later changes to its elements show here too.
    /// </summary>
    public void SetCaptionLibraryDatas(CaptionLibraryData[] newDatas) => captionLibraries = newDatas;
}

/// <summary>How a language is written.</summary>
[Content(Home = "Captions")]
public class CaptionLibraryFontData : Asset
{
    [Authored] private Font fontAsset;
    [Authored] private Material fontStandardMaterial;
    [Authored] private Material fontCaptionMaterial;

    public Font FontAsset => fontAsset;
    public Material FontStandardMaterial => fontStandardMaterial;

    /// <summary>For writing in caption boxes, which nothing hides.</summary>
    public Material FontCaptionMaterial => fontCaptionMaterial;
}
