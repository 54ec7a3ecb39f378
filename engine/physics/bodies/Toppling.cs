using Jitter2.Dynamics;

namespace Tidewick.Engine;

/// <summary>Makes what is thin as a card fall off its edge, whichever way it leans: on one as stiff as it is in here, it would balance.</summary>
/// <param name="inertia">Of a kilogram, about each of the body's axes.</param>
internal readonly struct Toppling(Vector3 inertia)
{
    /// <summary>What is that thin, for its width, counts as a card.</summary>
    private const float ThinEnough = 0.12f;

    /// <summary>How far the face of a card may be from upright for it to count as standing on its edge, as a sine.</summary>
    private const float Upright = 0.35f;

    private readonly Vector3 thinness = ThinnessOf(inertia); // across a card, in metres along the body's axes; zero for all else

    public bool IsCard => thinness != default;

    /// <summary>How much a card stands on its edge: 1 upright, nothing from where it falls or leans by itself.</summary>
    public float EdgeShare(in RigidBodyData data)
    {
        var thin = data.Orientation.ToEngine() * thinness;
        return MathF.Max(1f - (MathF.Abs(thin.y) / (thin.Length * Upright)), 0f);
    }

    /// <summary>What turns it over, in newton metres.</summary>
    public Vector3 Torque(in RigidBodyData data, Vector3 gravity, float mass)
    {
        var thin = data.Orientation.ToEngine() * thinness;
        return Vector3.Cross(gravity, thin) * MathF.CopySign(mass, thin.y);
    }

    private static Vector3 ThinnessOf(Vector3 inertia)
    {
        // What an even board of that inertia measures along each axis.
        var squares = ((Vector3.One * ((inertia.x + inertia.y + inertia.z) / 2f)) - inertia) * 12f;
        for (int i = 0; i < 3; i++)
            if (squares[i] < MathF.Min(squares[(i + 1) % 3], squares[(i + 2) % 3]) * ThinEnough * ThinEnough)
                return new Vector3 { [i] = MathF.Sqrt(MathF.Max(squares[i], 0f)) };
        return default;
    }
}
