using System.Runtime.InteropServices;
using Jitter2.Dynamics;
using Jitter2.LinearMath;
using JitterWorld = Jitter2.World;

namespace Tidewick.Engine;

/// <summary>Knows which colliders touch, gives their contacts grip and bounce, and tells when a touch begins and ends.</summary>
/// <remarks>The solver reports in the midst of its work, and part by part: reports are gathered, and told after the step.</remarks>
internal sealed class ContactWatch
{
    /// <summary>Metres per second. What meets more slowly doesn't bounce, or nothing would ever come to rest.</summary>
    private const float LeastBounce = 1f;

    private readonly JitterWorld solver;
    private readonly Action<Arbiter> onBegin, onEnd;
    private readonly Dictionary<ulong, Collider> colliders = []; // by the ids of their parts
    private readonly Dictionary<(Collider, Collider), Touch> touches = [];
    private readonly List<Meeting> fresh = [];
    private readonly List<Touch> begun = [], ended = [], over = [];
    private readonly Stack<Touch> spare = new();
    private readonly Contact contact = new();
    private ArbiterKey lastEnded;

    public ContactWatch(JitterWorld solver)
    {
        this.solver = solver;
        (onBegin, onEnd) = (Begin, End);
    }

    public void Watch(RigidBody body)
    {
        body.BeginCollide += onBegin;
        body.EndCollide += onEnd;
    }

    public void Admit(Collider collider)
    {
        foreach (var part in collider.Parts) colliders.Add(part.ShapeId, collider);
    }

    /// <summary>Forgets a collider that leaves; its touches end without a word.</summary>
    public void Dismiss(Collider collider)
    {
        foreach (var part in collider.Parts) colliders.Remove(part.ShapeId);
        if (collider.Touches == 0) return;

        foreach (var touch in touches.Values)
            if (ReferenceEquals(touch.A, collider) || ReferenceEquals(touch.B, collider)) Close(touch);
    }

    /// <summary>Parts a collider from another one with which it no longer collides, or (with none given) from all.</summary>
    public void Part(Collider collider, Collider? from = null)
    {
        if (collider.Carrier is not { } body) return;

        foreach (var arbiter in body.Contacts)
        {
            var (a, b) = Sides(arbiter);
            if (ReferenceEquals(b, collider)) (a, b) = (b, a);
            if (ReferenceEquals(a, collider) && (from is null || ReferenceEquals(b, from))) Part(arbiter);
        }
    }

    public void Part(Body body, Body from)
    {
        foreach (var arbiter in body.Native!.Contacts)
            if (ReferenceEquals(arbiter.Body1, from.Native) || ReferenceEquals(arbiter.Body2, from.Native)) Part(arbiter);
    }

    private void Part(Arbiter arbiter)
    {
        End(arbiter);
        solver.Remove(arbiter);
    }

    /// <summary>A collider got another surface, maybe while it touches something.</summary>
    public void RefreshSurface(Collider collider)
    {
        if (collider.Carrier is not { } body) return;

        foreach (var arbiter in body.Contacts) SetSurface(arbiter);
    }

    /// <summary>Called after each substep, since the solver keeps an impulse no longer.</summary>
    public void AddImpulses()
    {
        foreach (ref var meeting in CollectionsMarshal.AsSpan(fresh))
        {
            ref var data = ref meeting.Arbiter.Handle.Data;
            for (int i = 0; i < 4; i++)
            {
                if (((data.UsageMask >> i) & 1) == 0) continue;

                ref var point = ref PointOf(ref data, i);
                meeting.Force += point.Impulse;
                var impulse = (point.Normal * point.Impulse) + (point.Tangent1 * point.TangentImpulse1) + (point.Tangent2 * point.TangentImpulse2);
                meeting.Touch.Impulse += impulse.ToEngine();
            }
        }
    }

