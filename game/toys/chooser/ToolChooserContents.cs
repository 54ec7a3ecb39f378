/// <summary>A set of tools that a counter can bring up. What lies on the counter goes down with it, and comes back with it.</summary>
public class ToolChooserContents : Component
{
    [Authored] private bool useItemStashingLogic = true;

    /// <summary>A box as wide and as deep as the hole that it needs.</summary>
    [Authored] private BoxCollider counterHole;

    /// <summary>It refuses to go.</summary>
    [Authored] private bool isToolBusy;

    private ToolChooser parentStasher;

    public bool UseItemStashingLogic => useItemStashingLogic;
    public BoxCollider CounterHole => counterHole;
    public bool IsToolBusy => isToolBusy;

    public void SetParentChooser(ToolChooser chooser) => parentStasher = chooser;

    // In the order in which they are called.
    public virtual void OnDismiss() { }
    public virtual void WasCompletelyDismissed() { }
    public virtual void BeganBeingSummoned() { }
    public virtual void OnSummon() { }
}
