using Jitter2.Collision;
using Jitter2.Collision.Shapes;
using Jitter2.Dynamics;
using JitterWorld = Jitter2.World;

namespace Tidewick.Engine;

/// <summary>The rigid bodies of a world, and questions about where things are.</summary>
/// <remarks>
/// Objects may be moved, switched and re-hung at any time. What changed is noted and told to the solver
/// right before the next step or question.
/// </remarks>
public sealed partial class PhysicsWorld : IDisposable
{
    public const int AllLayers = -1;

    /// <summary>How many parts the solver takes out of its tree in a frame, about: it has to look for the neighbours of each.</summary>
    private const int MostDepartures = 500;

    private readonly JitterWorld solver = new();
    private readonly Stack<RigidBody> departing = [];
    private int departures;
    private readonly List<Transform> moved = [];
    private readonly List<Matter> unweighed = [];
    private Vector3 gravity = new(0, -9.81f, 0);
    private bool isSettling;

    public PhysicsWorld()
    {
        Filter = new PairFilter(Layers);
        Contacts = new ContactWatch(this, solver);
        Triggers = new TriggerWatch(solver, Filter, Layers);
        Cargo = new Cargo(this);
        solver.SolveMode = Jitter2.SolveMode.Deterministic; // the same run again ends the same, so that tests and recordings can be trusted
        solver.CcdVelocityThreshold = LeastSweep * SolverValues.Scale;
        solver.DynamicTree.Filter = PairFilter.CanEverTouch;
        solver.BroadPhaseFilter = Filter;
        solver.PreSubStep += BeforeSubstep;
        solver.PostSubStep += AfterSubstep;
        isAsked = IsAsked;
    }

    /// <summary>Lets two boxes collide in a world of their own. The solver's code is compiled at its
    /// first use: this may be on another thread, ahead of the game.</summary>
    public static void Rehearse()
    {
        using var solver = new JitterWorld { SolveMode = Jitter2.SolveMode.Deterministic, SubstepCount = SubstepsIn(Time.UsualStep) };
        for (int i = 0; i < 2; i++)
        {
            var box = solver.CreateRigidBody();
            box.AddShape(new BoxShape(1f));
            box.Position = new(0, 0.9f * i, 0);
        }
        for (int i = 0; i < 3; i++) solver.Step(Time.UsualStep, multiThread: false);
    }

    /// <summary>Metres per second squared. A change wakes all bodies.</summary>
    public Vector3 Gravity
    {
        get => gravity;
        set
        {
            if (gravity == value) return;

            gravity = value;
            foreach (var body in solver.RigidBodies.Inactive)
                if (body.MotionType == MotionType.Dynamic) Wake(body);
        }
    }

    public LayerTable Layers { get; } = new();
    internal PairFilter Filter { get; }
    internal ContactWatch Contacts { get; }
    internal TriggerWatch Triggers { get; }
    internal Cargo Cargo { get; }

    /// <summary>Colliders that the solver has to look at again.</summary>
    internal List<Collider> Changed { get; } = [];

    /// <summary>All joints that are on, and those that the solver has to look at again.</summary>
    internal List<BodyLink> Links { get; } = [];
    internal List<BodyLink> ChangedLinks { get; } = [];

    /// <summary>For joints to write their rules into, one after another.</summary>
    internal List<JointRule> Rules { get; } = [];

    /// <summary>What joints hold to that hold to the world.</summary>
    internal RigidBody Ground => solver.NullBody;

    /// <summary>Lets two colliders pass through each other, until told otherwise or until one is destroyed.</summary>
    public void IgnorePair(Collider a, Collider b, bool ignore = true)
    {
        if (a == null || b == null) return;

        Filter.Ignore(a, b, ignore);
        a.ReviewContacts();
    }

    public void Dispose() => solver.Dispose();

    /// <summary>A watched transform got another pose, itself or through something above.</summary>
    internal void NoteMoved(Transform transform) => moved.Add(transform);

    /// <summary>A body's mass or colliders changed.</summary>
    internal void NoteUnweighed(Matter matter) => unweighed.Add(matter);

