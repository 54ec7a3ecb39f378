/*
 * Keeps the last five steps of its object in a ring and divides their whole way by their whole
 * time, so long frames weigh more than short ones.
 */
namespace QuillfenVR;

/// <summary>How fast its object moves, over the last five frames.</summary>
public class PointVelocityTracker : Component
{
    private const int MAX_SAMPLES = 5;

    private readonly (Vector3 Way, float Seconds)[] samples = new (Vector3, float)[MAX_SAMPLES];
    private int count;
    private Vector3 previousPosition;

    public Vector3 Velocity { get; private set; }
    public bool HasFullVelocitySample => count >= MAX_SAMPLES;

    protected override void OnEnabled() => ResetTrackingInfo();
    protected override void OnDisabled() => ResetTrackingInfo();

    public void ResetTrackingInfo()
    {
        (count, Velocity, previousPosition) = (0, Vector3.Zero, Transform.Position);
        Array.Clear(samples);
    }

    protected override void OnLateFrame()
    {
        // The index runs 0 to 4 and starts over, so the sixth step replaces the first.
        samples[count++ % MAX_SAMPLES] = (Transform.Position - previousPosition, Time.Delta);
        previousPosition = Transform.Position;
        var (way, seconds) = (Vector3.Zero, 0f);
        foreach (var sample in samples)
        {
            way += sample.Way;
            seconds += sample.Seconds;
        }
        // Unused slots add nothing to either sum: after two steps of 0.03 metres in 0.01 seconds
        // each, it is 0.06 / 0.02, or 3 metres a second. The test covers a total time of zero.
        Velocity = seconds > 0f ? way / seconds : Vector3.Zero;
    }
}
