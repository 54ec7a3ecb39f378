namespace Tidewick.Engine.Synthesis;

/// <summary>A smooth aimless way between -1 and 1, such as a wind's; in a loop it ends where it began.</summary>
internal sealed class Wander
{
    private readonly (double Hz, double Gain, double Phase)[] waves;

    /// <param name="hz">How fast; 0 stands still at 0.</param>
    public Wander(Tape tape, double hz, Random dice)
    {
        // Waves whose lengths share no measure hardly ever meet again.
        (double Ratio, double Gain)[] parts = [(1, 0.55), (1.7, 0.3), (2.9, 0.15)];
        waves = [.. parts.Select(p => (tape.Fit(hz * p.Ratio), hz > 0 ? p.Gain : 0, dice.NextDouble() * Math.Tau))];
    }

    public double At(double time)
    {
        double sum = 0;
        foreach (var (hz, gain, phase) in waves) sum += gain * Math.Sin((Math.Tau * hz * time) + phase);
        return sum;
    }
}
