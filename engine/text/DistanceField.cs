namespace Tidewick.Engine;

/// <summary>For each pixel of a painted shape, how far away its edge is: above 0 inside, below 0 outside.</summary>
/// <remarks>
/// Half-covered pixels tell where in them the edge runs. Squared distances spread first down the columns, then along the rows:
/// in each, the nearest source is found on the lower hull of the parabolas that all sources stand for.
/// </remarks>
internal sealed class DistanceField
{
    private const float Far = 1e10f;

    private float[] outside = [], inside = [], line = [], hullStart = [];
    private int[] hull = [];
    private int width;

    public void Measure(ReadOnlySpan<byte> coverage, int w, int h, int rowLength)
    {
        width = w;
        if (outside.Length < w * h) (outside, inside) = (new float[w * h], new float[w * h]);
        int longest = Math.Max(w, h);
        if (line.Length < longest) (line, hullStart, hull) = (new float[longest], new float[longest + 1], new int[longest]);

        for (int y = 0; y < h; y++)
        {
            for (int x = 0; x < w; x++)
            {
                float covered = coverage[(y * rowLength) + x] / 255f, toEdge = 0.5f - covered;
                int at = (y * w) + x;
                outside[at] = covered >= 1f ? 0 : covered <= 0f ? Far : toEdge > 0 ? toEdge * toEdge : 0;
                inside[at] = covered <= 0f ? 0 : covered >= 1f ? Far : toEdge < 0 ? toEdge * toEdge : 0;
            }
        }
        Spread(outside, w, h);
        Spread(inside, w, h);
    }

    /// <summary>Over a square of pixels.</summary>
    public float Average(int x, int y, int side)
    {
        float sum = 0;
        for (int dy = 0; dy < side; dy++)
        {
            for (int dx = 0; dx < side; dx++)
            {
                int at = ((y + dy) * width) + x + dx;
                sum += MathF.Sqrt(inside[at]) - MathF.Sqrt(outside[at]);
            }
        }
        return sum / (side * side);
    }

    private void Spread(float[] squares, int w, int h)
    {
        for (int x = 0; x < w; x++) SpreadLine(squares, x, w, h);
        for (int y = 0; y < h; y++) SpreadLine(squares, y * w, 1, w);
    }

    private void SpreadLine(float[] squares, int start, int step, int length)
    {
        int last = 0;
        hull[0] = 0;
        hullStart[0] = float.NegativeInfinity;
        line[0] = squares[start];
        for (int q = 1; q < length; q++)
        {
            line[q] = squares[start + (q * step)];
            float meet;
            do
            {
                int r = hull[last];
                meet = (line[q] - line[r] + ((float)q * q) - ((float)r * r)) / (2f * (q - r));
            }
            while (meet <= hullStart[last] && --last >= 0);
            last++;
            hull[last] = q;
            hullStart[last] = meet;
        }
        for (int q = 0, k = 0; q < length; q++)
        {
            while (k < last && hullStart[k + 1] < q) k++;
            int r = hull[k];
            squares[start + (q * step)] = line[r] + ((float)(q - r) * (q - r));
        }
    }
}
