namespace QuillfenVR.HandTracking;

/// <summary>The last few motions of a hand.</summary>
public class VelocityInputState
{
    public const int MaxVelocitySamples = 5;

    private readonly Queue<Vector3> velocities = new(MaxVelocitySamples + 1);

    public void Add(Vector3 velocity)
    {
        velocities.Enqueue(velocity);
        if (velocities.Count > MaxVelocitySamples) velocities.Dequeue();
    }

    public void Clear() => velocities.Clear();

    /// <summary>The newest samples say nothing: the hand rests, or was lost from sight while it moved.</summary>
    public bool HasBrokenOff
    {
        get
        {
            int left = velocities.Count;
            foreach (var velocity in velocities)
                if (left-- <= 2 && velocity.x == 0f && velocity.y == 0f && velocity.z == 0f) return true;
            return false;
        }
    }

    public Vector3 GetHandVelocity()
    {
        var sum = Vector3.Zero;
        foreach (var velocity in velocities) sum += velocity;
        return velocities.Count == 0 || sum.IsAnyPartNaN() ? Vector3.Zero : sum / velocities.Count;
    }
}
