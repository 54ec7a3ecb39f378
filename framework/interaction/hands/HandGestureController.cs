/*
 * Counts how often the hand reverses its motion, and reports a wave once there are enough
 * reversals, the palm points well enough and the strokes run across the view. OnFrame first checks
 * the palm and the tracker, then lets CountReversals update the tally, and asks IsAcrossTheView
 * only when everything else fits. The tally, its points, the recent turns and both timers belong
 * together, and ResetWaveDetection clears them in one go. Reporting clears nothing, so listeners
 * hear of the wave again in each frame in which the conditions still hold.
 */
namespace QuillfenVR;

/// <summary>Recognises that a hand waves: its palm away from the player, quickly to and fro across the view. Works only while somebody listens.</summary>
public class HandGestureController : Component
{
    /// <summary>
    /// How many of the last fast frames are added up to find a reversal.
    /// </summary>
    private const int VECTOR_ANGLE_FRAME_COUNT = 10;
    /// <summary>
    /// Degrees. The first is compared with the sum of the turns in the window, the second with the
    /// mean deviation of the strokes from a right angle to the view.
    /// </summary>
    private const float ReversalAngle = 140f, MostSlant = 50f;

    // Set in the template.
    [Authored] private PointVelocityTracker pointVelocityTracker;
    [Authored] private Transform palmForwardTransform;
    [Authored] private Transform pickupPointTransform;
    /// <summary>
    /// Seconds a stroke must have lasted before a turn counts, so that trembling makes no
    /// reversals.
    /// </summary>
    [Authored] private float jitterFilter = 0.1f;
    [Authored] private int minReversals = 3;
    /// <summary>
    /// Here the palm's tolerance reaches its widest, and no more points than this are kept; the
    /// count of reversals itself may go on rising.
    /// </summary>
    [Authored] private int maxReversals = 5;
    [Authored] private float waveVelocity = 0.3f;
    [Authored] private float minPalmAimAngle = 10f;
    [Authored] private float maxPalmAimAngle = 70f;
    [Authored] private float maxTimeInSingleDirection = 0.7f;

    private static bool accessibilityTestingMode;

    private readonly List<HandGestureListener> currentListeners = [];
    private readonly float[] turns = new float[VECTOR_ANGLE_FRAME_COUNT];
    private readonly List<Vector3> reversalPoints = [];
    private Vector3 lastVelocity;
    private int frame, reversals;
    /// <summary>
    /// Patience grows by half the time spent moving fast, up to 1, and shrinks by two thirds of the
    /// time spent slow. After 0.6 s of fast strokes it is 0.3, which lasts for 0.45 s of slowness.
    /// </summary>
    private float patience, timeSpentInDirection;

    /// <summary>A point in front of the palm, looking out of it.</summary>
    public Transform PickupPointTransform => pickupPointTransform;

    private static Vector3 LookDirection => Rig.HMDCamera.Transform.Forward;

    /// <summary>To see how the game is for somebody who can't wave: no wave counts meanwhile.</summary>
    public static void SetAccessibilityMode(bool isOn) => accessibilityTestingMode = isOn;

    public void RegisterListener(HandGestureListener listener)
    {
        if (!currentListeners.Contains(listener)) currentListeners.Add(listener);
        pointVelocityTracker.Enabled = true;
    }

    public void DeregisterListener(HandGestureListener listener)
    {
        // The tracker stops only with the last listener. It may already be gone when a listener
        // leaves late, as while a scene is torn down.
        if (currentListeners.Remove(listener) && currentListeners.Count == 0 && pointVelocityTracker) pointVelocityTracker.Enabled = false;
    }

    public void ResetWaveDetection()
    {
        (patience, timeSpentInDirection, reversals) = (0f, 0f, 0);
        // The place in the ring may stay as it is: only the sum of the turns is used, whatever
        // their order.
        Array.Clear(turns);
        reversalPoints.Clear();
    }

    protected override void OnFrame()
    {
        if (currentListeners.Count == 0) return;

        float palmAngle = Vector3.Angle(palmForwardTransform.Forward, LookDirection);
        // From 90 degrees on, the palm no longer points away from the player, and whatever has
        // been counted so far is void.
        if (!pointVelocityTracker.HasFullVelocitySample || palmAngle >= 90f)
        {
            ResetWaveDetection();
            return;
        }
        bool isFast = pointVelocityTracker.Velocity.Length >= waveVelocity;
        CountReversals(isFast);

        // The longer somebody waves, the less it matters where the palm points.
        float tolerance = Maths.Lerp(minPalmAimAngle, maxPalmAimAngle, (float)reversals / maxReversals);
        // With the values set here, three reversals of five allow 10 + 60 * 0.6 = 46 degrees
        // between palm and view, and five allow 70.
        if (!isFast || reversals < minReversals || palmAngle > tolerance || !IsAcrossTheView()) return;

        // Goes by index because a listener may deregister while it is being told, which would make
        // a foreach throw.
        for (int i = 0; i < currentListeners.Count; i++) currentListeners[i].WaveGestureIdentified(this);
    }

    /// <summary>
    /// Adds a reversal when the direction has turned far enough within the window. A stroke that
    /// goes on too long without turning is no wave, and starts everything afresh.
    /// </summary>
    private void CountReversals(bool isFast)
    {
        if (!isFast || accessibilityTestingMode)
        {
            // Between two strokes every hand is slow.
            patience -= Time.Delta / 1.5f;
            if (patience < 0f) ResetWaveDetection();
            return;
        }
        var velocity = pointVelocityTracker.Velocity;
        // Near 0 while a stroke goes straight on, near 180 when it flips between two frames. A
        // rounder reversal is spread over several frames, as five turns of 30 degrees, whose sum
        // of 150 is enough too.
        turns[frame++ % turns.Length] = Vector3.Angle(velocity, lastVelocity);
        lastVelocity = velocity;
        patience = MathF.Min(patience + (Time.Delta * 0.5f), 1f);

        float total = 0f;
        foreach (float turn in turns) total += turn;
        if (total > ReversalAngle && timeSpentInDirection > jitterFilter)
        {
            reversals++;
            // The newest comes first, so neighbours in the list are the two ends of one stroke.
            reversalPoints.Insert(0, palmForwardTransform.Position);
            if (reversalPoints.Count > maxReversals) reversalPoints.RemoveAt(maxReversals);
            timeSpentInDirection = 0f;
            // Otherwise the same turn would stay in the window and could be counted again.
            Array.Clear(turns);
        }
        else if (total <= ReversalAngle && timeSpentInDirection > maxTimeInSingleDirection) ResetWaveDetection();
        else timeSpentInDirection += Time.Delta;
    }

    private bool IsAcrossTheView()
    {
        float slant = 0f;
        // A stroke at a right angle to the view adds 0, one straight towards or away from the
        // player adds 90.
        for (int i = 0; i + 1 < reversalPoints.Count; i++) slant += MathF.Abs(90f - Vector3.Angle(LookDirection, reversalPoints[i] - reversalPoints[i + 1]));
        return slant / reversalPoints.Count <= MostSlant;
    }
}
