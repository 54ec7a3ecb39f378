using System.Diagnostics.CodeAnalysis;
using System.Text;

namespace Tidewick.Engine;

/// <summary>What signs and panels say in the player's language. Who writes them needn't know: each text looks here as it is laid out.</summary>
/// <remarks>
/// A text is found whole, or line by line, or by its shape: in <c>Half a *</c> the star stands for words that are found here, too,
/// and in <c># of #</c> each sign for a number. A line comes out in one language, or stays as it is.
/// </remarks>
public static class Wording
{
    private static Dictionary<string, string>? said;
    private static Dictionary<string, string>? shouted; // the same for texts in capitals, once there is one
    private static readonly List<Shape> shapes = [];
    private static Font? font;

    /// <summary>For texts that name none.</summary>
    internal static Font? Font => font != null ? font : Font.Standard;

    /// <summary>Another one with each language: what was laid out before is stale.</summary>
    internal static int Version { get; private set; }

    /// <param name="words">By what is written. Null leaves all as it stands.</param>
    /// <param name="font">Null is <see cref="Font.Standard"/>.</param>
    public static void Use(Dictionary<string, string>? words, Font? font)
    {
        if (words == said) return;

        (said, shouted, Wording.font) = (words, null, font);
        shapes.Clear();
        if (words is not null)
            foreach (var (written, meant) in words)
                if (written.AsSpan().ContainsAny(Shape.Signs)) shapes.Add(new Shape(written, meant));
        Version++;
    }

    /// <summary>For who shows a text bit by bit: only as a whole it is found.</summary>
    public static string Say(string written) => TryFind(written, out string? words) ? words : written;

    /// <summary>False for what has no other words.</summary>
    internal static bool TryFind(ReadOnlySpan<char> written, [NotNullWhen(true)] out string? words)
    {
        words = said is null || written.IsEmpty ? null : Find(written) ?? FindLines(written);
        return words is not null;
    }

    private static string? Find(ReadOnlySpan<char> written)
    {
        if (FindWhole(written) is { } whole) return whole;
        if (!HasWords(written)) return null;
        if (FindInTags(written) is { } tagged) return tagged;

        foreach (var shape in shapes)
            if (shape.Fill(written) is { } filled) return filled;
        return FindRow(written);
    }

    /// <summary>A tag before or behind the words stays.</summary>
    private static string? FindInTags(ReadOnlySpan<char> written)
    {
        int before = written[0] == '<' ? written.IndexOf('>') + 1 : 0;
        if (before > 0 && before < written.Length) return Find(written[before..]) is { } words ? $"{written[..before]}{words}" : null;

        int behind = written[^1] == '>' ? written.LastIndexOf('<') : 0;
        return behind > 0 && Find(written[..behind]) is { } inner ? $"{inner}{written[behind..]}" : null;
    }

    private static string? FindWhole(ReadOnlySpan<char> written)
    {
        if (said!.GetAlternateLookup<ReadOnlySpan<char>>().TryGetValue(written, out string? words)) return words;
        if (!HasWords(written) || written.ContainsAnyInRange('a', 'z')) return null;

        if (shouted is null)
        {
            shouted = new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase);
            foreach (var (quiet, meant) in said) shouted.TryAdd(quiet, meant);
        }
        return shouted.GetAlternateLookup<ReadOnlySpan<char>>().TryGetValue(written, out words) ? words : null;
    }

    /// <summary>Names one after the other, as those of what is in a drink.</summary>
    private static string? FindRow(ReadOnlySpan<char> written)
    {
        for (int end = written.LastIndexOf(' '); end > 0; end = written[..end].LastIndexOf(' '))
            if (end + 1 < written.Length
                && char.IsAsciiLetterUpper(written[end + 1])
                && FindWhole(written[..end]) is { } first
                && Find(written[(end + 1)..]) is { } rest)
            {
                return $"{first} {rest}";
            }
        return null;
    }

    private static string? FindLines(ReadOnlySpan<char> written)
    {
        if (!written.Contains('\n')) return null;

        string[] lines = written.ToString().Split('\n');
        bool isAny = false;
        for (int i = 0; i < lines.Length; i++)
        {
            if (Find(lines[i]) is not { } words) continue;

            (lines[i], isAny) = (words, true);
        }
        return isAny ? string.Join('\n', lines) : null;
    }

    private static bool HasWords(ReadOnlySpan<char> written) => written.ContainsAnyInRange('A', 'Z') || written.ContainsAnyInRange('a', 'z');

    /// <summary>A text with places in it. Another language may fill them in another order: there <c>*2</c> is the second.</summary>
    private sealed class Shape(string written, string meant)
    {
        public const string Signs = "*#";
        private const StringComparison AnyCase = StringComparison.OrdinalIgnoreCase;

        /// <summary>What stands around the places: one more than there are of them.</summary>
        private readonly string[] around = written.Split(Signs.ToCharArray());
        private readonly bool[] isNumber = [.. written.Where(static c => Signs.Contains(c)).Select(static c => c == '#')];

        public string? Fill(ReadOnlySpan<char> text)
        {
            if (!text.StartsWith(around[0], AnyCase) || !text.EndsWith(around[^1], AnyCase)) return null;

            string[] words = new string[isNumber.Length];
            if (!Read(text[around[0].Length..], 0, words)) return null;

            var filled = new StringBuilder();
            int next = 0;
            for (int i = 0; i < meant.Length; i++)
            {
                if (!Signs.Contains(meant[i])) filled.Append(meant[i]);
                else if (meant.Length > i + 1 && char.IsAsciiDigit(meant[i + 1])) filled.Append(words[meant[++i] - '1']);
                else filled.Append(words[next++]);
            }
            return filled.ToString();
        }

        private bool Read(ReadOnlySpan<char> text, int place, string[] words)
        {
            if (place == words.Length) return text.IsEmpty;

            string behind = around[place + 1];
            bool isLast = place == words.Length - 1;
            for (int end = 1; end + behind.Length <= text.Length; end++)
            {
                if (isLast) end = text.Length - behind.Length;
                if (!text[end..].StartsWith(behind, AnyCase)) continue;

                var word = text[..end];
                string? found = isNumber[place] && word.ContainsAnyExceptInRange('0', '9') ? null : HasWords(word) ? Wording.Find(word) : word.ToString();
                if (found is null || !Read(text[(end + behind.Length)..], place + 1, words)) continue;

                words[place] = found;
                return true;
            }
            return false;
        }
    }
}
