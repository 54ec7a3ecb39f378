namespace Tidewick.Engine;

/// <summary>How a surface is drawn, by name.</summary>
public sealed class Shader : Asset
{
    private Shader(string name) => Name = name;

    /// <summary>Solid things in the sun: vertex colours, gloss, shadows.</summary>
    public static Shader Lit { get; } = new("Lit");

    /// <summary>Colours as painted, without light or shadow.</summary>
    public static Shader Unlit { get; } = new("Unlit");

    /// <summary>The same for text, sprites and particles: blended over what lies behind.</summary>
    public static Shader Sprite { get; } = new("Sprite");

    public static Shader? Find(string name) => null;

    /// <summary>Switches a keyword for all shaders that know it.</summary>
    public static void SetGlobalKeyword(string keyword, bool isOn) { }

    /// <summary>Values for all materials that don't set their own.</summary>
    public static PropertyBlock Globals { get; } = new();
}
