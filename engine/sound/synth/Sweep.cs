using System.Globalization;

namespace Tidewick.Engine.Synthesis;

/// <summary>A value of a sound layer: <c>3</c> stays, <c>3>5</c> glides over the layer's length, <c>3~5</c> is drawn anew each time.</summary>
internal readonly record struct Sweep(double From, double To, bool IsChoice = false)
{
    public static implicit operator Sweep(double value) => new(value, value);

    public static Sweep Read(Sheet sheet)
    {
        string text = sheet.Text;
        int cut = text.IndexOfAny(['>', '~']);
        bool fits = double.TryParse(cut < 0 ? text : text[..cut], NumberStyles.Float, CultureInfo.InvariantCulture, out double from);
        double to = from;
        if (cut >= 0) fits &= double.TryParse(text[(cut + 1)..], NumberStyles.Float, CultureInfo.InvariantCulture, out to);
        return fits ? new(from, to, cut >= 0 && text[cut] == '~') : throw new SheetException(sheet.Line, $"'{sheet}' is not a number, 3>5 or 3~5");
    }

    /// <summary>The value that holds this time; where it glides, the first one.</summary>
    public double Draw(Random dice) => IsChoice ? From + ((To - From) * dice.NextDouble()) : From;

    /// <summary>Where the value starts and ends this time.</summary>
    public (double From, double To) DrawEnds(Random dice)
    {
        double value = Draw(dice);
        return (value, IsChoice ? value : To);
    }
}
