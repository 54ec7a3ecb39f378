namespace QuillfenVR;

/// <summary>Works out how to throw something so that it comes down on its target, with gravity, drag, and a target that moves on.</summary>
/// <remarks>The wanted speed is that of the straight way, and fixes how long the flight takes. A target must be slower than it.</remarks>
public static class PhysicalProjectilePathPlanner
{
    private const float EqualWithin = 9.9999994e-11f, WidestMiss = 30f;

    public static Vector3 CalculateProjectileShotVelocity(Body projectile, Vector3 target, float overallShotSpeed, out float shotTravelTime) =>
        CalculateProjectileShotVelocity(projectile.Transform.Position, target, projectile.Drag, GravityOf(projectile), overallShotSpeed, out shotTravelTime);

    public static Vector3 CalculateProjectileShotVelocity(
        Body projectile, Vector3 target, float overallShotSpeed, float accuracy, out Vector3 accurateShotVelocity, out float shotTravelTime) =>
        CalculateProjectileShotVelocity(projectile, target, Vector3.Zero, overallShotSpeed, accuracy, out accurateShotVelocity, out shotTravelTime);

    public static Vector3 CalculateProjectileShotVelocity(Body projectile, Vector3 target, Vector3 targetVelocity, float overallShotSpeed, out float shotTravelTime) =>
        CalculateProjectileShotVelocity(projectile, target, targetVelocity, overallShotSpeed, 1f, out _, out shotTravelTime);

    public static Vector3 CalculateProjectileShotVelocity(
        Body projectile, Vector3 target, Vector3 targetVelocity, float overallShotSpeed, float accuracy, out Vector3 accurateShotVelocity, out float shotTravelTime) =>
        CalculateProjectileShotVelocity(
            projectile.Position, target, targetVelocity, projectile.Drag, GravityOf(projectile), overallShotSpeed, accuracy, out accurateShotVelocity, out shotTravelTime);

    public static Vector3 CalculateProjectileShotVelocity(Vector3 origin, Vector3 target, float drag, float gravity, float overallShotSpeed, out float shotTravelTime) =>
        CalculateProjectileShotVelocity(origin, target, Vector3.Zero, drag, gravity, overallShotSpeed, 1f, out _, out shotTravelTime);

    public static Vector3 CalculateProjectileShotVelocity(
        Vector3 origin, Vector3 target, float drag, float gravity, float overallShotSpeed, float accuracy, out Vector3 accurateShotVelocity, out float shotTravelTime) =>
        CalculateProjectileShotVelocity(origin, target, Vector3.Zero, drag, gravity, overallShotSpeed, accuracy, out accurateShotVelocity, out shotTravelTime);

    public static Vector3 CalculateProjectileShotVelocity(
        Vector3 origin, Vector3 target, Vector3 targetVelocity, float drag, float gravity, float overallShotSpeed, out float shotTravelTime) =>
        CalculateProjectileShotVelocity(origin, target, targetVelocity, drag, gravity, overallShotSpeed, 1f, out _, out shotTravelTime);

    /// <param name="gravity">Metres per second squared, below zero for down.</param>
    /// <param name="accuracy">1 hits; 0 misses by up to 30 degrees.</param>
    /// <param name="accurateShotVelocity">The velocity that would hit.</param>
    public static Vector3 CalculateProjectileShotVelocity(Vector3 origin, Vector3 target, Vector3 targetVelocity, float drag, float gravity,
        float overallShotSpeed, float accuracy, out Vector3 accurateShotVelocity, out float shotTravelTime)
    {
        var way = target - origin;
        shotTravelTime = way.Length / overallShotSpeed;
        if (targetVelocity.LengthSquared >= EqualWithin)
        {
            // Where a straight shot would meet the target.
            float meeting = SolveQuadraticFormula(targetVelocity.LengthSquared - (overallShotSpeed * overallShotSpeed), 2f * Vector3.Dot(way, targetVelocity), way.LengthSquared);
            // What gets away, as a guest who travels, is shot at where it was.
            if (meeting > 0f) (shotTravelTime, way) = (meeting, way + (targetVelocity * meeting));
        }
        float reach = drag > 0f ? ReachWithDrag(drag, shotTravelTime) : shotTravelTime;
        var level = new Vector3(way.x, 0f, way.z);
        accurateShotVelocity = (level.Normalized * (level.Length / reach)) + (Vector3.Up * ((way.y / reach) - (0.5f * gravity * shotTravelTime)));
        if (accuracy >= 1f) return accurateShotVelocity;

        return Quaternion.AngleAxis(SharedRandom.Range(-WidestMiss, WidestMiss) * (1f - accuracy), SharedRandom.OnSphere) * accurateShotVelocity;
    }

    /// <summary>The metres that something thrown at 1 m/s gets, slowed down at each physics step.</summary>
    private static float ReachWithDrag(float drag, float seconds)
    {
        float perStep = 1f - (Time.StepLength * drag), perSecond = MathF.Pow(perStep, 1f / Time.StepLength);
        return MathF.Sqrt(perStep) * (MathF.Pow(perSecond, seconds) - 1f) / MathF.Log(perSecond);
    }

    /// <summary>What is thrown at a speed can meet a target on a low way and on a high one.</summary>
    /// <returns>How many of them there are.</returns>
    public static int CalculateTrajectorySolutionsForFixedSpeed(Vector3 origin, float speed, Vector3 target, out Vector3 low, out Vector3 high)
    {
        low = high = Vector3.Zero;
        var way = target - origin;
        if (Physics.Gravity.y == 0f)
        {
            low = way.Normalized * speed;
            return 1;
        }
        var level = new Vector3(way.x, 0f, way.z);
        float g = Physics.Gravity.y, squared = speed * speed, x = level.Length;
        float root = (squared * squared) + (g * ((2f * way.y * squared) - (g * x * x)));
        if (root < 0f) return 0;

        root = MathF.Sqrt(root);
        low = Aim(squared - root);
        if (root == 0f) return 1;

        high = Aim(squared + root);
        return 2;

        Vector3 Aim(float rise)
        {
            var (sin, cos) = MathF.SinCos(MathF.Atan2(rise, -g * x));
            return ((level.Normalized * cos) + (Vector3.Up * sin)) * speed;
        }
    }

    public static float SolveQuadraticFormula(float a, float b, float c) => (-b - MathF.Sqrt((b * b) - (4f * a * c))) / (2f * a);

    private static float GravityOf(Body body) => body.UseGravity ? Physics.Gravity.y : 0f;
}
