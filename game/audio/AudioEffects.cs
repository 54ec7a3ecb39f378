/// <summary>Drives the source on this object into a soft ceiling.</summary>
public class AudioDistortionEffect : SoundFilter
{
    [Authored] private float gain = 1f;
    [Authored] private float volume = 1f;

    protected override bool IsForEarsAlone => true;

    protected override void OnSamples(Span<float> samples, int channels)
    {
        foreach (ref float x in samples) x = volume * 2f * MathF.Atan(x * gain) / MathF.PI;
    }
}

/// <summary>Takes the highs from the source on this object, gently or three times over.</summary>
public class AudioFiltersEffect : SoundFilter
{
    /// <summary>Hz.</summary>
    [Authored] private float lowPassFrequency = 22000f;
    [Authored] private bool isExtremeFilter;

    // One for each stage, left and right.
    private readonly float[] left = new float[3], right = new float[3];

    protected override bool IsForEarsAlone => true;

    protected override void OnSamples(Span<float> samples, int channels)
    {
        float share = MathF.Sin(MathF.Min(lowPassFrequency, SoundWorld.Rate / 2f) * MathF.PI / SoundWorld.Rate);
        int stages = isExtremeFilter ? left.Length : 1;
        for (int i = 0; i + 1 < samples.Length; i += 2)
        {
            for (int stage = 0; stage < stages; stage++)
            {
                samples[i] = left[stage] += (samples[i] - left[stage]) * share;
                samples[i + 1] = right[stage] += (samples[i + 1] - right[stage]) * share;
            }
        }
    }
}
