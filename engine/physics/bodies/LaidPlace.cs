using Jitter2.LinearMath;

namespace Tidewick.Engine;

/// <summary>Where a body was laid down, if it was. It weighs nothing there until something takes or really moves it: so it lies on a slope,
/// too, where others would roll off. Lifted and let go, as by a hand that only reached for it, it sinks back.</summary>
internal struct LaidPlace(Vector3? at)
{
    private const float Within = 0.01f; // metres

    /// <summary>Metres per second that really move it.</summary>
    private const float LeastBlow = 0.05f;
    private const float SinkingSpeed = 0.5f;

    private Vector3? place = at;
    private float sinking; // back to there, in metres per second

    public readonly bool IsAt(Vector3 position) => place is { } there && Vector3.Distance(there, position) <= Within;

    /// <summary>Keeps a body there for a step, unless it was taken or hit.</summary>
    /// <param name="isSent">Somewhere else: then it doesn't sink.</param>
    public bool Holds(Body body, bool isSent, float h)
    {
        if (place is not { } there) return false;

        ref var data = ref body.Native!.Data;
        var way = there - body.Position;
        bool isHit = data.Velocity.Length() > (LeastBlow + sinking) * SolverValues.Scale;
        if (isHit || body.Native.Constraints.Count > 0 || (way with { y = 0f }).Length > Within)
        {
            place = null;
            return false;
        }
        sinking = isSent ? 0f : MathF.Min(way.Length / h, SinkingSpeed);
        (data.Velocity, data.AngularVelocity) = ((way.Normalized * sinking).ToSolver(), JVector.Zero);
        return true;
    }
}
