namespace Tidewick.Engine;

/// <summary>The game's colours by name. Models use them, and so does every other content file.</summary>
public sealed class Palette : Asset
{
    private readonly Dictionary<string, Color> colors = [];

    /// <summary>A colour by name, or as #RRGGBB; null when it is neither.</summary>
    public Color? Find(string name)
    {
        if (colors.TryGetValue(name, out var color)) return color;
        if (name.Length != 7 || name[0] != '#' || !int.TryParse(name.AsSpan(1), System.Globalization.NumberStyles.HexNumber, null, out int rgb)) return null;

        return new((rgb >> 16) / 255f, (rgb >> 8 & 255) / 255f, (rgb & 255) / 255f);
    }

    /// <summary>Reads <c>name: #RRGGBB</c>, line by line.</summary>
    public static Palette Read(ContentFile file)
    {
        var palette = new Palette();
        foreach (var (name, value) in file.Sheet.Entries)
        {
            if (palette.Find(value.Text) is { } color) palette.colors[name] = color;
            else file.Fault(value.Line, name, $"'{value}' is not a colour: write #RRGGBB");
        }
        return palette;
    }

    public override string ToString() => string.Join(' ', colors.Select(c => $"{c.Key}:{c.Value}"));
}
