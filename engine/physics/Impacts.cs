using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Tidewick.Engine;

/// <summary>Looks after parts that meet in the running step: they come right up to each other, and bounce.</summary>
/// <remarks>
/// Fast ones are seen by the solver before they touch. By itself it would leave them a little apart, to meet a second time,
/// and forget how fast they came.
/// </remarks>
internal sealed class Impacts
{
    /// <summary>Metres per second. What meets more slowly doesn't bounce, or nothing would ever come to rest.</summary>
    private const float LeastBounce = 1f;

    /// <summary>Newtons that one point bears at most for long, and newtons more for each kilogram.</summary>
    private const float MostPush = 300f, MostLoad = 100f;

    /// <summary>Radians per second, and the share of them by which two may differ that turn as one.</summary>
    private const float LeastTurning = 0.5f, AsOne = 0.2f;

    private readonly List<Impact> impacts = [];

    public void Clear() => impacts.Clear();

    /// <summary>Notes where and how two parts meet.</summary>
    public void Add(Arbiter arbiter, ContactWatch.Touch touch, float bounciness)
    {
        var impact = new Impact { Arbiter = arbiter, Touch = touch };
        ref var data = ref arbiter.Handle.Data;
        for (int i = 0; i < 4; i++)
        {
            if (!IsUsed(data, i)) continue;

            ref var point = ref PointOf(ref data, i);
            var first = arbiter.Body1.Position + point.RelativePosition1;
            impact.Places[i] = new Place
            {
                OnFirst = JVector.ConjugatedTransform(point.RelativePosition1, arbiter.Body1.Orientation),
                OnSecond = JVector.ConjugatedTransform(point.RelativePosition2, arbiter.Body2.Orientation),
            };
            var speed = StartAt(arbiter.Body2, point.RelativePosition2) - StartAt(arbiter.Body1, point.RelativePosition1);
            if (speed * point.Normal < -LeastBounce * SolverValues.Scale) impact.Rebound = MathF.Max(impact.Rebound, -(speed * point.Normal) * bounciness);
            touch.Add(first.ToEngine(), point.Normal.ToEngineAxis(), speed.ToEngine());
        }
        impacts.Add(impact);
    }

    /// <summary>
    /// Friction acts along two directions that the solver derives from how a point slides. Of one that comes straight down it sees
    /// only rounding errors, which can point anywhere, even along the blow: those get a fresh pair.
    /// </summary>
    public static void MendFriction(Span<ContactData> contacts)
    {
        foreach (ref var data in contacts)
        {
            for (int i = 0; i < 4; i++)
            {
                if (!IsUsed(data, i)) continue;

                ref var point = ref PointOf(ref data, i);
                if (MathF.Abs(point.Tangent1 * point.Normal) >= 1e-3f) Renew(ref data, ref point, point.Normal);
            }
        }
    }

    /// <summary>
    /// The solver keeps the way in which a point pushes for as long as it touches, also while both sides turn together: what lies
    /// in a shaker would still rest on its floor when that is upside down.
    /// </summary>
    public static void TurnAlong(Arbiter contact, float seconds)
    {
        ref var data = ref contact.Handle.Data;
        var (turning, other) = (data.Body1.Data.AngularVelocity, data.Body2.Data.AngularVelocity);
        float speed = turning.Length();
        if (speed < LeastTurning || (other - turning).Length() > speed * AsOne) return;

        for (int i = 0; i < 4; i++)
        {
            if (!IsUsed(data, i)) continue;

            ref var point = ref PointOf(ref data, i);
            var normal = point.Normal + (turning % point.Normal * seconds);
            Renew(ref data, ref point, normal * (1f / normal.Length()));
        }
    }

    private static unsafe void Renew(ref ContactData data, ref ContactData.Contact point, JVector normal)
    {
        ref var a = ref data.Body1.Data;
        ref var b = ref data.Body2.Data;
        var (speedA, speedB, turnA, turnB) = (a.Velocity, b.Velocity, a.AngularVelocity, b.AngularVelocity);
        a.Velocity = b.Velocity = a.AngularVelocity = b.AngularVelocity = JVector.Zero;
        point.Initialize((ContactData*)Unsafe.AsPointer(ref data), a.Position + point.RelativePosition1, b.Position + point.RelativePosition2, normal, true);
        (a.Velocity, b.Velocity, a.AngularVelocity, b.AngularVelocity) = (speedA, speedB, turnA, turnB);
    }

    /// <summary>
    /// What is stuck in something, or between two things, is pushed from both sides, and the solver begins each substep with the
    /// pushes of the last one: they would grow for as long as it sticks, and shoot it away once one side lets go.
    /// </summary>
    public static void EaseSqueezes(Span<ContactData> contacts, float h)
    {
        foreach (ref var data in contacts)
        {
            float inverseMasses = data.Body1.Data.InverseMassVector.X + data.Body2.Data.InverseMassVector.X;
            float most = (MostPush + (MostLoad / inverseMasses)) * SolverValues.Scale * h;
            for (int i = 0; i < 4; i++)
                if (IsUsed(data, i) && PointOf(ref data, i).Impulse > most) data.ResetImpulses();
        }
    }

