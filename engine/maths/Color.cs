namespace Tidewick.Engine;

/// <summary>A colour as painted on a screen (sRGB), channels 0 to 1; brighter ones may go beyond.</summary>
/// <remarks>Saved games store this type by name with exactly these fields: add no field and no settable property.</remarks>
public struct Color(float r, float g, float b, float a = 1f) : IEquatable<Color>
{
    public float r = r, g = g, b = b, a = a;

    public static Color White => new(1, 1, 1);
    public static Color Black => new(0, 0, 0);
    public static Color Grey => new(0.5f, 0.5f, 0.5f);
    public static Color Red => new(1, 0, 0);
    public static Color Green => new(0, 1, 0);
    public static Color Blue => new(0, 0, 1);
    public static Color Yellow => new(1, 1, 0);
    public static Color Clear => default;

    /// <summary>The same colour as amounts of light, for mixing and shading; alpha stays.</summary>
    public readonly Color Linear => new(ToLinear(r), ToLinear(g), ToLinear(b), a);

    /// <summary>Amounts of light as a colour to paint; alpha stays.</summary>
    public readonly Color Gamma => new(ToGamma(r), ToGamma(g), ToGamma(b), a);

    public readonly Color WithAlpha(float alpha) => new(r, g, b, alpha);

    /// <summary>From hue, saturation and brightness, each 0 to 1. Hue goes round; brightness may go beyond.</summary>
    public static Color FromHsv(float hue, float saturation, float value)
    {
        return new(Channel(5f), Channel(3f), Channel(1f));

        float Channel(float offset)
        {
            float sector = Maths.Repeat(offset + (hue * 6f), 6f);
            return value * (1f - (saturation * Maths.Clamp01(MathF.Min(sector, 4f - sector))));
        }
    }

    public readonly (float Hue, float Saturation, float Value) ToHsv()
    {
        float most = MathF.Max(r, MathF.Max(g, b)), spread = most - MathF.Min(r, MathF.Min(g, b));
        if (spread <= 0f) return (0f, 0f, most);

        float sector = most == r ? (g - b) / spread : most == g ? 2f + ((b - r) / spread) : 4f + ((r - g) / spread);
        return ((sector < 0f ? sector + 6f : sector) / 6f, spread / most, most);
    }

    /// <summary>From a (t = 0) to b (t = 1); t is clamped.</summary>
    public static Color Lerp(Color a, Color b, float t) => LerpUnclamped(a, b, Maths.Clamp01(t));
    public static Color LerpUnclamped(Color a, Color b, float t) => a + ((b - a) * t);

    public static Color operator +(Color x, Color y) => new(x.r + y.r, x.g + y.g, x.b + y.b, x.a + y.a);
    public static Color operator -(Color x, Color y) => new(x.r - y.r, x.g - y.g, x.b - y.b, x.a - y.a);
    public static Color operator *(Color x, Color y) => new(x.r * y.r, x.g * y.g, x.b * y.b, x.a * y.a);
    public static Color operator *(Color x, float k) => new(x.r * k, x.g * k, x.b * k, x.a * k);
    public static Color operator /(Color x, float k) => x * (1f / k);
    public static bool operator ==(Color x, Color y) => (Vector4)x == (Vector4)y;
    public static bool operator !=(Color x, Color y) => !(x == y);

    public readonly bool Equals(Color other) => r.Equals(other.r) && g.Equals(other.g) && b.Equals(other.b) && a.Equals(other.a);
    public override readonly bool Equals(object? other) => other is Color c && Equals(c);
    public override readonly int GetHashCode() => HashCode.Combine(r, g, b, a);
    public override readonly string ToString() => FormattableString.Invariant($"RGBA({r:F3}, {g:F3}, {b:F3}, {a:F3})");

    private static float ToLinear(float x) => x <= 0.04045f ? x / 12.92f : MathF.Pow((x + 0.055f) / 1.055f, 2.4f);
    private static float ToGamma(float x) => x <= 0.0031308f ? x * 12.92f : (1.055f * MathF.Pow(x, 1f / 2.4f)) - 0.055f;
}
