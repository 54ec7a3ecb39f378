namespace Tidewick.Engine;

/// <summary>How a sound fades from its least to its greatest distance.</summary>
public enum Rolloff
{
    /// <summary>As in life: half as loud at twice the least distance.</summary>
    Natural,
    Linear,

    /// <summary>The source's own curve says it.</summary>
    Custom,
}

/// <summary>What of a source can follow a curve over the listener's distance.</summary>
public enum DistanceCurve { Rolloff, SpatialBlend, ReverbMix, Spread }

/// <summary>Plays one sound at a time, from where its object is.</summary>
public sealed partial class SoundSource : Component
{
    // Set in the template.
    [Authored] private SoundClip? clip;
    [Authored] private MixerGroup? output;
    [Authored] private float volume = 1f;
    [Authored] private float pitch = 1f;
    [Authored] private bool loop;
    [Authored] private bool mute;
    [Authored] private bool playOnEnable;
    [Authored] private float pan;
    [Authored] private float spatialBlend;
    [Authored] private bool spatialize = true;
    [Authored] private float minDistance = 1f;
    [Authored] private float maxDistance = 50f;
    [Authored] private Rolloff rolloff;
    [Authored] private float spread;
    [Authored] private float doppler = 1f;
    [Authored] private float reverbMix = 1f;
    [Authored] private bool bypassFilters;
    [Authored] private bool bypassReverb;
    [Authored] private Curve? rolloffCurve;
    [Authored] private Curve? spatialBlendCurve;
    [Authored] private Curve? reverbMixCurve;
    [Authored] private Curve? spreadCurve;

    /// <summary>Another clip ends the one that plays.</summary>
    public SoundClip? Clip
    {
        get => clip;
        set
        {
            if (clip == value) return;

            Stop();
            clip = value;
        }
    }

    /// <summary>The mixer group that it plays into; without one it goes straight to the speakers.</summary>
    public MixerGroup? Output
    {
        get => output;
        set => output = value;
    }

    /// <summary>0 to 1, which is as recorded.</summary>
    public float Volume
    {
        get => volume;
        set => volume = Math.Clamp(value, 0f, 1f);
    }

    /// <summary>Speed and pitch together: 2 is an octave up and half as long, below 0 it plays backwards.</summary>
    public float Pitch
    {
        get => pitch;
        set => pitch = value;
    }

    public bool Loop
    {
        get => loop;
        set => loop = value;
    }

    public bool Mute
    {
        get => mute;
        set => mute = value;
    }

    /// <summary>Starts by itself each time it is enabled.</summary>
    public bool PlayOnEnable
    {
        get => playOnEnable;
        set => playOnEnable = value;
    }

    /// <summary>-1 left to 1 right, for the part of the sound that has no place.</summary>
    public float Pan
    {
        get => pan;
        set => pan = Math.Clamp(value, -1f, 1f);
    }

    /// <summary>0 is heard as recorded, 1 from where the object is. Setting it ends its curve.</summary>
    public float SpatialBlend
    {
        get => spatialBlend;
        set => (spatialBlend, spatialBlendCurve) = (Math.Clamp(value, 0f, 1f), null);
    }

    /// <summary>Places the sound by the delay and the shadow of a head, not by loudness alone.</summary>
    public bool Spatialize
    {
        get => spatialize;
        set => spatialize = value;
    }

    /// <summary>Metres up to which it is at its loudest.</summary>
    public float MinDistance
    {
        get => minDistance;
        set => minDistance = MathF.Max(0f, value);
    }

    /// <summary>Metres at which it fades no further, and the far end of the distance curves.</summary>
    public float MaxDistance
    {
        get => maxDistance;
        set => maxDistance = MathF.Max(0f, value);
    }

    public Rolloff Rolloff
    {
        get => rolloff;
        set => rolloff = value;
    }

    /// <summary>Degrees over which it spreads: 0 is a point, 180 comes from everywhere, 360 from the other side. Setting it ends its curve.</summary>
    public float Spread
    {
        get => spread;
        set => (spread, spreadCurve) = (Math.Clamp(value, 0f, 360f), null);
    }

    /// <summary>0 ignores how fast source and listener move, 1 is as in life.</summary>
    public float Doppler
    {
        get => doppler;
        set => doppler = MathF.Max(0f, value);
    }

    /// <summary>How much of it reaches the mixer's reverb. Setting it ends its curve.</summary>
    public float ReverbMix
    {
        get => reverbMix;
        set => (reverbMix, reverbMixCurve) = (Math.Clamp(value, 0f, 1.1f), null);
    }

    public bool BypassFilters
    {
        get => bypassFilters;
        set => bypassFilters = value;
    }

    public bool BypassReverb
    {
        get => bypassReverb;
        set => bypassReverb = value;
    }

    /// <summary>The curve of a setting over the distance, from 0 to 1 of the greatest. A setting
    /// without one gives its value as a curve; rolloff gives null.</summary>
    public Curve? GetCurve(DistanceCurve which) => which switch
    {
        DistanceCurve.SpatialBlend => Fit(ref spatialBlendCurve) ?? Curve.Constant(spatialBlend),
        DistanceCurve.ReverbMix => Fit(ref reverbMixCurve) ?? Curve.Constant(reverbMix),
        DistanceCurve.Spread => Fit(ref spreadCurve) ?? Curve.Constant(spread),
        _ => Fit(ref rolloffCurve),
    };

    /// <summary>Lets a setting follow a copy of a curve, or (null) its value again.</summary>
    public void SetCurve(DistanceCurve which, Curve? curve)
    {
        curve = curve is null || curve.Count == 0 ? null : Stretched(curve, 1);
        switch (which)
        {
            case DistanceCurve.SpatialBlend: spatialBlendCurve = curve; break;
            case DistanceCurve.ReverbMix: reverbMixCurve = curve; break;
            case DistanceCurve.Spread: spreadCurve = curve; break;
            default: rolloffCurve = curve; break;
        }
    }

    /// <summary>A curve whose last key lies beyond 1 was written in metres: fits it to the axis of 0 to 1.</summary>
    private static Curve? Fit(ref Curve? curve)
    {
        if (curve is not null && curve.Count > 0 && curve[^1].time > 1) curve = Stretched(curve, 1 / curve[^1].time);
        return curve;
    }

    private static Curve Stretched(Curve curve, float factor)
    {
        var stretched = new Curve { Before = curve.Before, After = curve.After };
        foreach (var key in curve.Keys) stretched.Add(new CurveKey(key.time * factor, key.value, key.inSlope / factor, key.outSlope / factor));
        return stretched;
    }
}
