/*
 * Holds the chords of a ukulele and the songs made of them. A progression turns the number of a
 * strum into a root and a character; the instrument's data searches its chords for that pair and
 * picks a random clip by direction and loudness. A chord it lacks comes back as null, which the
 * clip lookup and the preloading both allow for.
 */
using QuillfenVR;

public enum MusicalChordRoot { C, Csharp, D, Dsharp, E, F, Fsharp, G, Gsharp, A, Asharp, B }
public enum MusicalChordCharacter { major, minor, diminished, augmented }

public class MusicalChordType
{
    public MusicalChordRoot root;
    public MusicalChordCharacter character;
}

/// <summary>How an ukulele sounds: each chord, strummed up and down, loudly and softly.</summary>
public class UkuleleInstrumentData : Asset
{
    public class UkuleleStrumData
    {
        public SoundClip[] loudClips = [], quietClips = [];
    }

    public class UkuleleChordData
    {
        public MusicalChordRoot chordRoot;
        public MusicalChordCharacter chordCharacter;
        public UkuleleStrumData upStumming = new(), downStrumming = new();
    }

    [Authored] private UkuleleChordData[] ukuleleChords = [];

    /// <summary>None for a chord that it doesn't know.</summary>
    public UkuleleChordData GetUkuleleChordData(MusicalChordRoot rootNote, MusicalChordCharacter chordCharacter)
    {
        // The first match wins, so a second entry for the same chord is not reached.
        foreach (var chord in ukuleleChords)
            if (chord.chordRoot == rootNote && chord.chordCharacter == chordCharacter) return chord;
        return null;
    }

    public SoundClip GetStrummingAudioClip(MusicalChordRoot rootNote, MusicalChordCharacter chordCharacter, bool isUpStrumming, bool isLoudStrumming)
    {
        if (GetUkuleleChordData(rootNote, chordCharacter) is not { } chord) return null;

        var strum = isUpStrumming ? chord.upStumming : chord.downStrumming;
        // An empty set of clips gives null, just as an unknown chord does, so callers have to
        // expect it.
        return (isLoudStrumming ? strum.loudClips : strum.quietClips) is { Length: > 0 } clips ? MathUtils.Random(clips) : null;
    }
}

/// <summary>The chords of a song, each for so many strums.</summary>
public class UkuleleChordProgressionData : Asset
{
    [Authored] private int strumsPerChord = 5;
    [Authored] private MusicalChordType[] chordProgression = [];

    public int StrumsPerChord => strumsPerChord;
    public int StrumCount => strumsPerChord * chordProgression.Length;

    /// <summary>
    /// Whole division: with 5 strums a chord, strums 0 to 4 give the first chord and 5 the second.
    /// The strum must be from 0 to StrumCount - 1; with 4 chords, 20 would be past the end.
    /// </summary>
    public MusicalChordType ChordAt(int strum) => chordProgression[strum / strumsPerChord];

    /// <summary>Loads all sounds ahead: no strum waits for its own.</summary>
    public void PreLoadAudioClips(UkuleleInstrumentData instrument)
    {
        // The lookup returns the same object for the same chord, so Distinct leaves one of each
        // and a repeated chord is gone through once.
        foreach (var chord in chordProgression.Select(c => instrument.GetUkuleleChordData(c.root, c.character)).Distinct())
        {
            if (chord is null) continue;
            foreach (var clip in chord.upStumming.loudClips.Concat(chord.upStumming.quietClips).Concat(chord.downStrumming.loudClips).Concat(chord.downStrumming.quietClips))
                clip.Load();
        }
    }
}
