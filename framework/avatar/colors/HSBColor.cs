namespace QuillfenVR;

/// <summary>A colour by hue, saturation and brightness, each from 0 to 1: what one turns when one looks for a colour.</summary>
public struct HSBColor(float h, float s, float b, float a = 1f)
{
    private const float RimShift = 0.15f, FoldShift = 0.3f, Darker = 0.75f;

    public float h = h, s = s, b = b, a = a;

    public HSBColor(Color color) : this(0f, 0f, 0f, color.a)
    {
        if (MathF.Max(color.r, MathF.Max(color.g, color.b)) > 0f) (h, s, b) = color.ToHsv();
    }

    /// <summary>A hue beyond the full turn is black.</summary>
    public readonly Color ToColor() => (h > 1f && s != 0f ? Color.Black : Color.FromHsv(h, s, b)) with { a = a };

    /// <summary>What goes with a colour: darker and a little colder at the edges, and still darker in folds.</summary>
    public static (Color Rim, Color Fold) ShadesOf(Color color)
    {
        var shade = new HSBColor(color);
        shade.h += shade.h > RimShift ? -RimShift : 1f - RimShift;
        shade.b *= Darker;
        var rim = shade.ToColor();
        shade.h += shade.h < 1f - FoldShift ? FoldShift : FoldShift - 1f;
        shade.b *= Darker;
        return (rim, shade.ToColor());
    }
}
