namespace Tidewick.Engine;

/// <summary>Where a body is sent. It gets there within a step, with the velocity that this takes, and then has only its own again.</summary>
internal struct Errand
{
    /// <summary>Metres, and radians, in one step. What is to go farther jumps there: at such a speed it would shatter all it touches.</summary>
    private const float LongestMove = 0.5f, LongestTurn = 1f;

    public Vector3? Position;
    public Quaternion? Rotation;

    // The running step: the body's own velocity, and what comes on top.
    private Vector3 ownVelocity, ownTurning, steering, turnSteering;

    public readonly bool IsGiven => Position is not null || Rotation is not null;

    /// <summary>In the running step.</summary>
    public bool IsUnderWay { get; private set; }

    public void SetOut(Body body, int substeps, float h)
    {
        IsUnderWay = true;
        ref var data = ref body.Native!.Data;
        var from = data.Orientation.ToEngine();
        var to = Rotation ?? from;
        var position = data.Position.ToEngine() - (from * body.Center);
        var way = (Position ?? position) + (to * body.Center) - data.Position.ToEngine();
        var turn = (to * from.Inverse).RotationVector();
        if (way.Length > LongestMove || turn.Length > LongestTurn)
        {
            body.Teleport(Position ?? position, to);
            (way, turn) = (default, default);
        }
        ownVelocity = (data.Velocity + (data.DeltaVelocity * substeps)).ToEngine();
        ownTurning = (data.AngularVelocity + (data.DeltaAngularVelocity * substeps)).ToEngineAxis();
        (steering, turnSteering) = (way / h, turn / h);
        // Not into the data: the solver has to look farther ahead for a body that is suddenly this fast. Once is enough.
        if (steering == default) body.Native.AngularVelocity += turnSteering.ToSolverAxis();
        else
        {
            data.AngularVelocity += turnSteering.ToSolverAxis();
            body.Native.Velocity += steering.ToSolver();
        }
    }

    public readonly void Arrive(Body body)
    {
        ref var data = ref body.Native!.Data;
        if (body.IsKinematic)
        {
            // Where exactly it was sent; the substeps leave an error in the last digits.
            data.Orientation = (Rotation ?? body.Rotation).ToSolver();
            if (Position is { } target) data.Position = (target + (data.Orientation.ToEngine() * body.Center)).ToSolver();
        }
        else
        {
            data.Velocity = WithoutSteering(ownVelocity, steering, data.Velocity.ToEngine()).ToSolver();
            data.AngularVelocity = WithoutSteering(ownTurning, turnSteering, data.AngularVelocity.ToEngineAxis()).ToSolverAxis();
        }
    }

    /// <summary>What is left of a body's own velocity. A blow that stops the steered body doesn't throw it back.</summary>
    private static Vector3 WithoutSteering(Vector3 own, Vector3 steering, Vector3 result)
    {
        var blow = result - own - steering;
        float strength = blow.Length;
        if (strength < 1e-6f) return own;

        var way = blow / strength;
        return own + (way * Math.Clamp(-Vector3.Dot(own, way), 0f, strength));
    }
}
