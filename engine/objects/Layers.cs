namespace Tidewick.Engine;

/// <summary>The 32 layers by name. The game names them; numbers work as well.</summary>
public static class Layers
{
    private static readonly string[] Names = new string[32];

    static Layers() => Names[0] = "Default";

    public static void Name(int layer, string name) => Names[layer] = name;

    public static string NameOf(int layer) => Names[layer] ?? "";

    public static int? Number(string name)
    {
        int layer = Array.IndexOf(Names, name);
        if (layer >= 0) return layer;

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
}
