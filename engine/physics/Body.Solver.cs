using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Tidewick.Engine;

/// <summary>The body as the solver has it: its colliders, its weight and its place.</summary>
public sealed partial class Body
{
    /// <summary>The inertia of a kilogram that is as good as a point. Anything less would spin out of control.</summary>
    private const float LeastInertia = 1e-6f;

    /// <summary>What is that thin, for its width, counts as a card.</summary>
    private const float ThinEnough = 0.12f;

    /// <summary>What turns so much more easily about itself than over counts as a rod.</summary>
    private const float SlimEnough = 0.1f;

    /// <summary>Metres per second that the surface of a rolling rod loses in a second. The solver finds the points on which it lies
    /// a little too far to one side: it would roll on a level floor.</summary>
    private const float SlimLoss = 0.1f;

    /// <summary>How long it has to lie still until it sleeps. What only code moves can't tip over or
    /// roll away, and a place wakes with a hundred such things.</summary>
    private static readonly TimeSpan UsualRest = TimeSpan.FromSeconds(0.5), KinematicRest = TimeSpan.FromSeconds(0.1), ShortRest = TimeSpan.FromSeconds(0.02); // two steps: after the first it may show that it falls
    private const int DrowsySteps = 4;

    private PhysicsWorld? physics;
    private int drowsySteps; // left, after it was switched on
    private Vector3 center; // of mass, in the body's space; the solver's own origin
    private (Vector3 Position, Quaternion Rotation) shown;
    private bool isUnweighed, isOffBalance;
    private Vector3 thinness; // of a card, across it, in metres along the body's axes; zero for all else
    private Vector3 rodLoss; // what a rod loses when it rolls about itself, beyond others, along that axis; zero for all else

    /// <summary>Set while the body takes part in the world.</summary>
    internal RigidBody? Native { get; private set; }
    internal List<Collider> Colliders { get; } = [];
    internal List<BodyLink> Links { get; } = [];

    /// <summary>In which search of the triggers it was last put elsewhere.</summary>
    internal int ChangedIn { get; private set; }

    /// <summary>How many bodies there are on objects above.</summary>
    internal int BodiesAbove { get; private set; }
    internal Vector3 Center => center;
    internal JVector SolverCenter => center.ToSolver();

    /// <summary>How far from its middle the mass lies: what is large or long resists being turned.</summary>
    public float Spread { get; private set; }

    protected internal override void OnEnabled()
    {
        physics = World.Current.Physics;
        Transform.Watcher = physics;
        Native = physics.AddBody(this);
        var pose = (Transform.Position, Transform.Rotation);
        drowsySteps = wasAtRest && !isKinematic && pose.Equals(shown) ? DrowsySteps : 0;
        shown = pose;
        Place(shown.Position, shown.Rotation);
        (Native.MotionType, Native.DeactivationTime) = isKinematic ? (MotionType.Kinematic, KinematicRest) : (MotionType.Dynamic, drowsySteps > 0 ? ShortRest : UsualRest);
        Native.AllowedMotion = AllowedMotion;
        Native.DeactivationThreshold = RestingSpeeds;
        (Velocity, AngularVelocity) = (velocity, angularVelocity);
        Reweigh();
        ClaimColliders(SceneObject);
        foreach (var link in Links) link.Refresh();
    }

    protected internal override void OnDisabled()
    {
        wasAtRest = IsAsleep || (Native!.Velocity.Length() < RestingSpeeds.Linear && Native.AngularVelocity.Length() < RestingSpeeds.Angular);
        foreach (var link in Links) link.Loosen();
        GiveUpColliders();
        physics!.WakeNeighbours(Native!);
        physics.Remove(Native!);
        Native = null;
        isLed = false;
        (velocity, angularVelocity, push, spin, moveTarget, turnTarget) = (default, default, default, default, null, null);
    }

    /// <summary>Its colliders go on without it from now on, as if it were gone already.</summary>
    internal override void OnDoomed() => GiveUpColliders();

    protected internal override void OnParentChanged() => CountBodiesAbove();

    // ---- colliders and weight ----

    internal void Admit(Collider collider)
    {
        Colliders.Add(collider);
        Reweigh();
    }

    internal void Dismiss(Collider collider)
    {
        Colliders.Remove(collider);
        Reweigh();
    }

    /// <summary>A collider lies elsewhere on the body. What code moves doesn't heed its weight: limbs would have it weighed in each step.</summary>
    internal void Unbalance()
    {
        if (isKinematic) isOffBalance = true;
        else Reweigh();
    }

