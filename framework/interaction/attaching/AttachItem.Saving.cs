using QuillfenVR.Saving;

namespace QuillfenVR;

// An item is saved with all that hangs on it, and that with all that hangs on it in turn.
public partial class AttachItem
{
    /// <summary>A saved child: the whole item, and how it hung.</summary>
    [SaveAndLoadSupportedClass]
    public class _SerializedAttachment
    {
        [SaveAndLoad] public string ParentPointName;

        /// <summary>None for a point made at run time, where the relation says which one to make again.</summary>
        [SaveAndLoad] public string ChildPointName;
        [SaveAndLoad] public string RelationDataName;
        [SaveAndLoad] public bool IsChildPointProcedural;
        [SaveAndLoad] public WorldItemState ChildItemState;
        [SaveAndLoad] public Vector3 AlignmentPositionalOffset;
        [SaveAndLoad] public Quaternion AlignmentRotationalOffset;
        [SaveAndLoad] public float FitScale;

        /// <summary>A hand could take it, as what sticks out of a slot.</summary>
        [SaveAndLoad] public bool IsLoose;
    }

    private _SerializedAttachment[] serializedChildAttachments;
    private bool areSerializedAttachmentsWaitingToBeApplied, wasLoose;

    /// <summary>A saved game has said what hangs here, if anything does: who hangs something up on the first visit has no say.</summary>
    public bool IsRestored { get; private set; }

    /// <summary>What is attached now hung here already when the game was saved: it is no news.</summary>
    public bool IsBeingRestored { get; private set; }

    /// <summary>A saved game has put it back as it was: loose. No slot draws in again what had been given back.</summary>
    public bool IsRestoredLoose => ParentItem is { IsBeingRestored: true } && wasLoose;

    [SaveAndLoad]
    public _SerializedAttachment[] SerializedChildAttachments
    {
        get
        {
            var records = new List<_SerializedAttachment>();
            foreach (var point in attachPoints)
                if (point is { IsParent: true, SavesChildren: true }) records.AddRange(point.Attachments.ConvertAll(Record));
            return [.. records];
        }
        set => (serializedChildAttachments, areSerializedAttachmentsWaitingToBeApplied) = (value, true);
    }

    private static _SerializedAttachment Record(Attachment attachment) => new()
    {
        ParentPointName = attachment.ParentPoint.Name,
        ChildPointName = HangsByUsualSide(attachment) ? null : attachment.ChildPoint.Name,
        RelationDataName = attachment.RelationData.ItemName,
        IsChildPointProcedural = attachment.ChildPoint.IsProcedural,
        ChildItemState = attachment.ChildItem.WorldItem.BuildWorldItemState(representsInstance: true),
        AlignmentPositionalOffset = attachment.GetAlignmentPositionalOffset(),
        AlignmentRotationalOffset = attachment.GetAlignmentRotationalOffset(),
        IsLoose = attachment.ChildItem.PickupableItem is { Enabled: true },
        FitScale = attachment.FitScale,
    };

    /// <summary>Not so what hangs by whichever side was down.</summary>
    private static bool HangsByUsualSide(Attachment attachment) => attachment.ChildPoint.IsProcedural
        && attachment.ChildItem.GetProceduralAttachPoint(attachment.RelationData.ProceduralChildPointType) == attachment.ChildPoint;

    /// <summary>The saved state holds the children's own: what changes in them changes it too.</summary>
    private void Child_OnPropertyItemChangedState(PropertyItem behaviour) => StateChanged();

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        if (!areSerializedAttachmentsWaitingToBeApplied) return;

