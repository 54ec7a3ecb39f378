using System.Collections;
using QuillfenVR.Audio;

/// <summary>Bars with one sound, each at its own pitch; and songs that are known by heart.</summary>
public abstract class Xylophone : Component
{
    private const float Semitone = 1.05946f, VolumePerSpeed = 0.2f, ContactOffset = 0.001f;

    /// <summary>One bar.</summary>
    public class XylophoneNote
    {
        public string label = "";
        public Collider noteCollider;
        public int semiToneRaise;
        internal float lastHit = float.MinValue;
    }

    [Authored] private SoundClip xylophoneSampleClip;

    // Seconds: until a bar may sound again, and until the notes so far are forgotten.
    [Authored] private float timeBetweenNoteHits = 0.2f, timeBeforeSongErased = 1f;
    [Authored] protected List<XylophoneNote> notes = [];

    private readonly Dictionary<Collider, XylophoneNote> noteDictionary = [];
    private readonly List<(string Song, List<EventOnSong> Listeners)> songs = [];
    private string notesSoFar = "";
    private float eraseNotesAt;

    /// <summary>A bar has sounded: its label.</summary>
    public event Action<string> OnNoteHit = delegate { };

    protected override void OnStarted() => CreateNoteDictionary(notes);

    /// <summary>Only these bars sound from now on.</summary>
    protected void CreateNoteDictionary(List<XylophoneNote> scale)
    {
        noteDictionary.Clear();
        foreach (var note in scale)
        {
            if (!noteDictionary.TryAdd(note.noteCollider, note)) Log.Error("Error! We already have that note in the dictionary!", this);
            else note.noteCollider.ContactOffset = ContactOffset;
        }
    }

    protected override void OnEnabled() => Start(EraseNotes());

    /// <param name="speed">Metres a second: the harder, the louder.</param>
    /// <returns>The bar's label; none for one that is silent, or still sounds.</returns>
    protected string Strike(Collider bar, float speed)
    {
        if (!noteDictionary.TryGetValue(bar, out var note) || Time.Now <= note.lastHit + timeBetweenNoteHits) return null;

        note.lastHit = Time.Now;
        AudioManager.Instance.Play(xylophoneSampleClip, bar.Transform.Position, Maths.Clamp01(speed * VolumePerSpeed), MathF.Pow(Semitone, note.semiToneRaise));
        OnNoteHit(note.label);
        return note.label;
    }

    // ---- songs ----

    /// <summary>Plays the first song that the last notes hold.</summary>
    public void NoteHit(string label)
    {
        notesSoFar += label;
        eraseNotesAt = Time.Now + timeBeforeSongErased;
        foreach (var (song, listeners) in songs)
        {
            if (!notesSoFar.Contains(song, StringComparison.Ordinal)) continue;

            notesSoFar = "";
            foreach (var listener in listeners.ToArray()) listener.SongPlayed();
            return;
        }
    }

    public void RegisterSong(string song, EventOnSong listener)
    {
        if (Find(song) is not { } listeners) songs.Add((song, [listener]));
        else if (listeners.Contains(listener)) Log.Error("You already registered this song listener to the xylophone!", this);
        else listeners.Add(listener);
    }

    public void DeregisterSong(string song, EventOnSong listener)
    {
        if (Find(song) is not { } listeners) Log.Error("Can't deregister a song that hasn't been registered!", this);
        else if (!listeners.Remove(listener))
            Log.Error("Attempted to deregister a song listener on a song that exists, but the listener hasn't been registered!", this);
        else if (listeners.Count == 0) songs.RemoveAll(s => s.Song == song);
    }

    private List<EventOnSong> Find(string song) => songs.Find(s => s.Song == song).Listeners;

    private IEnumerator EraseNotes()
    {
        while (true)
        {
            if (eraseNotesAt < Time.Now) notesSoFar = "";
            yield return null;
        }
    }
}
