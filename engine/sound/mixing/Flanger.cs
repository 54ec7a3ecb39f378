namespace Tidewick.Engine.Mixing;

/// <summary>Adds the sound to itself a moment late, and that moment grows and shrinks: metal seems to sweep through it.</summary>
internal sealed class Flanger
{
    private const float Shortest = 14, Longest = 240, Sweep = MathF.Tau * 0.3f / SoundWorld.Rate; // samples; radians each

    private readonly DelayLine past = new(1024);
    private float phase, heardDry = 100, heardWet;

    /// <param name="dry">Percent of the sound itself.</param>
    /// <param name="wet">Percent of the late one.</param>
    public void Run(Span<float> left, Span<float> right, float dry, float wet)
    {
        if (wet == 0 && heardWet == 0 && dry == 100 && heardDry == 100) return;

        float dryStep = (dry - heardDry) / left.Length, wetStep = (wet - heardWet) / left.Length;
        for (int i = 0; i < left.Length; i++, heardDry += dryStep, heardWet += wetStep)
        {
            past.Keep(left[i], right[i]);
            phase += Sweep;
            var late = past.Read(Shortest + ((Longest - Shortest) * 0.5f * (1 - MathF.Cos(phase))));
            left[i] = ((left[i] * heardDry) + (late.Left * heardWet)) * 0.01f;
            right[i] = ((right[i] * heardDry) + (late.Right * heardWet)) * 0.01f;
        }
        (phase, heardDry, heardWet) = (phase % MathF.Tau, dry, wet);
    }
}
