/*
 * Hands the marshmallow on a held stick over to the first cracker or sandwich face that is close
 * enough to it. attachedMarshmallow follows the attach events of the stick's point, and each
 * grabbed update tests the items in receiverZone against it. Transfer then switches that point off
 * and lets stick and food pass through each other. ReEnableFoodAttachPoint, called by a timer,
 * undoes both.
 */
using QuillfenVR;

/// <summary>Leaves the marshmallow of its stick on the cracker against which one holds it.</summary>
public class MarshmallowTransfer : Component
{
    private const float FreeAgainAfter = 1f, NextLook = 0.2f; // seconds
    private const float StillThere = 0.15f; // metres

    /// <summary>Metres.</summary>
    [Authored] private float transferDistanceThreshold = 0.05f;
    [Authored] private GrabbableItem grabbable;
    [Authored] private AttachPoint foodAttachPoint;
    [Authored] private PickupableItemCollectionZone receiverZone;

    /// <summary>Other food stays on the stick.</summary>
    [Authored] private WorldItemData marshmallowData;

    /// <summary>
    /// The pairs that PassThrough has told to ignore each other, kept so that
    /// ReEnableFoodAttachPoint can undo just these.
    /// </summary>
    private readonly List<(Collider Own, Collider Other)> passing = [];

    /// <summary>
    /// The first is on the stick now, and null for other food. The second is the one last handed
    /// over, from which the distance of the stick is measured.
    /// </summary>
    private AttachItem attachedMarshmallow, given;

    protected override void OnEnabled()
    {
        // Food may be on the stick already, and no attach event would come for it.
        TrackAttachedMarshmallow();
        grabbable.OnGrabbedUpdate += Grabbable_OnGrabbedUpdate;
        foodAttachPoint.OnChildAttached += FoodAttachPoint_OnChildAttached;
        foodAttachPoint.OnChildDetached += FoodAttachPoint_OnChildDetached;
    }

    protected override void OnDisabled()
    {
        grabbable.OnGrabbedUpdate -= Grabbable_OnGrabbedUpdate;
        foodAttachPoint.OnChildAttached -= FoodAttachPoint_OnChildAttached;
        foodAttachPoint.OnChildDetached -= FoodAttachPoint_OnChildDetached;
    }

    public void TrackAttachedMarshmallow()
    {
        var food = foodAttachPoint.FirstAttachedItem;
        attachedMarshmallow = food != null && food.WorldItem.Data == marshmallowData ? food : null;
    }

    /// <summary>Whoever still holds the stick there doesn't want it to take the next cracker.</summary>
    public void ReEnableFoodAttachPoint()
    {
        // The wait ends when the marshmallow is gone, the stick is let go, or its point is 0.15
        // metres or more away. Until then it looks again every 0.2 seconds.
        bool waits = given != null && grabbable.IsCurrInHand && Vector3.Distance(given.Transform.Position, foodAttachPoint.Transform.Position) < StillThere;
        if (waits)
        {
            TimeManager.Invoke(ReEnableFoodAttachPoint, NextLook);
            return;
        }
        foodAttachPoint.Enabled = true;
        foreach (var (own, other) in passing) PhysicsSafe.IgnoreCollision(own, other, ignore: false);
        passing.Clear();
    }

    /// <summary>Before the point, near enough, and not a place by which things hang on others.</summary>
    public bool CanTransferMarshmallowTo(AttachPoint point)
    {
        // Only the first allowed relation is looked at, and a missing or empty list is refused.
        // The lines below need a marshmallow on the stick, which the grabbed update has checked.
        if (point == null || !point.IsActive || point._AllowedRelations is not [{ Role: not AttachRelationRole.Child }, ..]) return false;

        // In the point's own space, z is how far in front of the face something is. At a threshold
        // of 0.05, a marshmallow straight ahead at 0.03 passes, and one at -0.01 is refused
        // however near it is.
        var there = point.Transform.ToLocalPoint(attachedMarshmallow.Transform.Position);
        return there.z >= 0f && there.Length <= transferDistanceThreshold;
    }

    private void FoodAttachPoint_OnChildAttached(AttachPoint point, Attachment attachment) => TrackAttachedMarshmallow();
    private void FoodAttachPoint_OnChildDetached(AttachPoint point, Attachment attachment) => attachedMarshmallow = null;

    private void Grabbable_OnGrabbedUpdate(GrabbableItem item, InteractionHandController hand)
    {
        if (attachedMarshmallow == null) return;

        foreach (var receiver in receiverZone.CollectionList)
        {
            var (top, bottom) = FacesOf(receiver.WorldItem);
            var face = CanTransferMarshmallowTo(top) ? top : CanTransferMarshmallowTo(bottom) ? bottom : null;
            if (face == null) continue;

            Transfer(face);
            return;
        }
    }

    /// <summary>
    /// An item that is neither gives two nulls, which CanTransferMarshmallowTo refuses.
    /// </summary>
    private static (AttachPoint Top, AttachPoint Bottom) FacesOf(WorldItem item) =>
        item.GetPropertyItem<SandwichItem>() is { } sandwich ? (sandwich.TopFaceAttachPoint, sandwich.BottomFaceAttachPoint)
        : item.GetPropertyItem<SandwichSliceItem>() is { } slice ? (slice.TopFaceAttachPoint, slice.BottomFaceAttachPoint)
        : (null, null);

    private void Transfer(AttachPoint face)
    {
        // Held in a local because detaching can raise OnChildDetached, whose handler sets
        // attachedMarshmallow to null.
        var marshmallow = given = attachedMarshmallow;
        marshmallow.ForceDetachFromParent(playEffects: false, mute: false, willBeDestroyed: false);
        foodAttachPoint.Enabled = false; // or it would take it back
        TimeManager.Invoke(ReEnableFoodAttachPoint, FreeAgainAfter);
        marshmallow.ForceAttachTo(face, playEffects: true, mute: false);
        // Only after the attach is ParentItem the food that has received it.
        PassThrough(marshmallow.ParentItem.SceneObject);
    }

    /// <summary>The hand goes on to where it was led, and would sweep off the plate what it has just put there.</summary>
    private void PassThrough(SceneObject food)
    {
        foreach (var own in grabbable.PhysicsItem.AllColliders)
            foreach (var other in food.AllBelow<Collider>())
            {
                PhysicsSafe.IgnoreCollision(own, other);
                passing.Add((own, other));
            }
    }
}
