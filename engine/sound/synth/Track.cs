namespace Tidewick.Engine.Synthesis;

/// <summary>One instrument's part in a piece of music. The sound's <c>bpm</c> sets its pace.</summary>
internal sealed class Track : SoundLayer
{
    public Instrument instrument;
    public Melody notes = new();

    protected override void Draw(Tape tape, double start, double gain, Random dice)
    {
        foreach (var note in notes.Notes)
        {
            // Nobody plays like a clock: a little late, a little louder or softer, and strongest on the beat.
            double when = start + (note.Beat * tape.BeatSeconds) + (0.004 * dice.NextDouble());
            double stress = note.Beat % 2 == 0 ? 1 : note.Beat % 1 == 0 ? 0.88 : 0.75;
            double level = gain * stress * (0.94 + (0.12 * dice.NextDouble()));
            foreach (char drum in note.Drums) Orchestra.Drum(tape, when, drum, level, dice);

            const double strum = 0.012; // seconds from string to string
            for (int i = 0; i < note.Pitches.Length; i++)
                Orchestra.Play(tape, when + (i * strum), instrument, note.Pitches[i], note.Beats * tape.BeatSeconds, level / Math.Sqrt(note.Pitches.Length), dice);
        }
    }
}

/// <summary>A single note.</summary>
internal sealed class Note : SoundLayer
{
    public Instrument instrument;
    public Melody pitch = new();

    /// <summary>Seconds.</summary>
    public Sweep length = 0.4;

    protected override void Draw(Tape tape, double start, double gain, Random dice)
    {
        foreach (int tone in pitch.Notes.SelectMany(n => n.Pitches)) Orchestra.Play(tape, start, instrument, tone, length.Draw(dice), gain, dice);
    }
}
