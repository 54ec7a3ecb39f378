/*
 * Turns a pitch or a drum letter into sound and adds it to a tape at a given time. Pitched notes
 * take one of three ways: a simulated string for ukulele and bass, a few ringing modes through
 * Resonator for the xylophone, and a fixed Tone for the rest. Drum letters look up a stack of
 * layers that are played together. The tones and layers are shared by all notes, so whatever
 * differs from note to note comes in as arguments.
 */
namespace Tidewick.Engine.Synthesis;

internal enum Instrument { Xylophone, Ukulele, Trumpet, Trombone, Whistle, Bass, Synth, Drums }

internal static class Orchestra
{
    private static readonly Tone Trumpet = new()
    {
        partials = 30, rolloff = 0.1, cutoff = 1900, attack = 0.03, release = 0.05, scoop = 0.4, vibrato = 5.3, vibratoDepth = 0.18, vibratoAfter = 0.25,
    };
    private static readonly Tone Trombone = new()
    {
        partials = 40, rolloff = 0.1, cutoff = 800, attack = 0.055, release = 0.07, scoop = 1.2, vibrato = 5, vibratoDepth = 0.15, vibratoAfter = 0.3,
    };
    private static readonly Tone Whistle = new()
    {
        partials = 6, rolloff = 2, cutoff = 900, attack = 0.04, release = 0.06, scoop = 0.6, vibrato = 5.5, vibratoDepth = 0.3, vibratoAfter = 0.2,
    };
    private static readonly Tone Synth = new() { partials = 40, rolloff = 1, cutoff = 2600, attack = 0.006, release = 0.08, fall = 1.2 };

    /// <summary>
    /// The keys also steer Melody, which takes a word made up wholly of them for drums before it
    /// tries chords or notes. "c" is a clap but "c5" a note, since 5 is no key; a key "C" would
    /// swallow the chord C.
    /// </summary>
    private static readonly Dictionary<char, SoundLayer[]> Drums = new()
    {
        // kick
        ['k'] = [new Tone { hz = new(150, 46), length = 0.3, fall = 0.5 }, new Noise { hz = 1800, length = 0.012, db = -12 }],
        // snare
        ['s'] = [new Noise { hz = 2600, narrow = 0.5, length = 0.2, fall = 0.28, attack = 0.001, db = -4 }, new Tone { hz = new(210, 170), length = 0.12, fall = 0.2, db = -6 }],
        // hat, and open hat
        ['h'] = [new Noise { hz = 9500, narrow = 1, length = 0.06, fall = 0.09, attack = 0.001, db = -10 }],
        ['o'] = [new Noise { hz = 8500, narrow = 1, length = 0.3, fall = 0.5, attack = 0.001, db = -10 }],
        // clap: several hands, then the room
        ['c'] =
        [
            new Noise { hz = 1500, narrow = 1.5, length = 0.02, times = 3, every = 0.011, attack = 0.001, db = -3 },
            new Noise { hz = 1500, narrow = 1.5, at = 0.033, length = 0.15, fall = 0.2, attack = 0.001, db = -3 },
        ],
        // tom
        ['t'] = [new Tone { hz = new(170, 95), length = 0.35, fall = 0.5 }],
        // woodblock
        ['w'] = [new Hit { shape = BodyShape.Bar, size = 0.08, onSize = 0.2 }],
        // shaker
        ['x'] = [new Noise { hz = 6500, narrow = 1, length = 0.07, attack = 0.03, release = 0.03, db = -12 }],
    };

    public static bool IsDrum(char letter) => Drums.ContainsKey(letter);

    /// <summary>
    /// The letter must have passed IsDrum, as the lookup throws for an unknown one.
    /// </summary>
    public static void Drum(Tape tape, double start, char letter, double gain, Random dice)
    {
        foreach (var layer in Drums[letter]) layer.Play(tape, start, gain, dice);
    }

