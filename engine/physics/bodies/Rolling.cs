using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Tidewick.Engine;

/// <summary>What a body loses in turning while it touches something. Without it, nothing round would ever come to rest.</summary>
internal struct Rolling
{
    /// <summary>Radians per second, in a second. A top spins on for long.</summary>
    private const float RollingLoss = 4f, SpinningLoss = 1.5f;

    /// <summary>What turns so much more easily about itself than over counts as a rod.</summary>
    private const float SlimEnough = 0.1f;

    /// <summary>Metres per second that the surface of a rolling rod loses in a second. The solver finds the points on which it lies
    /// a little too far to one side: it would roll on a level floor.</summary>
    private const float SlimLoss = 0.1f;

    private const float SettlesIn = 2f; // seconds

    private Vector3 rodLoss; // what a rod loses when it rolls about itself, beyond others, along that axis; zero for all else
    private float tremblesFor;

    public readonly bool IsRod => rodLoss != default;

    /// <summary>Radians per second with which it may turn and still lie still. The solver sets some round things rolling in each step,
    /// by as little as they lose at once: these, too, are to sleep. What slowly begins to tip over is faster by then.</summary>
    public readonly float Trembling => tremblesFor > SettlesIn ? (RollingLoss + rodLoss.Largest) * Time.StepLength : 0f;

    /// <param name="inertia">Of a kilogram, about each of the body's axes.</param>
    public void FitTo(Vector3 inertia) => rodLoss = RodLossOf(inertia);

    /// <param name="share">Of what is lost otherwise.</param>
    public void Slow(ref RigidBodyData data, float h, float share)
    {
        ref var w = ref data.AngularVelocity;
        float rollingLoss = RollingLoss + (IsRod ? MathF.Abs(w * (data.Orientation.ToEngine() * rodLoss).ToSolverAxis()) / w.Length() : 0f);
        float rolling = MathF.Sqrt((w.X * w.X) + (w.Z * w.Z)), spinning = MathF.Abs(w.Y);
        float keepRolling = rolling > 0f ? MathF.Max(1f - (rollingLoss * share * h / rolling), 0f) : 0f;
        float keepSpinning = spinning > 0f ? MathF.Max(1f - (SpinningLoss * share * h / spinning), 0f) : 0f;
        w = new JVector(w.X * keepRolling, w.Y * keepSpinning, w.Z * keepRolling);
        tremblesFor = keepRolling + keepSpinning == 0f ? tremblesFor + h : 0f;
    }

    private static Vector3 RodLossOf(Vector3 inertia)
    {
        for (int i = 0; i < 3; i++)
            if (inertia[i] < MathF.Min(inertia[(i + 1) % 3], inertia[(i + 2) % 3]) * SlimEnough)
                return new Vector3 { [i] = SlimLoss / MathF.Sqrt(2f * inertia[i]) };
        return default;
    }
}
