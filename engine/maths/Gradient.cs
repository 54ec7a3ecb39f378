namespace Tidewick.Engine;

public struct ColorKey(float time, Color color)
{
    public float time = time;
    public Color color = color;
}

public struct AlphaKey(float time, float alpha)
{
    public float time = time, alpha = alpha;
}

/// <summary>Colours over 0 to 1, with a separate course for how opaque they are. White without keys.</summary>
public sealed class Gradient
{
    // Copies of a template take these along.
    [Authored] private ColorKey[] colors = [];
    [Authored] private AlphaKey[] alphas = [];
    [Authored] private bool isStepped;

    public Gradient() { }

    /// <summary>Takes the keys in any order.</summary>
    public Gradient(ReadOnlySpan<ColorKey> colors, ReadOnlySpan<AlphaKey> alphas) => SetKeys(colors, alphas);

    /// <summary>From one colour to another.</summary>
    public Gradient(Color start, Color end)
        : this([new ColorKey(0f, start), new ColorKey(1f, end)], [new AlphaKey(0f, start.a), new AlphaKey(1f, end.a)]) { }

    /// <summary>Jumps from key to key: each holds backwards to the one before it.</summary>
    public bool IsStepped { get => isStepped; set => isStepped = value; }

    /// <summary>In order of time. The alpha of these colours counts for nothing.</summary>
    public ReadOnlySpan<ColorKey> Colors => colors;

    public void SetKeys(ReadOnlySpan<ColorKey> newColors, ReadOnlySpan<AlphaKey> newAlphas)
    {
        colors = newColors.ToArray();
        alphas = newAlphas.ToArray();
        Array.Sort(colors, static (a, b) => a.time.CompareTo(b.time));
        Array.Sort(alphas, static (a, b) => a.time.CompareTo(b.time));
    }

    public Color Evaluate(float time)
    {
        var color = Color.White;
        if (colors.Length > 0)
        {
            int next = 0;
            while (next < colors.Length - 1 && colors[next].time < time) next++;
            ref readonly var b = ref colors[next];
            ref readonly var a = ref colors[Math.Max(next - 1, 0)];
            color = Color.Lerp(a.color, b.color, Progress(a.time, b.time, time));
        }
        color.a = 1f;
        if (alphas.Length > 0)
        {
            int next = 0;
            while (next < alphas.Length - 1 && alphas[next].time < time) next++;
            ref readonly var b = ref alphas[next];
            ref readonly var a = ref alphas[Math.Max(next - 1, 0)];
            color.a = Maths.Lerp(a.alpha, b.alpha, Progress(a.time, b.time, time));
        }
        return color;
    }

    /// <summary>A copy with every key multiplied.</summary>
    public static Gradient operator *(Gradient a, Color glass) => new(
        Array.ConvertAll(a.colors, k => new ColorKey(k.time, k.color * glass)), Array.ConvertAll(a.alphas, k => new AlphaKey(k.time, k.alpha * glass.a)))
    { isStepped = a.isStepped };

    private float Progress(float from, float to, float time) => IsStepped || from == to ? 1f : Maths.InverseLerp(from, to, time);
}
