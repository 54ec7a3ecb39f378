namespace QuillfenVR;

/// <summary>Guesses from a voice how its mouth stands: by how loud it is, and how bright.</summary>
public sealed class VisemeReader
{
    private const int SS = 7, Aa = 10, Ih = 12, Ou = 14, Count = 15;

    private const float Softest = -42f, Loudest = -18f; // decibels
    private const float Dark = 250f, Bright = 1300f, Hiss = 2600f; // hertz
    private const float Quickness = 18f; // shares of the way a second

    private readonly float[] wanted = new float[Count], visemes = new float[Count];

    /// <summary>Their weights, in the order of <see cref="ILipSyncContext.Visemes"/>.</summary>
    public ReadOnlySpan<float> Visemes => visemes;

    /// <param name="samples">None while the next ones are on their way.</param>
    /// <param name="seconds">Since the last call.</param>
    public void Read(ReadOnlySpan<float> samples, float seconds)
    {
        if (samples.Length > 0) Listen(samples);
        float share = Maths.Clamp01(seconds * Quickness);
        for (int i = 0; i < Count; i++) visemes[i] += (wanted[i] - visemes[i]) * share;
    }

    private void Listen(ReadOnlySpan<float> samples)
    {
        float power = 0f;
        int crossings = 0;
        for (int i = 0; i < samples.Length; i++)
        {
            power += samples[i] * samples[i];
            if (i > 0 && samples[i] < 0f != samples[i - 1] < 0f) crossings++;
        }
        float loudness = Maths.InverseLerp(Softest, Loudest, 10f * MathF.Log10((power / samples.Length) + 1e-9f));
        float pitch = crossings * 0.5f * Microphone.Rate / samples.Length;
        float brightness = Maths.InverseLerp(Dark, Bright, pitch) * 2f; // from a round mouth over an open one to a wide one

        Array.Clear(wanted);
        if (pitch > Hiss) wanted[SS] = loudness;
        else
            (wanted[Ou], wanted[Aa], wanted[Ih]) =
                (loudness * MathF.Max(0f, 1f - brightness), loudness * (1f - MathF.Abs(1f - brightness)), loudness * MathF.Max(0f, brightness - 1f));
    }
}
