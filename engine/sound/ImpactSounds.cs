using System.Collections.Concurrent;
using Tidewick.Engine.Synthesis;

namespace Tidewick.Engine;

/// <summary>The sound of one thing striking another, by what both are made of. Main thread only.</summary>
/// <remarks>Each is made when it is first wanted and then kept; the usual ones are made in the background after the first blow.</remarks>
public static class ImpactSounds
{
    // All are made equally loud, so a soft blow differs from a hard one in colour here, and in volume where it is played.
    private static readonly float[] Sizes = [0.05f, 0.12f, 0.28f], Speeds = [0.3f, 1, 4];

    private static readonly ConcurrentDictionary<(SoundMaterial What, SoundMaterial On, int Size, int Speed), SoundClip> Clips = [];
    private static Task? usual;

    /// <param name="size">Of the striking thing, in metres.</param>
    /// <param name="speed">Metres a second.</param>
    /// <param name="volume">How loud to play the clip.</param>
    public static SoundClip Find(SoundMaterial what, SoundMaterial on, float size, float speed, out float volume)
    {
        if (!World.Current.Sound.IsUnheard) usual ??= Task.Run(MakeUsual);
        const float softest = -27, loudest = 0; // reached at 1.6 m/s
        volume = Decibels.ToGain(Math.Clamp((15 * MathF.Log10(MathF.Max(speed, 0.001f))) - 3, softest, loudest));
        return Find(what, on, Nearest(Sizes, size), Nearest(Speeds, speed));
    }

    private static SoundClip Find(SoundMaterial what, SoundMaterial on, int size, int speed) => Clips.GetOrAdd(
        (what, on, size, speed),
        static k => SoundClip.Lazy($"{k.What} on {k.On}", () => Hit.Render(k.What, k.On, Sizes[k.Size], Speeds[k.Speed])));

    /// <summary>One after the other: nobody waits for them, and the game needs the processor too.</summary>
    private static void MakeUsual()
    {
        foreach (var on in new[] { SoundMaterial.Wood, SoundMaterial.Stone, SoundMaterial.Sand })
            foreach (var what in Enum.GetValues<SoundMaterial>())
                for (int speed = 0; speed < Speeds.Length; speed++) _ = Find(what, on, 1, speed).SampleCount;
    }

    /// <summary>By ratio, as the ear compares.</summary>
    private static int Nearest(float[] steps, float value)
    {
        int place = 0;
        while (place + 1 < steps.Length && value * value > steps[place] * steps[place + 1]) place++;
        return place;
    }
}
