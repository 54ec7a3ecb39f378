/// <summary>An instrument's notes, from low to high.</summary>
public class MusicInstrumentData : Asset
{
    [Authored] private SoundClip[] notes = [];

    public SoundClip[] Notes => notes;
}

/// <summary>An instrument with several recordings of each note.</summary>
public class MusicInstrumentComplexData : Asset
{
    public class MusicalNoteData
    {
        public MusicalChordType noteType = new();
        public SoundClip[] noteClips = [];
    }

    [Authored] private MusicalNoteData[] notes = [];

    public MusicalNoteData[] Notes => notes;
}
