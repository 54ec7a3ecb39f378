namespace Tidewick.Engine.Mixing;

/// <summary>How a source is heard: in part as recorded, in part from somewhere.</summary>
/// <param name="FlatLeft">Gain of the part that is heard as recorded.</param>
/// <param name="Reverb">Gain towards the reverb.</param>
internal readonly record struct Place(float FlatLeft, float FlatRight, Ear Left, Ear Right, float Reverb)
{
    public bool IsSilent => FlatLeft == 0 && FlatRight == 0 && Left.Gain == 0 && Right.Gain == 0 && Reverb == 0;
    public float Sum => FlatLeft + FlatRight + Left.Gain + Right.Gain + Reverb;
}

/// <summary>What the game wants of one source, as of one frame.</summary>
internal struct StripOrder
{
    public Strip Strip;

    /// <summary>None when nothing plays.</summary>
    public ClipData? Clip;

    /// <summary>A new number starts the clip, or moves it, to <see cref="From"/>.</summary>
    public int Cue;

    /// <summary>Where in the clip it goes on, in samples.</summary>
    public double From;
    public bool IsPaused, IsLoop;

    /// <summary>Samples of the clip for one that is mixed.</summary>
    public double Speed;

    /// <summary>Gain before the filters.</summary>
    public float Volume;
    public SoundFilter[] Filters;
    public Place Place;

    /// <summary>The mixer that it plays into, and which of its channels. None leads straight to the speakers.</summary>
    public Desk? Desk;
    public int Channel;
}

/// <summary>How far a strip has got at the end of a block.</summary>
/// <param name="Played">Samples of the clip since the cue, through all seams of a loop.</param>
internal readonly record struct StripReport(int Cue, double Played, double Speed, bool HasEnded);

/// <summary>The way of one source through the mixer: clip, filters, place, channel.</summary>
internal sealed class Strip
{
    // What is cut short ends within this many samples: soon enough to seem at once, and without a click.
    private const int FadeLength = SoundWorld.BlockLength - Ear.LongestDelay;

    private readonly float[] left = new float[SoundWorld.BlockLength], right = new float[SoundWorld.BlockLength], scratch = new float[SoundWorld.BlockLength];
    private readonly StripReport[] reports = new StripReport[2];
    private readonly Head head = new();
    private float[]? interleaved;
    private StripOrder order = new() { Filters = [] };
    private Place place;

    private ClipData? clip;
    private int cue;
    private double position, played, speed;
    private float volume;
    private bool isPaused, hasEnded = true;

    // Of this block: whether the right side differs from the left, and whether anybody hears it.
    private bool isStereo, isSilent;

    /// <summary>By the order that is being worked off.</summary>
    public bool IsWanted { get; set; }

    /// <summary>The mixer knows it, perhaps only to let it end.</summary>
    public bool IsSounding { get; private set; }

    /// <summary>One of its filters plays what others hand on, so the others must be done.</summary>
    public bool ComesLast { get; private set; }

    /// <summary>Where it stood after a block; only the last two are kept.</summary>
    public ref readonly StripReport ReportOf(int block) => ref reports[block & 1];

    public void Take(in StripOrder wanted)
    {
        order = wanted;
        IsWanted = IsSounding = true;
        ComesLast = false;
        foreach (var filter in order.Filters) ComesLast |= filter.HearsOthers;
    }

    /// <summary>The game has forgotten it: what still plays ends with the next block.</summary>
    public void Drop()
    {
        order.Clip = null;
        order.Filters = [];
    }

    /// <param name="speakers">None when nobody listens.</param>
    public void Mix(int block, Channel? speakers)
    {
        isStereo = false;
        isSilent = order.Filters.Length == 0 && (speakers is null || (order.Place.IsSilent && place.IsSilent));
        if (!isSilent) Array.Clear(left);
        bool isPlaying = Play();
        if (order.Filters.Length > 0) Filter();
        if (speakers is not null
            && !isSilent
            && (isPlaying || order.Filters.Length > 0))
        {
            Send(order.Desk?.Channels[order.Channel] ?? speakers, order.Desk?.ToReverb);
        }
        place = order.Place;
        reports[block & 1] = new(cue, played, speed, hasEnded);
        IsSounding = IsWanted;
    }

    private bool Play()
    {
        bool isNew = order.Clip is not null && order.Cue != cue, wasPlaying = !hasEnded && !isPaused;
        if (wasPlaying && (isNew || order.Clip is null || order.IsPaused)) Read(speed, 0, FadeLength);
        if (order.Clip is null) (hasEnded, clip) = (true, null);
        else if (isNew) Start(order.Clip);
        if (hasEnded || order.IsPaused)
        {
            isPaused = order.IsPaused;
            return wasPlaying;
        }
        if (isPaused) volume = 0; // comes back softly, as it went
        isPaused = false;
        Read(order.Speed, order.Volume, SoundWorld.BlockLength);
        return true;
    }

    private void Start(ClipData what)
    {
        // Most clips start in silence, and at once; into the middle of a sound it must fade, and a loop may start there.
        const float silence = 0.01f;
        bool isClean = order.From == 0 && (what.Samples.IsEmpty || MathF.Abs(what.Samples.Span[0]) < silence);
        (clip, cue, position, played, speed, volume) = (what, order.Cue, order.From, 0, order.Speed, isClean ? order.Volume : 0);
        (hasEnded, isPaused) = (false, false);
        place = order.Place;
        head.Jump(place.Left, place.Right);
    }

    /// <summary>Plays on for so many samples, while speed and volume go to new values.</summary>
    private void Read(double newSpeed, float newVolume, int count)
    {
        if (!isSilent && !clip!.Samples.IsEmpty)
        {
            if (clip.Channels > 1 && !isStereo) left.CopyTo(right, 0);
            isStereo |= clip.Channels > 1;
            AddChannel(0, left);
            if (isStereo) AddChannel(clip.Channels - 1, right);
        }
        double way = (speed + newSpeed) / 2 * count;
        position += way;
        played += way;
        if (order.IsLoop) position = Resampler.Wrap(position, clip!.Length);
        else hasEnded = position >= clip!.Length || position < 0;
        (speed, volume) = (newSpeed, newVolume);

        void AddChannel(int channel, float[] into)
        {
            var part = scratch.AsSpan(0, count);
            Resampler.Read(clip!, channel, position, speed, newSpeed, order.IsLoop, part);
            Blocks.Add(part, into, volume, newVolume);
        }
    }

    private void Filter()
    {
        interleaved ??= new float[SoundWorld.BlockLength * 2];
        var other = isStereo ? right : left;
        for (int i = 0; i < left.Length; i++) (interleaved[i * 2], interleaved[(i * 2) + 1]) = (left[i], other[i]);
        foreach (var filter in order.Filters) filter.Run(interleaved);
        for (int i = 0; i < left.Length; i++) (left[i], right[i]) = (interleaved[i * 2], interleaved[(i * 2) + 1]);
        isStereo = true;
    }

    private void Send(Channel output, float[]? reverb)
    {
        var to = order.Place;
        Blocks.Add(left, output.Left, place.FlatLeft, to.FlatLeft);
        Blocks.Add(isStereo ? right : left, output.Right, place.FlatRight, to.FlatRight);

        // What has a place comes from one point.
        if (isStereo)
            for (int i = 0; i < left.Length; i++) left[i] = (left[i] + right[i]) * 0.5f;
        head.Hear(left, to.Left, to.Right, output);
        if (reverb is not null) Blocks.Add(left, reverb, place.Reverb, to.Reverb);
    }
}
