namespace QuillfenVR;

/// <summary>Finds out one thing about a bare hand, or does one thing with it, in each frame.</summary>
public abstract class HandTrackingProcessor : Component
{
    /// <summary>The one it hangs on, unless it is named.</summary>
    [Authored] protected HandTrackingController hand;

    /// <summary>Lower comes first.</summary>
    public abstract int ExecutionOrder { get; }

    /// <summary>Works while the player uses controllers, too.</summary>
    public virtual bool RunsAlways => false;

    public abstract void UpdateProcessor();

    protected override void OnCreated()
    {
        if (hand == null) hand = GetAbove<HandTrackingController>();
    }

    protected override void OnEnabled() => hand.AddProcessor(this);
    protected override void OnDisabled() => hand.RemoveProcessor(this);
}
