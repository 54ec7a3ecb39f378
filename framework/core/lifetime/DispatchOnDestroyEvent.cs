namespace QuillfenVR.Events;

/// <summary>Tells others that its object is being destroyed.</summary>
public class DispatchOnDestroyEvent : Component
{
    [Authored] private bool destroySelfWhenAllListenersRemoved;

    private readonly Lock objectLock = new();
    private Action<DispatchOnDestroyEvent> onWillDestroy;

    /// <summary>Listeners may come and go on any thread.</summary>
    public event Action<DispatchOnDestroyEvent> OnWillDestroy
    {
        add
        {
            lock (objectLock) onWillDestroy += value;
        }
        remove
        {
            lock (objectLock) onWillDestroy -= value;
            // At once: a new listener must not find a dispatcher that is about to go.
            if (onWillDestroy is null && destroySelfWhenAllListenersRemoved) DestroyNow(this);
        }
    }

    public bool DestroySelfWhenAllListenersRemoved
    {
        get => destroySelfWhenAllListenersRemoved;
        set => destroySelfWhenAllListenersRemoved = value;
    }

    protected override void OnDestroyed() => onWillDestroy?.Invoke(this);
}
