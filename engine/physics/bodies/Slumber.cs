using Jitter2.LinearMath;

namespace Tidewick.Engine;

/// <summary>Keeps what lay still before it was switched off where it was, unless something pushes it, or what it lay on is gone.
/// Else all that lies about would creep a little whenever its place wakes, and one day off its table.</summary>
internal struct Slumber(bool goesOn)
{
    /// <summary>How long a body has to lie still until it sleeps. What only code moves can't tip over or
    /// roll away, and a place wakes with a hundred such things.</summary>
    public static readonly TimeSpan UsualRest = TimeSpan.FromSeconds(0.5), KinematicRest = TimeSpan.FromSeconds(0.1);
    private static readonly TimeSpan ShortRest = TimeSpan.FromSeconds(0.02); // two steps: after the first it may show that it falls

    private int stepsLeft = goesOn ? 4 : 0; // in which it goes on

    public readonly bool GoesOn => stepsLeft > 0;
    public readonly TimeSpan Rest => GoesOn ? ShortRest : UsualRest;

    /// <summary>After a step.</summary>
    public void GoOn(Body body, bool isTaken, (Vector3 Position, Quaternion Rotation) place)
    {
        stepsLeft = isTaken ? 0 : stepsLeft - 1;
        var native = body.Native!;
        ref var data = ref native.Data;
        // What falls, however slowly, is faster after a single step.
        float trembling = body.Physics!.Gravity.Length * Time.StepLength / 2f;
        bool liesStill = !isTaken && native.Contacts.Count > 0 && data.Velocity.Length() <= trembling * SolverValues.Scale;
        if (!body.IsKinematic) native.DeactivationTime = liesStill ? Rest : UsualRest;
        if (!liesStill) return;

        (data.Velocity, data.AngularVelocity) = (JVector.Zero, JVector.Zero);
        data.Orientation = place.Rotation.ToSolver();
        data.Position = (place.Position + (place.Rotation * body.Center)).ToSolver();
    }
}
