using System.Diagnostics.CodeAnalysis;
using System.Text.RegularExpressions;

namespace Tidewick.Engine;

/// <summary>What signs and panels say in the player's language. Who writes them needn't know: each text looks here as it is laid out.</summary>
public static partial class Wording
{
    private const string Left = "← ", Right = " →";

    private static Dictionary<string, string>? said;
    private static Font? font;

    /// <summary>Another one with each language: what was laid out before is stale.</summary>
    internal static int Version { get; private set; }

    /// <param name="words">By what is written, whole or line by line. Null leaves all as it stands.</param>
    /// <param name="font">For what is said otherwise.</param>
    public static void Use(Dictionary<string, string>? words, Font? font)
    {
        if (words == said) return;

        (said, Wording.font) = (words, font);
        Version++;
    }

    /// <summary>False for what has no other words.</summary>
    internal static bool TryFind(ReadOnlySpan<char> written, [NotNullWhen(true)] out string? words, out Font? font)
    {
        font = Wording.font;
        words = said is null || written.IsEmpty ? null : Find(written) ?? FindLines(written);
        return words is not null;
    }

    /// <summary>An arrow before or behind the words stays.</summary>
    private static string? Find(ReadOnlySpan<char> written)
    {
        var found = said!.GetAlternateLookup<ReadOnlySpan<char>>();
        return found.TryGetValue(written, out string? words) ? words
            : written.StartsWith(Left) && found.TryGetValue(written[Left.Length..], out words) ? Left + words
            : written.EndsWith(Right) && found.TryGetValue(written[..^Right.Length], out words) ? words + Right
            : written.IndexOfAnyInRange('0', '9') >= 0 ? FindCount(written.ToString())
            : null;
    }

    /// <summary>Numbers are written as # there, and keep their order.</summary>
    private static string? FindCount(string written)
    {
        if (!said!.TryGetValue(Numbers().Replace(written, "#"), out string? words)) return null;

        foreach (Match number in Numbers().Matches(written))
            if (words.IndexOf('#') is >= 0 and var at) words = string.Concat(words.AsSpan(0, at), number.ValueSpan, words.AsSpan(at + 1));
        return words;
    }

    [GeneratedRegex("[0-9]+")]
    private static partial Regex Numbers();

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
}
