using Tidewick.Engine.Mixing;
using Tidewick.Engine.Synthesis;

namespace Tidewick.Engine;

public enum SoundClipState { Unloaded, Loading, Loaded, Failed }

/// <summary>A sound that sources can play.</summary>
/// <remarks>
/// Most are made from the text of a .sounds file when somebody first wants them. Music takes
/// long: once it is named, it is made in spare time and kept on the disk.
/// A sound that can vary is made in several takes, and each time it starts another one plays.
/// </remarks>
public sealed class SoundClip : Asset
{
    private const int TakeCount = 4;

    /// <summary>Samples from which on a sound is not worth its memory while nobody plays it.</summary>
    private const int Long = 10 * SoundWorld.Rate;

    private readonly Func<ClipData[]>? make;
    private readonly Func<int>? measure;
    private ClipData? unheard;

    // Samples of what is lent, which must be known without making it again: of a loop from the start, of a song once it plays.
    private int lentLength;

    // Empty when making them failed.
    private Task<ClipData[]>? takes;
    private readonly Lock making = new();
    private int lastTake = -1;

    // Minutes of music fill megabytes, and the disk has them, too: once they play, only their sources hold them.
    private WeakReference<ClipData>? lent;

    private SoundClip(string name, ClipData data) => (Name, takes) = (name, Task.FromResult<ClipData[]>([data]));

    /// <param name="loopLength">Samples, where they are known beforehand.</param>
    /// <param name="measure">Finds out how many there are, for less than it takes to make them all.</param>
    private SoundClip(string name, Func<ClipData[]> make, int loopLength = 0, Func<int>? measure = null) =>
        (Name, this.make, lentLength, this.measure) = (name, make, loopLength, measure);

    /// <summary>Seconds. A short sound that nobody has played yet is made to answer this.</summary>
    public float Length => (float)SampleCount / Rate;

    /// <summary>What is said in it; empty when nobody speaks.</summary>
    public string Words { get; private init; } = "";

    /// <summary>Quarter notes a minute; 0 of what isn't music.</summary>
    public float Bpm { get; private init; }

    /// <summary>Samples of each channel; of several takes, in the one that was started last.</summary>
    public int SampleCount =>
        lentLength > 0
        ? lentLength
        : takes is null && World.Current.Sound.IsUnheard && Unheard is { } silent
        ? silent.Length
        : Finished is { Length: > 0 } all
        ? all[Math.Max(0, lastTake)].Length
        : 0;
    public int Channels => make is null ? Finished[0].Channels : 1;

    /// <summary>Samples a second.</summary>
    public int Rate => make is null ? Finished[0].Rate : SoundWorld.Rate;

    public SoundClipState State => Present switch
    {
        null => SoundClipState.Unloaded,
        // Without a device a run repeats exactly: nobody there may see how fast the machine is.
        { IsCompleted: false } when !World.Current.Sound.IsOffline => SoundClipState.Loading,
        _ => Finished.Length > 0 ? SoundClipState.Loaded : SoundClipState.Failed,
    };

    /// <summary>The takes; waits for them if it must.</summary>
    private ClipData[] Finished
    {
        get
        {
            Load();
            return (Present ?? Task.Run(MakeTakes)).GetAwaiter().GetResult();
        }
    }

    private Task<ClipData[]>? Present => takes ?? (lent is not null && lent.TryGetTarget(out var playing) ? Task.FromResult<ClipData[]>([playing]) : null);

    /// <summary>A clip of samples that code has made; those of several channels are interleaved.</summary>
    public static SoundClip FromSamples(string name, float[] samples, int channels = 1, int rate = SoundWorld.Rate) =>
        new(name, new ClipData(samples, samples.Length / channels, channels, rate));

    /// <summary>A clip without samples of its own: it keeps its source playing while filters make the sound.</summary>
    public static SoundClip Streamed(string name, int sampleCount, int channels, int rate) => new(name, new ClipData(default, sampleCount, channels, rate));

    /// <summary>A clip that is made of one sound when somebody wants it. The method runs on another thread.</summary>
    internal static SoundClip Lazy(string name, Func<float[]> render) => new(name, () => [OfSound(render())]);

    /// <summary>Reads a sound of a .sounds file.</summary>
    internal static SoundClip? Read(ContentFile file)
    {
        if (SoundRecipe.Read(file) is not { } recipe) return null;

        int seed = Seed.Of(file.Path);
        var clip = new SoundClip(file.Name, Make, (int)Math.Round(recipe.LoopSeconds * SoundWorld.Rate), Measure)
        {
            Words = recipe.Words,
            Bpm = recipe.IsSlow ? (float)recipe.bpm : 0f,
        };
        // Ready on the disk before somebody plays it, but not all of it in memory.
        if (recipe.IsSlow && !World.Current.Sound.IsUnheard && !SoundCache.Has(file, recipe))
        {
            SpareTime.Use(() =>
            {
                lock (clip.making)
                    if (!SoundCache.Has(file, recipe)) _ = SoundCache.Get(file, recipe, seed);
            });
        }
        return clip;

        int Measure() => recipe.IsSlow ? SoundCache.Get(file, recipe, seed).Length : recipe.Render(seed).Length;

        ClipData[] Make()
        {
            if (recipe.IsSlow || recipe.IsLoop) return [OfSound(SoundCache.Get(file, recipe, seed))];

            var takes = new ClipData[recipe.HasChoices ? TakeCount : 1];
            for (int i = 0; i < takes.Length; i++) takes[i] = OfSound(recipe.Render(seed + (i * 7919)));
            return takes;
        }
    }

    /// <summary>Has the samples made ready in the background.</summary>
    public void Load()
    {
        if (make is null || Present is not null) return;

        takes = Task.Run(MakeTakes);
    }

    /// <summary>Frees the samples, unless code gave them. Whoever plays the clip next has them made again.</summary>
    public void Unload()
    {
        if (make is not null) takes = null;
    }

    /// <summary>Copies interleaved samples from a position on; false when they aren't loaded or end before that many.</summary>
    public bool Read(Span<float> into, int position)
    {
        if (State != SoundClipState.Loaded) return false;

        var data = Finished[Math.Max(0, lastTake)];
        int start = position * data.Channels;
        if (position < 0 || start + into.Length > data.Samples.Length) return false;

        data.Samples.Span.Slice(start, into.Length).CopyTo(into);
        GC.KeepAlive(data); // its samples go with it
        return true;
    }

    /// <summary>What a source plays to nobody: as long as the sound, without its samples. Null where only they tell the length.</summary>
    internal ClipData? Unheard => unheard ??= measure is null ? null : new ClipData(default, lentLength > 0 ? lentLength : measure(), 1, SoundWorld.Rate);

    /// <summary>What a source that starts now plays. Null when there is nothing, or not yet and the caller can't wait.</summary>
    internal ClipData? NextTake(bool canWait)
    {
        Load();
        if (!canWait && State == SoundClipState.Loading) return null;

        var ready = Finished;
        if (ready.Length == 0) return null;

        lastTake = (lastTake + 1) % ready.Length;
        if (make is not null && ready is [{ Length: > Long } song]) lentLength = song.Length;
        if (make is not null && lentLength > 0) (lent, takes) = (new(ready[0]), null);
        return ready[lastTake];
    }

    private static ClipData OfSound(ReadOnlyMemory<float> samples) => new(samples, samples.Length, 1, SoundWorld.Rate);

    private ClipData[] MakeTakes()
    {
        try
        {
            lock (making) return make!(); // one that is just being put on the disk is waited for
        }
        catch (Exception fault)
        {
            Log.Exception(fault, this);
            return [];
        }
    }
}
