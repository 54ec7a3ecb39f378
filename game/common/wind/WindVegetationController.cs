using System.Collections;

namespace QuillfenVR.Environment;

/// <summary>Bends a plant, or anything else that gives way, in the wind, joint by joint.</summary>
public class WindVegetationController : WindListener
{
    /// <summary>Where the plant stands; its up is the plant's.</summary>
    [Authored] private Transform basis;

    /// <summary>The joints from the ground up, each inside the one before.</summary>
    [Authored] private List<Transform> segments = [];

    /// <summary>Metres of plant beyond the last joint.</summary>
    [Authored] private float lastSegmentLength = 0.1f;

    /// <summary>Degrees of all joints together.</summary>
    [Authored] private float maxBend = 45f;

    // The sway: its part of the bend, how far apart the joints are in it, and its speed.
    [Authored] private float swayRatio = 0.25f;
    [Authored] private float swayFrequency = 1f;
    [Authored] private float swaySpeed;

    /// <summary>How willingly a joint bends, by its height: 0 at the ground, 1 at the tip.</summary>
    [Authored] private Curve bendinessCurve = new(CommonCurves.SteepDeceleration.Keys);
    [Authored] private Curve swayPattern = new(CommonCurves.Zero.Keys);

    private SegmentInfo[] segmentInfos;
    private Routine bendCoroutine;
    private float swayPhaseOffset;

    protected override void OnCreated()
    {
        swayPhaseOffset = SharedRandom.Range(0f, MathF.PI / 2f);
        swayPattern.Before = swayPattern.After = CurveEnd.Loop;
        segmentInfos = new SegmentInfo[segments.Count];
        float totalHeight = 0f;
        for (int i = segments.Count - 1; i >= 0; i--)
        {
            float height = Vector3.Dot(segments[i].Position - basis.Position, basis.Up);
            if (i == segments.Count - 1) totalHeight = height + lastSegmentLength;
            segmentInfos[i] = new SegmentInfo(segments[i], segments[i].LocalRotation, height / totalHeight, bendinessCurve.Evaluate(height / totalHeight));
        }
    }

    protected override void WindSampler_OnWindChanged(WindSampler sampler, Vector3 wind)
    {
        if (wind == Vector3.Zero) Stop(bendCoroutine);
        else if (bendCoroutine is not { IsRunning: true }) bendCoroutine = Start(BendAsync()); // the wind changes all the time: no steps for nobody
    }

    private IEnumerator BendAsync()
    {
        try
        {
            while (true)
            {
                yield return null;
                Bend(Sampler.LastSampledWind);
            }
        }
        finally
        {
            foreach (var segment in segmentInfos)
                if (segment.Transform) segment.Transform.LocalRotation = segment.InitialLocalRotation;
        }
    }

    private void Bend(Vector3 wind)
    {
        var axis = Vector3.Cross(basis.Up, wind).Normalized;
        float strength = wind.Length / WindManager.MAX_WIND_SPEED, left = maxBend;
        foreach (ref readonly var segment in segmentInfos.AsSpan())
        {
            segment.Transform.LocalRotation = segment.InitialLocalRotation;
            float bend = MathF.Min(left, strength * segment.Bendiness * maxBend);
            float sway = swayPattern.Evaluate(swayPhaseOffset + (swayFrequency * (segment.NormalizedHeight + (Time.Now * swaySpeed))));
            segment.Transform.Rotation = Quaternion.AngleAxis(bend * (1f + (sway * swayRatio)), axis) * segment.Transform.Rotation;
            left -= bend;
        }
    }

    private readonly record struct SegmentInfo(Transform Transform, Quaternion InitialLocalRotation, float NormalizedHeight, float Bendiness);
}
