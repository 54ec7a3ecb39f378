using System.Collections.Concurrent;
using System.Text.RegularExpressions;

namespace Tidewick.Engine;

public enum BlendMode { None, Alpha, Premultiplied, Add }

public enum CullMode { Back, Front, Off }

/// <summary>How a surface is drawn: a program for the graphics card, and its place in the drawing order.</summary>
/// <remarks>
/// Written as GLSL, after the shared part in Common.glsl. What starts with an underscore is a property that materials set;
/// as <c>in vec4 _Name</c> of the vertex stage it may differ from object to object within one draw, otherwise it is a uniform.
/// Names in <c>#ifdef</c> are keywords. Lines with <c>#pragma</c> set queue, blend, cull and depth; <c>covers view</c> is for pictures that fill it,
/// and <c>shadow plain</c> for what throws its mesh's shadow, whatever it leaves out or moves.
/// <c>#include Lit</c> stands for the text of another shader.
/// </remarks>
public sealed partial class Shader : Asset
{
    // Keywords that the engine sets itself.
    internal const int ShadowPass = 1, Lean = 2, Textured = 4, Lamps = 8;
    private static readonly string[] OwnKeywords = ["SHADOW", "LEAN", "TEXTURED", "LAMPS"];
    private static readonly HashSet<string> NoKeywords = [.. OwnKeywords, "VERTEX"];

    private static readonly ConcurrentDictionary<string, Shader?> BuiltIn = new();
    private static readonly HashSet<int> GlobalKeywords = [];

    private readonly PropertyName[] keywords;
    private readonly HashSet<int> reads;

    static Shader()
    {
        Defaults.SetColor(PropertyName.Color, Color.White);
        Defaults.SetVector(PropertyName.MainTextureArea, new Vector4(1, 1, 0, 0));
    }

    public Shader(string name, string source)
    {
        source = Included().Replace(source, static m => Embedded(m.Groups[1].Value) ?? Find(m.Groups[1].Value)?.Source ?? m.Value);
        (Name, Source) = (name, source);
        keywords = [.. KeywordUse().Matches(source).Select(m => m.Groups[1].Value).Distinct().Where(k => !NoKeywords.Contains(k)).Select(k => new PropertyName(k))];
        CoversView = source.Contains("#pragma covers view");
        HasOwnVertexStage = CoversView || source.Contains("#ifdef VERTEX");
        HasOwnOutline = HasOwnVertexStage || source.Contains("discard");
        ObjectProperties = HasOwnVertexStage
            ? [.. ObjectProperty().Matches(source).Select(m => new PropertyName(m.Groups[1].Value))]
            : [PropertyName.Color, PropertyName.MainTextureArea];
        reads = [.. AnyProperty().Matches(source).Select(m => new PropertyName(m.Value).Id), .. ObjectProperties.Select(p => p.Id)];
        foreach (Match line in Pragma().Matches(source)) Set(line.Groups[1].Value, line.Groups[2].Value);
    }

    /// <summary>Solid things in the sun: vertex colours, gloss, shadows.</summary>
    public static Shader Lit { get; } = Find("Lit")!;

    /// <summary>Colours as painted, without light or shadow.</summary>
    public static Shader Unlit { get; } = Find("Unlit")!;

    /// <summary>For text, sprites and particles: blended over what lies behind.</summary>
    public static Shader Sprite { get; } = Find("Sprite")!;

    /// <summary>Values for all materials that don't set their own.</summary>
    public static PropertyBlock Globals { get; } = new();

    /// <summary>See <see cref="Engine.RenderQueue"/>.</summary>
    public int RenderQueue { get; private set; } = Engine.RenderQueue.Solid;
    public BlendMode Blend { get; private set; }
    public CullMode Cull { get; private set; }
    public bool TestsDepth { get; private set; } = true;
    public bool WritesDepth { get; private set; } = true;

    /// <summary>What a property is when nobody sets it; the others are zero.</summary>
    internal static PropertyBlock Defaults { get; } = new();

    internal string Source { get; }
    internal bool HasOwnVertexStage { get; }

    /// <summary>Drawn once over the whole view, without a mesh.</summary>
    internal bool CoversView { get; }

