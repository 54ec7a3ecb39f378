namespace Tidewick.Engine.Synthesis;

/// <summary>One way in which a body rings.</summary>
/// <param name="Fall">Seconds until it is 60 dB softer.</param>
internal readonly record struct Mode(double Hz, double Fall, double Gain);

/// <summary>A piece of something that rings when it is struck, rubbed or shaken.</summary>
internal static class Resonator
{
    private static readonly double[][] Overtones =
    [
        /* bar   */ [1, 2.756, 5.404, 8.933, 13.34, 18.64],
        /* plate */ [1, 1.73, 2.33, 3.91, 4.11, 6.30, 6.71, 8.9, 10.7, 12.9],
        /* shell */ [1, 2.32, 4.25, 6.63, 9.38, 12.2],
        /* block */ [1, 1.31, 1.62, 2.05, 2.48, 3.1, 3.7, 4.6],
        /* box   */ [1, 1.47, 2.09, 2.56, 3.24, 4.1, 5.2, 6.8],
        /* skin  */ [1, 1.594, 2.136, 2.296, 2.653, 2.918, 3.5, 4.1],
    ];

    /// <param name="size">Metres.</param>
    /// <param name="hold">The longest fall, in seconds, that whatever holds the piece allows.</param>
    public static List<Mode> Modes(MaterialSound material, double size, BodyShape shape, double hold, Random dice)
    {
        const double highest = 19000;
        var modes = new List<Mode>();
        var overtones = Overtones[(int)shape];
        for (int i = 0; i < overtones.Length; i++)
        {
            double hz = material.Pitch / size * overtones[i] * (1 + (0.012 * (dice.NextDouble() - 0.5)));
            if (hz >= highest) continue;

            double fall = 1 / ((material.Loss * hz / 2.2) + (1 / hold));
            modes.Add(new(hz, fall, material.Ring * (0.6 + (0.4 * dice.NextDouble())) / (1 + (0.15 * i))));
        }
        return modes;
    }

    /// <summary>Lets a push work on a body: a short one strikes it, noise rubs it, a train of clicks makes it creak.</summary>
    public static void Ring(Tape tape, double start, IReadOnlyList<Mode> modes, ReadOnlySpan<double> push, double gain)
    {
        if (modes.Count == 0) return;

        var sound = new double[push.Length + (int)(modes.Max(m => m.Fall) * 1.15 * Tape.Rate)];
        foreach (var mode in modes)
        {
            double keep = Math.Exp(-6.91 / (mode.Fall * Tape.Rate));
            double a = 2 * keep * Math.Cos(Math.Tau * mode.Hz / Tape.Rate), b = keep * keep;
            double level = 0.5 * mode.Gain * gain, last = 0, beforeLast = 0;
            int length = push.Length + (int)(mode.Fall * 1.15 * Tape.Rate);
            for (int i = 0; i < length; i++)
            {
                double now = (a * last) - (b * beforeLast);
                // Driven by the difference of two pushes, or a short push would leave an offset behind.
                if (i < push.Length) now += level * push[i];
                if (i > 1 && i < push.Length + 2) now -= level * push[i - 2];
                (beforeLast, last) = (last, now);
                sound[i] += now;
            }
        }
        tape.Add(start, sound);
    }
}
