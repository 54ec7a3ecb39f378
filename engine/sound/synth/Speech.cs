namespace Tidewick.Engine.Synthesis;

/// <summary>Babble that follows a caption: its syllables give the rhythm, the vowels and the melody, the speaker and the mood colour it.</summary>
/// <example><code>pip_hello: { kind: voice  Speech: { voice: pip  mood: happy  words: "Hello there!" } }</code></example>
internal sealed class Speech : SoundLayer
{
    public SpeechVoice voice = new();
    public Mood mood;
    public string words = "";

    /// <param name="Shift">Semitones above the speaker's own pitch.</param>
    /// <param name="Span">Semitones between low and high syllables.</param>
    /// <param name="Slope">Semitones from the start of a phrase to its end.</param>
    /// <param name="Pace">Syllables a second.</param>
    /// <param name="Glide">Semitones within a syllable.</param>
    private sealed record Manner(double Shift, double Span, double Slope, double Pace, double Glide, double Brightness, double Breath);

    /// <summary>What the voice heads for during a stretch of time.</summary>
    private readonly record struct Target(double Seconds, double Level, double Hiss, double HissHz, double Pitch, double[] Formants);

    private static readonly Manner[] Manners =
    [
        /* calm  */ new(0, 4, -2, 5.0, 0, 1, 0.04),
        /* happy */ new(4, 8, 2, 5.7, 2, 1.15, 0.03),
        /* sad   */ new(-3, 2, -4, 4.1, -1.5, 0.75, 0.07),
        /* angry */ new(1, 6, -3, 6.2, -4, 1.5, 0.06),
        /* bored */ new(-2, 0.8, -1, 4.3, -0.4, 0.8, 0.06),
    ];

    protected override void Draw(Tape tape, double start, double gain, Random dice)
    {
        var manner = Manners[(int)mood];
        tape.Add(start, Sing(Plan(Syllable.Split(words), manner, voice.Pace), manner, voice, gain, dice));
    }

    /// <summary>Hz of the three bands that make a vowel; m is a closed mouth.</summary>
    private static double[] Formants(char vowel) => vowel switch
    {
        'a' => [780, 1250, 2600],
        'e' => [500, 1850, 2600],
        'i' => [300, 2250, 3000],
        'o' => [460, 850, 2500],
        'u' => [330, 950, 2300],
        _ => [250, 1100, 2200],
    };

    private static List<Target> Plan(List<Syllable> syllables, Manner manner, double pace)
    {
        var plan = new List<Target>();
        int phraseStart = 0;
        for (int i = 0; i < syllables.Count; i++)
        {
            var syllable = syllables[i];
            int phraseEnd = syllables.FindIndex(i, s => s.EndsPhrase);
            bool isLast = i == phraseEnd;
            double progress = phraseEnd > phraseStart ? (double)(i - phraseStart) / (phraseEnd - phraseStart) : 1;
            double pitch = Pitch(syllable, i, progress, isLast, manner);
            double seconds = 1 / (manner.Pace * pace) * (syllable.IsFirst ? 1.08 : 0.92) * (syllable.Glide == ' ' ? 0.97 : 1.2) * (isLast ? 1.3 : 1);

            double[] vowel = Formants(syllable.Vowel);
            AddOnset(plan, syllable.Onset, pitch, vowel);
            double rest = Math.Max(0.06, seconds - 0.06), end = pitch + manner.Glide;
            plan.Add(new(rest * 0.5, 1, manner.Breath, 2500, pitch, vowel));
            plan.Add(new(rest * 0.32, 0.85, manner.Breath, 2500, end, syllable.Glide == ' ' ? vowel : Formants(syllable.Glide)));
            plan.Add(new(rest * 0.18, 0.12, 0, 2500, end, vowel));
            if (!isLast) continue;

            double pause = i == syllables.Count - 1 ? 0.08 : syllable.IsComma ? 0.14 : 0.26;
            plan.Add(new(pause, 0, 0, 2500, pitch, vowel));
            phraseStart = i + 1;
        }
        return plan;
    }

