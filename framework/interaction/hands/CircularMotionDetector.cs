namespace QuillfenVR;

/// <summary>The circle that a point draws.</summary>
public record struct CircleInfo(Vector3 Center, Vector3 Axis, float Radius);

/// <summary>Finds out whether a hand draws a circle in the air, and which. Feed it with positions.</summary>
/// <remarks>It forgets by number, age and a full turn, and keeps sums, so that a step costs the same however much it knows.</remarks>
public class CircularMotionDetector
{
    // Samples of the smallest circle, by its length, and of the quickest, by its time.
    private const float SamplesOfSmallestCircle = 30f, SamplesOfQuickestCircle = 32f;
    private const float FullTurn = 360f, SharpestTurn = 80f;

    /// <summary>Degrees drawn at which somebody may mean a circle, and how many more make it certain.</summary>
    private const float LeastTurn = 240f, MoreForCertain = 80f;

    /// <param name="Angle">Degrees by which the way turned at the one before.</param>
    private record struct Sample(float Time, float Angle, float Radius, Vector3 Position, Vector3 Axis);

    private readonly Sample[] samples;
    private readonly float sqrMinSamplePosDelta, sqrMaxSamplePosDelta, minSampleDuration;
    private int samplesEndIndex;
    private float totalAngle, totalRadius;
    private Vector3 totalPosition, totalAxis;

    /// <summary>Metres and seconds of the smallest and the largest circle.</summary>
    public CircularMotionDetector(float minRadius, float maxRadius, float minDuration, float maxDuration)
    {
        (MinRadius, MaxRadius, MinDuration, MaxDuration) = (minRadius, maxRadius, minDuration, maxDuration);
        float shortest = 2f * MathF.PI * minRadius / SamplesOfSmallestCircle, longest = 2f * maxRadius;
        (sqrMinSamplePosDelta, sqrMaxSamplePosDelta, minSampleDuration) = (shortest * shortest, longest * longest, minDuration / SamplesOfQuickestCircle);
        // The largest and slowest circle has many more.
        float most = MathF.Min(SamplesOfSmallestCircle * maxRadius / minRadius, SamplesOfQuickestCircle * maxDuration / minDuration);
        samples = new Sample[(int)most + 3];
    }

    public float MinRadius { get; }
    public float MaxRadius { get; }
    public float MinDuration { get; }
    public float MaxDuration { get; }
    public CircleInfo DetectedCircle { get; private set; }

    /// <summary>0 to 1.</summary>
    public float Confidence { get; private set; }
    public int NumSamples { get; private set; }

    public void Reset()
    {
        (NumSamples, samplesEndIndex) = (0, 0);
        (totalAngle, totalRadius, totalPosition, totalAxis) = (0f, 0f, default, default);
        (DetectedCircle, Confidence) = (default, 0f);
    }

    /// <returns>Whether the position counts: one too near to the last, in space or time, does not.</returns>
    public bool Step(Vector3 position)
    {
        bool hasChanged = DropExpired(), isTaken = TryAdd(position);
        if (hasChanged || isTaken) Evaluate();
        return isTaken;
    }

    /// <summary>Lets time pass.</summary>
    public void Step()
    {
        if (DropExpired()) Evaluate();
    }

    /// <summary>The newest is 1 back.</summary>
    private ref Sample Back(int steps) => ref samples[(samplesEndIndex - steps + samples.Length) % samples.Length];

    private bool TryAdd(Vector3 position)
    {
        var sample = new Sample { Time = Time.Now, Position = position };
        if (NumSamples > 0)
        {
            var way = position - Back(1).Position;
            if (sample.Time - Back(1).Time < minSampleDuration || way.LengthSquared < sqrMinSamplePosDelta) return false;

            if (way.LengthSquared > sqrMaxSamplePosDelta || (NumSamples > 1 && !Analyse(ref sample, Back(1).Position - Back(2).Position, way)))
            {
                Reset();
                return false;
            }
        }
        samples[samplesEndIndex] = sample;
        samplesEndIndex = (samplesEndIndex + 1) % samples.Length;
        if (++NumSamples > 2) Count(sample, 1f);
        return true;
    }

    /// <summary>False when the way turns back sharply, or away from the circle so far.</summary>
    private bool Analyse(ref Sample sample, Vector3 before, Vector3 way)
    {
        bool knowsCircle = NumSamples > 2;
        sample.Angle = Vector3.Angle(before, way);
        sample.Axis = sample.Angle > 0f ? Vector3.Cross(before, way).Normalized : default;
        if (knowsCircle && Vector3.Dot(sample.Axis, DetectedCircle.Axis) < 0f) (sample.Axis, sample.Angle) = (-sample.Axis, -sample.Angle);
        if (MathF.Abs(sample.Angle) >= SharpestTurn) return false;

        var toCenter = DetectedCircle.Center - sample.Position;
        sample.Radius = toCenter.Length;
        return !knowsCircle || Vector3.Dot(toCenter, Vector3.Cross(sample.Axis, way)) >= 0f;
    }

    private void Count(in Sample sample, float sign)
    {
        totalAngle += sample.Angle * sign;
        totalRadius += sample.Radius * sign;
        totalPosition += sample.Position * sign;
        totalAxis += sample.Axis * sign;
    }

    private bool DropExpired()
    {
        int before = NumSamples;
        while (NumSamples >= 2 && (NumSamples == samples.Length || totalAngle > FullTurn || Time.Now - Back(NumSamples).Time > MaxDuration))
        {
            // Each one tells of the turn at the one before it.
            if (NumSamples >= 3) Count(Back(NumSamples - 2), -1f);
            NumSamples--;
        }
        return NumSamples != before;
    }

    private void Evaluate()
    {
        int turns = NumSamples - 2;
        if (turns < 1)
        {
            DetectedCircle = new CircleInfo(NumSamples > 0 ? Back(1).Position : default, default, 0f);
            Confidence = 0f;
            return;
        }
        var axis = totalAxis / turns;
        float radius = totalAngle / FullTurn * totalRadius / turns;
        DetectedCircle = new CircleInfo(totalPosition / turns, axis.Normalized, radius);
        Confidence = totalAngle < LeastTurn ? 0f
            : axis.LengthSquared * Maths.Clamp01((totalAngle - LeastTurn) / MoreForCertain) * Maths.Clamp01(1.1f - (radius / MaxRadius));
    }
}
