using System.Numerics;
using System.Runtime.InteropServices;

namespace Tidewick.Engine.Mixing;

/// <summary>Arithmetic on blocks of samples, several at a time.</summary>
internal static class Blocks
{
    private static readonly Vector<float> Steps = Vector.CreateSequence(0f, 1f);

    /// <summary>Adds one sound to another, while its gain goes from one value to the next.</summary>
    public static void Add(ReadOnlySpan<float> sound, Span<float> into, float from, float to)
    {
        if (from == 0 && to == 0) return;

        float change = (to - from) / sound.Length;
        var gain = new Vector<float>(from) + (Steps * change);
        var further = new Vector<float>(change * Vector<float>.Count);
        var inputs = MemoryMarshal.Cast<float, Vector<float>>(sound);
        var outputs = MemoryMarshal.Cast<float, Vector<float>>(into[..sound.Length]);
        for (int i = 0; i < inputs.Length; i++, gain += further) outputs[i] += inputs[i] * gain;
        for (int i = inputs.Length * Vector<float>.Count; i < sound.Length; i++) into[i] += sound[i] * (from + (change * i));
    }

    /// <summary>Goes over from one sound to another in the course of a block.</summary>
    public static void Blend(ReadOnlySpan<float> from, ReadOnlySpan<float> to, Span<float> into)
    {
        float change = 1f / into.Length;
        var share = Steps * change;
        var further = new Vector<float>(change * Vector<float>.Count);
        ReadOnlySpan<Vector<float>> a = MemoryMarshal.Cast<float, Vector<float>>(from), b = MemoryMarshal.Cast<float, Vector<float>>(to);
        var outputs = MemoryMarshal.Cast<float, Vector<float>>(into);
        for (int i = 0; i < outputs.Length; i++, share += further) outputs[i] = a[i] + ((b[i] - a[i]) * share);
    }

    /// <summary>A sound between two that are one sample apart.</summary>
    public static void Between(ReadOnlySpan<float> sound, ReadOnlySpan<float> earlier, float part, Span<float> into)
    {
        ReadOnlySpan<Vector<float>> a = MemoryMarshal.Cast<float, Vector<float>>(sound), b = MemoryMarshal.Cast<float, Vector<float>>(earlier);
        var outputs = MemoryMarshal.Cast<float, Vector<float>>(into);
        var share = new Vector<float>(part);
        for (int i = 0; i < outputs.Length; i++) outputs[i] = a[i] + ((b[i] - a[i]) * share);
    }
}
