using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Tidewick.Engine;

/// <summary>What happens to a body before and after each step of the solver.</summary>
public sealed partial class Body
{
    /// <summary>Metres, and radians, in one step. What is to go farther jumps there: at such a speed it would shatter all it touches.</summary>
    private const float LongestMove = 0.5f, LongestTurn = 1f;

    /// <summary>Radians per second that what touches something loses in a second. Without it, nothing
    /// round would ever come to rest; a top spins on for long.</summary>
    private const float RollingLoss = 4f, SpinningLoss = 1.5f;

    /// <summary>How far the face of a card may be from upright for it to count as standing on its edge, as a sine.</summary>
    private const float Upright = 0.35f;

    private const float SettlesIn = 2f; // seconds

    /// <summary>Metres per second that really move what was laid down.</summary>
    private const float LeastBlow = 0.05f;
    private const float SinkingSpeed = 0.5f;

    private float tremblesFor;

    // Changes of velocity per second, gathered for the next step, and where to go in it.
    private Vector3 push, spin;
    private Vector3? moveTarget;
    private Quaternion? turnTarget;

    private (Vector3 Position, Quaternion Rotation) before; // the step, for bodies that are shown on their way

    // The running step: the body's own velocity, and what comes on top to reach the target.
    private bool isSteered;
    private Vector3 ownVelocity, ownTurning, steering, turnSteering;

    /// <summary>How it set out into the running step, in the solver's units.</summary>
    internal JVector StartVelocity { get; private set; }
    internal JVector StartAngularVelocity { get; private set; }

    /// <summary>By a hand, or by what it hangs on.</summary>
    internal bool IsCarried => isKinematic || isSteered || Native!.Constraints.Count > 0;

    /// <summary>Gives the body its speed: (v + change * h) * (1 - drag * h). Throws are worked out with exactly this rule.</summary>
    internal void BeginStep(Vector3 gravity, float h)
    {
        if (interpolation != Interpolation.None) before = (Position, Rotation);
        ref var data = ref Native!.Data;
        if (isKinematic)
        {
            (data.Velocity, data.AngularVelocity) = (JVector.Zero, JVector.Zero);
        }
        else
        {
            if (useGravity && !LiesStill(ref data, h)) push += Unfrozen(gravity * GravityShare, FrozenAxes.PositionX);
            float edge = thinness == default ? 0f : EdgeShare(data);
            if (edge > 0f) spin += Toppling(data, gravity) * edge;
            float keep = MathF.Max(1f - (drag * h), 0f), keepTurning = MathF.Max(1f - (angularDrag * h), 0f);
            data.Velocity *= keep;
            data.AngularVelocity *= keepTurning;
            Accelerate(ref data, (push * (h * keep)).ToSolver(), (spin * (h * keepTurning)).ToSolverAxis());
            LimitTurning(ref data, h, 1f - edge);
        }
        (push, spin) = (default, default);
        PutBackIfLost();
        if (isLed) SetOut(h);
        isSteered = moveTarget is not null || turnTarget is not null;
        if (isSteered)
        {
            Steer(ref data, h);
            // Not into the data: the solver has to look farther ahead for a body that is suddenly this fast. Once is enough.
            if (steering == default) Native.AngularVelocity += turnSteering.ToSolverAxis();
            else
            {
                data.AngularVelocity += turnSteering.ToSolverAxis();
                Native.Velocity += steering.ToSolver();
            }
        }
        (StartVelocity, StartAngularVelocity) = (Native.Velocity, Native.AngularVelocity);
    }

    /// <summary>Laid down. Lifted and let go, as by a hand that only reached for it, it sinks back to where it lay.</summary>
    private bool LiesStill(ref RigidBodyData data, float h)
    {
        if (laidAt is not { } place) return false;

        var way = place - Position;
        bool isHit = data.Velocity.Length() > (LeastBlow + sinking) * SolverValues.Scale;
        if (isHit || Native!.Constraints.Count > 0 || (way with { y = 0f }).Length > LaidWithin)
        {
            laidAt = null;
            return false;
        }
        sinking = moveTarget is null ? MathF.Min(way.Length / h, SinkingSpeed) : 0f;
        (data.Velocity, data.AngularVelocity) = ((way.Normalized * sinking).ToSolver(), JVector.Zero);
        return true;
    }

