using QuillfenVR.Audio;

/// <summary>Takes the sound of its source away, for all receivers to play.</summary>
public class SendAudioEffect : SoundFilter
{
    private static readonly PerWorld<SendReceiveAudioTransport> Shared = new(static () => new());

    public static SendReceiveAudioTransport Transport => Shared.Value;

    private SendReceiveAudioTransport transport;

    // The others wait for each block of it, also while it is silent.
    protected override void OnCreated() => Get<AudioSourceHelper>()?.SetUseEnablingOptimization(false);

    protected override void OnEnabled()
    {
        transport = Transport; // the audio thread knows no worlds
        transport.RegisterSender(this);
    }

    protected override void OnDisabled() => transport.UnregisterSender(this);

    protected override void OnSamples(Span<float> samples, int channels)
    {
        transport.WriteAudioFromSender(this, samples, channels);
        samples.Clear();
    }
}

/// <summary>Plays what all senders send.</summary>
public class ReceiveAudioEffect : SoundFilter
{
    private SendReceiveAudioTransport transport;

    protected override bool HearsOthers => true;

    // It is heard also while its source has nothing of its own to play.
    protected override void OnCreated() => Get<AudioSourceHelper>()?.SetUseEnablingOptimization(false);

    protected override void OnEnabled()
    {
        transport = SendAudioEffect.Transport;
        transport.RegisterReceiver(this);
    }

    protected override void OnDisabled() => transport.UnregisterReceiver(this);
    protected override void OnSamples(Span<float> samples, int channels) => transport.WriteAudioToReceiver(this, samples, channels);
}

/// <summary>Adds up one block of each sender's first channel, and hands the sum to every receiver's queue.</summary>
/// <remarks>Senders and receivers come and go on the main thread, and work on the audio thread.</remarks>
public class SendReceiveAudioTransport
{
    /// <summary>What a receiver that has stopped listening leaves waiting at most.</summary>
    private const int LongestQueue = SoundWorld.Rate / 4;

    private readonly Lock gate = new();
    private readonly List<SendAudioEffect> senders = [], written = [];
    private readonly Dictionary<ReceiveAudioEffect, Queue<float>> receiverBuffers = [];
    private readonly float[] mixBuffer = new float[SoundWorld.BlockLength];

    public void RegisterSender(SendAudioEffect sender)
    {
        lock (gate)
        {
            if (senders.Contains(sender)) Log.Error("Attempted to register an already registered SendAudioEffect", sender);
            else senders.Add(sender);
        }
    }

    public void UnregisterSender(SendAudioEffect sender)
    {
        lock (gate)
        {
            if (!senders.Remove(sender)) Log.Error("Attempted to unregister an unknown SendAudioEffect", sender);
            written.Remove(sender);
            SendOnIfComplete(); // the others may have waited only for this one
        }
    }

    public void RegisterReceiver(ReceiveAudioEffect receiver)
    {
        lock (gate)
        {
            if (!receiverBuffers.TryAdd(receiver, new Queue<float>(LongestQueue)))
            {
                Log.Error("Attempted to register an already registered ReceiveAudioEffect", receiver);
                return;
            }
            foreach (var queue in receiverBuffers.Values) queue.Clear(); // all go on from the same point
        }
    }

    public void UnregisterReceiver(ReceiveAudioEffect receiver)
    {
        lock (gate)
            if (!receiverBuffers.Remove(receiver)) Log.Error("Attempted to unregister an unknown ReceiveAudioEffect", receiver);
    }

    /// <summary>When all senders have given their block, it goes on to the receivers. A sender's second one is dropped.</summary>
    public void WriteAudioFromSender(SendAudioEffect sender, ReadOnlySpan<float> samples, int channels)
    {
        lock (gate)
        {
            if (!senders.Contains(sender) || written.Contains(sender)) return;

            for (int i = 0; i < mixBuffer.Length && i * channels < samples.Length; i++) mixBuffer[i] += samples[i * channels];
            written.Add(sender);
            SendOnIfComplete();
        }
    }

    private void SendOnIfComplete()
    {
        if (written.Count == 0 || written.Count < senders.Count) return;

        foreach (var queue in receiverBuffers.Values)
            if (queue.Count + mixBuffer.Length <= LongestQueue)
                foreach (float sample in mixBuffer) queue.Enqueue(sample);
        Array.Clear(mixBuffer);
        written.Clear();
    }

    /// <summary>Leaves the receiver's own sound as it is while too little waits.</summary>
    public void WriteAudioToReceiver(ReceiveAudioEffect receiver, Span<float> samples, int channels)
    {
        lock (gate)
        {
            if (!receiverBuffers.TryGetValue(receiver, out var queue) || queue.Count < samples.Length / channels) return;

            for (int i = 0; i < samples.Length; i += channels) samples.Slice(i, channels).Fill(queue.Dequeue());
        }
    }
}
