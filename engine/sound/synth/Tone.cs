namespace Tidewick.Engine.Synthesis;

/// <summary>A steady or gliding tone with overtones: engines, birds, signals, winds and brass.</summary>
internal sealed class Tone : SoundLayer
{
    public Sweep hz = 440;

    /// <summary>Seconds; a loop is filled.</summary>
    public Sweep? length;
    public Sweep attack = 0.004, release = 0.02;

    /// <summary>Seconds in which it falls by 60 dB.</summary>
    public double fall = 99;

    /// <summary>How many overtones, the root among them, and how fast they get softer: 1 buzzes, 3 is nearly pure.</summary>
    public int partials = 1;
    public double rolloff = 1;

    /// <summary>Hz above which overtones fade; it opens with the level, as in brass. 0 leaves them all.</summary>
    public double cutoff;

    /// <summary>Semitones below its pitch at which it starts.</summary>
    public double scoop;

    /// <summary>Times a second, by so many semitones, from so many seconds on.</summary>
    public double vibrato, vibratoDepth = 0.5, vibratoAfter = -1;

    /// <summary>How fast it wanders (Hz), and by what part of its pitch.</summary>
    public double gust, wobble = 0.02;

    /// <summary>Beats a second.</summary>
    public double pulse;

    protected override void Draw(Tape tape, double start, double gain, Random dice) =>
        Sound(tape, start, hz.DrawEnds(dice), length?.Draw(dice) ?? (tape.IsLoop ? tape.Seconds : 0.2), gain, dice);

    /// <summary>This tone at another pitch and length, as an instrument needs it.</summary>
    public void Sound(Tape tape, double start, (double From, double To) hz, double seconds, double gain, Random dice)
    {
        const double semitone = 1 / 17.3; // as a part of the frequency
        bool isEndless = tape.IsLoop && seconds >= tape.Seconds;
        if (isEndless) hz.From = hz.To = tape.Fit(hz.From);
        double attack = this.attack.Draw(dice), release = this.release.Draw(dice), vibrato = tape.Fit(this.vibrato), pulse = tape.Fit(this.pulse);
        var wander = new Wander(tape, gust, dice);

        var sound = new double[(int)(seconds * Tape.Rate)];
        var weights = new double[partials];
        double phase = 0, now = hz.From;
        for (int i = 0; i < sound.Length; i++)
        {
            double time = (double)i / Tape.Rate;
            double level = Fading(time, fall);
            if (!isEndless) level *= Envelope(time, seconds, attack, release);
            if (i == 0 || (cutoff > 0 && i % 64 == 0)) Weigh(weights, now, level);

            double bend = 1 + (wobble * wander.At(time)) - (scoop * semitone * Math.Exp(-40 * time))
                + (vibratoDepth * semitone * Math.Sin(Math.Tau * vibrato * time) * Math.Clamp((time - vibratoAfter) * 4, 0, 1));
            now = hz.From * Math.Pow(hz.To / hz.From, time / seconds) * bend;
            phase += Math.Tau * now / Tape.Rate;
            if (pulse > 0) level *= Pulse(pulse, time);
            sound[i] = gain * level * Partials(phase, now, weights);
        }
        tape.Add(start, sound);
    }

    private void Weigh(double[] weights, double hz, double level)
    {
        for (int k = 0; k < weights.Length; k++)
        {
            weights[k] = Math.Pow(k + 1, -rolloff);
            if (cutoff > 0) weights[k] /= 1 + Math.Pow((k + 1) * hz / (cutoff * (0.25 + (0.75 * level))), 3);
        }
    }

    /// <summary>The sum of a tone's overtones at one moment, without those that are too high to be heard.</summary>
    public static double Partials(double phase, double hz, ReadOnlySpan<double> weights)
    {
        // Each sine follows from the two before it.
        double twice = 2 * Math.Cos(phase), before = 0, now = Math.Sin(phase), sum = now * weights[0];
        for (int k = 1; k < weights.Length && (k + 1) * hz < 18000; k++)
        {
            (before, now) = (now, (twice * now) - before);
            sum += now * weights[k];
        }
        return sum;
    }
}
