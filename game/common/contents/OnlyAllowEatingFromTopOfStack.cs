using QuillfenVR;

/// <summary>Nobody bites into the middle of a stack, nor into one that is still being filled.</summary>
public class OnlyAllowEatingFromTopOfStack : Component
{
    [Authored] private AttachPoint stack;

    protected override void OnEnabled()
    {
        stack.OnChildAttached += StackChanged;
        stack.OnChildDetached += Detached;
        Review();
    }

    protected override void OnDisabled()
    {
        stack.OnChildAttached -= StackChanged;
        stack.OnChildDetached -= Detached;
    }

    private void StackChanged(AttachPoint point, Attachment attachment) => Review();

    // In the hand, everything can be eaten.
    private void Detached(AttachPoint point, Attachment attachment)
    {
        if (attachment.ChildItem && attachment.ChildItem.Get<EdibleItem>() is { } edible) edible.Enabled = true;
        Review();
    }

    private void Review()
    {
        int top = Math.Max(stack.NumChildren, stack.MinChildCount) - 1;
        for (int i = 0; i < stack.NumChildren; i++)
            if (stack.GetAttachedItem(i).Get<EdibleItem>() is { } edible) edible.Enabled = i == top;
    }
}
