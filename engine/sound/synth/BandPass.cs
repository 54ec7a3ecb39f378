namespace Tidewick.Engine.Synthesis;

/// <summary>Lets through what lies around a frequency, which may move at any time.</summary>
internal struct BandPass
{
    private double low, band;

    /// <summary>What <see cref="Next"/> wants for a frequency.</summary>
    public static double Tune(double hz) => Math.Tan(Math.PI * Math.Min(hz, 20000) / Tape.Rate);

    /// <param name="width">Of the band, as a part of its frequency: 1.4 is broad, 0.1 whistles.</param>
    public double Next(double input, double tuned, double width)
    {
        double middle = (band + (tuned * (input - low))) / (1 + (tuned * (tuned + width)));
        double under = low + (tuned * middle);
        band = (2 * middle) - band;
        low = (2 * under) - low;
        return middle * width;
    }
}
