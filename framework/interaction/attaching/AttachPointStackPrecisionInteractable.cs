namespace QuillfenVR;

/// <summary>Lets a hand choose between a whole stack and its top item: a volume of its own leads
/// to the top item, all the rest of that item to the stack.</summary>
[Needs(typeof(InteractableColliderPointer))]
public class AttachPointStackPrecisionInteractable : Component
{
    [Authored] private AttachPoint stack;
    [Authored] private Collider interactableTrigger;
    [Authored] private InteractableColliderPointer interactablePointer;

    // The top item's own pointers that lead to the stack for now.
    private readonly List<InteractableColliderPointer> topItemInteractablePointers = [];
    private AttachItem topItem;

    protected override void OnEnabled()
    {
        interactableTrigger.Enabled = stack != null && stack.IsParent;
        if (stack != null) SubscribeToStack(stack);
    }

    protected override void OnDisabled()
    {
        if (stack is not null) UnsubscribeFromStack(stack);
    }

    public void SetStack(AttachPoint newStack)
    {
        if (stack is not null) UnsubscribeFromStack(stack);
        stack = newStack;
        if (stack != null && IsActive) SubscribeToStack(stack);
    }

    private void SubscribeToStack(AttachPoint stack)
    {
        stack._AwakeIfNeeded(); // or it may not know yet whose it is
        stack.OnChildAttached += Stack_OnChildrenChanged;
        stack.OnChildDetached += Stack_OnChildrenChanged;
        if (GrabbableOf(stack.AttachItem) is not { } grabbable) return;

        grabbable.OnGrabbedWasNotSwappedBetweenHands += Stack_OnHoldChanged;
        grabbable.OnReleasedWasNotSwappedBetweenHands += Stack_OnHoldChanged;
    }

    private void UnsubscribeFromStack(AttachPoint stack)
    {
        stack.OnChildAttached -= Stack_OnChildrenChanged;
        stack.OnChildDetached -= Stack_OnChildrenChanged;
        if (GrabbableOf(stack.AttachItem) is not { } grabbable) return;

        grabbable.OnGrabbedWasNotSwappedBetweenHands -= Stack_OnHoldChanged;
        grabbable.OnReleasedWasNotSwappedBetweenHands -= Stack_OnHoldChanged;
    }

    private void Stack_OnChildrenChanged(AttachPoint thisPoint, Attachment attachment) => RefreshTopItem();
    private void Stack_OnHoldChanged(GrabbableItem item, InteractionHandController hand) => RefreshTopItem();

    /// <summary>From a stack in the hand, the top item is taken like any other.</summary>
    public void RefreshTopItem() => SetTopItem(stack.AttachItem != null && stack.AttachItem.IsGrabbed ? null : stack.LastAttachedItem);

    public void SetTopItem(AttachItem surfaceItem)
    {
        foreach (var pointer in topItemInteractablePointers)
            if (pointer != null) pointer.SetGrabbableItem(GrabbableOf(topItem));
        topItemInteractablePointers.Clear();

        topItem = surfaceItem;
        var wholeStack = GrabbableOf(stack.AttachItem);
        interactableTrigger.Enabled = topItem != null;
        interactablePointer.SetGrabbableItem(topItem == null ? wholeStack : GrabbableOf(topItem));
        if (GrabbableOf(topItem) is not { PhysicsItem: { } body } top || !body) return;

        foreach (var collider in body.AllColliders)
        {
            if (collider == null || !collider.IsActive || collider.SceneObject.Layer != Layers.INTERACTABLE_INT) continue;
            if (!collider.TryGet(out InteractableColliderPointer pointer) || pointer.GrabbableItem != top) continue;

            pointer.SetGrabbableItem(wholeStack);
            topItemInteractablePointers.Add(pointer);
        }
    }

    private static GrabbableItem GrabbableOf(AttachItem item) => item != null ? item.GrabbableItem : null;
}
