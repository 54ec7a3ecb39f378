namespace Tidewick.Engine;

/// <summary>A number that is drawn anew for each particle, and may change while its system runs.</summary>
/// <remarks>In content files: <c>2</c>, anything <c>from 1 to 2</c> as <c>[1 2]</c>, or <c>{ low: curve high: curve }</c> over the system's run.</remarks>
public readonly struct VariedFloat
{
    // Copies of a template take these along.
    [Authored] private readonly float low, high;
    [Authored] private readonly Curve? lowCurve, highCurve;

    private VariedFloat(float low, float high, Curve? lowCurve, Curve? highCurve) =>
        (this.low, this.high, this.lowCurve, this.highCurve) = (low, high, lowCurve, highCurve);

    public static VariedFloat Between(float low, float high) => new(low, high, null, null);

    /// <summary>Along a curve over the system's run, 0 to 1.</summary>
    public static VariedFloat Over(Curve curve, float factor = 1f) => new(factor, factor, curve, curve);

    /// <summary>Anything between two curves over the system's run.</summary>
    public static VariedFloat Between(Curve low, Curve high, float factor = 1f) => new(factor, factor, low, high);

    /// <summary>The least value; for curves, their factor.</summary>
    public float Low => low;

    /// <summary>The greatest value; for curves, their factor.</summary>
    public float High => high;
    public bool IsCurve => lowCurve is not null;

    /// <param name="time">How much of the system's run is over, 0 to 1.</param>
    /// <param name="draw">0 gives the least value, 1 the greatest.</param>
    public float Evaluate(float time, float draw)
    {
        if (lowCurve is null || highCurve is null) return low + ((high - low) * draw);

        float least = lowCurve.Evaluate(time);
        return (ReferenceEquals(lowCurve, highCurve) ? least : least + ((highCurve.Evaluate(time) - least) * draw)) * high;
    }

    public static implicit operator VariedFloat(float value) => new(value, value, null, null);

    /// <summary>The same variation, stronger or weaker.</summary>
    public static VariedFloat operator *(VariedFloat a, float k) => new(a.low * k, a.high * k, a.lowCurve, a.highCurve);

    public override string ToString() => FormattableString.Invariant($"{(IsCurve ? "curve * " : "")}{low} to {high}");

    internal static VariedFloat Read(Sheet sheet)
    {
        if (sheet.IsMap)
        {
            if (sheet["low"] is not { } low) return Over(CourseReader.ReadCurve(sheet));

            return Between(CourseReader.ReadCurve(low), CourseReader.ReadCurve(sheet["high"] ?? low));
        }
        if (!sheet.IsList) return sheet.Number;

        return sheet.Items is [var from, var to] ? Between(from.Number, to.Number)
            : throw new SheetException(sheet.Line, $"'{sheet}' is not a number, [least greatest], or a curve {{ time: value }}");
    }
}
