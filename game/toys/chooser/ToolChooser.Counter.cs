/*
 * Keeps a separate counter top for each set of tools. During a change StashItems files what lies
 * in the zone under the outgoing mode, ShowItems makes the incoming mode's things visible, and
 * GiveBackItems frees them once the lift has stopped. FitCounter stretches the four pieces around
 * the new hole. The lists are indexed by mode, one for each slot.
 */
using QuillfenVR;

// The counter: as much of it as the hole leaves, and what the guest has put there.
public partial class ToolChooser
{
    // What stands around the hole, from the counter's edges inwards; each a metre long, and any may be missing.
    [Authored] private Transform counterLeft, counterRight, counterFront, counterBack;
    [Authored] private PickupableItemCollectionZone itemCollectionZone;
    [Authored] private Transform stashedItemsRoot;

    /// <summary>For each set what lay on the counter when it went.</summary>
    private List<StashedItemInfo>[] stashedItems = [];

    /// <summary>
    /// What GiveBackItems restores. WasKinematic is false for an item without a body, and is then
    /// not used.
    /// </summary>
    private record struct StashedItemInfo(PickupableItem Item, Transform CachedParent, bool WasKinematic);

    /// <summary>Leaves an item where it is at the next change.</summary>
    public void ForceRemoveItemFromStashing(PickupableItem item) => itemCollectionZone.CollectionList.Remove(item);

    /// <summary>
    /// A body at rest may be asleep and would hang in the air when its support sinks; the tiny
    /// impulse wakes it. Kinematic bodies would not react.
    /// </summary>
    private void WakeItems()
    {
        foreach (var item in itemCollectionZone.CollectionList)
            if (item && item.Rigidbody is { IsKinematic: false } body) body.AddForce(Vector3.Up * Nudge, ForceKind.Impulse);
    }

    private void StashItems()
    {
        // ModeIndex still names the outgoing set here, because the base class changes it only when
        // the whole change is over.
        if (ModeIndex == None) return;

        // Goes through a copy, as moving items about may change the zone's own list.
        foreach (var item in itemCollectionZone.CollectionList.ToArray())
        {
            if (!item) continue;

            var info = new StashedItemInfo(item, item.Transform.Parent, item.Rigidbody is { IsKinematic: true });
            item.LeaveHand(applyReleaseForces: true);
            item.Transform.SetParent(stashedItemsRoot);
            item.WorldItem.PutAside();
            if (item.Rigidbody is { } body) body.IsKinematic = true;
            stashedItems[ModeIndex].Add(info);
        }
    }

    /// <summary>
    /// Takes the index of a slot, not None. The items stay kinematic under their root for now, so
    /// they do not fall while the lift moves.
    /// </summary>
    private void ShowItems(int mode)
    {
        foreach (var info in stashedItems[mode])
            if (info.Item) info.Item.SceneObject.SetActive(true);
    }

    private void GiveBackItems(int mode)
    {
        if (mode == None) return;

        foreach (var (item, parent, wasKinematic) in stashedItems[mode])
        {
            if (!item) continue;

            item.Transform.SetParent(parent);
            if (item.Rigidbody is { } body) body.IsKinematic = wasKinematic;
        }
        // Without this the next change would put the same items back under their old parents
        // again.
        stashedItems[mode].Clear();
    }

    private void FitCounter(ToolChooserContents set)
    {
        // Without a hole the opening has no width, and the pieces meet at the chooser's own
        // position.
        var (center, size) = (Transform.Position, Vector3.Zero);
        if (set != null && set.CounterHole.Alive is { } hole)
        {
            var scale = hole.Transform.WorldScale;
            (center, size) = (hole.Transform.ToWorldPoint(hole.Center), new Vector3(hole.Size.x * scale.x, scale.y, hole.Size.z * scale.z));
        }
        Fit(counterLeft, Transform.Right, size.x, isDeep: false);
        Fit(counterRight, -Transform.Right, size.x, isDeep: false);
        Fit(counterFront, Transform.Forward, size.z, isDeep: true);
        Fit(counterBack, -Transform.Forward, size.z, isDeep: true);

        void Fit(Transform piece, Vector3 inwards, float opening, bool isDeep)
        {
            if (piece == null) return;

            // From the piece's outer edge to the near rim of the hole: with the centre 1 m away
            // and an opening of 0.4 m, 1 - 0.2 = 0.8. The hole's axes must lie along the
            // chooser's.
            float length = Vector3.Dot(center - piece.Position, inwards) - (opening / 2f);
            piece.LocalScale = isDeep ? piece.LocalScale with { z = length } : piece.LocalScale with { x = length };
        }
    }
}
