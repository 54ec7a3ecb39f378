using QuillfenVR;

/// <summary>Leaves out what hangs on others in a way of its own.</summary>
public class RelationBlacklistAttachItemAssimilatorFilter : AttachItemAssimilatorFilter
{
    [Authored] private AttachRelationData[] relationDatas = [];

    public override bool ShouldAssimilate(WorldItem worldItem)
    {
        if (worldItem.GetPropertyItem<AttachItem>() is not { } item) return true;

        foreach (var point in item.AttachPoints)
            foreach (var relation in relationDatas)
                if (point.HasAllowedRelation(relation, AttachRelationRole.Child)) return false;
        return true;
    }
}
