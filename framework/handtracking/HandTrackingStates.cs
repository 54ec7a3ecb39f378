namespace QuillfenVR.HandTracking;

public enum InputType { Unknown, Controllers, Hands }

/// <summary>How long something has been so.</summary>
public struct Since
{
    private float from;

    public bool IsSo { get; private set; }
    public readonly float Seconds => IsSo ? Time.Now - from : 0f;

    public void Set(bool isSo)
    {
        if (isSo && !IsSo) from = Time.Now;
        IsSo = isSo;
    }
}

/// <summary>Down for as long as a gesture lasts, as a button is.</summary>
public struct GestureButton
{
    private bool before;

    public bool IsDown { get; private set; }
    public readonly bool WentDown => IsDown && !before;
    public readonly bool WentUp => before && !IsDown;

    /// <summary>Once a frame.</summary>
    public void Set(bool isDown) => (before, IsDown) = (IsDown, isDown);
}

/// <summary>How well a hand is seen.</summary>
public class TrackingState
{
    public Since Tracking, ValidPose, HighQuality, LowQuality;

    /// <summary>Since the player laid the controller down.</summary>
    public bool HandEverTrackedHighQuality;
    public float LastTrackingTime;
}

/// <summary>How far a hand is closed.</summary>
public class GrabInputState
{
    /// <summary>1 is open, 0 is closed.</summary>
    public float GrabPercentage = 1f;

    /// <summary>Of each finger: 0 is straight, 1 is curled.</summary>
    public float[] FingerCurlPercentage { get; } = new float[(int)HandFinger.Max];
}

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
