using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Jitter2;
using Jitter2.Dynamics;
using Jitter2.Dynamics.Constraints;
using Jitter2.LinearMath;
using Jitter2.Unmanaged;

namespace Tidewick.Engine;

/// <summary>One rule of a joint at work in the solver. The first body is the one the joint holds to.</summary>
/// <remarks>
/// Springs are solved implicitly: their force is the one that the end of the substep will need, so that even the stiffest settles.
/// Every value may change while the row is in place.
/// </remarks>
internal sealed unsafe class JointRow : Constraint<JointRow.State>
{
    /// <summary>The share of an error that a hard rule makes good in one step. More would shake long chains until they burst.</summary>
    private const float Correction = 0.2f;

    /// <summary>The speeds, in metres and radians a second, at which what was torn apart comes together again.</summary>
    private const float FastestPull = 10f, FastestTurn = 20f;

    /// <summary>Newtons, and newton metres: a hand that presses something light against a wall needs no more.</summary>
    private const float MostForce = 2000f, MostTorque = 50f;

    /// <summary>How far a hard rule gives way, as a share of the bodies' own. Rules that ask the same twice need it.</summary>
    private const float Softness = 1e-4f;

    private static readonly uint Calls = RegisterFullConstraint(&Prepare, &Iterate);

    /// <summary>What the last substep took to keep the rule, in the solver's units: along, or about, a line in the world.</summary>
    public JVector Impulse => Data.Line * Data.Impulse;
    public bool IsAngular => Data.Rule.IsAngular;
    public bool IsDrive => Data.Rule.IsDrive;

    protected override void Create()
    {
        DispatchId = Calls;
        base.Create();
    }

    public override void ResetWarmStart() => Data.Impulse = 0;

    /// <param name="mainAxis">The axis about which the joint turns farthest.</param>
    public void Follow(in JointRule rule, int mainAxis, (JVector Point, JQuaternion Axes) first, (JVector Point, JQuaternion Axes) second)
    {
        ref var state = ref Data;
        if (state.Rule.Measure != rule.Measure || state.Rule.Axis != rule.Axis || state.Rule.IsDrive != rule.IsDrive) state.Impulse = 0;
        state.Rule = rule;
        state.MainAxis = mainAxis;
        (state.Point1, state.Axes1) = first;
        (state.Point2, state.Axes2) = second;

        float size = rule.IsAngular ? SolverValues.ScaleSquared : 1f;
        state.Rule.Spring *= size;
        state.Rule.Damper *= size;
        state.Rule.MaxForce *= rule.IsAngular ? size : SolverValues.Scale;
        if (rule.IsAngular) return;

        state.Rule.Min *= SolverValues.Scale;
        state.Rule.Max *= SolverValues.Scale;
    }

    private static void Prepare(ref ConstraintData constraint, in TimeStep step)
    {
        ref var state = ref Unsafe.As<ConstraintData, State>(ref constraint);
        ref var rule = ref state.Rule;
        ref var a = ref state.Body1.Data;
        ref var b = ref state.Body2.Data;
        float h = step.SubstepDt;
        float value = rule.IsAngular ? state.MeasureTurn(a, b) : state.MeasureWay(a, b);

        float ease = (JVector.Transform(state.Turn1, a.InverseInertiaWorld) * state.Turn1) + (JVector.Transform(state.Turn2, b.InverseInertiaWorld) * state.Turn2);
        if (!rule.IsAngular) ease += JVector.Multiply(a.InverseMassVector + b.InverseMassVector, state.Line) * state.Line;

        // How far the value is beyond the nearer end, and which way the rule may push.
        float beyond = value - rule.Max, most = rule.MaxForce * h;
        (state.Least, state.Most) = (-most, most);
        bool isRange = rule.Min < rule.Max, isInside = false;
        if (isRange)
        {
            bool isUpper = beyond > rule.Min - value;
            if (isUpper) state.Most = 0;
            else (beyond, state.Least) = (value - rule.Min, 0);
            isInside = isUpper ? beyond < 0 : beyond > 0;
        }

        // With little force, it takes a whole step to get to the target without rushing past it.
        float firmness = rule.Damper + (rule.Spring * (float.IsFinite(rule.MaxForce) ? step.StepDt : h));
        // A soft end doesn't reach inside; but what gets to it within this substep must feel it now.
        bool staysInside = isInside && (beyond < 0) == (beyond + (state.Speed(a, b) * h) < 0);
        if (ease <= 0 || (firmness > 0 && staysInside))
        {
            (state.Impulse, state.Share) = (0, 0);
            return;
        }
        if (firmness > 0)
        {
            state.Give = 1f / (h * firmness);
            state.Bias = rule.Spring * beyond / firmness;
            if (rule.Spring * MathF.Abs(beyond) > rule.MaxForce)
            {
                // A stiff spring with little force must not gather more speed than it can brake, or it swings for ever.
                float fastest = MathF.Sqrt(2f * rule.MaxForce * ease * MathF.Abs(beyond));
                state.Bias = Math.Clamp(state.Bias, -fastest, fastest);
            }
        }
        else
        {
            state.Give = ease * Softness;
            // Inside, the value may still go as far as the end within this substep.
            float fastest = rule.IsAngular ? FastestTurn : FastestPull * SolverValues.Scale;
            state.Bias = isInside ? beyond / h : Math.Clamp(beyond * Correction / step.StepDt, -fastest, fastest);
            if (rule.Bounciness > 0) state.Bounce(state.Speed(a, b), h, beyond);
        }
        state.Share = 1f / (ease + state.Give);
        // What sticks in a floor is pulled and pushed ever harder. Once it is free, it must not set out with all of that.
        float kept = rule.IsAngular
            ? MathF.Max(FastestTurn / ease, MostTorque * SolverValues.ScaleSquared * h)
            : MathF.Max(FastestPull / ease, MostForce * h) * SolverValues.Scale;
        state.Impulse = Math.Clamp(state.Impulse, MathF.Max(state.Least, -kept), MathF.Min(state.Most, kept));
        state.Apply(ref a, ref b, state.Impulse);
    }

