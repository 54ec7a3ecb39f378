namespace QuillfenVR.Audio;

/// <summary>Lines put together from several clips, such as "Here is" + "an apple" + "for you!", in a language that orders them in its own way.</summary>
public class CaptionLibraryComboData : Asset
{
    [Authored] private List<CaptionLibraryComboEntry> entries = [];

    public List<CaptionLibraryComboEntry> Entries => entries;

    /// <summary>Finds an entry by the clip of either of its ends.</summary>
    public void BuildAudioClipToCaptionTimingsDictionary(out Dictionary<SoundClip, CaptionLibraryComboEntry> byClip)
    {
        byClip = [];
        foreach (var entry in entries ?? [])
        {
            foreach (var end in new[] { entry.PreEntry, entry.SufEntry })
            {
                if (end is null || end.AudioFile == null) continue;

                if (!byClip.TryAdd(end.AudioFile, entry))
                {
                    Log.Warning($"Duplicate AudioClip '{end.AudioFile.Name}' found in Combo of Library '{Name}'. Last entry will be used.", this);
                    byClip[end.AudioFile] = entry;
                }
            }
        }
    }
}

/// <summary>What is shown before and after the middle of such a line.</summary>
public class CaptionLibraryComboEntry
{
    [Authored] private CaptionLibraryEntry preEntry, sufEntry;

    public CaptionLibraryEntry PreEntry => preEntry;
    public CaptionLibraryEntry SufEntry => sufEntry;
}
