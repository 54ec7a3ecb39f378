/*
 * Runs the same scene in the engine's physics and in a bare Jitter world. The Add methods put each
 * floor, box and trigger into both, and Prepare steps both until the field has had time to settle.
 * A bare step solves first, then counts the pairs that pressed on each other, and last searches
 * the triggers at the new positions. The count in news stands for the events that an engine would
 * report.
 */
using Jitter2.Collision;
using Jitter2.Collision.Shapes;
using Jitter2.DataStructures;
using Jitter2.Dynamics;
using Jitter2.LinearMath;
using JitterWorld = Jitter2.World;

namespace Tidewick.Bench;

/// <summary>A busy scene's physics, against the bare solver with the plainest search for triggers and contacts beside it.</summary>
public sealed class PhysicsStep : Benchmark
{
    private const int Asleep = 700, Awake = 100, Triggers = 200;
    private const float StepLength = 1f / 90f;

    private World world;
    private BareScene bare;

    public override string Name => $"physics step of {Asleep} sleeping and {Awake} awake bodies with {Triggers} triggers";
    public override double Target => 1.3;
    public override int Rounds => 600;

    public override void Prepare()
    {
        world = new World();
        bare = new BareScene();
        AddFloor(new(0, -0.5f, 0), new(60, 1, 60));
        // 28 columns and 25 rows, 0.6 apart, so boxes 0.2 wide do not touch. Their middles are at
        // 0.1 because the floor's top is at 0.
        for (int i = 0; i < Asleep; i++) AddBox(new((i % 28 * 0.6f) - 9, 0.1f, (i / 28 * 0.6f) - 9), staysAwake: false);
        // Heaps of five, beside the field, that never come to rest.
        for (int i = 0; i < Awake; i++) AddBox(new((i / 5 * 0.8f) - 8, 0.1f + (i % 5 * 0.2f), 12), staysAwake: true);
        // Ten rows of 20, with z from -6 to 12, so the last row encloses the heaps.
        for (int i = 0; i < Triggers; i++) AddTrigger(new((i % 20) - 10, 0.5f, (i / 20 * 2) - 6));
        for (int i = 0; i < 300; i++)
        {
            Ours();
            Bare();
        }
    }

    public override void Ours() => world.Physics.Step(StepLength);
    public override void Bare() => bare.Step();

    private void AddFloor(Vector3 at, Vector3 size)
    {
        new SceneObject("Floor", null, at).Add(new BoxCollider { Size = size });
        bare.Add(at, size, MotionType.Static, isTrigger: false);
    }

    private void AddTrigger(Vector3 at)
    {
        new SceneObject("Trigger", null, at).Add(new BoxCollider { IsTrigger = true });
        bare.Add(at, Vector3.One, MotionType.Static, isTrigger: true);
    }

    private void AddBox(Vector3 at, bool staysAwake)
    {
        var size = Vector3.One * 0.2f;
        var box = new SceneObject("Box", null, at);
        box.Add(new BoxCollider { Size = size });
        var body = box.Add<Body>();
        // Sleep is turned off on both sides, here and on the twin below; with only one of them the
        // two would solve different loads.
        if (staysAwake) body.SleepThreshold = 0;
        var twin = bare.Add(at, size, MotionType.Dynamic, isTrigger: false);
        if (staysAwake) twin.DeactivationTime = TimeSpan.MaxValue;
    }

    /// <summary>The solver as it comes, and around it just enough to know what is in the triggers and who hits whom.</summary>
    private sealed class BareScene : IBroadPhaseFilter, ISink<IDynamicTreeProxy>
    {
        private readonly JitterWorld solver = new() { SubstepCount = 4 };
        private readonly List<Shape> triggers = [];
        private readonly List<IDynamicTreeProxy> near = [];
        private readonly Dictionary<ArbiterKey, float> impulses = [];
        private int news;

        public BareScene()
        {
            solver.BroadPhaseFilter = this;
            // Comes after each of the four substeps, so a pair's impulse is the sum over the whole
            // step.
            solver.PostSubStep += _ => AddImpulses();
        }

        public RigidBody Add(Vector3 at, Vector3 size, MotionType motion, bool isTrigger)
        {
            var body = solver.CreateRigidBody();
            body.MotionType = motion;
            var shape = new Shape(new BoxShape(size.x, size.y, size.z), isTrigger);
            body.AddShape(shape);
            body.Position = new(at.x, at.y, at.z);
            if (isTrigger) triggers.Add(shape);
            return body;
        }

        public void Step()
        {
            // On one thread, as the filter and the impulse sums work on plain collections without
            // locks.
            solver.Step(StepLength, multiThread: false);
            foreach (var (_, impulse) in impulses)
                if (impulse > 0) news++;
            // Without this a pair that has parted would count again in each later step.
            impulses.Clear();
            foreach (var trigger in triggers) Search(trigger);
        }

        /// <summary>
        /// Keeps triggers out of the solver, so they push nothing; Search finds their guests
        /// instead. The casts hold because Add puts only this class's shapes into the world.
        /// </summary>
        public bool Filter(IDynamicTreeProxy a, IDynamicTreeProxy b) => !((Shape)a).IsTrigger && !((Shape)b).IsTrigger;
        public void Add(in IDynamicTreeProxy proxy) => near.Add(proxy);

        private void Search(Shape trigger)
        {
            near.Clear();
            // After the swap at the end, Now still holds the guests of the step before last.
            trigger.Now.Clear();
            // The query takes its sink by reference, which this cannot be, hence the local; hits
            // arrive through Add in near.
            var (self, body) = (this, trigger.RigidBody);
            solver.DynamicTree.Query(ref self, trigger.WorldBoundingBox);
            foreach (var proxy in near)
            {
                var guest = (Shape)proxy;
                // The tree compares only bounding boxes, so the exact test follows. Static bodies
                // drop out first, and with them the floor and the other triggers.
                if (guest.RigidBody != body && guest.RigidBody.MotionType != MotionType.Static && NarrowPhase.Overlap(trigger, guest,
                    body.Orientation, guest.RigidBody.Orientation, body.Position, guest.RigidBody.Position)) trigger.Now.Add(guest);
            }
            // A guest that stays counts 1, a new one 2 for entering and being inside, and one that
            // left 1. From {A, B} to {B, C} that makes 1 + 2 + 1 = 4. The sets then change places,
            // which saves making new ones.
            foreach (var guest in trigger.Now) news += trigger.Inside.Contains(guest) ? 1 : 2;
            foreach (var guest in trigger.Inside)
                if (!trigger.Now.Contains(guest)) news++;
            (trigger.Inside, trigger.Now) = (trigger.Now, trigger.Inside);
        }

        private void AddImpulses()
        {
            foreach (ref var contact in solver.RawData.ActiveContacts)
            {
                // A contact holds up to four points; their sum is what the pair adds in this
                // substep.
                float sum = contact.Contact0.Impulse + contact.Contact1.Impulse + contact.Contact2.Impulse + contact.Contact3.Impulse;
                impulses[contact.Key] = impulses.GetValueOrDefault(contact.Key) + sum;
            }
        }

        /// <summary>
        /// Shift and turn are none, so the body's position and orientation serve as the shape's own
        /// in the overlap test.
        /// </summary>
        private sealed class Shape(RigidBodyShape form, bool isTrigger) : TransformedShape(form, in JVector.Zero, in JMatrix.Identity)
        {
            public readonly bool IsTrigger = isTrigger;
            public HashSet<Shape> Inside = [], Now = [];
        }
    }
}
