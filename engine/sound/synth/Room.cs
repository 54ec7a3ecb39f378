namespace Tidewick.Engine.Synthesis;

/// <summary>A small room around a sound: four delay lines that feed each other.</summary>
internal static class Room
{
    public static void Add(Canvas canvas, double loudness)
    {
        const int lines = 4;
        ReadOnlySpan<int> lengths = [1433, 1811, 2251, 2657];
        var line = new double[lines][];
        for (int k = 0; k < lines; k++) line[k] = new double[lengths[k]];

        float[] dry = canvas.Samples.ToArray();
        // A loop is heard twice and the second time kept, so that the room already rings at its start.
        int start = canvas.IsLoop ? dry.Length : 0, end = canvas.IsLoop ? dry.Length * 2 : dry.Length + Canvas.Rate;
        var wet = new double[end - start];
        Span<double> dulled = stackalloc double[lines];
        for (int i = 0; i < end; i++)
        {
            double sum = 0;
            for (int k = 0; k < lines; k++) sum += dulled[k] += 0.45 * (line[k][i % lengths[k]] - dulled[k]);
            double input = i < dry.Length || canvas.IsLoop ? dry[i % dry.Length] : 0;
            for (int k = 0; k < lines; k++) line[k][i % lengths[k]] = input + (0.8 * (dulled[k] - (sum / 2)));
            if (i >= start) wet[i - start] = loudness * sum;
        }
        canvas.Add(0, wet);
    }
}
