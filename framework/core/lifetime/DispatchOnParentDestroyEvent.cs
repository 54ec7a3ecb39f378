/*
 * Listens to a DispatchOnDestroyEvent on the current parent, adding one if there is none, and
 * moves its subscription along when the parent changes.
 */
namespace QuillfenVR.Events;

/// <summary>Tells others that the object it hangs on is being destroyed.</summary>
public class DispatchOnParentDestroyEvent : Component
{
    private DispatchOnDestroyEvent dispatcher;

    public event Action<DispatchOnParentDestroyEvent> OnParentDestroyed = delegate { };

    protected override void OnCreated() => Follow(Transform.Parent);
    protected override void OnParentChanged() => Follow(Transform.Parent);
    protected override void OnDestroyed() => Follow(null);

    private void Follow(Transform parent)
    {
        // Letting go comes first: a dispatcher that was added below destroys itself once its last
        // listener leaves.
        if (dispatcher != null) dispatcher.OnWillDestroy -= Tell;
        dispatcher = null;
        if (parent == null) return;

        if (!parent.TryGet(out dispatcher))
        {
            dispatcher = parent.Add<DispatchOnDestroyEvent>();
            // Set only on one added here; a dispatcher found on the parent keeps its own setting.
            dispatcher.DestroySelfWhenAllListenersRemoved = true;
        }
        dispatcher.OnWillDestroy += Tell;
    }

    private void Tell(DispatchOnDestroyEvent parent) => OnParentDestroyed(this);
}
