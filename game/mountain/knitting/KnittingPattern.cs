using System.Text;

/// <summary>Short and long tones by which a thing is knitted.</summary>
public static class KnittingPattern
{
    private const int MostLongTones = 3;
    private const double ChanceOfLong = 0.3;

    /// <summary>The name in Morse code, up to a length; one of its own for a name without letters.</summary>
    public static string FromName(string name, int length)
    {
        var pattern = new StringBuilder();
        foreach (char letter in name.ToUpperInvariant()) pattern.Append(MorseCode.Of(letter));
        if (pattern.Length == 0) return FromSeed(name, length);

        return pattern.ToString(0, Math.Min(length, pattern.Length));
    }

    /// <summary>Always the same for a name, with a long tone at both ends.</summary>
    public static string FromSeed(string name, int length)
    {
        var random = new Random(StableHash.Of(name));
        int longTones = 0;
        var pattern = new char[length];
        for (int i = 0; i < length; i++)
        {
            bool isLong = i == 0 || i == length - 1;
            if (!isLong && random.NextDouble() < ChanceOfLong)
            {
                isLong = ++longTones < MostLongTones;
                if (!isLong) longTones = 0;
            }
            pattern[i] = isLong ? MorseCode.Long : MorseCode.Short;
        }
        return new(pattern);
    }
}
