using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Runtime.Intrinsics;

namespace Tidewick.Engine.Mixing;

/// <summary>Reads a clip between its samples, so that it can play at any speed.</summary>
/// <remarks>
/// Each output sample is a weighted sum of the 16 around it. Played faster, a clip would have tones that the output can't hold
/// and that would come back as false ones: for higher speeds there are weights that leave them out.
/// </remarks>
internal static class Resampler
{
    private const int Taps = 16, Phases = 128;

    // A row holds the weights of a phase, then by how much each differs in the next.
    private const int Row = Taps * 2;
    private static readonly double[] TopSpeeds = [1.02, 1.35, 1.8, 2.5, 4];
    private static readonly float[][] Weights = [.. TopSpeeds.Select(Table)];

    /// <summary>Reads a stretch of one channel. Beyond the ends lies silence, or the other end of a loop.</summary>
    /// <param name="from">Samples of the clip for one of the output at the start of the stretch.</param>
    /// <param name="to">The same at its end.</param>
    public static void Read(ClipData clip, int channel, double position, double from, double to, bool isLoop, Span<float> into)
    {
        if (from == 1 && to == 1 && position == Math.Floor(position))
        {
            Copy(clip, channel, (int)position, isLoop, into);
            return;
        }
        double bend = (to - from) / into.Length, step = from + (bend / 2), end = position + ((from + to) / 2 * into.Length);
        bool isInside = clip.Channels == 1 && Math.Min(position, end) >= Taps && Math.Max(position, end) < clip.Length - Taps;
        var weights = WeightsFor(Math.Abs(to));
        if (isInside) ReadInside(clip.Samples.Span, weights, position, step, bend, into);
        else ReadEdge(clip, channel, weights, position, step, bend, isLoop, into);
        GC.KeepAlive(clip); // its samples go with it
    }

    public static double Wrap(double position, int length)
    {
        if (position >= 0 && position < length) return position;

        position %= length;
        return position < 0 ? position + length : position;
    }

    private static void ReadInside(ReadOnlySpan<float> clip, float[] weights, double position, double step, double bend, Span<float> into)
    {
        ref float samples = ref MemoryMarshal.GetReference(clip), rows = ref weights[0];
        for (int i = 0; i < into.Length; i++, position += step, step += bend)
        {
            int at = (int)position;
            float phase = (float)(position - at) * Phases;
            into[i] = Sum(ref Unsafe.Add(ref samples, at - (Taps / 2) + 1), ref Unsafe.Add(ref rows, (int)phase * Row), phase - (int)phase);
        }
    }

    private static void ReadEdge(ClipData clip, int channel, float[] weights, double position, double step, double bend, bool isLoop, Span<float> into)
    {
        var samples = clip.Samples.Span;
        Span<float> around = stackalloc float[Taps];
        for (int i = 0; i < into.Length; i++, position += step, step += bend)
        {
            int at = (int)Math.Floor(position);
            float phase = (float)(position - at) * Phases;
            for (int tap = 0; tap < Taps; tap++) around[tap] = At(clip, samples, channel, at - (Taps / 2) + 1 + tap, isLoop);
            into[i] = Sum(ref around[0], ref weights[(int)phase * Row], phase - (int)phase);
        }
    }

    private static void Copy(ClipData clip, int channel, int position, bool isLoop, Span<float> into)
    {
        var samples = clip.Samples.Span;
        if (clip.Channels == 1 && position >= 0 && position + into.Length <= clip.Length) samples.Slice(position, into.Length).CopyTo(into);
        else for (int i = 0; i < into.Length; i++) into[i] = At(clip, samples, channel, position + i, isLoop);
        GC.KeepAlive(clip);
    }

    private static float At(ClipData clip, ReadOnlySpan<float> samples, int channel, int place, bool isLoop)
    {
        if (isLoop) place = (int)Wrap(place, clip.Length);
        return place >= 0 && place < clip.Length ? samples[(place * clip.Channels) + channel] : 0;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private static float Sum(ref float samples, ref float row, float between)
    {
        const nuint half = Taps / 2;
        var part = Vector256.Create(between);
        var first = Vector256.LoadUnsafe(ref row) + (Vector256.LoadUnsafe(ref row, 2 * half) * part);
        var second = Vector256.LoadUnsafe(ref row, half) + (Vector256.LoadUnsafe(ref row, 3 * half) * part);
        return Vector256.Sum((first * Vector256.LoadUnsafe(ref samples)) + (second * Vector256.LoadUnsafe(ref samples, half)));
    }

    private static float[] WeightsFor(double speed)
    {
        int place = 0;
        while (speed > TopSpeeds[place] && place < TopSpeeds.Length - 1) place++;
        return Weights[place];
    }

    private static float[] Table(double topSpeed)
    {
        double open = 0.94 / topSpeed; // the part of the band that passes
        var table = new float[(Phases + 1) * Row];
        for (int phase = 0; phase <= Phases; phase++)
        {
            var weights = table.AsSpan(phase * Row, Taps);
            float sum = 0;
            for (int tap = 0; tap < Taps; tap++)
            {
                double x = tap - (Taps / 2) + 1 - ((double)phase / Phases);
                double window = Math.Cos(Math.PI * x / (Taps + 1)); // falls to nothing at both ends
                sum += weights[tap] = (float)(Sinc(x * open) * window * window);
            }
            for (int tap = 0; tap < Taps; tap++) weights[tap] /= sum;
        }
        for (int i = 0; i < Phases * Row; i++)
            if (i % Row >= Taps) table[i] = table[i - Taps + Row] - table[i - Taps];
        return table;

        static double Sinc(double x) => Math.Abs(x) < 1e-9 ? 1 : Math.Sin(Math.PI * x) / (Math.PI * x);
    }
}
