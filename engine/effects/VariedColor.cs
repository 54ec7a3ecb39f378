namespace Tidewick.Engine;

/// <summary>A colour that is drawn anew for each particle, and may change while its system runs.</summary>
/// <remarks>
/// In content files: <c>coral</c>, any blend of two as <c>[cream sand]</c>, one out of three or more as <c>[coral sun lagoon]</c>,
/// or <c>{ 0: sun 1: berry }</c> over the system's run.
/// </remarks>
public readonly struct VariedColor
{
    private enum Kind { Blend, OverRun, OneOf }

    // Copies of a template take these along.
    [Authored] private readonly Kind kind;
    [Authored] private readonly Color low, high;
    [Authored] private readonly Gradient? lowGradient, highGradient;

    private VariedColor(Kind kind, Color low, Color high, Gradient? lowGradient = null, Gradient? highGradient = null) =>
        (this.kind, this.low, this.high, this.lowGradient, this.highGradient) = (kind, low, high, lowGradient, highGradient);

    public static VariedColor Between(Color low, Color high) => new(Kind.Blend, low, high);

    /// <summary>Along a gradient over the system's run.</summary>
    public static VariedColor Over(Gradient gradient) => Between(gradient, gradient);

    /// <summary>Anything between two gradients over the system's run.</summary>
    public static VariedColor Between(Gradient low, Gradient high) => new(Kind.OverRun, low.Evaluate(0), high.Evaluate(0), low, high);

    /// <summary>Anywhere on a gradient.</summary>
    public static VariedColor OneOf(Gradient gradient) => new(Kind.OneOf, gradient.Evaluate(0), gradient.Evaluate(1), gradient, gradient);

    /// <summary>The colour itself, or one end of what it can be.</summary>
    public Color Color => high;
    public Color Low => low;

    /// <param name="time">How much of the system's run is over, 0 to 1.</param>
    /// <param name="draw">Where between its ends the colour lies, 0 to 1.</param>
    public Color Evaluate(float time, float draw) => kind switch
    {
        Kind.OneOf => lowGradient!.Evaluate(draw),
        Kind.OverRun => Color.Lerp(lowGradient!.Evaluate(time), highGradient!.Evaluate(time), draw),
        _ => Color.Lerp(low, high, draw),
    };

    /// <summary>The same variation seen through coloured glass. Colours to choose from stay as they are.</summary>
    public static VariedColor operator *(VariedColor a, Color glass) => a.kind switch
    {
        Kind.Blend => Between(a.low * glass, a.high * glass),
        Kind.OverRun => Between(a.lowGradient! * glass, a.highGradient! * glass),
        _ => a,
    };

    public static implicit operator VariedColor(Color color) => new(Kind.Blend, color, color);

    public override string ToString() => $"{kind}: {low} to {high}";

    internal static VariedColor Read(Sheet sheet)
    {
        if (sheet.IsMap) return Over(CourseReader.ReadGradient(sheet));
        if (!sheet.IsList || sheet.Items[0].TryNumber(out _)) return ValueReader.ReadColor(sheet);
        if (sheet.Items is [var a, var b]) return Between(ValueReader.ReadColor(a), ValueReader.ReadColor(b));

        // Steps hold backwards from their keys, so that each colour gets an equal share.
        var keys = sheet.Items.Select((color, i) => new ColorKey((i + 1f) / sheet.Items.Count, ValueReader.ReadColor(color)));
        return OneOf(new Gradient([.. keys], []) { IsStepped = true });
    }
}
