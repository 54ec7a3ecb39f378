/*
 * Aims a cannon at a head and throws a ball at the velocity that the path planner works out. A new
 * call of ThrowSnowball stops the shot under way and starts over. The routine turns towards where
 * the head is, looks a second time, corrects the aim and only then spawns the ball. The turning
 * blends one guiding transform, whose forward axis is passed on to carriage and barrel in each
 * step.
 */
using System.Collections;
using QuillfenVR;

/// <summary>Turns towards somebody's head, aims once more, and throws a snowball in a high arc.</summary>
public class BotSnowCannon : Component
{
    private const float TimeToAimAgain = 0.2f;
    private const float Weight = 0.5f; // its balls fall half as fast as others

    // Set in the template.
    [Authored] private Transform pointInThisDirection, shootFromPosition;

    /// <summary>The carriage turns about its foot only, the barrel goes all the way.</summary>
    [Authored] private Transform yRotation, zRotation;

    private Routine shooting;

    public void ThrowSnowball(SceneObject snowball, UniqueObjectData head, float timeToShoot, float shootSpeed)
    {
        Stop(shooting);
        shooting = Start(AimAndThrow(snowball, head, timeToShoot, shootSpeed));
    }

    private IEnumerator AimAndThrow(SceneObject template, UniqueObjectData head, float timeToShoot, float speed)
    {
        yield return Turn(Shot(yRotation, PlaceOf(head), speed), timeToShoot);

        // Read once for both the last turn and the throw, so the ball goes where the barrel points
        // even if the head moves on meanwhile.
        var target = PlaceOf(head);
        yield return Turn(Shot(shootFromPosition, target, speed), TimeToAimAgain);

        var ball = SpawnUtils.SpawnFromTemplate<SnowballController>(template, shootFromPosition.Position);
        // Worked out anew, since the muzzle may have moved with the turn.
        ball.PhysicsItem.PrimaryRigidbody.Velocity = Shot(shootFromPosition, target, speed);
    }

    private static Vector3 PlaceOf(UniqueObjectData head) => UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Transform>(head).Position;

    private static Vector3 Shot(Transform from, Vector3 target, float speed) =>
        PhysicalProjectilePathPlanner.CalculateProjectileShotVelocity(from.Position, target, 0f, Weight * Physics.Gravity.y, speed, out _);

    private IEnumerator Turn(Vector3 shot, float seconds)
    {
        var (from, to) = (pointInThisDirection.Rotation, Quaternion.LookRotation(shot, Transform.Up));
        yield return Wait.Over(seconds, f =>
        {
            pointInThisDirection.Rotation = Quaternion.Slerp(from, to, f);
            PointTowardsDirection(pointInThisDirection.Forward);
        });
    }

    public void PointTowardsDirection(Vector3 forward)
    {
        // Without its height, a forward of (0.6, 0.8, 0) turns the carriage towards (0.6, 0, 0),
        // so it does not tilt.
        yRotation.Rotation = Quaternion.LookRotation(MathUtils.SetY(forward, 0f), Transform.Up);
        zRotation.Rotation = Quaternion.LookRotation(forward, Transform.Up);
    }
}
