namespace QuillfenVR.Audio;

/// <summary>Measures how loud a source is at this moment.</summary>
public class VolumeAnalyzer : Component
{
    private const float Silence = -160f;

    [Authored] private SoundSource audioSource;
    [Authored] private int sampleAmount = 1024;

    /// <summary>What counts as 0 dB.</summary>
    [Authored] private float refValue = 0.1f;

    private float[] samples;
    private float rmsValue;

    /// <summary>The root of the mean square; 0 while nothing plays.</summary>
    public float GetRMSVolume()
    {
        if (!audioSource.IsPlaying) return 0f;

        samples ??= new float[sampleAmount];
        audioSource.ReadOutput(samples);
        float sum = 0f;
        foreach (float sample in samples) sum += sample * sample;
        return rmsValue = MathF.Sqrt(sum / sampleAmount);
    }

    /// <summary>Decibels. Of a source that has stopped, those of its last moment.</summary>
    public float GetVolumeIndB()
    {
        GetRMSVolume();
        return rmsValue == 0f ? Silence : MathF.Max(20f * MathF.Log10(rmsValue / refValue), Silence);
    }
}
