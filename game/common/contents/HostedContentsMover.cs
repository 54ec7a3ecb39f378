using QuillfenVR;

/// <summary>What lies in a thing that a host takes, or on it, is a part of it until a guest has the thing again, or it lies somewhere.</summary>
[Needs(typeof(HostedContents))]
public class HostedContentsMover : ContentsMover
{
    private PhysicsItem vessel;

    public IReadOnlyList<PhysicsItem> Load => contentsPhysicsItems;
    public bool IsLoaded => contentsPhysicsItems.Count > 0;

    private bool IsWithHost => vessel is not { PrimaryRigidbody.IsKinematic: false } || AttachItem.IsItemAttachedToParent(vessel.WorldItem);

    /// <summary>To be called before the host moves the thing.</summary>
    public static void TakeUp(WorldItem thing)
    {
        if (!thing.TryGet(out PhysicsItem vessel)) return;

        var load = vessel.FindLoad().Where(i => !IsBesideItsLike(i, vessel)).ToArray();
        if (load.Length > 0) Join(load, vessel);
    }

    public static void Join(IEnumerable<PhysicsItem> load, PhysicsItem vessel)
    {
        if (!vessel.TryGet(out HostedContentsMover mover)) mover = vessel.Add<HostedContentsMover>();
        mover.vessel = vessel;
        foreach (var item in load) mover.TryNest(item);
        mover.Get<HostedContents>().StateChanged();
    }

    protected override void Unnest(PhysicsItem item)
    {
        base.Unnest(item);
        Get<HostedContents>()?.StateChanged();
    }

    /// <summary>Plates lie on each other, but of two apples that a host let go at one place, none carries the other.</summary>
    private static bool IsBesideItsLike(PhysicsItem item, PhysicsItem vessel) =>
        item.WorldItem.Data == vessel.WorldItem.Data
        && MathUtils.SetY(item.Middle - vessel.Middle, 0f).Length > vessel.LocalBounds.extents.x / 2f;

    protected override void OnFrame()
    {
        if (IsLoaded && !IsWithHost) UnnestAll();
    }

    /// <summary>What is in the hand of a host who sleeps stays as it is.</summary>
    protected override void OnDisabled()
    {
        if (SceneObject.IsDoomed) UnnestAll();
    }
}
