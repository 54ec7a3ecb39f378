/// <summary>The international code, in full stops and hyphens. It knows nothing but letters.</summary>
public static class MorseCode
{
    public const char Short = '.', Long = '-';

    private static readonly string[] Codes =
    [
        ".-", "-...", "-.-.", "-..", ".", "..-.", "--.", "....", "..", ".---", "-.-", ".-..", "--",
        "-.", "---", ".--.", "--.-", ".-.", "...", "-", "..-", "...-", ".--", "-..-", "-.--", "--..",
    ];

    /// <summary>Empty for what is no capital letter.</summary>
    public static string Of(char letter) => letter is >= 'A' and <= 'Z' ? Codes[letter - 'A'] : "";
}
