using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Tidewick.Engine;

/// <summary>How a force given to a body is meant.</summary>
public enum ForceKind
{
    /// <summary>Newtons, through the next step.</summary>
    Force,

    /// <summary>Newton seconds, at once.</summary>
    Impulse,

    /// <summary>Metres per second squared, through the next step, whatever the mass.</summary>
    Acceleration,

    /// <summary>Metres per second, at once, whatever the mass.</summary>
    VelocityChange,
}

/// <summary>All that pushes and turns a body, gathered for its next step.</summary>
internal struct Pushes
{
    public Vector3 Push, Spin; // changes of velocity per second

    /// <summary>Gives the body its speed: (v + change * h) * (1 - drag * h). Throws are worked out with exactly this rule.</summary>
    public readonly void Move(RigidBody body, float drag, float angularDrag, int substeps, float h)
    {
        ref var data = ref body.Data;
        float keep = MathF.Max(1f - (drag * h), 0f), keepTurning = MathF.Max(1f - (angularDrag * h), 0f);
        data.Velocity *= keep;
        data.AngularVelocity *= keepTurning;
        var (change, turn) = ((Push * (h * keep)).ToSolver(), (Spin * (h * keepTurning)).ToSolverAxis());
        if (body.Contacts.Count + body.Constraints.Count == 0)
        {
            data.Velocity += change;
            data.AngularVelocity += turn;
            (data.DeltaVelocity, data.DeltaAngularVelocity) = (JVector.Zero, JVector.Zero);
            return;
        }
        // What rests on others or hangs on a joint holds better when the push comes in small portions.
        data.DeltaVelocity = change * (1f / substeps);
        data.DeltaAngularVelocity = turn * (1f / substeps);
    }
}
