using Jitter2.Dynamics;
using JitterWorld = Jitter2.World;

namespace Tidewick.Engine;

/// <summary>Knows which colliders touch, gives their contacts grip and bounce, and tells when a touch begins and ends.</summary>
/// <remarks>The solver reports in the midst of its work, and part by part: reports are gathered, and told after the step.</remarks>
internal sealed class ContactWatch
{
    private readonly PhysicsWorld physics;
    private readonly JitterWorld solver;
    private readonly Action<Arbiter> onBegin, onEnd;
    private readonly Dictionary<ulong, Collider> colliders = []; // by the ids of their parts
    private readonly Dictionary<(Collider, Collider), Touch> touches = [];
    private readonly List<Arbiter> met = [];
    private readonly List<Touch> begun = [], ended = [], over = [];
    private readonly Stack<Touch> spare = new();
    private readonly Contact contact = new();
    private ArbiterKey lastEnded;

    public ContactWatch(PhysicsWorld physics, JitterWorld solver)
    {
        (this.physics, this.solver) = (physics, solver);
        (onBegin, onEnd) = (Note, End);
    }

    public Impacts Impacts { get; } = new();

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

    /// <summary>Parts a body from what it no longer collides with. The solver only asks before a contact begins.</summary>
    public void Review(RigidBody? body)
    {
        if (body is null) return;

        foreach (var arbiter in body.Contacts)
        {
            var (a, b) = Sides(arbiter);
            if (a is null || b is null || physics.Filter.CanTouch(a, b)) continue;

            physics.Wake(arbiter.Body1);
            physics.Wake(arbiter.Body2);
            Part(arbiter);
        }
    }

    /// <summary>Parts a body that no force will move any longer from what stands still, too: the solver would do so without a word.</summary>
    public void Halt(RigidBody body)
    {
        foreach (var arbiter in body.Contacts)
            if ((ReferenceEquals(arbiter.Body1, body) ? arbiter.Body2 : arbiter.Body1).MotionType != MotionType.Dynamic) Part(arbiter);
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

    /// <summary>Takes note of what has just met, before the solver moves it on.</summary>
    /// <remarks>The solver finds pairs in an order that differs with each start of the program; here the same run has the same order.</remarks>
    public void Meet()
    {
        met.Sort(static (a, b) => Compare(a.Handle.Data.Key, b.Handle.Data.Key));
        foreach (var arbiter in met) Begin(arbiter);
        met.Clear();

        static int Compare(ArbiterKey a, ArbiterKey b) => a.Key1 == b.Key1 ? a.Key2.CompareTo(b.Key2) : a.Key1.CompareTo(b.Key1);
    }

    /// <summary>Tells both sides what began and ended since the last time.</summary>
    public void Tell()
    {
        Impacts.Clear();
        ended.Sort(static (a, b) => a.A == b.A ? a.B.Id.CompareTo(b.B.Id) : a.A.Id.CompareTo(b.A.Id));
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
    private void Note(Arbiter arbiter)
    {
        lastEnded = default;
        if (met.Count == 0 || !ReferenceEquals(met[^1], arbiter)) met.Add(arbiter);
    }

    private void Begin(Arbiter arbiter)
    {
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
        Impacts.Add(arbiter, touch, SetSurface(arbiter));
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

    /// <summary>Two colliders that touch, in however many parts. Values are as seen from B.</summary>
    internal sealed class Touch
    {
        public readonly ContactPoint[] Points = new ContactPoint[4];
        public Collider A = null!, B = null!;
        public int Arbiters, PointCount;
        public Vector3 Approach, Impulse;

        public void Add(Vector3 position, Vector3 normal, Vector3 speed)
        {
            if (PointCount == 0) Approach = speed;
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
