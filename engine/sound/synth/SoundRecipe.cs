namespace Tidewick.Engine.Synthesis;

/// <summary>A sound as text: some words about the whole, and its layers, which are mixed.</summary>
/// <example><code>cup_on_table: { kind: impact  Hit: { what: ceramic  on: wood  size: .09~.11 } }</code></example>
internal sealed class SoundRecipe
{
    public SoundKind kind;

    /// <summary>Seconds of a sound that goes round. Music always does, and is as long as its notes.</summary>
    public double loop;

    /// <summary>Quarter notes a minute.</summary>
    public double bpm = 110;

    /// <summary>How much of a room is heard: 0.1 to 0.2.</summary>
    public double room;

    /// <summary>Decibels above what is usual for its kind.</summary>
    public double trim;

    private readonly List<SoundLayer> layers = [];

    public bool IsLoop => loop > 0 || kind == SoundKind.Music;

    /// <summary>Whether it can sound a little different each time.</summary>
    public bool HasChoices { get; private set; }

    /// <summary>Notes take a while: a tune about a third of a second.</summary>
    public bool IsSlow => layers.Exists(static l => l is Track);

    /// <summary>What is said in it; empty when nobody speaks.</summary>
    public string Words => string.Join(' ', layers.OfType<Speech>().Select(static s => s.words));

    /// <summary>Whoever speaks in it.</summary>
    public IEnumerable<SpeechVoice> Voices => layers.OfType<Speech>().Select(static s => s.voice);

    /// <summary>Seconds of a loop; 0 for others, whose length shows only when they are made.</summary>
    public double LoopSeconds => kind == SoundKind.Music ? layers.OfType<Track>().Max(t => t.notes.Beats) * 60 / bpm : loop;

    /// <summary>Reads a sound, and reports all that is wrong with it. Null when nothing is left to hear.</summary>
    public static SoundRecipe? Read(ContentFile file)
    {
        var recipe = new SoundRecipe();
        var reader = new ValueReader(file);
        var words = new List<KeyValuePair<string, Sheet>>();
        foreach (var entry in file.Sheet.Entries)
        {
            if (!char.IsUpper(entry.Key[0])) words.Add(entry);
            else if (NewLayer(entry.Key) is { } layer)
            {
                reader.Fill(layer, entry.Value, null, entry.Key);
                recipe.layers.Add(layer);
            }
            else
            {
                file.Fault(entry.Value.Line, "", $"there is no layer '{entry.Key}'; there are {LayerNames}");
                return null;
            }
        }
        reader.Fill(recipe, Sheet.Map(words, file.Sheet.Line), null, "");
        recipe.HasChoices = !recipe.IsLoop && file.Sheet.ToString().Contains('~');
        return recipe.Check(file) ? recipe : null;
    }

    /// <summary>Makes the samples. The same recipe and take give the same ones, on any thread.</summary>
    public float[] Render(int seed)
    {
        var dice = new Random(seed);
        var tape = IsLoop ? new Tape(LoopSeconds, isLoop: true) { BeatSeconds = 60 / bpm } : new Tape(0, isLoop: false) { BeatSeconds = 60 / bpm };
        foreach (var layer in layers) layer.Play(tape, 0, 1, dice);
        if (room > 0) SmallRoom.Add(tape, room);
        return Levels.Finish(tape, kind, trim);
    }

    private const string LayerNames = $"{nameof(Hit)}, {nameof(Rub)}, {nameof(Grains)}, {nameof(Noise)}, {nameof(Tone)}, {nameof(Note)}, {nameof(Track)}, {nameof(Speech)}";

    private static SoundLayer? NewLayer(string name) => name switch
    {
        nameof(Hit) => new Hit(),
        nameof(Rub) => new Rub(),
        nameof(Grains) => new Grains(),
        nameof(Noise) => new Noise(),
        nameof(Tone) => new Tone(),
        nameof(Note) => new Note(),
        nameof(Track) => new Track(),
        nameof(Speech) => new Speech(),
        _ => null,
    };

    private bool Check(ContentFile file)
    {
        int line = file.Sheet.Line;
        if (layers.Count == 0)
        {
            file.Fault(line, "", $"nothing to hear: it needs one of {LayerNames}");
            return false;
        }
        var tracks = layers.OfType<Track>().ToArray();
        if (kind == SoundKind.Music && tracks.Length == 0)
        {
            file.Fault(line, "", "music needs a Track");
            return false;
        }
        foreach (var track in tracks)
        {
            if ((IsLoop || kind == SoundKind.Song) && track.notes.Beats != tracks[0].notes.Beats)
                file.Fault(line, "", $"{track.instrument} lasts {track.notes.Beats} beats, {tracks[0].instrument} {tracks[0].notes.Beats}: loops and songs need them alike");
            if (track.notes.Notes.Exists(n => (n.Drums.Length > 0) != (track.instrument == Instrument.Drums)))
                file.Fault(line, "", $"{track.instrument} can't play all of its notes: drums are letters, all others need an octave, like c5");
        }
        return true;
    }
}
