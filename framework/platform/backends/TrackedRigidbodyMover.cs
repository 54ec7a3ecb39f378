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
        FollowPosition(body, target, maxVelocity * widening);
        FollowRotation(body, turn, maxAngularVelocity * widening);
    }

    private void FollowPosition(Body body, Vector3 target, float farthest)
    {
        var way = target - body.Position;
        if (way.LengthSquared > farthest * farthest) body.Position = target - (way.Normalized * farthest);
        if (body.Position == target) return;

        body.Position = Vector3.Lerp(body.Position, target, 1f - velocityCoef);
        body.MoveTo(target);
    }

    private void FollowRotation(Body body, Quaternion target, float farthest)
    {
        float angle = Quaternion.Angle(target, body.Rotation);
        if (angle > farthest) body.Rotation = Quaternion.Lerp(target, body.Rotation, farthest / angle);
        if (body.Rotation == target) return;

        body.Rotation = Quaternion.Lerp(body.Rotation, target, 1f - velocityCoef);
        body.TurnTo(target);
    }
}