        areSerializedAttachmentsWaitingToBeApplied = false;
        IsRestored = IsBeingRestored = true;
        var records = serializedChildAttachments ?? [];
        foreach (var point in attachPoints.ToArray()) // a peg that gets free may wake its neighbours
            if (point.SerializeChildAttachments || Array.Exists(records, r => r.ParentPointName == point.Name))
                point.DestroyChildren(playEffects: true); // those that the template brought along
        foreach (var record in records) Guard.Run(() => RestoreOrReport(record)); // who fails at the sight of one thing costs no other
        IsBeingRestored = false;
        foreach (var point in attachPoints) point.ForceRealignChildren();
    }

    private void RestoreOrReport(_SerializedAttachment record)
    {
        if (Restore(record) is { } fault) Log.Error($"Error deserializing attachment. {fault}", this);
    }

    /// <summary>Returns what went wrong, if anything did.</summary>
    private string Restore(_SerializedAttachment record)
    {
        if ((GetAttachPoint(record.ParentPointName ?? "") ?? FindAsleep(record.ParentPointName)) is not { } parentPoint)
            return $"Could not find parent point {record.ParentPointName}.";
        if (record.ChildItemState == null) return "Null child item state.";
        if (FindRelation(record.RelationDataName) is not { } relation) return $"Could not find relation {record.RelationDataName}.";
        if (record.ChildItemState.IsUnique && UniqueObjectManager.Instance?.Find(record.ChildItemState.UniqueName) is not null) return null; // the player has it on again
        if (record.ChildItemState.InstantiateItemFromSerializedInfo() is not { } item) return "Failed to deserialize child item.";
        if (Restore(record, parentPoint, item, relation) is not { } fault) return null;

        Destroy(item.SceneObject); // or it would lie where the world begins
        return fault;
    }

    /// <summary>The backpack's film is rolled up when a game begins: its points have yet to report.</summary>
    private AttachPoint FindAsleep(string name)
    {
        var point = Array.Find(AllBelow<AttachPoint>(includeInactive: true), p => p.Name == name && p.GetAbove<WorldItem>(includeInactive: true) == WorldItem);
        if (point == null) return null;

        point._AwakeIfNeeded();
        return point;
    }

    private static AttachRelationData FindRelation(string name) =>
        SerializationHelper.GetResourcesPathOfAssetFromName(name ?? "", typeof(AttachRelationData)) is { Length: > 0 } path
            ? Assets.Load<AttachRelationData>(path)
            : null;

    private static string Restore(_SerializedAttachment record, AttachPoint parentPoint, WorldItem item, AttachRelationData relation)
    {
        if (item.GetPropertyItem<AttachItem>() is not { } child) return "Deserialized child item has no AttachItem.";

        AttachPoint childPoint;
        if (record.IsChildPointProcedural)
        {
            const AttachItemAssimilationMode mode = AttachItemAssimilationMode.NeedsAnyRelation;
            childPoint = record.ChildPointName is { } side ? AttachItemAllFacesAssimilator.Assimilate(child, [relation], mode).Find(p => p.Name == side) : null;
            childPoint ??= AttachItemAssimilator.Assimilate(child, [relation], mode);
            if (childPoint == null) return "Failed to assimilate child item for procedural attachment.";
        }
        else
        {
            childPoint = child.GetAttachPoint(record.ChildPointName ?? "");
            if (childPoint == null) return $"Could not find child point {record.ChildPointName}.";
            if (!childPoint.HasAllowedRelation(relation, AttachRelationRole.Child))
                return $"Child point {record.ChildPointName} does not have the required attach relation {record.RelationDataName}";
        }
        foreach (var point in (AttachPoint[])[parentPoint, childPoint])
        {
            point.SceneObject.SetActive(true);
            point.Enabled = true;
        }
        child.wasLoose = record.IsLoose;
        if (childPoint.ForceAttachTo(parentPoint, playEffects: false, mute: false, record.FitScale) is not { } attachment)
            return $"{item.ItemName} doesn't fit {record.ParentPointName} any more.";

        attachment.SetAlignmentOffsets(record.AlignmentPositionalOffset, record.AlignmentRotationalOffset);
        attachment._CalculateDesiredAttachingAlignmentOffsets(); // or a pile that is built anew would turn it back
        return null;
    }
}
