using Tidewick.Engine.Mixing;

namespace Tidewick.Engine;

/// <summary>All that is heard in a world.</summary>
/// <remarks>
/// Once a frame the game's wishes go to the mixer as a whole, so that sounds started together stay together.
/// Without a <see cref="SoundDevice"/> the frames themselves drive the mixer, each by its length: an unattended run repeats to the sample.
/// </remarks>
public sealed class SoundWorld
{
    /// <summary>Samples a second of everything that is mixed.</summary>
    public const int Rate = 48000;

    /// <summary>Samples of each channel that filters get at a time.</summary>
    public const int BlockLength = 256;

    private readonly World world;
    private readonly Mixdown mixdown = new();
    private readonly List<SoundSource> sources = [];
    private readonly List<SoundListener> listeners = [];
    private readonly List<(Mixer Mixer, Desk Desk)> desks = [];
    private Vector3 listenerPosition;
    private bool isPaused;

    // The last block, and how many of its values nobody has taken yet.
    private readonly float[] block = new float[BlockLength * 2];
    private int rest;
    private float loudness = 1;

    // In samples: what the frames have asked for, and what the player has heard.
    private double owed, heard;

    internal SoundWorld(World world)
    {
        this.world = world;
        world.OnInput += Advance;
        world.OnBeforeDrawing += () => Order(world.Clock.RealDelta);
    }

    /// <summary>Where the world is heard from.</summary>
    public SoundListener? Listener => listeners.Count > 0 ? listeners[^1] : null;

    /// <summary>Silence, until all goes on where it was.</summary>
    public bool IsPaused
    {
        get => isPaused;
        set
        {
            isPaused = value;
            Order(0); // a program that rests has no frame that would tell the mixer
        }
    }

    /// <summary>The factor of all that is heard.</summary>
    public float Volume { get; set; } = 1;

    /// <summary>Nobody will ask for the sound, which saves much of the work; all that plays goes on and ends as ever.</summary>
    public bool IsUnheard { get => mixdown.IsUnheard; set => mixdown.IsUnheard = value; }

    /// <summary>No device takes the sound.</summary>
    internal bool IsOffline => Latency == 0;

    /// <summary>Samples that a device holds before they are heard; 0 without one.</summary>
    internal int Latency { get; set; }
    internal Vector3 ListenerVelocity { get; private set; }

    /// <summary>Mixes on for so many seconds, and gives what is heard: interleaved stereo. Only without a device.</summary>
    /// <remarks>Called after each frame with the frame's length, it gives the sound of the whole run.</remarks>
    public float[] Render(float seconds)
    {
        if (!IsOffline || IsUnheard)
        {
            Log.Error(IsUnheard ? "This world's sound is made for nobody" : "A device plays this world's sound, so it can't be rendered");
            return [];
        }
        Order(0);
        double asked = seconds * (double)Rate;
        owed = Math.Max(owed, asked);
        var sound = new float[(int)Math.Min(owed, asked + 1) * 2];
        owed -= sound.Length / 2;
        Fill(sound);
        foreach (var source in sources) source.Follow(mixdown, rest / 2);
        return sound;
    }

    internal void Add(SoundSource source) => sources.Add(source);
    internal void Remove(SoundSource source) => sources.Remove(source);
    internal void Add(SoundListener listener) => listeners.Add(listener);
    internal void Remove(SoundListener listener) => listeners.Remove(listener);

    /// <summary>A mixer's other half, which makes its sound in this world.</summary>
    internal Desk DeskOf(Mixer mixer)
    {
        foreach (var (known, desk) in desks)
            if (ReferenceEquals(known, mixer)) return desk;

        desks.Add((mixer, mixer.NewDesk()));
        return desks[^1].Desk;
    }

    /// <summary>Gives the next interleaved samples, as many as fit. For the device's thread, or without a device the game's.</summary>
    internal void Fill(Span<float> stereo)
    {
        while (stereo.Length > 0)
        {
            if (rest == 0)
            {
                mixdown.Next(block);
                TurnUp(Volume);
                rest = block.Length;
            }
            int count = Math.Min(rest, stereo.Length);
            block.AsSpan(block.Length - rest, count).CopyTo(stereo);
            stereo = stereo[count..];
            rest -= count;
        }
    }

    /// <summary>Over a block, so that nothing crackles.</summary>
    private void TurnUp(float volume)
    {
        if (volume == 1 && loudness == 1) return;

        for (int i = 0; i < block.Length; i++) block[i] *= Maths.Lerp(loudness, volume, (i + 1f) / block.Length);
        loudness = volume;
    }

    /// <summary>How fast something moves that was elsewhere a moment ago. One that jumps has no speed.</summary>
    internal static Vector3 Velocity(Vector3 before, Vector3 from, Vector3 to, float seconds)
    {
        if (seconds <= 0) return before;

        const float fastest = 60;
        var now = (to - from) / seconds;
        return now.Length <= fastest ? before + ((now - before) * Math.Min(1, seconds * 15)) : Vector3.Zero;
    }

    /// <summary>A frame begins: time has passed for all that plays.</summary>
    private void Advance()
    {
        double ahead;
        if (IsOffline)
        {
            Span<float> unheard = stackalloc float[BlockLength * 2];
            for (; owed >= 1; owed -= unheard.Length / 2)
            {
                if (owed < BlockLength) unheard = unheard[..((int)owed * 2)];
                Fill(unheard);
            }
            ahead = rest / 2;
            heard = ((double)mixdown.Blocks * BlockLength) - ahead;
        }
        else ahead = Listen(world.Clock.RealDelta);
        foreach (var source in sources) source.Follow(mixdown, ahead);
    }

    /// <summary>The device takes its samples in gulps; what is heard goes on evenly. Returns how far the mixer is ahead.</summary>
    private double Listen(float seconds)
    {
        double mixed = (double)mixdown.Blocks * BlockLength, now = heard + (seconds * Rate), error = mixed - Latency - now;
        now += Math.Abs(error) > Rate / 5 ? error : error * 0.03;
        heard = Math.Clamp(now, Math.Min(heard, mixed), mixed);
        return mixed - heard;
    }

    /// <summary>Tells the mixer how the world stands.</summary>
    private void Order(float seconds)
    {
        if (Listener is { } listener)
        {
            var position = listener.Transform.Position;
            ListenerVelocity = Velocity(ListenerVelocity, listenerPosition, position, seconds);
            listenerPosition = position;
        }
        var order = mixdown.Orders.Writing;
        order.IsPaused = IsPaused;
        order.Strips.Clear();
        foreach (var source in sources)
        {
            var wish = new StripOrder();
            if (source.Order(this, seconds, ref wish)) order.Strips.Add(wish);
        }
        for (int i = 0; i < desks.Count; i++)
        {
            var (mixer, desk) = desks[i];
            if (i == order.Desks.Count) order.Desks.Add((desk, new float[mixer.Values.Length]));
            mixer.Advance(seconds);
            mixer.Values.CopyTo(order.Desks[i].Values);
        }
        mixdown.Orders.Publish();
        if (IsOffline) owed = Math.Min(owed + (seconds * Rate), Rate); // a long gap isn't mixed in full
    }
}
