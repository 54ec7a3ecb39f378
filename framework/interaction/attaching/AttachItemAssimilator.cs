namespace QuillfenVR;

/// <summary>Whether an item must be able to hang by each of the wanted relations, or by one of them.</summary>
public enum AttachItemAssimilationMode { NeedsAllRelations, NeedsAnyRelation }

/// <summary>Makes items attachable that were never meant to be. With a trigger beside it, it does so to each item that comes in.</summary>
public abstract class ItemAssimilator : Component
{
    [Authored] private List<AttachRelationData> relationsToAdd = [];
    [Authored] private AttachItemAssimilationMode assimilationMode;
    [Authored] private List<WorldItemData> ignoredItems = [];

    /// <summary>All must agree.</summary>
    [Authored] private List<AttachItemAssimilatorFilter> customFilters = [];

    public List<AttachRelationData> RelationsToAdd => relationsToAdd;
    public AttachItemAssimilationMode AssimilationMode => assimilationMode;
    public List<WorldItemData> IgnoredItems => ignoredItems;

    public void AddCustomFilter(AttachItemAssimilatorFilter filter) => customFilters.Add(filter);
    public void RemoveCustomFilter(AttachItemAssimilatorFilter filter) => customFilters.Remove(filter);

    public bool ShouldAssimilate(WorldItem worldItem)
    {
        // A computer's mouse in the backpack would be gone when the game is loaded.
        if (ignoredItems.Contains(worldItem.Data) || worldItem.StaysInPlace) return false;

        foreach (var filter in customFilters)
            if (!filter.ShouldAssimilate(worldItem)) return false;
        return true;
    }

    /// <summary>Lets an item hang here, if it may.</summary>
    public abstract void Admit(WorldItem worldItem);

    protected override void OnTriggerEntered(Collider other)
    {
        if (other.Body is { } body && body.TryGet(out PickupableItem item)) Admit(item.WorldItem);
    }

    /// <summary>An item's part that hangs and is hung on; it gets one if it has none.</summary>
    protected static AttachItem AttachItemOf(WorldItem worldItem) =>
        worldItem.GetPropertyItem<AttachItem>() ?? worldItem.Get<AttachItem>() ?? worldItem.Add<AttachItem>();
}

/// <summary>Gives items one point to hang by: a tray takes whatever is put on it, a skewer any food.</summary>
public class AttachItemAssimilator : ItemAssimilator
{
    public override void Admit(WorldItem worldItem) => Assimilate(worldItem);

    /// <summary>Gives an item what it needs to hang here. The result is the point by which it can; null when it may not.</summary>
    public AttachPoint Assimilate(WorldItem worldItem) => ShouldAssimilate(worldItem) ? Assimilate(worldItem, RelationsToAdd, AssimilationMode) : null;
    public AttachPoint Assimilate(AttachItem childItem) =>
        ShouldAssimilate(childItem.WorldItem) ? Assimilate(childItem, RelationsToAdd, AssimilationMode) : null;

    public static AttachPoint Assimilate(WorldItem worldItem, IReadOnlyList<AttachRelationData> relationsToAdd, AttachItemAssimilationMode assimilationMode) =>
        Assimilate(AttachItemOf(worldItem), relationsToAdd, assimilationMode);

    public static AttachPoint Assimilate(AttachItem childItem, IReadOnlyList<AttachRelationData> relationsToAdd, AttachItemAssimilationMode assimilationMode)
    {
        bool needsAll = assimilationMode == AttachItemAssimilationMode.NeedsAllRelations;
        var handler = childItem.Get<AttachItemAssimilationHandler>();
        AttachPoint point = null;
        for (int i = 0; i < relationsToAdd.Count; i++)
        {
            var relation = relationsToAdd[i];
            point = childItem.GetAttachPoint(relation);
            if (point != null && point.SceneObject.ActiveInHierarchy)
            {
                if (needsAll) continue;

                break;
            }
            // Where one is enough, only the last can still bring it.
            if (!needsAll && i < relationsToAdd.Count - 1) continue;

            if (handler != null && !handler.IsAssimilationAllowed(relation)) break;

            point = childItem.GetProceduralAttachPoint(relation.ProceduralChildPointType);
            point.AddAllowedRelation(relation, AttachRelationRole.Child);
        }
        return point;
    }
}

/// <summary>Beside an <see cref="ItemAssimilator"/>: refuses items for reasons of the game's own.</summary>
public abstract class AttachItemAssimilatorFilter : Component
{
    public abstract bool ShouldAssimilate(WorldItem worldItem);
}

public enum FilterListMode { Blacklist, Whitelist }

/// <summary>On an item: limits the relations that others may give it.</summary>
public class AttachItemAssimilationHandler : Component
{
    [Authored] private FilterListMode relationFilterListMode = FilterListMode.Whitelist;
    [Authored] private List<AttachRelationData> relationFilterList = [];

    public FilterListMode RelationFilterListMode => relationFilterListMode;
    public List<AttachRelationData> RelationFilterList => relationFilterList;

    public bool IsAssimilationAllowed(AttachRelationData targetRelation) =>
        relationFilterList.Contains(targetRelation) == (relationFilterListMode == FilterListMode.Whitelist);
}
