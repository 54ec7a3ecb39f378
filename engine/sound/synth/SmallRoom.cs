namespace Tidewick.Engine.Synthesis;

/// <summary>A small room around a sound: four delay lines that feed each other.</summary>
internal static class SmallRoom
{
    public static void Add(Tape tape, double loudness)
    {
        const int lines = 4;
        ReadOnlySpan<int> lengths = [1433, 1811, 2251, 2657];
        var line = new double[lines][];
        for (int k = 0; k < lines; k++) line[k] = new double[lengths[k]];

        float[] dry = tape.Samples.ToArray();
        // A loop is heard twice and the second time kept, so that the room already rings at its start.
        int start = tape.IsLoop ? dry.Length : 0, end = tape.IsLoop ? dry.Length * 2 : dry.Length + Tape.Rate;
        var wet = new double[end - start];
        Span<double> dulled = stackalloc double[lines];
        for (int i = 0; i < end; i++)
        {
            double sum = 0;
            for (int k = 0; k < lines; k++) sum += dulled[k] += 0.45 * (line[k][i % lengths[k]] - dulled[k]);
            double input = i < dry.Length || tape.IsLoop ? dry[i % dry.Length] : 0;
            for (int k = 0; k < lines; k++) line[k][i % lengths[k]] = input + (0.8 * (dulled[k] - (sum / 2)));
            if (i >= start) wet[i - start] = loudness * sum;
        }
        tape.Add(0, wet);
    }
}
