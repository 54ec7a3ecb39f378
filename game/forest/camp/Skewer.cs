/*
 * Picks up food with the point of a skewer. While the skewer is held, each grabbed update goes
 * through tipZone and attaches the first food that is in no hand, is not part of a sandwich and
 * gets an attach item from the assimilator. Takes answers a similar question for one thing without
 * attaching it, and leaves out the test for the hand.
 */
using QuillfenVR;

/// <summary>Takes the food that its point is put into: off a plate, but not out of a sandwich.</summary>
public class Skewer : Component, IWorksAtTip
{
    private const float Loaded = 0.03f; // metres that the food sticks out

    [Authored] private GrabbableItem grabbable;
    [Authored] private AttachPoint foodAttachPoint;
    [Authored] private AttachItemAssimilator assimilator;

    /// <summary>What the point is in.</summary>
    [Authored] private EdibleItemCollectionZone tipZone;

    /// <summary>
    /// With food on, the tip moves 0.03 metres forward, to the end of the food.
    /// </summary>
    public Ray Tip => new(foodAttachPoint.Transform.Position + (foodAttachPoint.HasChildren ? Loaded * Transform.Forward : Vector3.Zero), Transform.Forward);
    public bool Catches => true;
    public bool Pierces => true;

    public bool Takes(GrabbableItem thing) =>
        IsFree && thing.WorldItem.GetPropertyItem<EdibleItem>() is { } food && !IsInSandwich(food) && assimilator.ShouldAssimilate(food.WorldItem);

    private bool IsFree => foodAttachPoint.IsActive && foodAttachPoint.IsFreeToBeParent;

    protected override void OnEnabled() => grabbable.OnGrabbedUpdate += Grabbable_OnGrabbedUpdate;
    protected override void OnDisabled() => grabbable.OnGrabbedUpdate -= Grabbable_OnGrabbedUpdate;

    private void Grabbable_OnGrabbedUpdate(GrabbableItem item, InteractionHandController hand)
    {
        if (!IsFree) return;

        foreach (var food in tipZone.CollectionList)
        {
            // Food without a PickupableItem is refused too. Assimilate comes last, so that it
            // isn't called on food that the other tests turn down.
            if (food.WorldItem.PickupableItem is not { IsCurrInHand: false }
                || IsInSandwich(food)
                || assimilator.Assimilate(food.WorldItem) is not { } point)
            {
                continue;
            }

            point.AttachItem.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
            point.ForceAttachTo(foodAttachPoint, playEffects: true, mute: false);
            return;
        }
    }

    /// <summary>
    /// Either the food is a sandwich itself, or what it is attached to is edible. A parent that is
    /// not edible, such as a plate, doesn't hold it back.
    /// </summary>
    private static bool IsInSandwich(EdibleItem food) =>
        food.WorldItem.GetPropertyItem<SandwichItem>() != null
        || (food.WorldItem.GetPropertyItem<AttachItem>() is { ParentItem.WorldItem: { } parent } && parent.Get<EdibleItem>() != null);
}