    private static void Iterate(ref ConstraintData constraint, in TimeStep step)
    {
        ref var state = ref Unsafe.As<ConstraintData, State>(ref constraint);
        if (state.Share == 0) return;

        ref var a = ref state.Body1.Data;
        ref var b = ref state.Body2.Data;
        float before = state.Impulse;
        float wanted = before - ((state.Speed(a, b) + state.Bias + (state.Give * before)) * state.Share);
        state.Impulse = Math.Clamp(wanted, state.Least, state.Most);
        state.Apply(ref a, ref b, state.Impulse - before);
    }

    /// <summary>Lies in the solver's own memory; its first fields are the solver's.</summary>
    [StructLayout(LayoutKind.Sequential)]
    internal struct State
    {
        private readonly int index;
        private readonly uint calls;
        private readonly ulong id;
        public readonly JHandle<RigidBodyData> Body1, Body2;

        public JointRule Rule;
        public int MainAxis;

        // The joint's place on each body, counted from its center of mass.
        public JVector Point1, Point2;
        public JQuaternion Axes1, Axes2;

        // The running substep: where the rule pushes, what it lets through, what it has given so far.
        public JVector Line, Turn1, Turn2;
        public float Bias, Give, Share, Least, Most, Impulse;

        public float MeasureWay(in RigidBodyData a, in RigidBodyData b)
        {
            var (r1, r2) = (JVector.Transform(Point1, a.Orientation), JVector.Transform(Point2, b.Orientation));
            var way = b.Position + r2 - a.Position - r1;
            var axes = a.Orientation * Axes1;
            float value;
            if (Rule.Measure == JointMeasure.Slide)
            {
                Line = Axis(axes, Rule.Axis);
                value = way * Line;
            }
            else
            {
                var counted = JVector.ConjugatedTransform(way, axes);
                if ((Rule.Axis & 1) == 0) counted.X = 0;
                if ((Rule.Axis & 2) == 0) counted.Y = 0;
                if ((Rule.Axis & 4) == 0) counted.Z = 0;
                value = counted.Length();
                Line = value > 1e-5f ? JVector.Transform(counted * (1f / value), axes) : Axis(axes, BitOperations.TrailingZeroCount(Rule.Axis));
            }
            (Turn1, Turn2) = (-((r1 + way) % Line), r2 % Line);
            return value;
        }

        public float MeasureTurn(in RigidBodyData a, in RigidBodyData b)
        {
            var axes = a.Orientation * Axes1;
            var turn = JQuaternion.ConjugateMultiply(axes, b.Orientation * Axes2);
            Line = Axis(axes, Rule.Axis);
            (Turn1, Turn2) = (-Line, Line);
            if (Rule.Measure == JointMeasure.Turn) return Component(RotationVector(JQuaternion.MultiplyConjugate(turn, Rule.Target.ToSolver())), Rule.Axis);

            float twist = 2f * MathF.Atan2(Component(turn.Vector, MainAxis), turn.W);
            if (Rule.Measure == JointMeasure.Twist)
            {
                // Of all angles that look the same, the one nearest to the range.
                float middle = (Rule.Min + Rule.Max) / 2f;
                return middle + MathF.IEEERemainder(twist - middle, MathF.Tau);
            }
            var (sine, cosine) = MathF.SinCos(twist / 2f);
            var main = new JQuaternion(MainAxis == 0 ? sine : 0, MainAxis == 1 ? sine : 0, MainAxis == 2 ? sine : 0, cosine);
            return Component(RotationVector(JQuaternion.MultiplyConjugate(turn, main)), Rule.Axis);
        }

        /// <summary>How fast the measured value grows.</summary>
        public readonly float Speed(in RigidBodyData a, in RigidBodyData b)
        {
            float turning = (Turn1 * a.AngularVelocity) + (Turn2 * b.AngularVelocity);
            return Rule.IsAngular ? turning : turning + (Line * (b.Velocity - a.Velocity));
        }

        /// <summary>Sends back what would reach the end in this substep.</summary>
        public void Bounce(float speed, float h, float beyond)
        {
            float back = speed * Math.Clamp(Rule.Bounciness, 0f, 1f);
            if (Most == 0 && speed > 0 && beyond + (speed * h) > 0) Bias = MathF.Max(Bias, back);
            if (Least == 0 && speed < 0 && beyond + (speed * h) < 0) Bias = MathF.Min(Bias, back);
        }

        public readonly void Apply(ref RigidBodyData a, ref RigidBodyData b, float impulse)
        {
            if (!Rule.IsAngular)
            {
                a.Velocity -= JVector.Multiply(a.InverseMassVector, Line) * impulse;
                b.Velocity += JVector.Multiply(b.InverseMassVector, Line) * impulse;
            }
            a.AngularVelocity += JVector.Transform(Turn1 * impulse, a.InverseInertiaWorld);
            b.AngularVelocity += JVector.Transform(Turn2 * impulse, b.InverseInertiaWorld);
        }

        private static JVector Axis(JQuaternion axes, int number) =>
            JVector.Transform(number switch { 0 => JVector.UnitX, 1 => JVector.UnitY, _ => JVector.UnitZ }, axes);

        private static float Component(JVector v, int number) => number switch { 0 => v.X, 1 => v.Y, _ => v.Z };

        private static JVector RotationVector(JQuaternion q) => q.ToEngine().RotationVector().ToSolverAxis();
    }
}
