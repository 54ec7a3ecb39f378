using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Tidewick.Engine;

/// <summary>The body as the solver has it: its colliders, its weight and its place.</summary>
public sealed partial class Body
{
    private Vector3 center; // of mass, in the body's space; the solver's own origin
    private Toppling toppling;
    private Rolling rolling;
    private Tether tether = new();
    private Slumber slumber;

    /// <summary>Set while the body takes part in the world.</summary>
    internal RigidBody? Native { get; private set; }
    internal PhysicsWorld? Physics { get; private set; }
    internal Matter Matter { get; }
    internal List<BodyLink> Links { get; } = [];

    /// <summary>In which search of the triggers it was last put elsewhere.</summary>
    internal int ChangedIn { get; private set; }

    /// <summary>How many bodies there are on objects above.</summary>
    internal int BodiesAbove { get; private set; }
    internal Vector3 Center => center;
    internal JVector SolverCenter => center.ToSolver();

    /// <summary>How far from its middle the mass lies: what is large or long resists being turned.</summary>
    public float Spread => Matter.Spread;

    protected internal override void OnEnabled()
    {
        Physics = World.Current.Physics;
        Transform.Watcher = Physics;
        Native = Physics.AddBody(this);
        bool wasMoved = tether.Heed(Transform);
        slumber = new(wasAtRest && !isKinematic && !wasMoved);
        Place(Transform.Position, Transform.Rotation);
        (Native.MotionType, Native.DeactivationTime) = isKinematic ? (MotionType.Kinematic, Slumber.KinematicRest) : (MotionType.Dynamic, slumber.Rest);
        Native.AllowedMotion = AllowedMotion;
        Native.DeactivationThreshold = RestingSpeeds;
        (Velocity, AngularVelocity) = (velocity, angularVelocity);
        Matter.Reweigh();
        ClaimColliders(SceneObject);
        foreach (var link in Links) link.Refresh();
    }

    protected internal override void OnDisabled()
    {
        wasAtRest = IsAsleep || (Native!.Velocity.Length() < RestingSpeeds.Linear && Native.AngularVelocity.Length() < RestingSpeeds.Angular);
        foreach (var link in Links) link.Loosen();
        Matter.Dissolve();
        Physics!.WakeNeighbours(Native!);
        Physics.Remove(Native!);
        Native = null;
        tether.LetGo();
        (velocity, angularVelocity, pushes, errand) = (default, default, default, default);
    }

    /// <summary>Its colliders go on without it from now on, as if it were gone already.</summary>
    internal override void OnDoomed() => Matter.Dissolve();

    protected internal override void OnParentChanged() => CountBodiesAbove();

    // ---- colliders and weight ----

    /// <summary>Its mass lies otherwise than before.</summary>
    /// <param name="middle">Of the mass, in the body's space.</param>
    /// <param name="inertia">Of a kilogram, about each of the body's axes.</param>
    internal void Rebalance(Vector3 middle, Vector3 inertia)
    {
        toppling = new(inertia);
        rolling.FitTo(inertia);
        Native!.EnableGyroscopicForces = rolling.IsRod; // or what spins about itself would lean there and whirl round for good, as if it were a top
        MoveCenter(centerOfMass ?? middle);
    }

    private void MoveCenter(Vector3 newCenter)
    {
        if ((newCenter - center).LengthSquared < 1e-12f) return;

        var (position, rotation) = (Position, Rotation);
        var way = rotation * (newCenter - center);
        center = newCenter;
        foreach (var collider in Matter.Colliders) ((SolidPart)collider.Parts[0]).Shift(SolverCenter);
        Native!.Data.Velocity += Vector3.Cross(AngularVelocity, way).ToSolver();
        Place(position, rotation);
        foreach (var link in Links) link.Refresh();
    }

    private void ClaimColliders(SceneObject from)
    {
        foreach (var component in from.Components)
        {
            if (component is Collider collider) collider.Refit();
            else if (component is Body body) body.CountBodiesAbove();
        }
        foreach (var child in from.Transform.Children) ClaimColliders(child.SceneObject);
    }

    private void CountBodiesAbove()
    {
        BodiesAbove = 0;
        for (var at = Transform.Parent; at is not null; at = at.Parent)
            if (at.SceneObject.Get<Body>() is not null) BodiesAbove++;
    }

    internal bool IsJoinedTo(Body other)
    {
        foreach (var link in Links)
            if (!link.LetsCollide && link.Joins(other)) return true;
        return false;
    }

    /// <summary>As a switch on a tool: it goes wherever the tool does, and would only hold it back.</summary>
    internal bool RidesOn(Body other) => BodiesAbove > 0 && IsKinematic && Transform.IsBelow(other.Transform);

    // ---- place ----

    internal void Place(Vector3 position, Quaternion rotation)
    {
        Native!.Data.Orientation = rotation.ToSolver();
        Native.Position = (position + (rotation * center)).ToSolver();
    }

    /// <summary>What it touches, it still touches.</summary>
    internal void Shift((Vector3 Position, Quaternion Rotation) pose)
    {
        ref var data = ref Native!.Data;
        data.Orientation = pose.Rotation.ToSolver();
        data.Position = (pose.Position + (pose.Rotation * center)).ToSolver();
        foreach (var collider in Matter.Colliders) Physics!.Refresh(collider.Parts[0]);
    }

    internal void Teleport(Vector3 position, Quaternion rotation)
    {
        Stir();
        Place(position, rotation);
    }

    /// <summary>Before it is put elsewhere.</summary>
    internal void Stir()
    {
        if (ChangedIn < Physics!.Triggers.Round) Physics.Triggers.Moved.Add(this);
        ChangedIn = Physics.Triggers.Round;
        Physics.WakeNeighbours(Native!);
        Wake();
    }

    // ---- the object that shows it ----

    internal void FollowTransform()
    {
        foreach (var link in Links) link.FollowSize();
        tether.Follow(this);
    }

    internal void AnswerDrag() => tether.AnswerDrag(this);
    internal void ShowPose() => tether.Show(this);
    internal void ShowBetween(float share) => tether.ShowBetween(this, share);
}
