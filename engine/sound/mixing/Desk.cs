namespace Tidewick.Engine.Mixing;

/// <summary>A mixer's groups and reverb on the audio thread.</summary>
internal sealed class Desk
{
    /// <summary>What changes nothing: in the order of <see cref="ChannelValue"/>, then of <see cref="ReverbValue"/>.</summary>
    private static readonly float[] PlainChannel = [0, 22000, 1, 0, 0, 100, 0], NoRoom = [0, -10000, 0, 0, 1, 0.8f, 0, 0.01f, 0, 0.01f, 100, 5000, 250, 100];

    private readonly int[] parents;
    private readonly Reverb reverb = new();

    /// <param name="parents">For each group the number of the one that it plays into, which comes before it; -1 for the speakers.</param>
    public Desk(int[] parents)
    {
        this.parents = parents;
        Channels = [.. parents.Select(_ => new Channel())];
        Values = UsualValues(parents.Length);
    }

    public Channel[] Channels { get; }

    /// <summary>As of the newest order: those of each group in turn, then those of the reverb.</summary>
    public float[] Values { get; }

    /// <summary>What sources send to the room.</summary>
    public float[] ToReverb { get; } = new float[SoundWorld.BlockLength];

    public static float[] UsualValues(int groups) => [.. Enumerable.Repeat(PlainChannel, groups).SelectMany(static v => v), .. NoRoom];

    public void Pass(Channel speakers)
    {
        var room = Values.AsSpan(Channels.Length * Channel.ValueCount);
        for (int i = Channels.Length - 1; i >= 0; i--)
        {
            // The room is heard through the first group, as everything else is.
            if (i == 0) AddRoom(Channels[0], room);
            Channels[i].Pass(parents[i] < 0 ? speakers : Channels[parents[i]], Values.AsSpan(i * Channel.ValueCount, Channel.ValueCount));
        }
        Array.Clear(ToReverb);
    }

    private void AddRoom(Channel channel, ReadOnlySpan<float> values)
    {
        float dry = Decibels.ToGain(values[(int)ReverbValue.Dry] / 100);
        if (dry < 1)
        {
            for (int i = 0; i < channel.Left.Length; i++)
            {
                channel.Left[i] *= dry;
                channel.Right[i] *= dry;
            }
        }
        reverb.Run(ToReverb, channel.Left, channel.Right, values);
    }
}
