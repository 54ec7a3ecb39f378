using Jitter2;
using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Tidewick.Engine;

public sealed partial class PhysicsWorld
{
    /// <summary>Seconds of a substep, about. Many short ones with little work in each hold towers, and heavy things on light ones, better than few with much.</summary>
    private const float Substep = 1f / 540f;

    private static readonly (int, int) UsualWork = (5, 2), HardWork = (20, 4);

    /// <summary>How many times heavier than its support a body can be before the solver has to work harder.</summary>
    private const float GreatestBurden = 40f;

    /// <summary>Metres per second. What meets more slowly can't pass through a plate within one step.</summary>
    private const float LeastSweep = 0.125f;

    private readonly HashSet<RigidBody> woken = [];
    private readonly List<RigidBody> waking = [];
    private readonly List<Body> nested = [], blended = [];
    private int substep;

    /// <summary>How many there are in the running step: a short one has fewer.</summary>
    internal int Substeps => solver.SubstepCount;

    /// <summary>Moves the bodies on, then tells the game what came of it.</summary>
    public void Step(float seconds)
    {
        isSettling = false; // the last step may have failed
        substep = 0;
        solver.SubstepCount = SubstepsIn(seconds);
        Settle();
        foreach (var body in solver.RigidBodies.Active) Begin(body, seconds);
        // Those that sleep until the solver wakes them within the step. One that is sent far off wakes what lies on it.
        waking.Clear();
        waking.AddRange(woken);
        foreach (var body in waking)
            if (body is { IsValid: true, IsActive: false }) Begin(body, seconds);

        solver.Step(seconds, multiThread: false);

        // A body that was just about to fall asleep did so in spite of the first call.
        foreach (var body in woken)
            if (body.IsValid) body.SetActivationState(true);
        woken.Clear();

        ShowPoses();
        Triggers.Search();
        TestJoints(seconds);
        Triggers.Tell();
        Contacts.Tell();
    }

    private static int SubstepsIn(float seconds) => Math.Clamp((int)MathF.Round(seconds / Substep), 4, 12);

    /// <remarks>The solver looks ahead for what is fast, and for whatever that meets: all others are too slow to pass through anything.</remarks>
    private void Begin(RigidBody body, float seconds)
    {
        if (body.Tag is not Body b) return;

        b.BeginStep(gravity, seconds);
        body.EnableCcd = b.Detection == Detection.Continuous && IsFaster(body, LeastSweep / 2f); // two of half that speed may meet
    }

    /// <summary>Whether any part of it that others can touch moves at such a speed, in metres per second.</summary>
    private static bool IsFaster(RigidBody body, float speed)
    {
        ref var data = ref body.Data;
        float rest = (speed * SolverValues.Scale) - data.Velocity.Length(), turning = data.AngularVelocity.Length();
        if (rest <= 0f || turning == 0f) return rest <= 0f;

        foreach (var shape in body.Shapes)
        {
            if (shape is SolidPart { IsTrigger: true }) continue;

            var box = shape.WorldBoundingBox;
            if (JVector.Max(JVector.Abs(box.Min - data.Position), JVector.Abs(box.Max - data.Position)).Length() * turning >= rest) return true;
        }
        return false;
    }

    internal void Wake(RigidBody body)
    {
        body.SetActivationState(true);
        woken.Add(body);
    }

    internal void Sleep(RigidBody body)
    {
        woken.Remove(body);
        body.SetActivationState(false);
        // Bodies that touch or hang together fall asleep together: at once, if all the others rest too.
        foreach (var other in body.Island.Bodies)
            if (other.Velocity.LengthSquared() + other.AngularVelocity.LengthSquared() > 1e-6f) return;
        solver.ForceSleepIsland(body.Island);
    }

    /// <summary>Wakes what touches a body or is joined to it, before it moves or goes.</summary>
    internal void WakeNeighbours(RigidBody body)
    {
        foreach (var contact in body.Contacts) Wake(ReferenceEquals(contact.Body1, body) ? contact.Body2 : contact.Body1);
        foreach (var joint in body.Constraints) Wake(ReferenceEquals(joint.Body1, body) ? joint.Body2 : joint.Body1);
    }

