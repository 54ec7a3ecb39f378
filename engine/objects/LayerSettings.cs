namespace Tidewick.Engine;

/// <summary>Names the 32 layers, and tells which don't collide: <c>content/Layers.asset</c>.</summary>
public sealed class LayerSettings : Asset
{
    [Authored] private Dictionary<int, string> names = [];

    /// <summary>For a layer, those that it passes through.</summary>
    [Authored] private Dictionary<string, string[]> passThrough = [];

    /// <summary>For a layer, the only ones that it doesn't pass through.</summary>
    [Authored] private Dictionary<string, string[]> meetsOnly = [];

    private static LayerSettings Current => Assets.Load<LayerSettings>("Layers") ?? None;
    private static LayerSettings None { get; } = new();

    /// <summary>A layer's number by its name, or by the number itself.</summary>
    public static int? Number(string name) => Current.Find(name);

    private int? Find(string name)
    {
        foreach (var (layer, own) in names)
            if (own == name) return layer;
        return int.TryParse(name, out int number) && number is >= 0 and < 32 ? number : null;
    }

    /// <summary>A mask with one bit for each layer.</summary>
    public static int Mask(params ReadOnlySpan<string> names)
    {
        int mask = 0;
        foreach (string name in names)
            if (Number(name) is { } layer) mask |= 1 << layer;
        return mask;
    }

    /// <summary>Enters what passes through what into a world's table.</summary>
    public static void Apply(LayerTable table)
    {
        foreach (string name in Current.meetsOnly.Keys)
            for (int other = 0; other < 32 && Number(name) is { } layer; other++) table.Set(layer, other, collide: false);
        Set(Current.meetsOnly, true);
        Set(Current.passThrough, false);

        void Set(Dictionary<string, string[]> pairs, bool collide)
        {
            foreach (var (name, others) in pairs)
            {
                foreach (string other in others)
                {
                    if (Number(name) is { } a && Number(other) is { } b) table.Set(a, b, collide);
                    else Log.Error($"Layers: there is no layer '{(Number(name) is null ? name : other)}'");
                }
            }
        }
    }
}
