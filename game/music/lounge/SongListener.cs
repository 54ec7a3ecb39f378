using QuillfenVR;

/// <summary>Hears what one plays on an instrument, and knows some songs by heart. A song is the names of its notes, one after the other.</summary>
public class SongListener : Component
{
    private const int LongestMemory = 200; // letters

    [Authored] private PlayNoteInPitch noteSource;

    /// <summary>Seconds of silence.</summary>
    [Authored] private float timeToEraseNotes = 2f;

    private readonly List<(string Song, List<Action> Callbacks)> songs = [];
    private string notesSoFar = "";
    private float eraseNotesAt;

    protected override void OnEnabled() => noteSource.onNotePlayed += NotePlayed;
    protected override void OnDisabled() => noteSource.onNotePlayed -= NotePlayed;

    public void RegisterSong(string song, Action onSongPlayed)
    {
        if (songs.Find(s => s.Song == song).Callbacks is { } callbacks) callbacks.Add(onSongPlayed);
        else songs.Add((song, [onSongPlayed]));
    }

    public void DeregisterSong(string song, Action onSongPlayed)
    {
        int at = songs.FindIndex(s => s.Song == song);
        songs[at].Callbacks.Remove(onSongPlayed);
        if (songs[at].Callbacks.Count == 0) songs.RemoveAt(at);
    }

    /// <summary>Each song that the last notes hold counts, again with each further note until there is a pause.</summary>
    private void NotePlayed(string label)
    {
        if (Time.Now > eraseNotesAt) notesSoFar = "";
        eraseNotesAt = Time.Now + timeToEraseNotes;
        notesSoFar += label;
        if (notesSoFar.Length > LongestMemory) notesSoFar = notesSoFar[^LongestMemory..];
        foreach (var (song, callbacks) in songs.ToArray())
        {
            if (!notesSoFar.Contains(song, StringComparison.Ordinal)) continue;
            foreach (var callback in callbacks.ToArray()) callback();
        }
    }
}

/// <summary>Tells brains of songs: each activates a thing.</summary>
public class GenericSongEvents : Component
{
    public class SongPair
    {
        public string song = "";
        public WorldItemData songData;
        internal Action report;
    }

    [Authored] private SongListener listener;
    [Authored] private SongPair[] songs = [];

    protected override void OnEnabled()
    {
        foreach (var pair in songs)
            listener.RegisterSong(pair.song, pair.report ??= () => WorldEventsManager.Instance.EventOccurredSingleItem(pair.songData, WorldEvents.ACTIVATED));
    }

    protected override void OnDisabled()
    {
        foreach (var pair in songs) listener.DeregisterSong(pair.song, pair.report);
    }
}
