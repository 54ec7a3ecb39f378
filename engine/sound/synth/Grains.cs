namespace Tidewick.Engine.Synthesis;

/// <summary>A short damped tone between two frequencies.</summary>
/// <param name="Cycles">How often it swings until it is silent.</param>
/// <param name="Rise">How far its pitch rises on the way; bubbles do.</param>
internal sealed record Grain(double Low, double High, double Cycles, double Rise = 0);

internal enum GrainKind { Bubble, Boil, Drop, Rain, Sizzle, Crackle, Gravel, Leaf }

/// <summary>Many tiny sounds at random: bubbles, drops, sparks, gravel.</summary>
internal sealed class Grains : SoundLayer
{
    private static readonly Grain[] Kinds =
    [
        /* bubble  */ new(450, 2600, 14, 0.35),
        /* boil    */ new(180, 900, 7, 0.5),
        /* drop    */ new(900, 5000, 10, 0.25),
        /* rain    */ new(1500, 9000, 3),
        /* sizzle  */ new(3000, 12000, 3),
        /* crackle */ new(700, 5000, 2.5),
        /* gravel  */ new(900, 4000, 4),
        /* leaf    */ new(2500, 8000, 4),
    ];

    public GrainKind of;

    /// <summary>How many a second. Good starts: boil 70, pour 180, fire 14, sizzle 900, rain 1200.</summary>
    public Sweep rate = 30;

    /// <summary>Raises the pitch; gliding, it is a glass that fills.</summary>
    public Sweep fill = 1;

    /// <summary>Seconds; a loop is filled.</summary>
    public Sweep? length;

    /// <summary>Each takes the place of what the kind has.</summary>
    public double? low, high, cycles, rise;

    protected override void Draw(Tape tape, double start, double gain, Random dice)
    {
        var kind = Kinds[(int)of];
        var grain = new Grain(low ?? kind.Low, high ?? kind.High, cycles ?? kind.Cycles, rise ?? kind.Rise);
        double seconds = length?.Draw(dice) ?? (tape.IsLoop ? tape.Seconds : 1);
        Scatter(tape, grain, start, seconds, rate.DrawEnds(dice), fill.DrawEnds(dice), gain, dice);
    }

    /// <param name="rate">Grains a second at the start and at the end.</param>
    /// <param name="fill">Factor of the pitch at the start and at the end.</param>
    public static void Scatter(
        Tape tape, Grain grain, double start, double length, (double From, double To) rate, (double From, double To) fill, double gain, Random dice)
    {
        double time = 0;
        while (true)
        {
            // The pauses between things that happen by chance fall off exponentially.
            time -= Math.Log(1 - dice.NextDouble()) / Math.Max(0.5, rate.From + ((rate.To - rate.From) * time / length));
            if (time >= length) return;

            double hz = grain.Low * Math.Pow(grain.High / grain.Low, dice.NextDouble()) * (fill.From + ((fill.To - fill.From) * time / length));
            // Few are loud, and the high ones are softer.
            double level = gain * (0.08 + Math.Pow(dice.NextDouble(), 4)) * Math.Sqrt(grain.Low / hz);
            tape.Add(start + time, Draw(grain, hz, level));
        }
    }

    private static double[] Draw(Grain grain, double hz, double level)
    {
        var sound = new double[(int)(grain.Cycles * 1.2 * Tape.Rate / hz)];
        double phase = 0;
        for (int i = 0; i < sound.Length; i++)
        {
            double progress = (double)i / sound.Length;
            phase += Math.Tau * hz * (1 + (grain.Rise * progress)) / Tape.Rate;
            sound[i] = level * Math.Sin(phase) * Math.Exp(-5 * progress) * (1 - progress);
        }
        return sound;
    }
}
