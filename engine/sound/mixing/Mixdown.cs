using System.Runtime.InteropServices;

namespace Tidewick.Engine.Mixing;

/// <summary>All that is to be heard, as of one frame of the game.</summary>
internal sealed class MixOrder : Handed
{
    public List<StripOrder> Strips { get; } = new(256);

    /// <summary>The mixers in use, and their values.</summary>
    public List<(Desk Desk, float[] Values)> Desks { get; } = [];
    public bool IsPaused { get; set; }
}

/// <summary>Makes the sound, block by block, after the game's newest order. All of it runs on the audio thread.</summary>
internal sealed class Mixdown
{
    // What is loud by itself must stay clean when it meets others: -3 dB.
    private const float Headroom = 0.7079f;

    private readonly List<Strip> strips = new(512);
    private readonly Channel speakers = new();
    private readonly Limiter limiter = new();
    private float gain = Headroom;
    private int blocks;

    public Handover<MixOrder> Orders { get; } = new();

    /// <summary>Nobody listens: sounds go on and end as ever, but only filters get to hear them.</summary>
    public bool IsUnheard { get; set; }

    /// <summary>How many blocks are done. Reports of the last one stand until two more are.</summary>
    public int Blocks => Volatile.Read(ref blocks);

    /// <summary>Writes the next block of interleaved stereo.</summary>
    public void Next(Span<float> block)
    {
        if (Orders.Take()) Accept(Orders.Reading);
        bool isPaused = Orders.Reading.IsPaused;
        if (!isPaused || gain > 0) Mix();
        if (IsUnheard)
        {
            gain = isPaused ? 0 : Headroom;
            block.Clear();
            return;
        }

        float target = isPaused ? 0 : Headroom, change = (target - gain) / SoundWorld.BlockLength;
        for (int i = 0; i < block.Length; i += 2, gain += change)
        {
            block[i] = speakers.Left[i / 2] * gain;
            block[i + 1] = speakers.Right[i / 2] * gain;
        }
        gain = target;
        speakers.Clear();
        limiter.Run(block);
    }

    private void Mix()
    {
        int number = blocks + 1;
        var output = IsUnheard ? null : speakers;
        foreach (var strip in strips)
            if (!strip.ComesLast) strip.Mix(number, output);
        foreach (var strip in strips)
            if (strip.ComesLast) strip.Mix(number, output);
        strips.RemoveAll(static s => !s.IsWanted);
        if (!IsUnheard)
            foreach (var (desk, _) in Orders.Reading.Desks) desk.Pass(speakers);
        Volatile.Write(ref blocks, number);
    }

    private void Accept(MixOrder order)
    {
        foreach (var strip in strips) strip.IsWanted = false;
        foreach (ref readonly var wanted in CollectionsMarshal.AsSpan(order.Strips))
        {
            if (!wanted.Strip.IsSounding) strips.Add(wanted.Strip);
            wanted.Strip.Take(in wanted);
        }
        foreach (var strip in strips)
            if (!strip.IsWanted) strip.Drop();
        foreach (var (desk, values) in order.Desks) values.CopyTo(desk.Values, 0);
    }
}
