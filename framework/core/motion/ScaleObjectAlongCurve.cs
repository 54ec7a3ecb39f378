using System.Collections;

namespace QuillfenVR;

/// <summary>Scales its object over time as a curve says: by the curve's values, or between two scales.</summary>
public class ScaleObjectAlongCurve : Component
{
    // Set in the template.
    [Authored] private Curve scaleCurve = Curve.Ease(0f, 0f, 1f, 1f);
    [Authored] private bool playOnStart;
    [Authored] private bool playOnEnable;

    /// <summary>The curve's lowest value stands for the minimum scale, its highest for the maximum.</summary>
    [Authored] private bool useNormalizedValues;

    /// <summary>For a curve that changes while the game runs.</summary>
    [Authored] private bool updateNormalizedCurveWhenDoingNormalizedEvaluation;
    [Authored] private Vector3 minimumScale;
    [Authored] private Vector3 maximumScale = Vector3.One;
    [Authored] private bool useUnclampedLerp;

    private Vector3 originalScale;
    private Curve normalizedCurve;
    private bool isPlaying;
    private float timePlayRoutineStarted;

    private float EndTime => scaleCurve[^1].time;

    public void Play(float startTime = 0f)
    {
        if (!IsActive) return;

        StopRoutines();
        isPlaying = true;
        Start(FollowCurve(startTime));
    }

    public void Stop()
    {
        isPlaying = false;
        StopRoutines();
    }

    public void ResetScale() => Transform.LocalScale = originalScale;

    /// <param name="x">Seconds on the curve, or its share of the whole.</param>
    /// <param name="isNormalized">Whether x is a share, 0 to 1.</param>
    public void EvaluateCurveAndApplyScale(float x, bool isNormalized = false)
    {
        float time = isNormalized ? Maths.Clamp01(x) * EndTime : Math.Clamp(x, 0f, EndTime);
        if (!useNormalizedValues)
        {
            Transform.LocalScale = Vector3.One * scaleCurve.Evaluate(time);
            return;
        }
        if (updateNormalizedCurveWhenDoingNormalizedEvaluation) normalizedCurve = GetNormalizedCurve();
        float share = normalizedCurve.Evaluate(time);
        Transform.LocalScale = Vector3.LerpUnclamped(minimumScale, maximumScale, useUnclampedLerp ? share : Maths.Clamp01(share));
    }

    /// <summary>The curve stretched so that it runs from 0 to 1.</summary>
    public Curve GetNormalizedCurve()
    {
        var (min, max) = Range(scaleCurve);
        float range = max == min ? 1f : max - min;
        var curve = new Curve { Before = scaleCurve.Before, After = scaleCurve.After };
        foreach (var key in scaleCurve.Keys) curve.Add(new CurveKey(key.time, (key.value - min) / range, key.inSlope / range, key.outSlope / range));
        return curve;
    }

    protected override void OnCreated()
    {
        originalScale = Transform.LocalScale;
        normalizedCurve = GetNormalizedCurve();
    }

    protected override void OnEnabled()
    {
        if (playOnEnable) Play();
        else if (isPlaying) Play(Time.Now - timePlayRoutineStarted); // it was switched off on its way
    }

    protected override void OnStarted()
    {
        if (playOnStart) Play();
    }

    protected override void OnDisabled() => StopRoutines();

    private IEnumerator FollowCurve(float x)
    {
        timePlayRoutineStarted = Time.Now - x;
        EvaluateCurveAndApplyScale(x);
        while (x < EndTime)
        {
            yield return null;
            x += Time.Delta;
            EvaluateCurveAndApplyScale(x);
        }
        isPlaying = false;
    }

    /// <summary>The lowest and highest value that a curve reaches, also between its keys.</summary>
    private static (float Min, float Max) Range(Curve curve)
    {
        var (min, max) = (curve.GetMinValue(), curve.GetMaxValue());
        for (int i = 1; i < curve.Count; i++)
        {
            var (from, to) = (curve[i - 1], curve[i]);
            float span = to.time - from.time, startSlope = from.outSlope * span, endSlope = to.inSlope * span, rise = to.value - from.value;
            // Level where a t^2 + b t + startSlope = 0, with t from 0 to 1 along the segment.
            float a = 3f * (startSlope + endSlope - (2f * rise)), b = 2f * ((3f * rise) - (2f * startSlope) - endSlope);
            float root = -(b + MathF.CopySign(MathF.Sqrt(MathF.Max(0f, (b * b) - (4f * a * startSlope))), b)) / 2f;
            Include(root / a);
            Include(startSlope / root);

            void Include(float t)
            {
                if (!(t > 0f && t < 1f)) return; // also where there is no such place

                float value = curve.Evaluate(from.time + (t * span));
                (min, max) = (MathF.Min(min, value), MathF.Max(max, value));
            }
        }
        return (min, max);
    }
}