    internal void Reweigh()
    {
        if (isUnweighed || Native is null) return;

        isUnweighed = true;
        physics!.NoteUnweighed(this);
    }

    /// <summary>Spreads the mass evenly over the solid colliders.</summary>
    internal void Weigh()
    {
        isUnweighed = isOffBalance = false;
        if (Native is null) return;

        var (inertia, middle, volume) = (JSymmetricMatrix.Zero, JVector.Zero, 0f);
        foreach (var collider in Colliders)
        {
            if (collider.IsTrigger) continue;

            collider.Parts[0].CalculateMassInertia(out var partInertia, out var partMiddle, out float partVolume);
            inertia += partInertia;
            middle += partMiddle * partVolume;
            volume += partVolume;
        }
        float kilograms = MathF.Max(mass, 1e-5f);
        if (volume > 0)
        {
            middle *= 1f / volume;
            inertia -= volume * ((middle.LengthSquared() * JSymmetricMatrix.Identity) - JSymmetricMatrix.Outer(middle));
            inertia *= kilograms / volume;
            inertia += kilograms * LeastInertia * SolverValues.ScaleSquared * JSymmetricMatrix.Identity;
            middle += center.ToSolver();
        }
        else
        {
            inertia = kilograms * 0.1f * SolverValues.ScaleSquared * JSymmetricMatrix.Identity; // a ball of one metre
        }
        Native.SetMassInertia(inertia, kilograms);
        Spread = MathF.Sqrt(MathF.Max(inertia.M11, MathF.Max(inertia.M22, inertia.M33)) / kilograms) / SolverValues.Scale;
        var perKilogram = new Vector3(inertia.M11, inertia.M22, inertia.M33) / (kilograms * SolverValues.ScaleSquared);
        thinness = ThinnessOf(perKilogram);
        rodLoss = RodLossOf(perKilogram);
        Native.EnableGyroscopicForces = rodLoss != default; // or what spins about itself would lean there and whirl round for good, as if it were a top
        MoveCenter(centerOfMass ?? middle.ToEngine());
    }

    private static Vector3 RodLossOf(Vector3 inertia)
    {
        for (int i = 0; i < 3; i++)
            if (inertia[i] < MathF.Min(inertia[(i + 1) % 3], inertia[(i + 2) % 3]) * SlimEnough)
                return new Vector3 { [i] = SlimLoss / MathF.Sqrt(2f * inertia[i]) };
        return default;
    }

    private static Vector3 ThinnessOf(Vector3 inertia)
    {
        // What an even board of that inertia measures along each axis.
        var squares = ((Vector3.One * ((inertia.x + inertia.y + inertia.z) / 2f)) - inertia) * 12f;
        for (int i = 0; i < 3; i++)
            if (squares[i] < MathF.Min(squares[(i + 1) % 3], squares[(i + 2) % 3]) * ThinEnough * ThinEnough)
                return new Vector3 { [i] = MathF.Sqrt(MathF.Max(squares[i], 0f)) };
        return default;
    }

    private void MoveCenter(Vector3 newCenter)
    {
        if ((newCenter - center).LengthSquared < 1e-12f) return;

        var (position, rotation) = (Position, Rotation);
        var way = rotation * (newCenter - center);
        center = newCenter;
        foreach (var collider in Colliders) ((SolidPart)collider.Parts[0]).Shift(SolverCenter);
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

    private void GiveUpColliders()
    {
        for (int i = Colliders.Count - 1; i >= 0; i--)
        {
            var collider = Colliders[i];
            collider.Leave();
            collider.Refit();
        }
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

    private void Place(Vector3 position, Quaternion rotation)
    {
        Native!.Data.Orientation = rotation.ToSolver();
        Native.Position = (position + (rotation * center)).ToSolver();
    }

    private void Teleport(Vector3 position, Quaternion rotation)
    {
        Stir();
        Place(position, rotation);
    }

    /// <summary>Before it is put elsewhere.</summary>
    private void Stir()
    {
        if (ChangedIn < physics!.Triggers.Round) physics.Triggers.Moved.Add(this);
        ChangedIn = physics.Triggers.Round;
        physics.WakeNeighbours(Native!);
        Wake();
    }

    private void Show(Vector3 position, Quaternion rotation)
    {
        Transform.SetPose(position, rotation);
        // Read back: under a scaled parent the digits differ, and only a true change may count as one.
        shown = (Transform.Position, Transform.Rotation);
    }

    internal void ShowPose() => Show(Native!.Position.ToEngine() - (Native.Orientation.ToEngine() * center), Native.Orientation.ToEngine());
}