    /// <summary>Whether any part of it that others can touch moves at such a speed, in metres per second.</summary>
    internal bool IsFasterThan(float speed)
    {
        ref var data = ref Native!.Data;
        float rest = (speed * SolverValues.Scale) - data.Velocity.Length(), turning = data.AngularVelocity.Length();
        if (rest <= 0f || turning == 0f) return rest <= 0f;

        foreach (var shape in Native.Shapes)
        {
            if (shape is SolidPart { IsTrigger: true }) continue;

            var box = shape.WorldBoundingBox;
            if (JVector.Max(JVector.Abs(box.Min - data.Position), JVector.Abs(box.Max - data.Position)).Length() * turning >= rest) return true;
        }
        return false;
    }

    /// <summary>Takes back what the solver did to the velocity since then.</summary>
    internal void StartAgain() => (Native!.Data.Velocity, Native.Data.AngularVelocity) = (StartVelocity, StartAngularVelocity);

    /// <summary>Cleans up after a step. Tells whether the solver moved the body.</summary>
    internal bool EndStep()
    {
        PutBackIfLost();
        ref var data = ref Native!.Data;
        if (drowsySteps > 0) SleepOn(ref data);
        // For a step that begins while the body sleeps.
        (StartVelocity, StartAngularVelocity) = (data.Velocity, data.AngularVelocity);
        if (!isSteered) return !isKinematic;

        if (isKinematic)
        {
            // Where exactly it was sent; the substeps leave an error in the last digits.
            data.Orientation = (turnTarget ?? Rotation).ToSolver();
            if (moveTarget is { } target) data.Position = (target + (data.Orientation.ToEngine() * center)).ToSolver();
        }
        else
        {
            data.Velocity = WithoutSteering(ownVelocity, steering, data.Velocity.ToEngine()).ToSolver();
            data.AngularVelocity = WithoutSteering(ownTurning, turnSteering, data.AngularVelocity.ToEngineAxis()).ToSolverAxis();
        }
        bool isThere = isLed && isKinematic; // its object has been all the time
        if (isThere) Arrive();
        else isLed = false;
        (isSteered, moveTarget, turnTarget) = (false, null, null);
        return !isThere;
    }

    /// <summary>A body whose place or speed is no number any more would take all that it meets along, and the solver with it.</summary>
    private void PutBackIfLost()
    {
        ref var data = ref Native!.Data;
        float sum = data.Position.LengthSquared() + data.Velocity.LengthSquared() + data.AngularVelocity.LengthSquared() + data.Orientation.LengthSquared();
        if (float.IsFinite(sum)) return;

        (data.Velocity, data.AngularVelocity, data.DeltaVelocity, data.DeltaAngularVelocity) = (default, default, default, default);
        Place(shown.Position, shown.Rotation);
        Log.Error($"{Name} got lost in the physics: it is back where it last was, and rests", this);
    }

    /// <summary>What lay still before it was switched off stays where it was, unless something pushes it, or what it lay on is gone.
    /// Else all that lies about would creep a little whenever its place wakes, and one day off its table.</summary>
    private void SleepOn(ref RigidBodyData data)
    {
        bool isTaken = isKinematic || isSteered;
        drowsySteps = isTaken ? 0 : drowsySteps - 1;
        // What falls, however slowly, is faster after a single step.
        float trembling = physics!.Gravity.Length * Time.StepLength / 2f;
        bool liesStill = !isTaken && Native!.Contacts.Count > 0 && data.Velocity.Length() <= trembling * SolverValues.Scale;
        if (!isKinematic) Native!.DeactivationTime = liesStill && drowsySteps > 0 ? ShortRest : UsualRest;
        if (!liesStill) return;

        (data.Velocity, data.AngularVelocity) = (JVector.Zero, JVector.Zero);
        data.Orientation = shown.Rotation.ToSolver();
        data.Position = (shown.Position + (shown.Rotation * center)).ToSolver();
    }

    internal void ShowBetween(float share) =>
        Show(Vector3.Lerp(before.Position, Position, share), Quaternion.Slerp(before.Rotation, Rotation, share));