    /// <param name="pitch">Semitones, of which 69 is a4.</param>
    public static void Play(Tape tape, double start, Instrument instrument, int pitch, double length, double gain, Random dice)
    {
        // The 12.0 keeps the division from dropping its fraction: pitch 60 gives 440 * 2^(-0.75),
        // about 261.6 Hz.
        double hz = 440 * Math.Pow(2, (pitch - 69) / 12.0);
        switch (instrument)
        {
            case Instrument.Ukulele:
                // The written length is ignored: the string rings out, for 1.6 s at 440 Hz and
                // half that an octave higher.
                Pluck(tape, start, hz, 700 / hz, 0.7, gain * 0.9, dice);
                break;
            case Instrument.Bass:
                Pluck(tape, start, hz, Math.Min(length + 0.1, 1.5), 0.9, gain * 1.3, dice);
                break;
            case Instrument.Xylophone:
                // The push is three samples that add up to 1, and higher modes die sooner: at 440
                // Hz after 1.14, 0.27 and 0.11 s.
                Resonator.Ring(tape, start, [new(hz, 500 / hz, 1), new(hz * 3, 120 / hz, 0.35), new(hz * 6.1, 50 / hz, 0.2)], [0.3, 0.4, 0.3], gain * 0.6);
                break;
            default:
                var tone = instrument switch { Instrument.Trumpet => Trumpet, Instrument.Trombone => Trombone, Instrument.Whistle => Whistle, _ => Synth };
                tone.Sound(tape, start, (hz, hz), (length * 0.9) + 0.06, gain * 0.35, dice);
                break;
        }
    }

    /// <summary>A string: a burst of noise runs round a delay line, a little duller and softer each time.</summary>
    /// <param name="fall">Seconds until it is 60 dB softer.</param>
    /// <param name="softness">0 is a wire, 1 a rubber band.</param>
    private static void Pluck(Tape tape, double start, double hz, double fall, double softness, double gain, Random dice)
    {
        // The line holds whole samples; an all-pass makes up the rest, or high strings would be out of tune.
        double blur = 0.5 * softness, period = (Tape.Rate / hz) - blur;
        // Taking off 0.2 keeps the rest between 0.2 and 1.2 samples, so the all-pass factor stays
        // between about 0.67 and -0.09. A period of 100.1 gives size 99, rest 1.1 and factor
        // -0.048.
        int size = (int)(period - 0.2);
        // In its fall the string makes hz * fall rounds, and the loss of each multiplies up to
        // 0.001, which is -60 dB.
        double rest = period - size, allPass = (1 - rest) / (1 + rest), loss = Math.Pow(10, -3 / (hz * fall));

        var line = Burst(size, softness, dice);
        var sound = new double[(int)(fall * Tape.Rate)];
        double last = 0, lastDulled = 0, lastOut = 0;
        for (int i = 0; i < sound.Length; i++)
        {
            double now = line[i % size];
            // The two weights add up to 1, so low tones lose little but the loss, while quick
            // changes between neighbours are smoothed away.
            double dulled = loss * (((1 - blur) * now) + (blur * last));
            double back = (allPass * dulled) + lastDulled - (allPass * lastOut);
            (last, lastDulled, lastOut) = (now, dulled, back);
            // Overwrites the sample just read, which comes round again size steps later.
            line[i % size] = back;
            sound[i] = gain * 0.5 * now * Math.Min(1, i / 48.0) * Math.Min(1, (sound.Length - i) / 480.0);
        }
        tape.Add(start, sound);
    }

    /// <summary>
    /// Needs a size of at least 2, because a single sample equals its own mean and leaves nothing
    /// to scale by.
    /// </summary>
    private static double[] Burst(int size, double softness, Random dice)
    {
        var burst = new double[size];
        double level = 0;
        for (int i = 0; i < size; i++) burst[i] = level += (1 - (softness * 0.9)) * ((dice.NextDouble() * 2) - 1 - level);
        // A second round over the same samples joins end and start.
        for (int i = 0; i < size; i++) burst[i] = level += (1 - (softness * 0.9)) * (burst[i] - level);
        // A constant part would go round with the tone and outlast its overtones, so the mean
        // goes; dividing by the peak makes every burst equally strong, however much the softness
        // has smoothed it.
        double mean = burst.Average(), top = burst.Max(x => Math.Abs(x - mean));
        for (int i = 0; i < size; i++) burst[i] = (burst[i] - mean) / top;
        return burst;
    }
}
