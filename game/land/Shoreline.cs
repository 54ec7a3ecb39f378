using System.Numerics;
using System.Runtime.CompilerServices;
using Vector2 = Tidewick.Engine.Vector2;

/// <summary>The closed line between land and water. Whoever lays ground asks for its distance thousands of times, so it looks at as many pieces at once as the processor can.</summary>
public sealed class Shoreline
{
    private static readonly Vector2 FarOff = new(1e9f, 1e9f);

    private readonly Vector<float>[] fromX, fromY, toY, wayX, wayY;

    public Shoreline(ReadOnlySpan<Vector2> corners)
    {
        int lanes = Vector<float>.Count, count = (corners.Length + lanes - 1) / lanes;
        (fromX, fromY, toY, wayX, wayY) = (new Vector<float>[count], new Vector<float>[count], new Vector<float>[count], new Vector<float>[count], new Vector<float>[count]);
        for (int i = 0; i < count * lanes; i++)
        {
            // What is left of the last ones is a piece that nobody comes near.
            var (from, to) = i < corners.Length ? (corners[i], corners[(i + 1) % corners.Length]) : (FarOff, FarOff + new Vector2(100f, 0f));
            Put(fromX, from.x);
            Put(fromY, from.y);
            Put(toY, to.y);
            Put(wayX, to.x - from.x);
            Put(wayY, to.y - from.y);

            void Put(Vector<float>[] all, float value) => all[i / lanes] = all[i / lanes].WithElement(i % lanes, value);
        }
    }

    /// <summary>Metres to the shore, negative in the water.</summary>
    // Compiled when first called, and not ahead: only then is it known how much the processor can do at once.
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public float Inland(Vector2 at)
    {
        Vector<float> x = new(at.x), y = new(at.y), least = new(float.MaxValue);
        var crossed = Vector<int>.Zero;
        for (int i = 0; i < fromX.Length; i++)
        {
            Vector<float> alongX = wayX[i], alongY = wayY[i], thereX = x - fromX[i], thereY = y - fromY[i];
            var share = ((thereX * alongX) + (thereY * alongY)) / ((alongX * alongX) + (alongY * alongY));
            share = Vector.Min(Vector.Max(share, Vector<float>.Zero), Vector<float>.One);
            Vector<float> gapX = thereX - (alongX * share), gapY = thereY - (alongY * share);
            least = Vector.Min(least, (gapX * gapX) + (gapY * gapY));
            // A line from here to the east crosses the shore an odd number of times if this is land.
            crossed ^= (Vector.GreaterThan(toY[i], y) ^ Vector.GreaterThan(fromY[i], y)) & Vector.LessThan(x, fromX[i] + (alongX * thereY / alongY));
        }
        float nearest = float.MaxValue;
        bool isInside = false;
        for (int i = 0; i < Vector<float>.Count; i++)
        {
            nearest = MathF.Min(nearest, least[i]);
            isInside ^= crossed[i] != 0;
        }
        return isInside ? MathF.Sqrt(nearest) : -MathF.Sqrt(nearest);
    }
}
