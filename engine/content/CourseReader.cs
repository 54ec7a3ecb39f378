using System.Globalization;

namespace Tidewick.Engine;

/// <summary>Reads what runs its course: curves and gradients.</summary>
/// <remarks>
/// <code>
/// grow: [0 1 .3]           // evenly spaced over 0 to 1
/// grow: { 0: 0, .2: 1.1, 1: 1 }  // each value at its time
/// grow: [[0 0 0 2] [1 1]]  // keys in full: time, value, slopes in and out
/// glow: [sun coral berry]
/// </code>
/// Between its values a curve runs smoothly and never beyond them.
/// </remarks>
internal static class CourseReader
{
    public static Curve ReadCurve(Sheet sheet)
    {
        if (sheet.Items is [{ IsList: true }, ..]) return new Curve([.. sheet.Items.Select(ReadKey)]);

        var points = Points(sheet);
        var keys = new CurveKey[points.Count];
        for (int i = 0; i < keys.Length; i++)
        {
            float before = i == 0 ? Rise(0) : Rise(i - 1), after = i == keys.Length - 1 ? before : Rise(i);
            float slope = Slope(before, after);
            keys[i] = new CurveKey(points[i].Time, points[i].Value.Number, slope, slope);
        }
        return new Curve(keys);

        float Rise(int from) => from + 1 >= points.Count ? 0
            : (points[from + 1].Value.Number - points[from].Value.Number) / (points[from + 1].Time - points[from].Time);
    }

    /// <summary>How steeply a curve passes a point between two rises: the harmonic mean keeps to the gentler side, and peaks are level.</summary>
    internal static float Slope(float before, float after) => before * after <= 0 ? 0 : 2 * before * after / (before + after);

    public static Gradient ReadGradient(Sheet sheet)
    {
        var points = Points(sheet);
        var colors = points.Select(p => (p.Time, Color: ValueReader.ReadColor(p.Value))).ToArray();
        return new Gradient(
            [.. colors.Select(c => new ColorKey(c.Time, c.Color))],
            [.. colors.Select(c => new AlphaKey(c.Time, c.Color.a))]);
    }

    private static CurveKey ReadKey(Sheet key)
    {
        var n = key.Items;
        if (n.Count is < 2 or > 4) throw new SheetException(key.Line, $"'{key}' is not a key: [time value slope-in slope-out]");

        float slope = n.Count > 2 ? n[2].Number : 0;
        return new CurveKey(n[0].Number, n[1].Number, slope, n.Count > 3 ? n[3].Number : slope);
    }

    /// <summary>Values with their times, in order; evenly spaced over 0 to 1 if no times are given.</summary>
    internal static List<(float Time, Sheet Value)> Points(Sheet sheet)
    {
        if (sheet.IsMap)
        {
            return [.. sheet.Entries
                .Select(e => (float.TryParse(e.Key, NumberStyles.Float, CultureInfo.InvariantCulture, out float time)
                    ? time : throw new SheetException(e.Value.Line, $"'{e.Key}' is not a time"), e.Value))
                .OrderBy(p => p.Item1)];
        }
        if (!sheet.IsList) return [(0, sheet)];

        return [.. sheet.Items.Select((value, i) => (i / MathF.Max(sheet.Items.Count - 1, 1), value))];
    }
}
