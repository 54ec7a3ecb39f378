namespace Tidewick.Engine.Mixing;

/// <summary>Adds the sound to itself a moment late, and that moment grows and shrinks: metal seems to sweep through it.</summary>
internal sealed class Flanger
{
    private const int Length = 1024;
    private const float Shortest = 14, Longest = 240, Sweep = MathF.Tau * 0.3f / SoundWorld.Rate; // samples; radians each

    private readonly float[] past = new float[Length * 2];
    private int at;
    private float phase, heardDry = 100, heardWet;

    /// <param name="dry">Percent of the sound itself.</param>
    /// <param name="wet">Percent of the late one.</param>
    public void Run(Span<float> left, Span<float> right, float dry, float wet)
    {
        if (wet == 0 && heardWet == 0 && dry == 100 && heardDry == 100) return;

        float dryStep = (dry - heardDry) / left.Length, wetStep = (wet - heardWet) / left.Length;
        for (int i = 0; i < left.Length; i++, heardDry += dryStep, heardWet += wetStep)
        {
            at = (at + 1) & (Length - 1);
            (past[at * 2], past[(at * 2) + 1]) = (left[i], right[i]);
            phase += Sweep;
            float delay = Shortest + ((Longest - Shortest) * 0.5f * (1 - MathF.Cos(phase)));
            left[i] = ((left[i] * heardDry) + (Read(delay, 0) * heardWet)) * 0.01f;
            right[i] = ((right[i] * heardDry) + (Read(delay, 1) * heardWet)) * 0.01f;
        }
        (phase, heardDry, heardWet) = (phase % MathF.Tau, dry, wet);
    }

    private float Read(float delay, int channel)
    {
        int whole = (int)delay;
        float a = past[(((at - whole) & (Length - 1)) * 2) + channel], b = past[(((at - whole - 1) & (Length - 1)) * 2) + channel];
        return a + ((b - a) * (delay - whole));
    }
}
