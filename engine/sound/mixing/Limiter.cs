namespace Tidewick.Engine.Mixing;

/// <summary>Keeps everything under full scale. It looks a moment ahead, so that it is down before the peak comes.</summary>
internal sealed class Limiter
{
    private const int Stride = 32; // frames that it looks ahead
    private const float Ceiling = 0.97f;

    private readonly float[] ahead = new float[Stride * 2];
    private float gain = 1, allowed = 1;

    public void Run(Span<float> stereo)
    {
        Span<float> coming = stackalloc float[Stride * 2];
        for (int start = 0; start < stereo.Length; start += Stride * 2)
        {
            var part = stereo.Slice(start, Stride * 2);
            part.CopyTo(coming);
            float peak = 0;
            foreach (float x in coming) peak = MathF.Max(peak, MathF.Abs(x));
            float next = peak > Ceiling ? Ceiling / peak : 1;

            // The part that leaves now and the one that comes both allow the gain at which this one ends.
            float end = MathF.Min(MathF.Min(allowed, next), gain + ((1 - gain) * 0.01f));
            float change = (end - gain) / Stride;
            for (int i = 0; i < part.Length; i += 2, gain += change)
            {
                part[i] = ahead[i] * gain;
                part[i + 1] = ahead[i + 1] * gain;
            }
            (gain, allowed) = (end, next);
            coming.CopyTo(ahead);
        }
    }
}
