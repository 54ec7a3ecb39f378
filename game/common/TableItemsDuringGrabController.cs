using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>What lies on a table comes along when somebody moves the table by its handle, or while it goes by itself.</summary>
/// <remarks>Meanwhile it has no body: nothing slides off, however fast the hand is. In what goes by itself, things
/// fall and roll as if it stood still.</remarks>
public class TableItemsDuringGrabController : Component
{
    /// <summary>None: its machine says when it goes.</summary>
    [Authored] private GrabbableItem grabbable;

    /// <summary>What the things ride on; none: the handle.</summary>
    [Authored] private Transform overrideParent;
    [Authored] private BaseCollectionZone tableCollectionZone;
    [Authored] private List<WorldItemData> worldItemsToIgnore = [];

    private readonly List<PhysicsItem> tabledPhysicsItems = [];

    protected override void OnEnabled()
    {
        if (grabbable == null) return;

        grabbable.OnGrabbed += CarryAll;
        grabbable.OnGrabbedUpdate += CarryAll;
        grabbable.OnReleased += ReleaseAll;
    }

    protected override void OnDisabled()
    {
        if (grabbable == null) return;

        grabbable.OnGrabbed -= CarryAll;
        grabbable.OnGrabbedUpdate -= CarryAll;
        grabbable.OnReleased -= ReleaseAll;
        ReleaseAll();
    }

    private void CarryAll(GrabbableItem handle, InteractionHandController hand) => CarryAll();
    private void ReleaseAll(GrabbableItem handle, InteractionHandController hand) => ReleaseAll();

    /// <summary>What still rolls on a table in the hand is taken along once it lies still.</summary>
    public void CarryAll()
    {
        for (int i = tabledPhysicsItems.Count - 1; i >= 0; i--)
            if (tabledPhysicsItems[i].Alive is { HasRigidbody: true } loose && !IsInside(loose)) Release(loose);
        var inside = tableCollectionZone.ActivePhysicsItemsTriggerInfo;
        for (int i = inside.Count - 1; i >= 0; i--)
            if (CanBeCarried(inside[i].PhysicsItem)) Carry(inside[i].PhysicsItem);
    }

    private bool CanBeCarried(PhysicsItem item) =>
        item.PickupableItem != null && !item.HasPhysicsItemParent && !item.IsBeingHeld && !tabledPhysicsItems.Contains(item)
        && item.HasRigidbody && !item.PrimaryRigidbody.IsKinematic && (grabbable == null || item.PrimaryRigidbody.IsAsleep) && !worldItemsToIgnore.Contains(item.WorldItem.Data);

    private bool IsInside(PhysicsItem item)
    {
        foreach (var entry in tableCollectionZone.ActivePhysicsItemsTriggerInfo)
            if (ReferenceEquals(entry.PhysicsItem, item)) return true;
        return false;
    }

    private void Carry(PhysicsItem item)
    {
        if (grabbable != null) item.RemoveRigidbody(); // else the player can take it on the way
        item.Transform.SetParent(overrideParent != null ? overrideParent : grabbable.Transform);
        tabledPhysicsItems.Add(item);
        item.GrabbableItem.OnGrabbed += Item_OnGrabbed;
    }

    /// <summary>It has its body back before the hand moves it.</summary>
    private void Item_OnGrabbed(GrabbableItem item, InteractionHandController hand) => Release(item.PhysicsItem);

    public void ReleaseAll()
    {
        for (int i = tabledPhysicsItems.Count - 1; i >= 0; i--)
            if (tabledPhysicsItems[i] != null) Release(tabledPhysicsItems[i]);
        tabledPhysicsItems.Clear();
    }

    private void Release(PhysicsItem item)
    {
        if (!tabledPhysicsItems.Remove(item)) return;

        item.GrabbableItem.OnGrabbed -= Item_OnGrabbed;
        if (item.HasPhysicsItemParent) return; // it fell onto another and hangs there

        item.Transform.SetParent(this.GetTransientSceneRoot());
        if (item.RestoreRigidbody()) item.PrimaryRigidbody.Sleep(); // as it was before
        ItemRetrievalManager.Instance?.ForceUpdateCurrentPlayspaceForItem(item.PickupableItem);
    }
}
