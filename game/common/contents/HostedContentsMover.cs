using QuillfenVR;

/// <summary>What lies in a thing that a host takes, or on it, is a part of it until a guest has the thing again, or it lies somewhere. So it is in the backpack.</summary>
[Needs(typeof(HostedContents))]
public class HostedContentsMover : ContentsMover
{
    private const float LeastUpright = 0.9f;

    private PhysicsItem vessel;

    public IReadOnlyList<PhysicsItem> Load => contentsPhysicsItems;
    public bool IsLoaded => contentsPhysicsItems.Count > 0;

    private bool IsWithHost => vessel is not { PrimaryRigidbody.IsKinematic: false }
        || IsComingOut
        || AttachItem.IsItemAttachedToParent(vessel.WorldItem)
        || (!vessel.IsBeingHeld && PlaceMemory.FindHostOffering(vessel.PickupableItem) is not null); // he wakes, and goes on with it

    /// <summary>It comes out of the backpack small, and on its side.</summary>
    private bool IsComingOut => vessel.IsBeingHeld && (vessel.Transform.LocalScale != Vector3.One || vessel.Transform.Up.y < LeastUpright);

    /// <summary>To be called before the host moves the thing.</summary>
    public static void TakeUp(WorldItem thing)
    {
        if (!thing.TryGet(out PhysicsItem vessel)) return;

        var load = vessel.FindLoad().ToArray();
        if (load.Length > 0) Join(load, vessel);
    }

    public static void Join(IEnumerable<PhysicsItem> load, PhysicsItem vessel)
    {
        if (!vessel.TryGet(out HostedContentsMover mover)) mover = vessel.Add<HostedContentsMover>();
        mover.vessel = vessel;
        foreach (var item in load) mover.TryNest(item);
        mover.Get<HostedContents>().StateChanged();
    }

    /// <summary>Whoever takes hold of any of it has all of it.</summary>
    public void HoldTogether()
    {
        foreach (var item in contentsPhysicsItems) item.GrabbableItem.SetRedirectGrabbable(vessel.GrabbableItem);
    }

    protected override void Unnest(PhysicsItem item)
    {
        if (item) item.GrabbableItem.SetRedirectGrabbable(null);
        base.Unnest(item);
        Get<HostedContents>()?.StateChanged();
    }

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
