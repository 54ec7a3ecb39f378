namespace QuillfenVR;

/// <summary>How a hand has turned a wheel in the last frames, without the jump of a hand that crosses the axis.</summary>
public sealed class HandTurn
{
    private const int Samples = 8, SlowestLeftOut = 2;

    /// <summary>Degrees in one frame.</summary>
    private const float FarthestTurn = 50f;

    private readonly List<float> deltas = new(Samples + 1), sorted = new(Samples + 1);
    private float? previousAngle;
    private float frame; // seconds

    /// <summary>Enough has been seen to know its speed.</summary>
    public bool IsFull => deltas.Count == Samples;

    /// <summary>Degrees a frame.</summary>
    public float Average => deltas.Count == 0 ? 0f : Sum(deltas, 0) / deltas.Count;

    /// <summary>Degrees in a <see cref="Time.UsualStep"/>, without the slowest frames: a hand is slowest right when it lets go.</summary>
    public float Fastest
    {
        get
        {
            if (frame == 0f) return 0f;

            sorted.Clear();
            sorted.AddRange(deltas);
            sorted.Sort(static (a, b) => MathF.Abs(a).CompareTo(MathF.Abs(b)));
            return Sum(sorted, SlowestLeftOut) / (Samples - SlowestLeftOut) * (Time.UsualStep / frame);
        }
    }

    /// <summary>Forgets the last hold, or that spin would go on in the hand.</summary>
    public void Clear()
    {
        previousAngle = null;
        deltas.Clear();
    }

    public void Follow(float angle)
    {
        float delta = Maths.DeltaAngle(previousAngle ?? angle, angle);
        previousAngle = angle;
        frame = Time.Delta;
        if (MathF.Abs(delta) < FarthestTurn) deltas.Add(delta);
        if (deltas.Count > Samples) deltas.RemoveAt(0);
    }

    private static float Sum(List<float> from, int start)
    {
        float sum = 0f;
        for (int i = start; i < from.Count; i++) sum += from[i];
        return sum;
    }
}
