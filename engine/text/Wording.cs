using System.Diagnostics.CodeAnalysis;

namespace Tidewick.Engine;

/// <summary>What signs and panels say in the player's language. Who writes them needn't know: each text looks here as it is laid out.</summary>
public static class Wording
{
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
        words = null;
        if (said is null || written.IsEmpty) return false;

        var found = said.GetAlternateLookup<ReadOnlySpan<char>>();
        if (found.TryGetValue(written, out words)) return true;
        if (!written.Contains('\n')) return false;

        string[] lines = written.ToString().Split('\n');
        bool isAny = false;
        for (int i = 0; i < lines.Length; i++)
        {
            if (!said.TryGetValue(lines[i], out string? line)) continue;

            (lines[i], isAny) = (line, true);
        }
        words = string.Join('\n', lines);
        return isAny;
    }
}