    /// <summary>Its shadow isn't simply that of the mesh.</summary>
    internal bool HasOwnOutline { get; private set; }
    internal bool WorksWithPaintedColors { get; private set; }

    /// <summary>Properties that may differ within one draw.</summary>
    internal PropertyName[] ObjectProperties { get; }

    /// <summary>The programs on the graphics card, one for each set of keywords.</summary>
    internal List<CardShader> CardCopies { get; } = [];

    /// <summary>One of the engine's own, or a file in the folder Shaders. Null when there is none.</summary>
    public static Shader? Find(string name) =>
        BuiltIn.GetOrAdd(name, static n => Embedded(n) is { } source ? new Shader(n, source) : null) ?? Assets.Load<Shader>(name);

    /// <summary>Switches a keyword for all shaders that know it.</summary>
    public static void SetGlobalKeyword(PropertyName keyword, bool isOn)
    {
        if (isOn) GlobalKeywords.Add(keyword.Id);
        else GlobalKeywords.Remove(keyword.Id);
    }

    internal static string? Embedded(string name)
    {
        using var stream = typeof(Shader).Assembly.GetManifestResourceStream(name + ".glsl");
        return stream is null ? null : new StreamReader(stream).ReadToEnd();
    }

    private IEnumerable<string> AllKeywords => OwnKeywords.Concat(keywords.Select(static k => k.ToString()));

    internal bool Reads(PropertyName property) => reads.Contains(property.Id);

    /// <summary>A bit for each of the engine's keywords and for each of this shader's own that is on.</summary>
    internal int Variant(Material material, int engines)
    {
        int variant = engines;
        for (int i = 0; i < keywords.Length; i++)
            if (material.HasKeyword(keywords[i]) || GlobalKeywords.Contains(keywords[i].Id)) variant |= 16 << i;
        return variant;
    }

    internal IEnumerable<string> KeywordsOf(int variant) => AllKeywords.Where((_, place) => (variant & (1 << place)) != 0);

    internal int VariantOf(ReadOnlySpan<string> names)
    {
        int variant = 0, bit = 1;
        foreach (string keyword in AllKeywords)
        {
            if (names.Contains(keyword)) variant |= bit;
            bit <<= 1;
        }
        return variant;
    }

    private void Set(string what, string value)
    {
        switch (what)
        {
            case "queue":
                RenderQueue = int.TryParse(value, out int queue) ? queue : QueueByName(value);
                if (RenderQueue >= Engine.RenderQueue.Transparent) WritesDepth = false;
                break;
            case "blend" when Enum.TryParse<BlendMode>(value, ignoreCase: true, out var blend):
                Blend = blend;
                break;
            case "cull" when Enum.TryParse<CullMode>(value, ignoreCase: true, out var cull):
                Cull = cull;
                break;
            case "depth":
                TestsDepth = value != "off";
                WritesDepth = value == "on";
                break;
            case "covers":
                break;
            case "shadow":
                HasOwnOutline &= value != "plain";
                break;
            case "colors":
                WorksWithPaintedColors = value == "painted";
                break;
            default:
                Log.Error($"Shader {Name}: '#pragma {what} {value}' means nothing");
                break;
        }
    }

    private static int QueueByName(string name) => name switch
    {
        "Background" => Engine.RenderQueue.Background,
        "Cutout" => Engine.RenderQueue.Cutout,
        "Transparent" => Engine.RenderQueue.Transparent,
        "Overlay" => Engine.RenderQueue.Overlay,
        _ => Engine.RenderQueue.Solid,
    };

    [GeneratedRegex(@"#ifn?def ([A-Z][A-Z0-9_]+)")]
    private static partial Regex KeywordUse();

    [GeneratedRegex(@"(?m)^in vec4 (_\w+);")]
    private static partial Regex ObjectProperty();

    [GeneratedRegex(@"\b_\w+|(?<=\buniform \w+ )\w+")]
    private static partial Regex AnyProperty();

    [GeneratedRegex(@"(?m)^#include (\w+)")]
    private static partial Regex Included();

    [GeneratedRegex(@"(?m)^#pragma (\w+) (\w+)")]
    private static partial Regex Pragma();
}
