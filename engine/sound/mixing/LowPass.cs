namespace Tidewick.Engine.Mixing;

/// <summary>Takes away what lies above a frequency, 12 dB for each octave. One for each channel of sound.</summary>
internal struct LowPass
{
    /// <summary>Frequencies from here on change nothing that anybody could hear.</summary>
    public const float Open = 21500;

    private float band, low;

    /// <summary>What <see cref="Next"/> wants for a frequency.</summary>
    public static float Tune(float hz) => MathF.Tan(MathF.PI * Math.Clamp(hz, 10, 23000) / SoundWorld.Rate);

    public float Next(float input, float tuned)
    {
        const float damping = 1.4142f; // no peak at the edge
        float middle = (band + (tuned * (input - low))) / (1 + (tuned * (tuned + damping)));
        float under = low + (tuned * middle);
        band = (2 * middle) - band;
        low = (2 * under) - low;
        return under;
    }
}
