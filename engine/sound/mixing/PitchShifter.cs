namespace Tidewick.Engine.Mixing;

/// <summary>Moves all sound up or down without changing its length.</summary>
/// <remarks>Two readers run along the latest sound at another speed. Each jumps back when it has run out, and is silent while it jumps.</remarks>
internal sealed class PitchShifter
{
    private const int Window = 2400;

    private readonly DelayLine past = new(4096);
    private float way, wet;

    /// <param name="factor">0.5 is an octave down.</param>
    public void Run(Span<float> left, Span<float> right, float factor)
    {
        float target = MathF.Abs(factor - 1) < 0.001f ? 0 : 1;
        if (wet == 0 && target == 0)
        {
            // Keeps the latest sound, so that it can start at any time.
            for (int i = 0; i < left.Length; i++) past.Keep(left[i], right[i]);
            return;
        }
        float change = (target - wet) / left.Length, step = (1 - factor) / Window;
        for (int i = 0; i < left.Length; i++, wet += change)
        {
            past.Keep(left[i], right[i]);
            way += step;
            way -= MathF.Floor(way);
            float other = way < 0.5f ? way + 0.5f : way - 0.5f;
            float share = MathF.Sin(MathF.PI * way);
            share *= share;
            var (one, two) = (past.Read(way * Window), past.Read(other * Window));
            left[i] += wet * ((share * one.Left) + ((1 - share) * two.Left) - left[i]);
            right[i] += wet * ((share * one.Right) + ((1 - share) * two.Right) - right[i]);
        }
        wet = target;
    }
}
