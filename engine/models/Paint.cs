namespace Tidewick.Engine;

/// <summary>How a part's surface looks. What a group is painted, its parts are too, unless they say otherwise.</summary>
/// <param name="Low">The colour at grade 0, as light (linear).</param>
/// <param name="High">The colour at grade 1.</param>
/// <param name="StripeCount">0 for none; every second stripe has its own colour.</param>
/// <param name="Inside">The colour where a bite is missing; none for that of the surface.</param>
/// <param name="AreStripesAround">They follow each other around the shape, not along it.</param>
internal readonly record struct Paint(
    Vector3 Low, Vector3 High, Finish Finish, float StripeCount = 0, bool AreStripesAround = false, Vector3 Stripe = default, float Tint = 1, Vector3? Inside = null)
{
    // sRGB, near enough, and the same both ways.
    private const float Gamma = 2.2f;

    public static Paint Plain { get; } = new(Light(new Color(1, 0.945f, 0.839f)), Light(new Color(1, 0.945f, 0.839f)), new Finish(0.25f));

    public Paint With(PartText part, Palette palette, float tint)
    {
        var (low, high) = (Low, High);
        if (part["color"] is { } color)
        {
            low = Ink(palette, color.IsList ? color.Items[0] : color);
            high = Ink(palette, color.IsList ? color.Items[^1] : color);
        }
        var inside = part["flesh"] is { } flesh ? Ink(palette, flesh) : part["color"] is null ? Inside : null;
        var finish = new Finish(part.Number("gloss", Finish.gloss), part.Number("glow", Finish.glow), part.Number("thin", Finish.thin));
        if (part["stripes"] is not { } stripes) return new(low, high, finish, Tint: Tint * tint, Inside: inside);

        if (stripes.Items is not [var count, { Text: "around" or "along" } way, var stripe])
            throw new SheetException(stripes.Line, "stripes are a number, around or along, and a colour: [8 along cream]");
        return new(low, high, finish, count.Number, way.Text == "around", Ink(palette, stripe), Tint * tint, inside);
    }

    /// <summary>What shows where a bite is missing: damp, and of one colour.</summary>
    public Paint Flesh => new(Inside ?? Vector3.Lerp(Low, High, 0.5f), Inside ?? Vector3.Lerp(Low, High, 0.5f), Finish, Tint: Tint);

    /// <summary>The colour at a point, as light.</summary>
    public Vector3 At(float grade, bool isStriped) => (isStriped ? Stripe : Vector3.Lerp(Low, High, grade)) * Tint;

    public bool IsStriped(in Face face) => StripeCount > 0 && (int)((AreStripesAround ? face.Around : face.Along) * StripeCount) % 2 == 1;

    public static Vector3 Light(Color c) => new(MathF.Pow(c.r, Gamma), MathF.Pow(c.g, Gamma), MathF.Pow(c.b, Gamma));
    public static Color Painted(Vector3 light) => new(MathF.Pow(light.x, 1 / Gamma), MathF.Pow(light.y, 1 / Gamma), MathF.Pow(light.z, 1 / Gamma));

    private static Vector3 Ink(Palette palette, Sheet name) =>
        Light(palette.Find(name.Text) ?? throw new SheetException(name.Line, $"'{name}' is neither a colour of the palette nor #RRGGBB"));
}
