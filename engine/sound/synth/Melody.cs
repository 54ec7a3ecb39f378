using System.Globalization;
using System.Text.RegularExpressions;

namespace Tidewick.Engine.Synthesis;

/// <summary>Notes as text: <c>e5 g5 - c5:2 | [a4 b4]*2 c5+e5 | Am:4</c>.</summary>
/// <remarks>
/// Each lasts an eighth, or so many as a colon says; <c>-</c> rests, <c>+</c> sounds together, <c>[...]*2</c> comes twice, <c>|</c> is for the eye.
/// Capitals are chords. Drums are letters, several at once: kick, snare, hat, open hat, clap, tom, woodblock, x for the shaker.
/// </remarks>
internal sealed partial class Melody
{
    /// <param name="Beats">Length in quarters, as all times here.</param>
    /// <param name="Pitches">Semitones, of which 69 is a4; none for drums.</param>
    /// <param name="Drums">Letters of <see cref="Instruments.Drum"/>.</param>
    public readonly record struct Note(double Beat, double Beats, int[] Pitches, string Drums);

    // A song names each of its chords dozens of times, and finding the strings' notes takes a while.
    private readonly Dictionary<string, int[]?> chords = [];

    public List<Note> Notes { get; } = [];
    public double Beats { get; private set; }

    public static Melody Read(Sheet sheet)
    {
        var melody = new Melody();
        int line = sheet.Line;
        foreach (string row in sheet.Text.Split('\n'))
        {
            string written = Repeat().Replace(row, static m => string.Concat(Enumerable.Repeat(m.Groups[1].Value + " ", int.Parse(m.Groups[2].Value, CultureInfo.InvariantCulture))));
            foreach (string word in written.Split([' ', '\t', '\r', '|'], StringSplitOptions.RemoveEmptyEntries)) melody.Add(word, line);
            line++;
        }
        return melody;
    }

    /// <summary>A note's semitones: c4 is 60. Null when it isn't one.</summary>
    public static int? Pitch(string name)
    {
        var parts = Single().Match(name);
        if (!parts.Success) return null;

        int bend = parts.Groups[2].Value switch { "#" => 1, "b" => -1, _ => 0 };
        return (12 * (name[^1] - '0' + 1)) + "c d ef g a b".IndexOf(name[0]) + bend;
    }

    private void Add(string word, int line)
    {
        var parts = word.Split(':');
        double eighths = 1;
        if (parts.Length > 2 || (parts.Length == 2 && !double.TryParse(parts[1], CultureInfo.InvariantCulture, out eighths)))
            throw new SheetException(line, $"'{word}' is not a note and its length");

        string what = parts[0];
        double beats = eighths / 2;
        if (what != "-")
        {
            bool isDrums = what.All(Instruments.IsDrum);
            int[]? pitches = isDrums ? [] : char.IsUpper(what[0]) ? Chord(what) : Together(what);
            Notes.Add(new(Beats, beats, pitches ?? throw new SheetException(line, $"'{what}' is not a note, a chord or drums"), isDrums ? what : ""));
        }
        Beats += beats;
    }

    private static int[]? Together(string names)
    {
        var pitches = names.Split('+').Select(Pitch).ToArray();
        return pitches.Contains(null) ? null : [.. pitches.Select(p => p!.Value)];
    }

    /// <summary>C, Am, G7, F#m as on a ukulele: as low on its four strings as lets all notes of the chord be heard.</summary>
    private int[]? Chord(string name)
    {
        if (chords.TryGetValue(name, out int[]? known)) return known;

        var parts = ChordName().Match(name);
        if (!parts.Success) return null;

        int root = Pitch(parts.Groups[1].Value.ToLowerInvariant() + "4")!.Value;
        int[] tones = [.. new[] { root, root + (parts.Groups[2].Length > 0 ? 3 : 4), root + 7, root + (parts.Groups[3].Length > 0 ? 10 : 0) }.Select(t => t % 12).Distinct()];
        IEnumerable<int[]> grips = [[]];
        foreach (int open in (int[])[67, 60, 64, 69])
            grips = grips.SelectMany(grip => Enumerable.Range(open, 12).Where(p => tones.Contains(p % 12)).Select(p => (int[])[.. grip, p]));
        return chords[name] = grips.Where(grip => grip.Select(p => p % 12).Distinct().Count() == tones.Length).MinBy(grip => grip.Sum());
    }

    [GeneratedRegex(@"\[([^\]]*)\]\*(\d+)")]
    private static partial Regex Repeat();

    [GeneratedRegex("^([a-g])([#b]?)[0-8]$")]
    private static partial Regex Single();

    [GeneratedRegex("^([A-G][#b]?)(m?)(7?)$")]
    private static partial Regex ChordName();
}
