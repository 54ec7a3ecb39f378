namespace Tidewick.Engine.Mixing;

/// <summary>What can be set on a mixer group: dB, Hz, a factor, dB, dB, and percents.</summary>
internal enum ChannelValue { Volume, LowPass, PitchShift, Threshold, Lift, FlangeDry, FlangeWet }

/// <summary>A mixer group on the audio thread: adds up what comes in, and works on the sum.</summary>
internal sealed class Channel
{
    public static readonly int ValueCount = Enum.GetValues<ChannelValue>().Length;

    private readonly PitchShifter pitch = new();
    private readonly Flanger flanger = new();
    private readonly Compressor compressor = new();
    private LowPass lowLeft, lowRight;
    private float gain = 1, cutoff = LowPass.Open;

    /// <summary>What has come in for this block.</summary>
    public float[] Left { get; } = new float[SoundWorld.BlockLength];
    public float[] Right { get; } = new float[SoundWorld.BlockLength];

    /// <summary>Finishes the block and hands it on.</summary>
    public void Pass(Channel into, ReadOnlySpan<float> values)
    {
        pitch.Run(Left, Right, values[(int)ChannelValue.PitchShift]);
        flanger.Run(Left, Right, values[(int)ChannelValue.FlangeDry], values[(int)ChannelValue.FlangeWet]);
        Muffle(values[(int)ChannelValue.LowPass]);
        compressor.Run(Left, Right, values[(int)ChannelValue.Threshold], values[(int)ChannelValue.Lift]);

        float target = Decibels.ToGain(values[(int)ChannelValue.Volume]);
        Blocks.Add(Left, into.Left, gain, target);
        Blocks.Add(Right, into.Right, gain, target);
        gain = target;
        Clear();
    }

    public void Clear()
    {
        Array.Clear(Left);
        Array.Clear(Right);
    }

    private void Muffle(float hz)
    {
        if (hz >= LowPass.Open && cutoff >= LowPass.Open) return;

        // Halfway there with each block, counted in octaves: a jump would click.
        cutoff = MathF.Abs(hz - cutoff) < 1 ? hz : MathF.Sqrt(cutoff * MathF.Max(10, hz));
        float tuned = LowPass.Tune(cutoff);
        for (int i = 0; i < Left.Length; i++)
        {
            Left[i] = lowLeft.Next(Left[i], tuned);
            Right[i] = lowRight.Next(Right[i], tuned);
        }
    }
}
