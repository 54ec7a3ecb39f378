namespace Tidewick.Engine.Synthesis;

/// <summary>The samples of a sound that is being made; layers add themselves to it.</summary>
/// <remarks>
/// What passes the end of a loop is written on at its start, so that tails cross the seam and no fade is needed.
/// A short sound's tape grows with what is recorded on it.
/// </remarks>
internal sealed class Tape(double seconds, bool isLoop)
{
    public const int Rate = SoundWorld.Rate;

    private float[] samples = new float[Math.Max(1, (int)Math.Round(seconds * Rate))];
    private int length = Math.Max(1, (int)Math.Round(seconds * Rate));

    public bool IsLoop => isLoop;
    public double Seconds => (double)length / Rate;

    /// <summary>Seconds of a quarter note, for music.</summary>
    public double BeatSeconds { get; init; } = 0.5;
    public Span<float> Samples => samples.AsSpan(0, length);

    public void Add(double start, ReadOnlySpan<double> part)
    {
        int at = (int)(start * Rate);
        if (!isLoop) GrowTo(at + part.Length);
        var into = Samples;
        for (int i = 0, place = at % into.Length; i < part.Length; i++)
        {
            into[place] += (float)part[i];
            if (++place == into.Length) place = 0;
        }
    }

    /// <summary>The nearest frequency that fits a whole number of times into a loop, so that its seam isn't heard.</summary>
    public double Fit(double hz) => isLoop && hz > 0 ? Math.Max(1, Math.Round(hz * Seconds)) / Seconds : hz;

    private void GrowTo(int end)
    {
        if (end <= length) return;

        if (end > samples.Length) Array.Resize(ref samples, Math.Max(end, samples.Length * 2));
        length = end;
    }
}
