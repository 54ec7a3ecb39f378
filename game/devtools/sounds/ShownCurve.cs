using QuillfenVR.Audio;

/// <summary>How a source's setting follows the distance, as the sound tools show and edit it: over metres, from 0 to 1.</summary>
public static class ShownCurve
{
    private const int Points = 100;

    /// <summary>Metres up to which a fade as in life is drawn from, if it has no least distance.</summary>
    private const float Near = 0.05f;

    public static Curve Read(AudioSourceHelper source, DistanceCurve which)
    {
        var engine = source.EngineAudioSource;
        if (which == DistanceCurve.Rolloff && engine.Rolloff != Rolloff.Custom) return PlainFade(engine);

        return Scaled(AudioSourceHelper.CopyCurve(engine.GetCurve(which), engine, which), 1f, 1f / MostOf(which));
    }

    /// <summary>From now on the source follows it.</summary>
    public static void Write(AudioSourceHelper source, DistanceCurve which, Curve curve)
    {
        var engine = source.EngineAudioSource;
        engine.SetCurve(which, Scaled(curve, 1f / engine.MaxDistance, MostOf(which)));
        if (which == DistanceCurve.Rolloff) engine.Rolloff = Rolloff.Custom;
    }

    /// <summary>In a square of one by one.</summary>
    public static void Draw(Line line, Curve curve)
    {
        line.Count = Points;
        for (int i = 0; i < Points; i++)
        {
            float share = i / (Points - 1f);
            line[i] = new Vector3(share, curve?.Evaluate(share * Span(curve)) ?? share, 0f);
        }
    }

    /// <summary>Metres.</summary>
    public static float Span(Curve curve) => curve is { Count: > 1 } ? curve[^1].time - curve[0].time : 1f;

    /// <summary>A sound may spread all around.</summary>
    private static float MostOf(DistanceCurve which) => which == DistanceCurve.Spread ? 360f : 1f;

    private static Curve Scaled(Curve curve, float time, float value)
    {
        if (curve is null) return null;

        var scaled = new Curve();
        foreach (var key in curve.Keys) scaled.Add(new CurveKey(key.time * time, key.value * value, key.inSlope * value / time, key.outSlope * value / time));
        return scaled;
    }

    /// <summary>That of a source without a curve of its own.</summary>
    private static Curve PlainFade(SoundSource source)
    {
        float near = MathF.Max(source.MinDistance, Near), far = MathF.Max(source.MaxDistance, near * 1.01f);
        if (source.Rolloff == Rolloff.Linear)
        {
            float slope = -1f / (far - near);
            return new Curve(new CurveKey(0f, 1f), new CurveKey(near, 1f, 0f, slope), new CurveKey(far, 0f, slope));
        }
        var fade = new Curve(new CurveKey(0f, 1f), new CurveKey(near, 1f, 0f, -1f / near));
        for (float at = near * 2f; at < far; at *= 2f) fade.Add(Natural(at));
        fade.Add(Natural(far));
        return fade;

        CurveKey Natural(float at) => new(at, near / at, -near / (at * at), -near / (at * at));
    }
}
