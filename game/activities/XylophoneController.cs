/*
 * Turns mallet strikes into notes and recognises songs among them. XylophoneStickController passes
 * each collision with a xylophone's bar to HitByMallet, which finds the bar in the dictionary
 * filled by OnStarted, plays the one sample at the bar's pitch and hands the label to NoteHit.
 * NoteHit adds it to notesSoFar and tells the listeners of the first registered song found there.
 * EraseNotes runs alongside and empties notesSoFar after a pause.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Bars that sound when a mallet strikes them, and that know songs by heart.</summary>
public class XylophoneController : Component
{
    /// <summary>
    /// Semitone is about the twelfth root of two, so a raise of 12 doubles the pitch; with 0.2 per
    /// metre a second, full volume is reached at 5.
    /// </summary>
    private const float Semitone = 1.05946f, VolumePerSpeed = 0.2f, ContactOffset = 0.001f;

    /// <summary>One bar.</summary>
    public class XylophoneNote
    {
        public string label = "";
        public Collider noteCollider;
        public int semiToneRaise;
        /// <summary>
        /// So low that the first strike is never taken for a repeat.
        /// </summary>
        internal float lastHit = float.MinValue;
    }

    [Authored] private SoundClip xylophoneSampleClip;

    // Seconds: until a bar may sound again, and until the notes so far are forgotten.
    [Authored] private float timeBetweenNoteHits = 0.2f, timeBeforeSongErased = 1f;
    [Authored] private List<XylophoneNote> notes = [];

    private readonly Dictionary<Collider, XylophoneNote> noteDictionary = [];
    private readonly List<(string Song, List<EventOnSong> Listeners)> songs = [];
    private string notesSoFar = "";
    private float eraseNotesAt;

    /// <summary>A bar has sounded: its label.</summary>
    public event Action<string> OnNoteHit = delegate { };

    protected override void OnStarted()
    {
        foreach (var note in notes)
        {
            // Of two entries with the same collider the first stays and the later one is only
            // logged.
            if (!noteDictionary.TryAdd(note.noteCollider, note)) Log.Error("Error! We already have that note in the dictionary!", this);
            else note.noteCollider.ContactOffset = ContactOffset;
        }
    }

    protected override void OnEnabled() => Start(EraseNotes());

    /// <param name="speed">Metres a second: the harder, the louder.</param>
    public void HitByMallet(Collider bar, float speed)
    {
        // Each bar has its own delay: struck at 10.0 with 0.2 set, it ignores a strike at 10.1 but
        // its neighbour still sounds.
        if (!noteDictionary.TryGetValue(bar, out var note) || Time.Now <= note.lastHit + timeBetweenNoteHits) return;

        note.lastHit = Time.Now;
        AudioManager.Instance.Play(xylophoneSampleClip, bar.Transform.Position, Maths.Clamp01(speed * VolumePerSpeed), MathF.Pow(Semitone, note.semiToneRaise));
        OnNoteHit(note.label);
        NoteHit(note.label);
    }

    // ---- songs ----

    /// <summary>Plays the first song that the last notes hold.</summary>
    public void NoteHit(string label)
    {
        // Labels are joined without a separator, so a song is written the same way: C, D, E match
        // "CDE", even after wrong notes.
        notesSoFar += label;
        eraseNotesAt = Time.Now + timeBeforeSongErased;
        foreach (var (song, listeners) in songs)
        {
            if (!notesSoFar.Contains(song, StringComparison.Ordinal)) continue;

            // Emptied first, so that the same notes can't set off the song twice. The copy lets a
            // listener deregister itself while being told, and returning at once keeps the loop
            // from going on over a changed song list.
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
        else if (!listeners.Remove(listener)) Log.Error("Attempted to deregister a song listener on a song that exists, but the listener hasn't been registered!", this);
        else if (listeners.Count == 0) songs.RemoveAll(s => s.Song == song);
    }

    /// <summary>
    /// An unknown song gives a default tuple, whose Listeners is null; both callers test for that.
    /// </summary>
    private List<EventOnSong> Find(string song) => songs.Find(s => s.Song == song).Listeners;

    private IEnumerator EraseNotes()
    {
        while (true)
        {
            // Each note moves the deadline, so the limit applies to the pause between notes, not
            // to the whole song.
            if (eraseNotesAt < Time.Now) notesSoFar = "";
            yield return null;
        }
    }
}

/// <summary>Strikes xylophones.</summary>
public class XylophoneStickController : Component, IWorksAtTip, IWorksByTrigger
{
    [Authored] private CollisionEvents collisionEvents;
    [Authored] private Collider[] colliders = [];
    [Authored] private Transform head;

    public Ray Tip => new(head.Position, head.Forward);
    public bool Strikes => true;

    protected override void OnStarted()
    {
        foreach (var collider in colliders) collider.ContactOffset = 0.001f;
    }

    protected override void OnEnabled() => collisionEvents.OnEnterCollision += CollisionEvents_OnEnterCollision;
    protected override void OnDisabled() => collisionEvents.OnEnterCollision -= CollisionEvents_OnEnterCollision;

    private void CollisionEvents_OnEnterCollision(CollisionEvents mallet, Contact contact)
    {
        // Only the length of the relative velocity counts, so a bar moved against a resting mallet
        // sounds too.
        if (contact.Other.Body is { } body && body.TryGet<XylophoneController>(out var xylophone)) xylophone.HitByMallet(contact.Other, contact.RelativeVelocity.Length);
    }
}
