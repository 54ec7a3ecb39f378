/*
 * Turns a colour written in a tag into a Color: a name is sought in a built-in table first and
 * then in the asset palette, while hexadecimal digits are split into channels according to their
 * count. Names found in the palette are added to the table, which is shared by all callers.
 */
using System.Globalization;

namespace Tidewick.Engine;

/// <summary>Colours as tags write them: #RGB, #RRGGBB, #RRGGBBAA or a name.</summary>
internal static class TextColors
{
    private static readonly Dictionary<string, Color>.AlternateLookup<ReadOnlySpan<char>> Names = new Dictionary<string, Color>(StringComparer.OrdinalIgnoreCase)
    {
        ["white"] = new(1, 1, 1), ["black"] = new(0, 0, 0), ["red"] = new(1, 0, 0), ["green"] = new(0, 0.5f, 0), ["blue"] = new(0, 0, 1),
        ["yellow"] = new(1, 0.92f, 0.016f), ["cyan"] = new(0, 1, 1), ["magenta"] = new(1, 0, 1), ["lime"] = new(0, 1, 0),
        ["orange"] = new(1, 0.5f, 0), ["purple"] = new(0.5f, 0, 0.5f), ["grey"] = new(0.5f, 0.5f, 0.5f), ["gray"] = new(0.5f, 0.5f, 0.5f),
    }.GetAlternateLookup<ReadOnlySpan<char>>();

    public static bool TryRead(ReadOnlySpan<char> text, out Color color)
    {
        color = default;
        if (text.Length == 0) return false;
        if (text[0] != '#')
        {
            if (Names.TryGetValue(text, out color)) return true;
            if (Assets.Palette.Find(text.ToString()) is not { } named) return false;

            color = named;
            // From now on the table answers for this name, without making a string or asking the
            // palette.
            Names[text] = named;
            return true;
        }
        if (!uint.TryParse(text[1..], NumberStyles.HexNumber, CultureInfo.InvariantCulture, out uint hex)) return false;

        // The length counts the '#' too. Three digits hold four bits a channel, so #F80 gives 15,
        // 8 and 0 fifteenths: 1, 0.53 and 0.
        switch (text.Length)
        {
            case 4:
                color = new((hex >> 8) / 15f, (hex >> 4 & 15) / 15f, (hex & 15) / 15f);
                return true;
            case 7:
                color = new((hex >> 16) / 255f, (hex >> 8 & 255) / 255f, (hex & 255) / 255f);
                return true;
            case 9:
                color = new((hex >> 24) / 255f, (hex >> 16 & 255) / 255f, (hex >> 8 & 255) / 255f, (hex & 255) / 255f);
                return true;
            default:
                return false;
        }
    }
}
