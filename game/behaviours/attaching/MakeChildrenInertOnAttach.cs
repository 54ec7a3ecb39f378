/*
 * Disables the food and the further attach points of whatever hangs on one point, and restores
 * them when it comes off or this component is disabled. Quieten records in an entry for each child
 * what it switched off, and Revive uses up that entry to switch on just those things.
 */
using QuillfenVR;

/// <summary>What hangs here can't be eaten, and nothing more can be hung on it.</summary>
public class MakeChildrenInertOnAttach : Component
{
    [Authored] private AttachPoint parentPoint;
    [Authored] private bool disableChildAttachPoints = true, disableChildEdibles = true;

    private readonly Dictionary<AttachItem, InertChildEntry> inertChildEntries = [];

    private sealed class InertChildEntry
    {
        public readonly List<AttachPoint> PreviouslyEnabledAttachPoints = [];
        public bool WasEdible;
    }

    protected override void OnEnabled()
    {
        foreach (var attachment in parentPoint.Attachments) Quieten(attachment);
        parentPoint.OnChildAttached += ParentPoint_OnChildAttached;
        parentPoint.OnChildDetached += ParentPoint_OnChildDetached;
    }

    protected override void OnDisabled()
    {
        parentPoint.OnChildAttached -= ParentPoint_OnChildAttached;
        parentPoint.OnChildDetached -= ParentPoint_OnChildDetached;
        // Loops over a copy of the keys, as Revive removes entries from the dictionary.
        foreach (var child in inertChildEntries.Keys.ToArray()) Revive(child);
    }

    private void ParentPoint_OnChildAttached(AttachPoint point, Attachment attachment) => Quieten(attachment);
    private void ParentPoint_OnChildDetached(AttachPoint point, Attachment attachment) => Revive(attachment.ChildItem);

    private void Quieten(Attachment attachment)
    {
        var child = attachment.ChildItem;
        var entry = new InertChildEntry();
        // A child already recorded is left alone: a new entry would find its points disabled and
        // have nothing to restore.
        if (!inertChildEntries.TryAdd(child, entry)) return;

        if (disableChildAttachPoints)
        {
            // The point it hangs by stays enabled. Points that were off already aren't listed, so
            // Revive leaves them off.
            entry.PreviouslyEnabledAttachPoints.AddRange(child.AttachPoints.Where(p => p != attachment.ChildPoint && p.Enabled));
            foreach (var point in entry.PreviouslyEnabledAttachPoints) point.Enabled = false;
        }
        if (!disableChildEdibles || child.WorldItem.GetPropertyItem<EdibleItem>() is not { Enabled: true } food) return;

        entry.WasEdible = true;
        food.Enabled = false;
    }

    private void Revive(AttachItem child)
    {
        // The entry goes even when the child has been destroyed; only the restoring is skipped.
        if (!inertChildEntries.Remove(child, out var entry) || child == null) return;

        foreach (var point in entry.PreviouslyEnabledAttachPoints)
            if (point != null) point.Enabled = true;
        if (entry.WasEdible && child.WorldItem.GetPropertyItem<EdibleItem>() is { } food) food.Enabled = true;
    }
}
