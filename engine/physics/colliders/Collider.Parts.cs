using Jitter2.Collision.Shapes;
using Jitter2.Dynamics;

namespace Tidewick.Engine;

/// <summary>The solver's picture of a collider, and how it is kept true.</summary>
public abstract partial class Collider
{
    private bool isListed, isResized, needsNewParts;
    private Matrix4x4 place;
    private TriggerWatch.Zone? zone;

    /// <summary>Set while the collider takes part in the world.</summary>
    internal PhysicsWorld? Physics { get; private set; }

    /// <summary>The body that carries it as the solver knows it, which learns of a change before the next step or question.</summary>
    internal Body? Owner { get; private set; }
    internal RigidBody? Carrier { get; private set; }
    internal RigidBodyShape[] Parts { get; private set; } = [];

    /// <summary>Grows each time it is switched on: triggers take it for a newcomer then.</summary>
    internal int Presence { get; private set; }

    // In how many ignored pairs and touches it is.
    internal int IgnoredPairs { get; set; }
    internal int Touches { get; set; }

    // What triggers and questions note while they search, and when they have to look closely.
    internal int ChangedIn { get; private set; }
    internal (int Search, int Place) LastSeen { get; set; }
    internal int FoundIn { get; set; }

    /// <summary>In which search it was last awake or changed.</summary>
    internal int RestlessIn { get; set; }

    protected internal override void OnEnabled()
    {
        Physics = World.Current.Physics;
        Transform.Watcher = Physics;
        Presence++;
        Refit();
    }

    protected internal override void OnDisabled()
    {
        Leave();
        ForgetGuests();
        Physics = null;
    }

    protected internal override void OnDestroyed()
    {
        if (IgnoredPairs > 0) World.Current.Physics.Filter.Forget(this);
    }

    protected internal override void OnParentChanged() => Refit();

    // ---- what the kinds of colliders differ in ----

    /// <summary>The bare shape in the solver's terms; null if there is nothing to touch.</summary>
    private protected abstract RigidBodyShape? MakeForm();

    /// <summary>Sizes the form and puts the part in its place on the carrier.</summary>
    private protected abstract void Fit(SolidPart part, in FormPlace place);

    /// <summary>Triangles in place of a solid form, for a collider that stands still.</summary>
    private protected virtual RigidBodyShape[]? MakeTriangles(Vector3 scale) => null;

    // ---- changes ----

    /// <summary>Its place, size or body may have changed.</summary>
    internal void Refit()
    {
        if (isListed || Physics is null) return;

        isListed = true;
        Physics.Changed.Add(this);
    }

    /// <summary>It may no longer collide with what it touches.</summary>
    internal void ReviewContacts()
    {
        if (Physics is null) return;

        if (ChangedIn < Physics.Triggers.Round) Physics.Triggers.Touched.Add(this);
        ChangedIn = Physics.Triggers.Round;
        Physics.Contacts.Review(Carrier);
    }

    /// <summary>For a measure that was set.</summary>
    private protected void Set<T>(out T measure, T value)
    {
        measure = value;
        isResized = true;
        Refit();
    }

    private protected void Rebuild()
    {
        needsNewParts = true;
        Refit();
    }

    internal void Settle()
    {
        isListed = false;
        if (Physics is null) return;

        _ = Transform.ToWorld; // one that nobody has read yet would keep its next change to itself
        if (ChangedIn < Physics.Triggers.Round) Physics.Triggers.Touched.Add(this);
        ChangedIn = Physics.Triggers.Round;
        var owner = Body is { Native: not null } body ? body : null;
        var newPlace = PlaceOn(owner);
        bool isSame = !isResized && newPlace.IsNear(place);
        if (Carrier is null || needsNewParts || !ReferenceEquals(owner, Owner) || (Parts[0] is TrianglePart && !isSame))
        {
            Leave();
            place = newPlace;
            Join(owner);
            return;
        }
        if (owner is null) Physics.MoveStatic(Carrier, Transform.Position, Transform.Rotation);
        if (isSame) return;

        place = newPlace;
        isResized = false;
        var part = (SolidPart)Parts[0];
        Fit(part, new FormPlace(place));
        part.Shift(owner?.SolverCenter ?? default);
        Physics.Refresh(Carrier, part);
        owner?.Matter.Unbalance();
    }

    private void Join(Body? owner)
    {
        (needsNewParts, isResized) = (false, false);
        Parts = MakeParts(owner);
        if (Parts.Length == 0) return;

        Owner = owner;
        Carrier = owner?.Native ?? Physics!.AddStatic(Transform.Position, Transform.Rotation);
        Carrier.AddShapes(Parts, MassInertiaUpdateMode.Preserve);
        Physics!.Contacts.Admit(this);
        if (!isTrigger) ForgetGuests();
        else zone ??= Physics.Triggers.Admit(this);
        owner?.Matter.Admit(this);
    }

    private RigidBodyShape[] MakeParts(Body? owner)
    {
        if (owner is null && !isTrigger && MakeTriangles(Transform.WorldScale) is { } triangles) return triangles;
        if (MakeForm() is not { } form) return [];

        var part = new SolidPart(this, form, isTrigger);
        Fit(part, new FormPlace(place));
        part.Shift(owner?.SolverCenter ?? default);
        return [part];
    }

    /// <summary>Takes it out of the solver's world, without a word to triggers and contacts.</summary>
    internal void Leave()
    {
        if (Carrier is null) return;

        Physics!.WakeNeighbours(Carrier);
        Physics.Triggers.Unsettle();
        Physics.Contacts.Dismiss(this);
        if (Owner is null) Physics.RemoveStatic(Carrier);
        else if (Carrier.IsValid) Carrier.RemoveShape(Parts[0], MassInertiaUpdateMode.Preserve);
        Owner?.Matter.Dismiss(this);
        (Carrier, Owner, Parts) = (null, null, []);
    }

    private void ForgetGuests()
    {
        if (zone is not null) Physics!.Triggers.Dismiss(zone);
        zone = null;
    }

    /// <summary>Maps the collider's space to its carrier's, which is turned and moved, but never scaled.</summary>
    private Matrix4x4 PlaceOn(Body? owner)
    {
        var carrier = owner is null ? Transform : owner.Transform;
        // From the local values, not the world's: those change in their last digits with every move.
        var result = Matrix4x4.Identity;
        for (var at = Transform; !ReferenceEquals(at, carrier); at = at.Parent!)
            result = Matrix4x4.PositionRotationScale(at.LocalPosition, at.LocalRotation, at.LocalScale) * result;
        return Matrix4x4.PositionRotationScale(default, Quaternion.Identity, carrier.WorldScale) * result;
    }
}
