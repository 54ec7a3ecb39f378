namespace Tidewick.Engine;

/// <summary>One part of a model as written, with typed access to its settings.</summary>
/// <remarks>A setting that doesn't fit throws a <see cref="SheetException"/>, which costs the model this part.</remarks>
internal sealed class PartText(ContentFile file, Sheet sheet, string way)
{
    private static readonly string[] Shapes = ["box", "ball", "turn", "tube", "slab", "melt"];

    private static readonly HashSet<string> Words =
    [
        .. Shapes, "use", "parts", "shapes",
        "at", "rot", "size", "bend", "n", "row", "ring", "vary", "mirror", "detail", "bone", "seam",
        "round", "cuts", "sides", "lobes", "r", "steps", "flat", "up", "cap", "loop", "high", "soft", "cell",
        "color", "stripes", "tint", "gloss", "glow", "thin", "stands", "shade", "bites", "flesh",
    ];

    public ContentFile File { get; } = file;
    public Sheet Sheet { get; } = sheet;

    /// <summary>The names that lead here from the model, for faults.</summary>
    public string Way { get; } = way;

    /// <summary>A setting; null when the part doesn't have it. A part inside may bear the same name.</summary>
    public Sheet? this[string word]
    {
        get
        {
            foreach (var (name, value) in Sheet.Entries)
                if (name == word && !value.IsMap) return value;
            return null;
        }
    }

    /// <summary>Other shapes that this one can turn into: for each name the settings that differ.</summary>
    public IReadOnlyList<KeyValuePair<string, Sheet>> Variants => Sheet["shapes"]?.Entries ?? [];

    /// <summary>The shape this part has of its own, and its measures.</summary>
    public (string Kind, Sheet Measures)? Shape
    {
        get
        {
            foreach (string kind in Shapes)
                if (this[kind] is { } measures) return (kind, measures);
            return null;
        }
    }

    /// <summary>Parts inside this one: named maps, or an unnamed list.</summary>
    public IEnumerable<PartText> Parts
    {
        get
        {
            foreach (var (name, value) in Sheet.Entries)
                if (value.IsMap && name != "shapes") yield return new(File, value, Join(name));
            var list = this["parts"]?.Items ?? [];
            for (int i = 0; i < list.Count; i++) yield return new(File, list[i], Join($"{i + 1}"));
        }
    }

    /// <summary>The part of the text that speaks of colour and finish.</summary>
    public Sheet Paint => Sheet.Map(Sheet.Entries.Where(e => e.Key is "color" or "gloss" or "glow" or "thin" && !e.Value.IsMap));

    /// <summary>The part with some settings said anew.</summary>
    public PartText With(Sheet changes) =>
        new(File, Sheet.Map(changes.Entries.Concat(Sheet.Entries.Where(e => changes[e.Key] is null)), Sheet.Line), Way);

    /// <summary>Words that mean nothing here: most are misspelt.</summary>
    public IEnumerable<KeyValuePair<string, Sheet>> UnknownWords => Sheet.Entries.Where(e => !e.Value.IsMap && !Words.Contains(e.Key));

    public float Number(string word, float usual) => this[word]?.Number ?? usual;
    public int Count(string word, int usual) => (int)Number(word, usual);
    public Vector3 Vector(string word, Vector3 usual) => this[word]?.Vector ?? usual;

    public bool Flag(string word, bool usual) => this[word] is not { } value ? usual : value.Text switch
    {
        "true" => true,
        "false" => false,
        _ => throw new SheetException(value.Line, $"{word}: '{value}' is neither true nor false"),
    };

    private string Join(string name) => Way.Length == 0 ? name : $"{Way}/{name}";
}

internal static class SheetNumbers
{
    extension(Sheet sheet)
    {
        /// <summary>A number of a list.</summary>
        public float At(int place) =>
            place < sheet.Items.Count ? sheet.Items[place].Number : throw new SheetException(sheet.Line, $"'{sheet}' needs at least {place + 1} numbers");

        public Vector3 Vector => new(sheet.At(0), sheet.At(1), sheet.At(2));

        /// <summary>A list of numbers, or a single one.</summary>
        public float[] Numbers => sheet.IsList ? [.. sheet.Items.Select(i => i.Number)] : [sheet.Number];
    }
}