    /// <summary>Lets what is still apart come as close as the rest of the step needs, evenly.</summary>
    /// <param name="all">Substeps in this step.</param>
    /// <param name="left">Substeps from here to the end of the step.</param>
    public void BeginSubstep(int all, int left, float h)
    {
        foreach (ref var impact in CollectionsMarshal.AsSpan(impacts))
        {
            ref var data = ref impact.Arbiter.Handle.Data;
            ref var a = ref impact.Arbiter.Body1.Data;
            ref var b = ref impact.Arbiter.Body2.Data;
            if (left == all)
            {
                // The solver has slowed them down already, and more than they need.
                (impact.Arbiter.Body1.Tag as Body)?.StartAgain();
                (impact.Arbiter.Body2.Tag as Body)?.StartAgain();
            }
            data.CcdRelaxationFactor = (float)all / left;
            bool isApart = false;
            for (int i = 0; i < 4; i++)
            {
                if (!IsUsed(data, i)) continue;

                ref var point = ref PointOf(ref data, i);
                var way = b.Position + JVector.Transform(impact.Places[i].OnSecond, b.Orientation)
                    - a.Position - JVector.Transform(impact.Places[i].OnFirst, a.Orientation);
                float gap = way * point.Normal;
                if (gap <= 0) continue;

                point.Flag |= ContactData.Contact.Flags.NewContact; // or the solver drops the bias
                point.Bias = -gap / (left * h);
                isApart = true;
            }
            // What slowed them down so far is done: given once more, it would stop them in mid-air.
            if (isApart) data.ResetImpulses();
        }
    }

    /// <summary>Adds up the impulses: the solver keeps them for one substep only.</summary>
    public void EndSubstep()
    {
        foreach (ref var impact in CollectionsMarshal.AsSpan(impacts))
        {
            ref var data = ref impact.Arbiter.Handle.Data;
            for (int i = 0; i < 4; i++)
            {
                if (!IsUsed(data, i)) continue;

                ref var point = ref PointOf(ref data, i);
                impact.Force += point.Impulse;
                var impulse = (point.Normal * point.Impulse) + (point.Tangent1 * point.TangentImpulse1) + (point.Tangent2 * point.TangentImpulse2);
                impact.Touch.Impulse += impulse.ToEngine();
            }
        }
    }

    /// <summary>Sends back what has met, at the end of the step. What doesn't bounce is stopped by the next one.</summary>
    public void Bounce()
    {
        foreach (ref var impact in CollectionsMarshal.AsSpan(impacts))
        {
            if (impact.Force <= 0) continue;

            ref var a = ref impact.Arbiter.Body1.Data;
            ref var b = ref impact.Arbiter.Body2.Data;
            ref var data = ref impact.Arbiter.Handle.Data;
            for (int i = 0; i < 4; i++)
            {
                if (!IsUsed(data, i)) continue;

                ref var point = ref PointOf(ref data, i);
                var normal = point.Normal;
                var (turnA, turnB) = (point.RelativePosition1 % normal, point.RelativePosition2 % normal);
                float ease = (JVector.Multiply(a.InverseMassVector + b.InverseMassVector, normal) * normal)
                    + (JVector.Transform(turnA, a.InverseInertiaWorld) * turnA) + (JVector.Transform(turnB, b.InverseInertiaWorld) * turnB);
                float impulse = (impact.Rebound - (SpeedAt(impact.Arbiter, point) * normal)) / ease;
                if (impulse <= 0) continue;

                impact.Touch.Impulse += (normal * impulse).ToEngine();
                if (impact.Rebound <= 0) continue;

                a.Velocity -= JVector.Multiply(a.InverseMassVector, normal) * impulse;
                b.Velocity += JVector.Multiply(b.InverseMassVector, normal) * impulse;
                a.AngularVelocity -= JVector.Transform(turnA * impulse, a.InverseInertiaWorld);
                b.AngularVelocity += JVector.Transform(turnB * impulse, b.InverseInertiaWorld);
            }
        }
    }

    /// <summary>Adds up where a body is pushed in a contact, as seen from its middle, and which way, each point by its strength.</summary>
    /// <returns>All their strengths.</returns>
    public static float AddPressure(Arbiter arbiter, RigidBody body, ref JVector place, ref JVector way)
    {
        ref var data = ref arbiter.Handle.Data;
        bool isFirst = ReferenceEquals(arbiter.Body1, body);
        float sum = 0f;
        for (int i = 0; i < 4; i++)
        {
            if (!IsUsed(data, i)) continue;

            ref var point = ref PointOf(ref data, i);
            sum += point.Impulse;
            place += (isFirst ? point.RelativePosition1 : point.RelativePosition2) * point.Impulse;
            way += point.Normal * (isFirst ? -point.Impulse : point.Impulse);
        }
        return sum;
    }

    internal static bool IsUsed(in ContactData data, int point) => ((data.UsageMask >> point) & 1) != 0;

    internal static ref ContactData.Contact PointOf(ref ContactData data, int number)
    {
        switch (number)
        {
            case 0: return ref data.Contact0;
            case 1: return ref data.Contact1;
            case 2: return ref data.Contact2;
            default: return ref data.Contact3;
        }
    }

    /// <summary>How the second body moves as seen from the first, where they meet.</summary>
    private static JVector SpeedAt(Arbiter arbiter, in ContactData.Contact point)
    {
        var (a, b) = (arbiter.Body1, arbiter.Body2);
        return b.Velocity + (b.AngularVelocity % point.RelativePosition2) - a.Velocity - (a.AngularVelocity % point.RelativePosition1);
    }

    /// <summary>How a point of a body moved when the step began. By now the solver may have slowed it down already.</summary>
    private static JVector StartAt(RigidBody body, JVector point) =>
        body.Tag is Body b ? b.StartVelocity + (b.StartAngularVelocity % point) : JVector.Zero;

    private struct Impact
    {
        public Arbiter Arbiter;
        public ContactWatch.Touch Touch;

        public FourPlaces Places;

        /// <summary>The speed at which they are to part.</summary>
        public float Rebound;
        public float Force;
    }

    /// <summary>Where two bodies are to touch, as each of them has it.</summary>
    private struct Place
    {
        public JVector OnFirst, OnSecond;
    }

    [InlineArray(4)]
    private struct FourPlaces
    {
        private Place first;
    }
}
