using Jitter2.Collision;
using Jitter2.Collision.Shapes;
using Jitter2.Dynamics;

namespace Tidewick.Engine;

/// <summary>Decides which colliders can touch each other.</summary>
internal sealed class PairFilter(LayerTable layers) : IBroadPhaseFilter
{
    private readonly HashSet<(int, int)> ignored = [];

    /// <summary>What never changes while two parts are on their carriers: the solver doesn't even remember other pairs.</summary>
    public static bool CanEverTouch(IDynamicTreeProxy p, IDynamicTreeProxy q)
    {
        var (a, b) = ((RigidBodyShape)p, (RigidBodyShape)q);
        return !ReferenceEquals(a.RigidBody, b.RigidBody)
            && a is not SolidPart { IsTrigger: true } && b is not SolidPart { IsTrigger: true }
            && (a.RigidBody.MotionType != MotionType.Static || b.RigidBody.MotionType != MotionType.Static);
    }

    bool IBroadPhaseFilter.Filter(IDynamicTreeProxy p, IDynamicTreeProxy q)
    {
        var (a, b) = ((IColliderPart)p, (IColliderPart)q);
        return CanTouch(a.Collider, b.Collider) && !a.IsLeftBehind && !b.IsLeftBehind;
    }

    public bool CanTouch(Collider a, Collider b) =>
        Allows(a, b)
        && !(a.Owner is { } owner
            && b.Owner is { } other
            && (owner.IsJoinedTo(other) || owner.RidesOn(other) || other.RidesOn(owner) || Spares(owner, other) || Spares(other, owner)));

    private static bool Spares(Body moved, Body other) => moved is { SparesLoose: true, IsKinematic: true } && !other.IsKinematic;

    /// <summary>Whether layers and bodies let the two meet. That is all for triggers, which don't care about joints.</summary>
    public bool Allows(Collider a, Collider b) =>
        layers.Collide(a.SceneObject.Layer, b.SceneObject.Layer)
        && a.Owner is not { DetectsCollisions: false } && b.Owner is not { DetectsCollisions: false }
        && !IsIgnored(a, b);

    public bool IsIgnored(Collider a, Collider b) => a.IgnoredPairs > 0 && b.IgnoredPairs > 0 && ignored.Contains(Key(a, b));

    public void Ignore(Collider a, Collider b, bool ignore)
    {
        if (!(ignore ? ignored.Add(Key(a, b)) : ignored.Remove(Key(a, b)))) return;

        int change = ignore ? 1 : -1;
        a.IgnoredPairs += change;
        b.IgnoredPairs += change;
    }

    /// <summary>Drops the pairs of a collider that is gone.</summary>
    public void Forget(Collider gone) => ignored.RemoveWhere(pair => pair.Item1 == gone.Id || pair.Item2 == gone.Id);

    private static (int, int) Key(Collider a, Collider b) => a.Id < b.Id ? (a.Id, b.Id) : (b.Id, a.Id);
}
