/*
 * Turns the list of values that a LensManager gathers into its single result. The manager hands
 * them over oldest first and refills the list before each evaluation, so a method here may reorder
 * it, and the last item is the newest request. An empty list gives a fallback: the caller's
 * default where there is such a parameter, otherwise zeros or a bare name pattern. Methods with
 * that optional parameter need a lambda to serve as the manager's function.
 */
using System.Text;

namespace QuillfenVR;

/// <summary>Ways to fold the requests of a <see cref="LensManager{T}"/>. The default holds when there are none.</summary>
public static class LensUtils
{
    /// <summary>
    /// Shared between calls, so CombineColors has to empty it before adding, or colours of an
    /// earlier mix would stay in.
    /// </summary>
    private static readonly CombinedColorBuilder Mixer = new();

    /// <summary>
    /// The default counts only for an empty list: a lone false gives false even if the default is
    /// true.
    /// </summary>
    public static bool AnyTrue(List<bool> values, bool defaultValue = false) => values.Count == 0 ? defaultValue : values.Contains(true);
    public static bool AllTrue(List<bool> values, bool defaultValue = true) => values.Count == 0 ? defaultValue : !values.Contains(false);

    public static float Max(List<float> values, float defaultValue = 1f)
    {
        if (values.Count == 0) return defaultValue;

        // Starting below all numbers lets a negative list keep its own largest: -3 and -1 give -1,
        // where a start at 0 would give 0.
        float max = float.NegativeInfinity;
        foreach (float value in values) max = MathF.Max(max, value);
        return max;
    }

    public static float Min(List<float> values, float defaultValue = 1f)
    {
        if (values.Count == 0) return defaultValue;

        float min = float.PositiveInfinity;
        foreach (float value in values) min = MathF.Min(min, value);
        return min;
    }

    public static float Average(List<float> values, float defaultValue = 1f)
    {
        if (values.Count == 0) return defaultValue;

        float sum = 0f;
        foreach (float value in values) sum += value;
        return sum / values.Count;
    }

    /// <summary>
    /// The default is no factor, only the answer for an empty list: 0.5 and 0.5 give 0.25 whatever
    /// it is.
    /// </summary>
    public static float Multiply(List<float> values, float defaultValue = 1f)
    {
        if (values.Count == 0) return defaultValue;

        float product = 1f;
        foreach (float value in values) product *= value;
        return product;
    }

    /// <summary>What was asked for last; a request whose value changes keeps its place.</summary>
    public static T MostRecentObject<T>(List<T> values, T defaultValue = null) where T : class => values.Count == 0 ? defaultValue : values[^1];
    public static string MostRecentString(List<string> values, string defaultValue = "") => values.Count == 0 ? defaultValue : values[^1];

    /// <summary>Adds up all channels, alpha too; none give (0, 0, 0, 0).</summary>
    public static Color AddColors(List<Color> values)
    {
        var sum = default(Color);
        foreach (var c in values) sum = new(sum.r + c.r, sum.g + c.g, sum.b + c.b, sum.a + c.a);
        return sum;
    }

    /// <summary>Mixes equal parts of all colours like paint.</summary>
    public static Color CombineColors(List<Color> values, Color defaultValue = default)
    {
        if (values.Count == 0) return defaultValue;
        if (values.Count == 1) return values[0];

        Mixer.Clear();
        foreach (var color in values) Mixer.AddColor(color, 1f, values.Count);
        return Mixer.GetCombinedResult();
    }

    /// <summary>The pattern of a name: what stands before it, {0} or what replaces it, and what stands behind.</summary>
    public static AffixAndType CombineAffixAndTypes(List<AffixAndType> values)
    {
        // The loop below writes from left to right, so it needs the parts in enum order: those
        // before the name, the name, those behind it.
        values.Sort(SortByPriority);
        var pattern = new StringBuilder();
        bool hasName = false;
        foreach (var part in values)
        {
            if (part.affixType < NameAffixes.Name)
            {
                pattern.Append(part.affix).Append(' ');
                continue;
            }
            if (part.affixType > NameAffixes.Name)
            {
                // No name came before this suffix, so the placeholder goes in first. Setting
                // hasName below keeps a second suffix from adding another: "of Fire" and "II" give
                // "{0} of Fire II".
                if (!hasName) pattern.Append("{0}");
                pattern.Append(' ');
            }
            pattern.Append(part.affix);
            hasName = true;
        }
        // Reached without a name or suffix: "Big" alone gives "Big {0}", and an empty list gives
        // "{0}".
        if (!hasName) pattern.Append("{0}");
        return new AffixAndType(pattern.ToString(), default);
    }

    private static int SortByPriority(AffixAndType a, AffixAndType b) => a.affixType.CompareTo(b.affixType);
}
