namespace QuillfenVR;

/// <summary>Lets a body follow a tracked transform through physics, close behind it, so that it pushes what is in its way.</summary>
public class TrackedRigidbodyMover : Component
{
    /// <summary>The step that the two greatest speeds are given for.</summary>
    public const float NINETY_HERTZ = 0.0111f;

    [Authored] private Transform trackedTransform;
    [Authored] private Body trackedRigidbody;

    /// <summary>The share of the way that physics covers; the rest is a jump.</summary>
    [Authored] private float velocityCoef = 0.6f;
    [Authored] private float maxVelocity = 0.2f, maxAngularVelocity = 10f;
    [Authored] private bool repeatMotionForMultipleUpdatesInOneFrame;

    private float maxVelocityAdjustCoef;
    private int lastFrameOfFixedUpdate;
    private Vector3 rbPositionAtFrameStart;
    private Quaternion rbRotationAtFrameStart;

    public Body Rigidbody => trackedRigidbody;
    public void SetTrackedTransform(Transform target) => trackedTransform = target;

    protected override void OnCreated()
    {
        if (trackedRigidbody == null) trackedRigidbody = Get<Body>();
        maxVelocityAdjustCoef = 1f / velocityCoef;
    }

    protected override void OnPhysicsStep()
    {
        if (trackedTransform == null) return;

        var body = trackedRigidbody;
        if (repeatMotionForMultipleUpdatesInOneFrame)
        {
            if (Time.FrameCount > lastFrameOfFixedUpdate)
                (lastFrameOfFixedUpdate, rbPositionAtFrameStart, rbRotationAtFrameStart) = (Time.FrameCount, body.Position, body.Rotation);
            else body.SetPose(rbPositionAtFrameStart, rbRotationAtFrameStart);
        }
        float widening = maxVelocityAdjustCoef * Time.Delta / NINETY_HERTZ;
        var (target, turn) = (trackedTransform.Position, trackedTransform.Rotation);
        // Tracked once a frame: a long one's way is spread over its steps, or the first would fling what lies on a held thing.
        int steps = repeatMotionForMultipleUpdatesInOneFrame ? 1 : Time.StepsLeft;
        FollowPosition(body, target, maxVelocity * widening, steps);
        FollowRotation(body, turn, maxAngularVelocity * widening, steps);
    }

    private void FollowPosition(Body body, Vector3 target, float farthest, int steps)
    {
        var way = target - body.Position;
        if (way.Length > farthest * steps) (body.Position, steps) = (target - (way.Normalized * farthest), 1);
        if (body.Position == target) return;

        target = Vector3.Lerp(body.Position, target, 1f / steps);
        body.Position = Vector3.Lerp(body.Position, target, 1f - velocityCoef);
        body.MoveTo(target);
    }

    private void FollowRotation(Body body, Quaternion target, float farthest, int steps)
    {
        float angle = Quaternion.Angle(target, body.Rotation);
        if (angle > farthest * steps) (body.Rotation, steps) = (Quaternion.Lerp(target, body.Rotation, farthest / angle), 1);
        if (body.Rotation == target) return;

        target = Quaternion.Lerp(body.Rotation, target, 1f / steps);
        body.Rotation = Quaternion.Lerp(body.Rotation, target, 1f - velocityCoef);
        body.TurnTo(target);
    }
}