    /// <summary>Whole semitones: a sung, robotic line. The same syllable has the same tune wherever it comes.</summary>
    private static double Pitch(Syllable syllable, int place, double progress, bool isLast, Manner manner)
    {
        double tune = (Seed.Of($"{syllable.Onset}{syllable.Vowel}{place % 3}") % 5 / 4.0) - 0.5;
        double pitch = manner.Shift + (manner.Slope * (progress - 0.5)) + (manner.Span * ((0.6 * tune) + (syllable.IsFirst ? 0.25 : -0.15)));
        if (isLast) pitch += syllable.IsQuestion ? 5 : syllable.IsCall ? manner.Span * 0.2 : -1.5;
        return Math.Round(pitch);
    }

    private static void AddOnset(List<Target> plan, char onset, double pitch, double[] vowel)
    {
        if ("ptkbdgqc".Contains(onset))
        {
            // The mouth closes, then bursts open.
            plan.Add(new(0.045, 0, 0, 0, pitch, vowel));
            plan.Add(new(0.012, 0.1, 0.5, onset is 'p' or 'b' ? 900 : 3500, pitch, vowel));
        }
        else if ("sfzxvhj".Contains(onset)) plan.Add(new(0.065, 0.05, onset == 'h' ? 0.15 : 0.4, onset is 's' or 'z' ? 6000 : 2800, pitch, vowel));
        else plan.Add(new(0.05, 0.25, 0, 0, pitch, Formants(onset is 'm' or 'n' ? 'm' : onset is 'w' or 'r' ? 'u' : 'i')));
    }

    /// <summary>A buzz and a hiss through a throat that moves from target to target, in a shell that rings.</summary>
    private static double[] Sing(List<Target> plan, Manner manner, SpeechVoice voice, double gain, Random dice)
    {
        double[] weights = new double[40], loudness = [1, 1.3 * manner.Brightness, 0.9 * manner.Brightness], formants = [.. plan[0].Formants];
        for (int k = 0; k < weights.Length; k++) weights[k] = Math.Pow(k + 1, -voice.Tilt / manner.Brightness) * (k % 2 == 1 ? voice.Even : 1);

        var shell = new double[(int)(Tape.Rate / voice.Ring)];
        var throat = new BandPass[3];
        var tuned = new double[3];
        var teeth = new BandPass();
        double level = 0, hiss = 0, pitch = plan[0].Pitch, hz = 0, phase = 0, teethTuned = 0;
        var sound = new double[(int)(plan.Sum(t => t.Seconds) * Tape.Rate)];
        int at = 0;
        foreach (var target in plan)
        {
            for (int end = Math.Min(sound.Length, at + (int)(target.Seconds * Tape.Rate)); at < end; at++)
            {
                level += (target.Level - level) / 400;
                hiss += (target.Hiss - hiss) / 150;
                pitch += (target.Pitch - pitch) / 900;
                if (at % 32 == 0)
                {
                    hz = voice.Hz * Math.Pow(2, (pitch + (voice.Wobble * Math.Sin(at * 36.0 / Tape.Rate))) / 12);
                    for (int k = 0; k < 3; k++)
                    {
                        formants[k] += (target.Formants[k] - formants[k]) / 22;
                        // The lowest band never sinks under the pitch, or high voices would lose their vowels.
                        tuned[k] = BandPass.Tune(Math.Max(k == 0 ? hz : 0, formants[k] * voice.Throat));
                    }
                    teethTuned = BandPass.Tune(Math.Max(900, target.HissHz));
                }
                phase += Math.Tau * hz / Tape.Rate;
                double buzz = Tone.Partials(phase, hz, weights) * level, breath = ((dice.NextDouble() * 2) - 1) * hiss;
                double now = teeth.Next(breath, teethTuned, 0.9) + (voice.Flute * level * Math.Sin(phase));
                for (int k = 0; k < 3; k++) now += throat[k].Next(buzz, tuned[k], 0.13) * loudness[k];
                now += voice.Metal * shell[at % shell.Length];
                shell[at % shell.Length] = now;
                sound[at] = now * gain;
            }
        }
        return sound;
    }
}