    /// <summary>Sends back what has just met. The solver's own way forgets the speed of fast things, which it slows down before they touch.</summary>
    public void Bounce()
    {
        foreach (ref var meeting in CollectionsMarshal.AsSpan(fresh))
        {
            if (meeting.Force <= 0 || meeting.Bounciness * meeting.Speed <= 0) continue;

            var (a, b) = (meeting.Arbiter.Body1, meeting.Arbiter.Body2);
            ref var data = ref meeting.Arbiter.Handle.Data;
            for (int i = 0; i < 4; i++)
            {
                if (((data.UsageMask >> i) & 1) == 0) continue;

                ref var point = ref PointOf(ref data, i);
                var normal = point.Normal;
                var (turnA, turnB) = (point.RelativePosition1 % normal, point.RelativePosition2 % normal);
                float speed = normal * SpeedAt(a, b, point);
                float ease = JVector.Multiply(a.Data.InverseMassVector + b.Data.InverseMassVector, normal) * normal
                    + (JVector.Transform(turnA, a.Data.InverseInertiaWorld) * turnA) + (JVector.Transform(turnB, b.Data.InverseInertiaWorld) * turnB);
                float impulse = ((meeting.Bounciness * meeting.Speed) - speed) / ease;
                if (impulse <= 0) continue;

                a.Data.Velocity -= JVector.Multiply(a.Data.InverseMassVector, normal) * impulse;
                b.Data.Velocity += JVector.Multiply(b.Data.InverseMassVector, normal) * impulse;
                a.Data.AngularVelocity -= JVector.Transform(turnA * impulse, a.Data.InverseInertiaWorld);
                b.Data.AngularVelocity += JVector.Transform(turnB * impulse, b.Data.InverseInertiaWorld);
                meeting.Touch.Impulse += (normal * impulse).ToEngine();
            }
        }
    }

    /// <summary>Tells both sides what began and ended since the last time.</summary>
    public void Tell()
    {
        fresh.Clear();
        for (int i = 0; i < begun.Count; i++) Tell(begun[i], hasBegun: true);
        for (int i = 0; i < ended.Count; i++) Tell(ended[i], hasBegun: false);
        begun.Clear();
        ended.Clear();
        foreach (var touch in over)
        {
            touch.Clear();
            spare.Push(touch);
        }
        over.Clear();
    }

    private void Tell(Touch touch, bool hasBegun)
    {
        Tell(touch, touch.A, touch.B, -1f, hasBegun);
        Tell(touch, touch.B, touch.A, 1f, hasBegun);
    }

    private void Tell(Touch touch, Collider own, Collider other, float side, bool hasBegun)
    {
        // Whoever heard of it first may have switched one of them off.
        if (own.Carrier is null || other.Carrier is null) return;

        var target = own.Owner is { } owner ? owner.SceneObject : own.SceneObject;
        bool isFilled = false;
        for (int i = 0; i < target.Components.Length; i++)
        {
            var listener = target.Components[i];
            if (!listener.Class.HearsContacts) continue;

            if (!isFilled) contact.Fill(own, other, touch, side, hasBegun);
            isFilled = true;
            if (hasBegun) Guard.Run(listener, contact, static (c, what) => c.OnContactBegan(what));
            else Guard.Run(listener, contact, static (c, what) => c.OnContactEnded(what));
        }
    }

    /// <summary>The solver calls once for each of the two bodies.</summary>
    private void Begin(Arbiter arbiter)
    {
        if (fresh.Count > 0 && ReferenceEquals(fresh[^1].Arbiter, arbiter)) return;

        lastEnded = default;
        var (a, b) = Sides(arbiter);
        if (a is null || b is null) return;

        if (!touches.TryGetValue((a, b), out var touch))
        {
            touch = spare.TryPop(out var used) ? used : new Touch();
            (touch.A, touch.B) = (a, b);
            touches.Add((a, b), touch);
            begun.Add(touch);
            a.Touches++;
            b.Touches++;
        }
        touch.Arbiters++;
        fresh.Add(new Meeting(arbiter, touch) { Bounciness = SetSurface(arbiter), Speed = Describe(arbiter, touch) });
    }

