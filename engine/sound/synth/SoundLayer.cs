namespace Tidewick.Engine.Synthesis;

/// <summary>A part of a sound. Its fields are what a .sounds file can say about it.</summary>
internal abstract class SoundLayer
{
    /// <summary>Seconds from the start of the sound.</summary>
    public Sweep at;
    public Sweep db;

    /// <summary>Repeats: so many times, one every so many seconds, each late by up to the jitter.</summary>
    public int times = 1;
    public double every = 0.1, jitter;

    /// <summary>All of that again, so many times, so many seconds apart.</summary>
    public int sets = 1;
    public double apart = 1;

    public void Play(Tape tape, double start, double gain, Random dice)
    {
        for (int set = 0; set < sets; set++)
        {
            for (int time = 0; time < times; time++)
            {
                double when = start + at.Draw(dice) + (set * apart) + (time * every) + (jitter * dice.NextDouble());
                Draw(tape, when, gain * Decibels.ToGain(db.Draw(dice)), dice);
            }
        }
    }

    protected abstract void Draw(Tape tape, double start, double gain, Random dice);

    /// <summary>The level at a time of a layer that swells and ends softly.</summary>
    protected static double Envelope(double time, double length, double attack, double release)
    {
        double up = Math.Clamp(time / attack, 0, 1), down = Math.Clamp((length - time) / release, 0, 1);
        return up * up * (3 - (2 * up)) * down * down * (3 - (2 * down));
    }

    /// <summary>How far something that takes so many seconds to fall by 60 dB has fallen.</summary>
    protected static double Fading(double time, double secondsToSilence) => Math.Pow(10, -3 * time / secondsToSilence);

    /// <summary>A gentle beat between 0 and 1.</summary>
    protected static double Pulse(double hz, double time) => 0.5 - (0.5 * Math.Cos(Math.Tau * hz * time));
}
