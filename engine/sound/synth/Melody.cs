using System.Collections.Concurrent;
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
    /// <param name="Drums">Letters of <see cref="Orchestra.Drum"/>.</param>
    public readonly record struct Note(double Beat, double Beats, int[] Pitches, string Drums);

    // Songs name the same few chords again and again, and finding the strings' notes takes a while.
    private static readonly ConcurrentDictionary<string, int[]?> Chords = [];

    private static readonly int[] Strings = [67, 60, 64, 69]; // open

    public List<Note> Notes { get; } = [];
    public double Beats { get; private set; }

    public static Melody Read(Sheet sheet)
    {
        var melody = new Melody();
        int line = sheet.Line;
        foreach (string row in sheet.Text.Split('\n'))
        {
            string written = Repeat()
                .Replace(
                    row,
                    static m => string.Concat(
                        Enumerable.Repeat(m.Groups[1].Value + " ", int.Parse(m.Groups[2].Value, CultureInfo.InvariantCulture))));
            foreach (string word in written.Split([' ', '\t', '\r', '|'], StringSplitOptions.RemoveEmptyEntries)) melody.Add(word, line);
            line++;
        }
        return melody;
    }

    /// <summary>A note's semitones: c4 is 60. Null when it isn't one.</summary>
    public static int? Pitch(string name)
    {
        if (name is not ([>= 'a' and <= 'g', >= '0' and <= '8'] or [>= 'a' and <= 'g', '#' or 'b', >= '0' and <= '8'])) return null;

        int bend = name[1] switch { '#' => 1, 'b' => -1, _ => 0 };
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
            bool isDrums = what.All(Orchestra.IsDrum);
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
    private static int[]? Chord(string name) => Chords.GetOrAdd(name, static name =>
    {
        var parts = ChordName().Match(name);
        if (!parts.Success) return null;

        int root = Pitch(parts.Groups[1].Value.ToLowerInvariant() + "4")!.Value;
        int tones = Tone(root) | Tone(root + (parts.Groups[2].Length > 0 ? 3 : 4)) | Tone(root + 7) | Tone(root + (parts.Groups[3].Length > 0 ? 10 : 0));
        int[] grip = new int[Strings.Length], best = [];
        int least = int.MaxValue;
        Hold(0, 0, 0);
        return best;

        static int Tone(int pitch) => 1 << (pitch % 12);

        void Hold(int next, int heard, int sum)
        {
            if (next < Strings.Length)
            {
                for (int pitch = Strings[next]; pitch < Strings[next] + 12; pitch++)
                {
                    if ((tones & Tone(pitch)) == 0) continue;

                    grip[next] = pitch;
                    Hold(next + 1, heard | Tone(pitch), sum + pitch);
                }
            }
            else if (heard == tones && sum < least) (best, least) = ([.. grip], sum);
        }
    });

    [GeneratedRegex(@"\[([^\]]*)\]\*(\d+)")]
    private static partial Regex Repeat();

    [GeneratedRegex("^([A-G][#b]?)(m?)(7?)$")]
    private static partial Regex ChordName();
}