    private void BeforeSubstep(TimeStep step)
    {
        if (substep == 0)
        {
            Contacts.Meet();
            var contacts = solver.RawData.ActiveContacts;
            TurnContacts(step.SubstepDt * solver.SubstepCount);
            Impacts.MendFriction(contacts);
            Impacts.EaseSqueezes(contacts, step.SubstepDt);
            var up = -gravity.Normalized.ToSolverAxis();
            foreach (var body in solver.RigidBodies.Active) Squeezes.Ease(body, up);
            solver.SolverIterations = IsOverburdened(contacts) ? HardWork : UsualWork;
        }
        Contacts.Impacts.BeginSubstep(solver.SubstepCount, solver.SubstepCount - substep, step.SubstepDt);
    }

    private void TurnContacts(float seconds)
    {
        foreach (var body in solver.RigidBodies.Active)
        {
            if (!IsCarried(body)) continue;

            foreach (var contact in body.Contacts)
                if (ReferenceEquals(contact.Body1, body) || !IsCarried(contact.Body1)) Impacts.TurnAlong(contact, seconds);
        }

        static bool IsCarried(RigidBody body) => body.Tag is Body { IsCarried: true };
    }

    private void AfterSubstep(TimeStep step)
    {
        Contacts.Impacts.EndSubstep();
        substep = (substep + 1) % solver.SubstepCount;
        if (substep == 0) Contacts.Impacts.Bounce();
        foreach (var link in Links)
            if (link.IsBreakable) link.AddImpulses();
    }

    /// <summary>Whether something very heavy rests on something light.</summary>
    private bool IsOverburdened(Span<ContactData> contacts)
    {
        var up = -gravity.ToSolverAxis();
        foreach (ref var contact in contacts)
        {
            float first = contact.Body1.Data.InverseMassVector.X, second = contact.Body2.Data.InverseMassVector.X;
            if (first <= 0 || second <= 0) continue;

            // The normal points from the first to the second.
            float height = contact.Contact0.Normal * up;
            if (height > 0 ? first > GreatestBurden * second : second > GreatestBurden * first) return true;
        }
        return false;
    }

    /// <summary>Removes the joints that bore too much, and then tells their objects.</summary>
    private void TestJoints(float seconds)
    {
        for (int i = Links.Count - 1; i >= 0; i = Math.Min(i, Links.Count) - 1)
        {
            var link = Links[i];
            if (link.IsAtWork) link.PutRight();
            if (link.IsBreakable && link.HasBroken(seconds, out float force)) link.Break(force);
        }
    }

    /// <summary>Puts the objects where their bodies are.</summary>
    private void ShowPoses()
    {
        isSettling = true;
        foreach (var body in solver.RigidBodies.Active)
        {
            if (body.Tag is not Body b || !b.EndStep()) continue;

            if (b.BodiesAbove > 0) nested.Add(b);
            else b.ShowPose();
        }
        // A body's object takes those below along: they are put right after it.
        nested.Sort(static (a, b) => a.BodiesAbove.CompareTo(b.BodiesAbove));
        foreach (var body in nested) body.ShowPose();
        nested.Clear();
        CatchUp();
        isSettling = false;
    }

    /// <summary>Colliders went along with the objects that were just moved, so only bodies below them need a look.</summary>
    private void CatchUp()
    {
        for (int i = 0; i < moved.Count; i++)
        {
            _ = moved[i].ToWorld;
            moved[i].SceneObject.Get<Body>()?.AnswerDrag();
        }
        moved.Clear();
    }

    // ---- frames between steps ----

    /// <summary>Shows the bodies that ask for it on their way from the last step but one to the last.</summary>
    /// <param name="share">How far on it they are, 0 to 1.</param>
    internal void Blend(float share)
    {
        if (share >= 1) return;

        Settle();
        isSettling = true;
        foreach (var body in solver.RigidBodies.Active)
        {
            if (body.Tag is not Body { Interpolation: Interpolation.Interpolate } b) continue;

            b.ShowBetween(share);
            blended.Add(b);
        }
        CatchUp();
        isSettling = false;
    }

    /// <summary>Puts blended bodies back to where they are, before somebody reckons with their objects' places.</summary>
    internal void Unblend()
    {
        if (blended.Count == 0) return;

        Settle();
        isSettling = true;
        foreach (var body in blended)
            if (body.Native is not null) body.ShowPose();
        blended.Clear();
        CatchUp();
        isSettling = false;
    }
}
