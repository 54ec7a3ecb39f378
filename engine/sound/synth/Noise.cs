namespace Tidewick.Engine.Synthesis;

/// <summary>A rush around a frequency: wind, water, breath, cymbals.</summary>
internal sealed class Noise : SoundLayer
{
    /// <summary>The middle of the band.</summary>
    public Sweep hz = 1000;

    /// <summary>How narrow the band is: 0.4 rushes, 3 whistles.</summary>
    public double narrow = 0.7;

    /// <summary>Seconds; a loop is filled.</summary>
    public Sweep? length;
    public Sweep attack = 0.005, release = 0.05;

    /// <summary>Seconds in which it falls by 60 dB.</summary>
    public Sweep fall = 99;

    /// <summary>How fast it wanders (Hz); with it the level sinks by up to the depth, and the pitch goes by up to so many octaves.</summary>
    public double gust, depth = 0.7, wobble = 0.5;

    /// <summary>Beats a second.</summary>
    public double pulse;

    protected override void Draw(Tape tape, double start, double gain, Random dice)
    {
        const int stride = 32; // samples between two looks at what only changes slowly
        double seconds = length?.Draw(dice) ?? (tape.IsLoop ? tape.Seconds : 0.5);
        bool isEndless = tape.IsLoop && seconds >= tape.Seconds;
        var (from, to) = hz.DrawEnds(dice);
        if (isEndless) to = from;
        double attack = this.attack.Draw(dice), release = this.release.Draw(dice), fall = this.fall.Draw(dice), pulse = tape.Fit(this.pulse);
        var wander = new Wander(tape, gust, dice);

        int end = (int)(seconds * Tape.Rate), tail = (int)(Math.Min(0.3, (3 * narrow / from) + 0.01) * Tape.Rate);
        var sound = new double[end + tail];
        var band = new BandPass();
        double level = 0, tuned = 0;
        for (int i = 0; i < sound.Length; i++)
        {
            if (i % stride == 0)
            {
                double time = (double)i / Tape.Rate, way = wander.At(time);
                level = Fading(time, fall);
                if (!isEndless) level *= Envelope(time, seconds, attack, release);
                if (gust > 0) level *= 1 - (depth * (0.5 - (0.5 * way)));
                if (pulse > 0) level *= Math.Pow(Pulse(pulse, time), 2);
                tuned = BandPass.Tune(from * Math.Pow(to / from, Math.Min(1, time / seconds)) * Math.Pow(2, wobble * way));
            }
            double input = i < end ? ((dice.NextDouble() * 2) - 1) * level : 0;
            sound[i] = gain * band.Next(input, tuned, 1 / narrow);
        }
        tape.Add(start, sound);
    }
}
