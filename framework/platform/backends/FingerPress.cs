/*
 * Turns a button's analog value and touch state into a smoothed 0 to 1 bend that the owner
 * refreshes by calling Update once a frame.
 */
namespace QuillfenVR;

/// <summary>How far one finger is bent around its button: softened, and deaf to touches that flicker.</summary>
public struct FingerPress(float touchPressFactor)
{
    private const float TouchMustLast = 0.1f, Snappiness = 40f, CloseEnough = 0.01f;

    private readonly float touchPressFactor = touchPressFactor;
    private bool prevTouching;
    private float prevTouchChangeTime;

    public float Factor { get; private set; }

    public void Update(float axisValue, bool isTouching)
    {
        if (isTouching != prevTouching && Time.RealNow - prevTouchChangeTime > TouchMustLast)
            (prevTouching, prevTouchChangeTime) = (isTouching, Time.RealNow);
        // With a touchPressFactor of 0.5, an axis of 0.4 gives 0.4 * 0.5 + 0.5 = 0.7, so pressing
        // starts from the resting bend.
        float target = axisValue > 0f
            ? (Maths.Clamp01(axisValue) * (1f - touchPressFactor)) + touchPressFactor
            : prevTouching ? touchPressFactor : 0f;
        float way = target - Factor;
        // A 0.0125 s frame covers half the way; from 0.025 s on, the clamp prevents overshooting.
        Factor = MathF.Abs(way) > CloseEnough ? Factor + (way * Maths.Clamp01(Time.RealDelta * Snappiness)) : target;
    }
}