    /// <summary>How much a card stands on its edge: 1 upright, nothing from where it falls or leans by itself.</summary>
    private float EdgeShare(in RigidBodyData data)
    {
        bool isHeld = moveTarget is not null || turnTarget is not null || Native!.Constraints.Count > 0;
        if (isHeld || !useGravity || Native!.Contacts.Count == 0) return 0f;

        var thin = data.Orientation.ToEngine() * thinness;
        return MathF.Max(1f - (MathF.Abs(thin.y) / (thin.Length * Upright)), 0f);
    }

    /// <summary>What is thin as a card falls off its edge, whichever way it leans: on one as stiff as it is in here, it would balance.</summary>
    private Vector3 Toppling(in RigidBodyData data, Vector3 gravity)
    {
        var thin = data.Orientation.ToEngine() * thinness;
        var torque = Unfrozen(Vector3.Cross(gravity, thin) * MathF.CopySign(mass, thin.y), FrozenAxes.RotationX);
        return JVector.Transform(torque.ToSolverAxis() * SolverValues.ScaleSquared, data.InverseInertiaWorld).ToEngineAxis();
    }

    /// <param name="loss">Of what is lost in turning, as a share.</param>
    private void LimitTurning(ref RigidBodyData data, float h, float loss)
    {
        float turning = data.AngularVelocity.Length();
        if (turning <= 0) return;

        ref var w = ref data.AngularVelocity;
        w *= MathF.Min(turning, maxAngularSpeed) / turning;
        if (Native!.Contacts.Count == 0 || Native.Constraints.Count > 0) return;

        float rollingLoss = RollingLoss + (rodLoss == default ? 0f : MathF.Abs(w * (data.Orientation.ToEngine() * rodLoss).ToSolverAxis()) / w.Length());
        float rolling = MathF.Sqrt((w.X * w.X) + (w.Z * w.Z)), spinning = MathF.Abs(w.Y);
        float keepRolling = rolling > 0f ? MathF.Max(1f - (rollingLoss * loss * h / rolling), 0f) : 0f;
        float keepSpinning = spinning > 0f ? MathF.Max(1f - (SpinningLoss * loss * h / spinning), 0f) : 0f;
        w = new JVector(w.X * keepRolling, w.Y * keepSpinning, w.Z * keepRolling);
        NoteTrembling(keepRolling + keepSpinning == 0f, h);
    }

    /// <summary>The solver sets some round things rolling in each step, by as little as they lose at once: these, too, are to sleep.
    /// What slowly begins to tip over is faster by then.</summary>
    private void NoteTrembling(bool trembles, float h)
    {
        bool wasSettled = tremblesFor > SettlesIn;
        tremblesFor = trembles ? tremblesFor + h : 0f;
        if (tremblesFor > SettlesIn != wasSettled) Native!.DeactivationThreshold = RestingSpeeds;
    }

    private void Accelerate(ref RigidBodyData data, JVector change, JVector turn)
    {
        if (Native!.Contacts.Count + Native.Constraints.Count == 0)
        {
            data.Velocity += change;
            data.AngularVelocity += turn;
            (data.DeltaVelocity, data.DeltaAngularVelocity) = (JVector.Zero, JVector.Zero);
            return;
        }
        // What rests on others or hangs on a joint holds better when the push comes in small portions.
        data.DeltaVelocity = change * (1f / physics!.Substeps);
        data.DeltaAngularVelocity = turn * (1f / physics!.Substeps);
    }

    private void Steer(ref RigidBodyData data, float h)
    {
        var from = data.Orientation.ToEngine();
        var to = turnTarget ?? from;
        var position = data.Position.ToEngine() - (from * center);
        var way = (moveTarget ?? position) + (to * center) - data.Position.ToEngine();
        var turn = (to * from.Inverse).RotationVector();
        if (way.Length > LongestMove || turn.Length > LongestTurn)
        {
            Teleport(moveTarget ?? position, to);
            (way, turn) = (default, default);
        }
        ownVelocity = (data.Velocity + (data.DeltaVelocity * physics!.Substeps)).ToEngine();
        ownTurning = (data.AngularVelocity + (data.DeltaAngularVelocity * physics!.Substeps)).ToEngineAxis();
        (steering, turnSteering) = (way / h, turn / h);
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
