/*
 * Starts a look whenever none is running and the pause is over: turn from the resting rotation to
 * a random point, hold, turn back, then draw the next pause. NextLook begins at zero, so the first
 * look comes without a pause.
 */
using System.Collections;
using QuillfenVR;

/// <summary>Turns its head now and then to something interesting, and back.</summary>
public class MuseumBotLooker : Component
{
    [Authored] private Transform[] PointsOfInterest = [];

    // Seconds: between looks, for a turn, and while it looks.
    [Authored] private FloatRange NextLookTimeRange = new(2f, 6f), LookTransDurRange = new(0.4f, 0.9f), LookDurRange = new(1f, 3f);

    private Quaternion DefaultRot;
    private float NextLook;
    private bool isLooking;

    protected override void OnStarted() => DefaultRot = Transform.Rotation;
    /// <summary>
    /// A look cut short by disabling does not reach its own reset, and OnFrame would then start no
    /// other.
    /// </summary>
    protected override void OnDisabled() => isLooking = false;

    protected override void OnFrame()
    {
        if (!isLooking && Time.Now >= NextLook) Start(Look());
    }

    private IEnumerator Look()
    {
        isLooking = true;
        var target = Quaternion.LookRotation(MathUtils.Random(PointsOfInterest).Position - Transform.Position, Transform.Up);
        yield return Turn(DefaultRot, target);
        yield return Wait.Seconds(LookDurRange.Random());
        yield return Turn(target, DefaultRot);

        isLooking = false;
        NextLook = Time.Now + NextLookTimeRange.Random();
    }

    private IEnumerator Turn(Quaternion from, Quaternion to)
    {
        float duration = LookTransDurRange.Random();
        // Smoothed twice for a softer start and stop: a quarter of the time covers only about 0.07
        // of the turn.
        yield return Wait.Over(duration, way => Transform.Rotation = Quaternion.Lerp(from, to, Maths.SmoothStep(0f, 1f, Maths.SmoothStep(0f, 1f, way))));
    }
}
