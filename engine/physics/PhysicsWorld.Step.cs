using Jitter2;
using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Tidewick.Engine;

public sealed partial class PhysicsWorld
{
    /// <summary>With one, towers of boxes collapse; four hold them, and heavy things on light ones.</summary>
    internal const int Substeps = 4;

    private readonly List<RigidBody> woken = [];
    private readonly List<Body> nested = [];

    /// <summary>Moves the bodies on, then tells joints, triggers and contacts what came of it.</summary>
    public void Step(float seconds)
    {
        Settle();
        foreach (var body in solver.RigidBodies.Active) (body.Tag as Body)?.BeginStep(gravity, seconds);
        // Those that sleep until the solver wakes them within the step.
        foreach (var body in woken)
            if (body is { IsValid: true, IsActive: false }) (body.Tag as Body)?.BeginStep(gravity, seconds);

        solver.Step(seconds, multiThread: false);

        // A body that was just about to fall asleep did so in spite of the first call.
        foreach (var body in woken)
            if (body.IsValid) body.SetActivationState(true);
        woken.Clear();

        ShowPoses();
        Triggers.Search();
        Contacts.Tell();
        Triggers.Tell();
    }

    internal void Wake(RigidBody body)
    {
        body.SetActivationState(true);
        woken.Add(body);
    }

    internal void Sleep(RigidBody body)
    {
        (body.Data.Velocity, body.Data.AngularVelocity) = (JVector.Zero, JVector.Zero);
        woken.RemoveAll(b => ReferenceEquals(b, body));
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

    private void AfterSubstep(TimeStep step) => Contacts.AddImpulses();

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

        // Colliders went along with their bodies, so only bodies that slept or stood need a look.
        for (int i = 0; i < moved.Count; i++)
        {
            _ = moved[i].ToWorld;
            moved[i].SceneObject.Get<Body>()?.AnswerDrag();
        }
        moved.Clear();
        isSettling = false;
    }
}
