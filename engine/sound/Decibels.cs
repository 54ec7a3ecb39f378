namespace Tidewick.Engine;

/// <summary>Loudness as people count it: 0 dB is unchanged, -6 dB half, -80 dB and less silent.</summary>
public static class Decibels
{
    public const float Silence = -80f;

    public static float ToGain(float decibels) => decibels <= Silence ? 0f : MathF.Pow(10f, decibels / 20f);
    public static double ToGain(double decibels) => Math.Pow(10, decibels / 20);
}
