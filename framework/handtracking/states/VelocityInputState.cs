namespace QuillfenVR.HandTracking;

/// <summary>The last few motions of a hand.</summary>
public class VelocityInputState
{
    public const int MaxVelocitySamples = 5;

    private readonly Queue<(Vector3 Place, Vector3 Velocity)> samples = new(MaxVelocitySamples + 1);

    /// <summary>The oldest first.</summary>
    public IReadOnlyCollection<(Vector3 Place, Vector3 Velocity)> Samples => samples;

    public void Add(Vector3 place, Vector3 velocity)
    {
        samples.Enqueue((place, velocity));
        if (samples.Count > MaxVelocitySamples) samples.Dequeue();
    }

    public void Clear() => samples.Clear();

    /// <summary>The newest samples say nothing: the hand rests, or was lost from sight while it moved.</summary>
    public bool HasBrokenOff
    {
        get
        {
            int left = samples.Count;
            foreach (var (_, velocity) in samples)
                if (left-- <= 2 && velocity.x == 0f && velocity.y == 0f && velocity.z == 0f) return true;
            return false;
        }
    }

    public Vector3 GetHandVelocity()
    {
        var sum = Vector3.Zero;
        foreach (var (_, velocity) in samples) sum += velocity;
        return samples.Count == 0 || sum.IsAnyPartNaN() ? Vector3.Zero : sum / samples.Count;
    }
}
