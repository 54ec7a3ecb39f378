namespace Tidewick.Engine.Synthesis;

/// <summary>What a sound is for, which sets how loud it is made.</summary>
internal enum SoundKind { Impact, Rub, Button, Liquid, Machine, Nature, Ambience, Note, Jingle, Song, Music, Voice }

/// <summary>Makes a finished sound of what was drawn: clean, and as loud as others of its kind.</summary>
internal static class Levels
{
    private const float Ceiling = 0.89f;

    /// <summary>Loudness in dB, as the ear weighs it: the loudest 200 ms of a short sound, the whole of a loop or a song.</summary>
    private static double Target(SoundKind kind) => kind switch
    {
        SoundKind.Impact => -25,
        SoundKind.Rub => -27,
        SoundKind.Button => -28,
        SoundKind.Liquid => -26,
        SoundKind.Machine or SoundKind.Nature => -29,
        SoundKind.Ambience => -34,
        SoundKind.Jingle => -21,
        SoundKind.Song => -29,
        SoundKind.Music => -28,
        _ => -22,
    };

    /// <summary>Takes away offset and silence, ends softly, and sets the loudness, but never above the ceiling.</summary>
    /// <param name="trim">Decibels above what is usual for its kind.</param>
    public static float[] Finish(Tape tape, SoundKind kind, double trim = 0)
    {
        float[] sound = WithoutOffset(tape);
        if (!tape.IsLoop) sound = Cut(sound);
        float peak = sound.Max(Math.Abs);
        if (peak == 0) return sound;

        float gain = (float)Math.Min(Decibels.ToGain(Target(kind) + trim - Loudness(sound, whole: tape.IsLoop || kind == SoundKind.Song)), Ceiling / peak);
        for (int i = 0; i < sound.Length; i++) sound[i] *= gain;
        return sound;
    }

    /// <summary>Loudness of the whole, or of its loudest 200 ms. Two filters hear like a head: lows count less, highs more.</summary>
    public static double Loudness(ReadOnlySpan<float> sound, bool whole)
    {
        double a1 = 0, a2 = 0, b1 = 0, b2 = 0, sum = 0, most = 0;
        int window = whole ? sound.Length : Tape.Rate / 5, oldest = 0;
        double[] recent = whole ? [] : new double[window];
        for (int i = 0; i < sound.Length; i++)
        {
            double a = sound[i] + (1.69065929318241 * a1) - (0.73248077421585 * a2);
            double shelved = (1.53512485958697 * a) - (2.69169618940638 * a1) + (1.19839281085285 * a2);
            double b = shelved + (1.99004745483398 * b1) - (0.99007225036621 * b2);
            double heard = b - (2 * b1) + b2;
            (a2, a1, b2, b1) = (a1, a, b1, b);

            double power = heard * heard;
            sum += power;
            if (!whole)
            {
                sum -= recent[oldest];
                recent[oldest] = power;
                if (++oldest == window) oldest = 0;
            }
            most = Math.Max(most, sum);
        }
        return -0.691 + (10 * Math.Log10((most / window) + 1e-12));
    }

    private static float[] WithoutOffset(Tape tape)
    {
        var from = tape.Samples;
        var clean = new float[from.Length];
        double last = 0, lastOut = 0;
        // A loop goes round twice: the filter must come to its start as it leaves its end.
        for (int round = tape.IsLoop ? 0 : 1; round < 2; round++)
        {
            for (int i = 0; i < from.Length; i++)
            {
                lastOut = from[i] - last + (0.9974 * lastOut);
                last = from[i];
                clean[i] = (float)lastOut;
            }
        }
        return clean;
    }

    private static float[] Cut(float[] sound)
    {
        float floor = sound.Max(Math.Abs) * 0.001f;
        if (floor == 0) return new float[480];

        int first = Array.FindIndex(sound, x => Math.Abs(x) > floor), last = Array.FindLastIndex(sound, x => Math.Abs(x) > floor);
        sound = sound[Math.Max(0, first - 1)..(last + 1)];
        int fadeOut = Math.Min(480, sound.Length / 4), fadeIn = Math.Min(6, sound.Length); // a longer fade-in would eat the attack
        for (int i = 0; i < fadeOut; i++) sound[^(i + 1)] *= (float)i / fadeOut;
        for (int i = 0; i < fadeIn; i++) sound[i] *= i / 6f;
        return sound;
    }
}