    /// <summary>Tells the solver of all that changed since the last time.</summary>
    internal void Settle()
    {
        if (isSettling || (moved.Count | Changed.Count | unweighed.Count | ChangedLinks.Count) == 0) return;

        isSettling = true;
        // Reading a pose makes it fresh, so that its next change is noted again.
        for (int i = 0; i < moved.Count; i++)
        {
            _ = moved[i].ToWorld;
            foreach (var component in moved[i].SceneObject.Components)
            {
                if (component is Body body) body.FollowTransform();
                else if (component is Collider collider) collider.Refit();
            }
        }
        moved.Clear();
        // A mesh can hold what the solver refuses: that is its collider's misfortune alone.
        for (int i = 0; i < Changed.Count; i++) Guard.Run(Changed[i], static c => c.Settle());
        Changed.Clear();
        for (int i = 0; i < unweighed.Count; i++) unweighed[i].Weigh();
        unweighed.Clear();
        for (int i = 0; i < ChangedLinks.Count; i++) ChangedLinks[i].Settle();
        ChangedLinks.Clear();
        isSettling = false;
    }

    // ---- the solver's bodies ----

    internal RigidBody AddBody(Body body)
    {
        var added = solver.CreateRigidBody();
        added.Tag = body;
        // Gravity and drag follow the game's own rule.
        added.AffectedByGravity = false;
        added.Damping = (0, 0);
        Contacts.Watch(added);
        return added;
    }

    internal RigidBody AddStatic(Vector3 position, Quaternion rotation)
    {
        var added = solver.CreateRigidBody();
        added.MotionType = MotionType.Static;
        added.DeactivationTime = TimeSpan.Zero; // else it counts as awake for a second, and each trigger would look at it
        added.Data.Orientation = rotation.ToSolver();
        added.Position = position.ToSolver();
        return added;
    }

    internal void Remove(RigidBody body)
    {
        if (body.IsValid) solver.Remove(body);
    }

    /// <summary>Takes out what stood still. When a whole place goes, the solver drops the most of it later, a share in each frame:
    /// until then nothing meets it any more.</summary>
    internal void RemoveStatic(RigidBody body)
    {
        if (!body.IsValid) return;

        if (departures < MostDepartures && body.Shapes.Count <= MostDepartures)
        {
            departures += body.Shapes.Count;
            solver.Remove(body);
            return;
        }
        foreach (var contact in body.Contacts) solver.Remove(contact);
        departing.Push(body);
    }

    /// <summary>Called once in a frame.</summary>
    internal void DropDeparting()
    {
        for (departures = 0; departures < MostDepartures && departing.TryPeek(out var body);)
        {
            int share = Math.Min(body.Shapes.Count, MostDepartures - departures);
            departures += share;
            if (share < body.Shapes.Count) body.RemoveShapes(body.Shapes.TakeLast(share), MassInertiaUpdateMode.Preserve);
            else solver.Remove(departing.Pop());
        }
    }

    internal JointRow AddRow(RigidBody first, RigidBody second) => solver.CreateConstraint<JointRow>(first, second);

    internal void Remove(JointRow row)
    {
        if (row.IsValid) solver.Remove(row);
    }

    internal void MoveStatic(RigidBody body, Vector3 position, Quaternion rotation)
    {
        if (body.Position.ToEngine().Equals(position) && body.Orientation.ToEngine().Equals(rotation)) return;

        WakeNeighbours(body);
        body.Data.Orientation = rotation.ToSolver();
        body.Position = position.ToSolver();
    }

    /// <summary>A part of a body changed in size or place.</summary>
    internal void Refresh(RigidBody body, SolidPart part)
    {
        Refresh(part);
        body.ClearContactCache();
        Wake(body);
        WakeNeighbours(body);
    }

    /// <summary>In the tree, each box has some room around it: while it stays in there, nothing else has to be looked at.</summary>
    internal void Refresh(RigidBodyShape part)
    {
        part.UpdateWorldBoundingBox(0f);
        if (!solver.DynamicTree.Nodes[((IDynamicTreeProxy)part).NodePtr].ExpandedBox.Contains(part.WorldBoundingBox)) solver.DynamicTree.Update(part);
    }
}