    private void End(Arbiter arbiter)
    {
        var key = arbiter.Handle.Data.Key;
        if (key == lastEnded) return;

        lastEnded = key;
        var (a, b) = Sides(arbiter);
        if (a is null || b is null || !touches.TryGetValue((a, b), out var touch) || --touch.Arbiters > 0) return;

        Close(touch);
        ended.Add(touch);
    }

    private void Close(Touch touch)
    {
        touches.Remove((touch.A, touch.B));
        touch.A.Touches--;
        touch.B.Touches--;
        over.Add(touch);
    }

    private (Collider? A, Collider? B) Sides(Arbiter arbiter)
    {
        var key = arbiter.Handle.Data.Key;
        return (colliders.GetValueOrDefault(key.Key1), colliders.GetValueOrDefault(key.Key2));
    }

    /// <summary>Gives a contact its friction, and tells its bounciness.</summary>
    private float SetSurface(Arbiter arbiter)
    {
        var (a, b) = Sides(arbiter);
        arbiter.Handle.Data.Friction = (SurfaceMaterial.FrictionOf(a?.Material) + SurfaceMaterial.FrictionOf(b?.Material)) / 2f;
        return MathF.Max(SurfaceMaterial.BouncinessOf(a?.Material), SurfaceMaterial.BouncinessOf(b?.Material));
    }

    /// <summary>Notes where and how two parts meet. Gives the speed of a meeting that is fast enough to bounce.</summary>
    private static float Describe(Arbiter arbiter, Touch touch)
    {
        ref var data = ref arbiter.Handle.Data;
        float fastest = 0;
        for (int i = 0; i < 4; i++)
        {
            if (((data.UsageMask >> i) & 1) == 0) continue;

            ref var point = ref PointOf(ref data, i);
            var speed = StartAt(arbiter.Body2, point.RelativePosition2) - StartAt(arbiter.Body1, point.RelativePosition1);
            fastest = MathF.Max(fastest, -(speed * point.Normal));
            if (touch.PointCount == 0) touch.Approach = speed.ToEngine();
            touch.Add((arbiter.Body1.Position + point.RelativePosition1).ToEngine(), point.Normal.ToEngineAxis());
        }
        return fastest > LeastBounce * SolverValues.Scale ? fastest : 0;
    }

    /// <summary>How a point of a body moved when the step began. By now the solver may have slowed it down already.</summary>
    private static JVector StartAt(RigidBody body, JVector point) =>
        body.Tag is Body b ? b.StartVelocity + (b.StartAngularVelocity % point) : JVector.Zero;

    /// <summary>How the second body moves as seen from the first, where they meet.</summary>
    private static JVector SpeedAt(RigidBody a, RigidBody b, in ContactData.Contact point) =>
        b.Velocity + (b.AngularVelocity % point.RelativePosition2) - a.Velocity - (a.AngularVelocity % point.RelativePosition1);

    private static ref ContactData.Contact PointOf(ref ContactData data, int number)
    {
        switch (number)
        {
            case 0: return ref data.Contact0;
            case 1: return ref data.Contact1;
            case 2: return ref data.Contact2;
            default: return ref data.Contact3;
        }
    }

    /// <summary>Two parts that met in the running step.</summary>
    private struct Meeting(Arbiter arbiter, Touch touch)
    {
        public readonly Arbiter Arbiter = arbiter;
        public readonly Touch Touch = touch;
        public float Bounciness, Speed, Force;
    }

    /// <summary>Two colliders that touch, in however many parts. Values are as seen from B.</summary>
    internal sealed class Touch
    {
        public readonly ContactPoint[] Points = new ContactPoint[4];
        public Collider A = null!, B = null!;
        public int Arbiters, PointCount;
        public Vector3 Approach, Impulse;

        public void Add(Vector3 position, Vector3 normal)
        {
            if (PointCount < Points.Length) Points[PointCount++] = new(position, normal);
        }

        public void Clear()
        {
            (A, B) = (null!, null!);
            (Arbiters, PointCount) = (0, 0);
            (Approach, Impulse) = (default, default);
        }
    }
}
