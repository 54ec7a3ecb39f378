using Jitter2.Collision;
using Jitter2.Collision.Shapes;
using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Tidewick.Engine;

/// <summary>A trigger's form in the world. Of most that is near a box or a ball it knows at once whether it is inside: its middle is, the box around it is elsewhere,
/// or both have forms of which a single line tells how far apart they are.</summary>
internal readonly struct TriggerForm
{
    /// <summary>What only just touches is left to the solver's own judgement.</summary>
    private const float Doubt = 1e-3f;

    private readonly SolidPart part;
    private readonly RigidBody carrier;
    private readonly JVector middle, x, y, z, half;
    private readonly float radius;
    private readonly bool isBox, isBall;

    public TriggerForm(SolidPart part, RigidBody carrier)
    {
        (this.part, this.carrier) = (part, carrier);
        if (part.IsStretched) return;

        middle = carrier.Position + JVector.Transform(part.Translation, carrier.Orientation);
        if (part.OriginalShape is SphereShape ball) (isBall, radius) = (true, ball.Radius);
        if (part.OriginalShape is not BoxShape box) return;

        (isBox, half) = (true, box.Size * 0.5f);
        x = JVector.Transform(part.Transformation.GetColumn(0), carrier.Orientation);
        y = JVector.Transform(part.Transformation.GetColumn(1), carrier.Orientation);
        z = JVector.Transform(part.Transformation.GetColumn(2), carrier.Orientation);
    }

    public bool Holds(RigidBodyShape guest)
    {
        if (isBox || isBall)
        {
            var box = guest.WorldBoundingBox;
            if (isBox ? IsBeside(box) : IsBeyond(box)) return false;

            guest.GetCenter(out var center);
            var way = guest.RigidBody.Position + JVector.Transform(center, guest.RigidBody.Orientation) - middle;
            if (isBox ? MathF.Abs(way * x) < half.X && MathF.Abs(way * y) < half.Y && MathF.Abs(way * z) < half.Z : way.LengthSquared() < radius * radius) return true;

            if (guest is SolidPart { IsStretched: false } solid && GapTo(solid) is var gap && MathF.Abs(gap) > Doubt) return gap < 0f;
        }
        return NarrowPhase.Overlap(part, guest, carrier.Orientation, guest.RigidBody.Orientation, carrier.Position, guest.RigidBody.Position);
    }

    /// <summary>How far apart the two are, less than nothing where they overlap. Zero, so that nobody trusts it, for forms that make it a long story.</summary>
    private float GapTo(SolidPart guest)
    {
        var body = guest.RigidBody;
        if (isBox)
        {
            if (guest.OriginalShape is not SphereShape ball) return 0f;

            var way = body.Position + JVector.Transform(guest.Translation, body.Orientation) - middle;
            return Beyond(new(way * x, way * y, way * z), half) - ball.Radius;
        }
        var here = JVector.TransposedTransform(JVector.ConjugatedTransform(middle - body.Position, body.Orientation) - guest.Translation, guest.Transformation);
        return guest.OriginalShape switch
        {
            BoxShape box => Beyond(here, box.Size * 0.5f) - radius,
            SphereShape ball => here.Length() - ball.Radius - radius,
            CapsuleShape capsule => Beyond(here, new(0f, capsule.Length * 0.5f, 0f)) - capsule.Radius - radius,
            _ => 0f,
        };
    }

    /// <summary>How far a point is outside a box around the origin.</summary>
    private static float Beyond(in JVector point, in JVector half) => JVector.Max(JVector.Abs(point) - half, JVector.Zero).Length();

    private bool IsBeyond(in JBoundingBox box)
    {
        var nearest = JVector.Max(box.Min, JVector.Min(box.Max, middle));
        return (nearest - middle).LengthSquared() > (radius + Doubt) * (radius + Doubt);
    }

    private bool IsBeside(in JBoundingBox box)
    {
        JVector way = ((box.Min + box.Max) * 0.5f) - middle, reach = (box.Max - box.Min) * 0.5f;
        return MathF.Abs(way * x) > half.X + (JVector.Abs(x) * reach) + Doubt
            || MathF.Abs(way * y) > half.Y + (JVector.Abs(y) * reach) + Doubt
            || MathF.Abs(way * z) > half.Z + (JVector.Abs(z) * reach) + Doubt;
    }
}
