/*
 * Watches the attach points of a mannequin and of the things hanging on it, and has the
 * AvatarController dress the player after a change. OnStarted subscribes to what is there, and the
 * attach and detach handlers keep the watched set in step with what hangs below. They merely set
 * hasChanged; OnFrame passes the change on, so several in one frame lead to one dressing.
 */
namespace QuillfenVR;

/// <summary>What hangs on it, and on what hangs there, the player wears.</summary>
public class MannequinController : Component
{
    /// <summary>
    /// Static, so a later mannequin reuses what an earlier one found; OnFrame looks it up again
    /// when it is null.
    /// </summary>
    private static AvatarController avatarController;

    private readonly HashSet<AttachItem> watched = [];
    private bool hasChanged;

    /// <summary>The latest one.</summary>
    public static MannequinController MannequinRoot { get; private set; }

    protected override void OnCreated() => MannequinRoot = this;

    protected override void OnStarted()
    {
        Watch(SceneObject);
        // What hung here before the subscription was not reported to these handlers, so it is
        // looked for once. A bare mannequin leaves the player's clothes as they are.
        hasChanged = watched.Any(static i => i.HasParent);
    }

    protected override void OnDestroyed()
    {
        // Forget leaves the set alone, which keeps this loop from changing the collection it
        // walks.
        foreach (var item in watched) Forget(item);
    }

    /// <summary>Only when all have arrived or left: things may hang on each other.</summary>
    protected override void OnFrame()
    {
        if (!hasChanged) return;

        // Cleared before the work, so a missing controller is logged once per change and not in
        // each frame.
        hasChanged = false;
        if (avatarController == null) avatarController = Rig.Head.Get<AvatarController>();
        if (avatarController == null) Log.Error("Can't find the AvatarController!", this);
        else avatarController.OnMannequinChanged(this);
    }

    private void Watch(SceneObject root)
    {
        foreach (var item in root.AllBelow<AttachItem>(includeInactive: true))
        {
            // An item already in the set is passed over; a second subscription would report its
            // changes twice.
            if (!watched.Add(item)) continue;

            item.OnChildAttached += AttachItem_OnChildAttached;
            item.OnChildDetached += AttachItem_OnChildDetached;
        }
    }

    private void Forget(AttachItem item)
    {
        item.OnChildAttached -= AttachItem_OnChildAttached;
        item.OnChildDetached -= AttachItem_OnChildDetached;
    }

    private void AttachItem_OnChildAttached(AttachItem item, Attachment attachment)
    {
        // The new thing may carry attach items too: a pin later put on a hat is noticed because
        // the hat is watched from here on.
        Watch(attachment.ChildItem.SceneObject);
        hasChanged = true;
    }

    private void AttachItem_OnChildDetached(AttachItem item, Attachment attachment)
    {
        // Stops listening to the whole branch that left, or changes on a hat carried elsewhere
        // would still dress the player anew.
        foreach (var gone in attachment.ChildItem.AllBelow<AttachItem>(includeInactive: true))
            if (watched.Remove(gone)) Forget(gone);
        hasChanged = true;
    }
}
