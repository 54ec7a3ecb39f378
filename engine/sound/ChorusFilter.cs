using Tidewick.Engine.Mixing;

namespace Tidewick.Engine;

/// <summary>Adds three wavering copies of a source's sound, as if several played it. Without the sound itself they are a vibrato.</summary>
public sealed class ChorusFilter : SoundFilter
{
    private const int Copies = 3;

    [Authored] private float dry = 0.5f;
    [Authored] private float wet = 0.5f;
    [Authored] private float delay = 40f;
    [Authored] private float rate = 0.8f;
    [Authored] private float depth = 0.03f;

    private DelayLine? past;
    private float phase, heardDelay, heardSway;

    /// <summary>How much of the sound itself is left, 0 to 1.</summary>
    public float Dry
    {
        get => dry;
        set => dry = Math.Clamp(value, 0f, 1f);
    }

    /// <summary>How loud each copy is, 0 to 1.</summary>
    public float Wet
    {
        get => wet;
        set => wet = Math.Clamp(value, 0f, 1f);
    }

    /// <summary>Milliseconds by which the copies are late, 0.1 to 100.</summary>
    public float Delay
    {
        get => delay;
        set => delay = Math.Clamp(value, 0.1f, 100f);
    }

    /// <summary>How often a second they waver, 0 to 20.</summary>
    public float Rate
    {
        get => rate;
        set => rate = Math.Clamp(value, 0f, 20f);
    }

    /// <summary>How far they waver, 0 to 1.</summary>
    public float Depth
    {
        get => depth;
        set => depth = Math.Clamp(value, 0f, 1f);
    }

    protected internal override void OnEnabled() => past ??= new DelayLine(8192);

    internal override int Rank => 1;
    protected internal override bool IsForEarsAlone => true;

    protected internal override void OnSamples(Span<float> samples, int channels)
    {
        if (past is null) return;

        float late = delay * SoundWorld.Rate / 1000;
        // The faster they waver, the smaller the way: more than a whole tone up and down is no music.
        float sway = Math.Min(depth * late / 2, 0.12f * SoundWorld.Rate / (MathF.Tau * MathF.Max(rate, 0.01f)));
        if (heardDelay == 0) (heardDelay, heardSway) = (late, sway);
        int frames = samples.Length / 2;
        float turn = rate / SoundWorld.Rate, later = (late - heardDelay) / frames, wider = (sway - heardSway) / frames;
        for (int i = 0; i < samples.Length; i += 2, heardDelay += later, heardSway += wider)
        {
            past.Keep(samples[i], samples[i + 1]);
            phase += turn;
            phase -= MathF.Floor(phase);
            float left = 0, right = 0;
            for (int copy = 0; copy < Copies; copy++)
            {
                var heard = past.Read(heardDelay + (heardSway * MathF.Sin(MathF.Tau * (phase + (copy / 4f)))));
                left += heard.Left;
                right += heard.Right;
            }
            samples[i] = (samples[i] * dry) + (left * wet);
            samples[i + 1] = (samples[i + 1] * dry) + (right * wet);
        }
        (heardDelay, heardSway) = (late, sway);
    }
}
