namespace Tidewick.Engine.Mixing;

/// <summary>Moves all sound up or down without changing its length.</summary>
/// <remarks>Two readers run along the latest sound at another speed. Each jumps back when it has run out, and is silent while it jumps.</remarks>
internal sealed class PitchShifter
{
    private const int Window = 2400, Length = 4096;

    private readonly float[] past = new float[Length * 2];
    private int at;
    private float way, wet;

    /// <param name="factor">0.5 is an octave down.</param>
    public void Run(Span<float> left, Span<float> right, float factor)
    {
        float target = MathF.Abs(factor - 1) < 0.001f ? 0 : 1;
        if (wet == 0 && target == 0)
        {
            // Keeps the latest sound, so that it can start at any time.
            for (int i = 0; i < left.Length; i++) Keep(left[i], right[i]);
            return;
        }
        float change = (target - wet) / left.Length, step = (1 - factor) / Window;
        for (int i = 0; i < left.Length; i++, wet += change)
        {
            Keep(left[i], right[i]);
            way += step;
            way -= MathF.Floor(way);
            float other = way < 0.5f ? way + 0.5f : way - 0.5f;
            float share = MathF.Sin(MathF.PI * way);
            share *= share;
            left[i] += wet * ((share * Read(way, 0)) + ((1 - share) * Read(other, 0)) - left[i]);
            right[i] += wet * ((share * Read(way, 1)) + ((1 - share) * Read(other, 1)) - right[i]);
        }
        wet = target;
    }

    private void Keep(float left, float right)
    {
        at = (at + 1) & (Length - 1);
        past[at * 2] = left;
        past[(at * 2) + 1] = right;
    }

    private float Read(float part, int channel)
    {
        float delay = part * Window;
        int whole = (int)delay;
        float a = past[(((at - whole) & (Length - 1)) * 2) + channel], b = past[(((at - whole - 1) & (Length - 1)) * 2) + channel];
        return a + ((b - a) * (delay - whole));
    }
}
