/*
 * Predicts a free flight by repeating the physics step, with gravity and drag taken as constant.
 * The overloads that take a PhysicsItem read its present motion and pass it to the plain
 * overloads, which hold the maths. Without drag a formula gives the answer at once; with drag,
 * Advance is repeated step by step. Nothing is kept between calls and collisions aren't looked at,
 * so an answer holds only until the thing hits something or is pushed.
 */
namespace QuillfenVR;

/// <summary>Tells where something thrown will be, step by step as the physics move it.</summary>
/// <remarks>Gravity is metres per second squared, below zero for down.</remarks>
public static class PhysicalProjectilePathPredictor
{
    /// <summary>Farther ahead the steps get longer, not more.</summary>
    public const int MAX_SIMULATED_FRAMES = 200;

    public static void GetProjectilePositionAtTimeOffset(PhysicsItem projectile, float timeOffset, out Vector3 predictedPosition)
    {
        var body = projectile.PrimaryRigidbody;
        GetProjectilePositionAtTimeOffset(body.Position, body.Velocity, projectile.Drag, GravityOf(body), timeOffset, out predictedPosition);
    }

    public static void GetProjectilePositionAtTimeOffset(
        Vector3 currentPosition, Vector3 currentVelocity, float drag, float gravity, float timeOffset, out Vector3 predictedPosition)
    {
        if (drag == 0f)
        {
            // The sum of what Advance does without drag. Velocity gains gravity before each move,
            // hence the extra StepLength: over two steps of length h, gravity adds g*h*h and then
            // 2*g*h*h, 3*g*h*h in all, just as 0.5*g*2h*3h. The usual 0.5*g*t*t would give only
            // 2*g*h*h.
            predictedPosition = currentPosition + (currentVelocity * timeOffset) + (Vector3.Up * (0.5f * gravity * timeOffset * (timeOffset + Time.StepLength)));
            return;
        }
        GetSimulationFrameInfo(timeOffset, out int numFrames, out float deltaTime);
        predictedPosition = SimulateProjectile(currentPosition, currentVelocity, drag, gravity, numFrames, deltaTime);
    }

    public static bool GetPointWhereProjectilePassesDistance(PhysicsItem projectile, float passingDistance, out Vector3 passingPoint, out float passingTimeOffset)
    {
        var body = projectile.PrimaryRigidbody;
        return GetPointWhereProjectilePassesDistance(body.Position, body.Velocity, projectile.Drag, GravityOf(body), passingDistance, out passingPoint, out passingTimeOffset);
    }

    /// <summary>Where it is as far away as this, measured along the ground; false, and no numbers, when it never gets there.</summary>
    public static bool GetPointWhereProjectilePassesDistance(
        Vector3 currentPosition, Vector3 currentVelocity, float drag, float gravity, float passingDistance, out Vector3 passingPoint, out float passingTimeOffset)
    {
        (passingPoint, passingTimeOffset) = (Vector3.One * float.NaN, float.NaN);
        // Height doesn't count, so what flies straight up or down has no speed here; leaving then
        // also keeps the division below from dividing by zero.
        float speed = MathF.Sqrt((currentVelocity.x * currentVelocity.x) + (currentVelocity.z * currentVelocity.z));
        if (speed == 0f) return false;

        if (drag == 0f)
        {
            passingTimeOffset = passingDistance / speed;
            GetProjectilePositionAtTimeOffset(currentPosition, currentVelocity, drag, gravity, passingTimeOffset, out passingPoint);
            return true;
        }
        var way = Vector3.Zero;
        for (int step = 1; step <= MAX_SIMULATED_FRAMES; step++)
        {
            Advance(ref way, ref currentVelocity, drag, gravity, Time.StepLength);
            // The first step at or past the distance counts, without going back to the exact
            // crossing: if each step covers 0.1 m, a distance of 0.25 m is reported at the third
            // step, 0.3 m out.
            if ((way.x * way.x) + (way.z * way.z) < passingDistance * passingDistance) continue;

            (passingPoint, passingTimeOffset) = (currentPosition + way, step * Time.StepLength);
            return true;
        }
        // Drag has stopped it short, or the steps ran out; both results are still NaN.
        return false;
    }

    public static Vector3 SimulateProjectile(Vector3 startingPosition, Vector3 startingVelocity, float drag, float gravity, int numFrames, float deltaTime)
    {
        for (int i = 0; i < numFrames; i++) Advance(ref startingPosition, ref startingVelocity, drag, gravity, deltaTime);
        return startingPosition;
    }

    public static void GetSimulationFrameInfo(float totalTime, out int numFrames, out float deltaTime)
    {
        // A step only begun is dropped: a time of 30.6 steps gives 30. A time of 400 steps becomes
        // 200 steps of double length.
        float frames = (totalTime / Time.StepLength) + 0.001f; // 30 steps must not count as 29.999
        (numFrames, deltaTime) = frames > MAX_SIMULATED_FRAMES ? (MAX_SIMULATED_FRAMES, totalTime / MAX_SIMULATED_FRAMES) : ((int)frames, Time.StepLength);
        // For an endless or undefined time no step is made, so SimulateProjectile returns the
        // start.
        if (!float.IsFinite(frames)) numFrames = 0;
    }

    private static void Advance(ref Vector3 position, ref Vector3 velocity, float drag, float gravity, float seconds)
    {
        // Gravity comes first, then drag, and the move uses the new velocity; the formula without
        // drag relies on this order. With drag 1 and steps of 0.02 s, each step takes 2% of the
        // velocity.
        velocity = (velocity + (Vector3.Up * (gravity * seconds))) * (1f - (drag * seconds));
        position += velocity * seconds;
    }

    private static float GravityOf(Body body) => body.UseGravity ? Physics.Gravity.y : 0f;
}
