namespace QuillfenVR;

/// <summary>Keeps the scenery below it to itself: in groups that sleep and wake with it, or out of all groups.</summary>
public class RuntimeStaticBatchGroupOverride : Component
{
    public enum OverrideBehavior { CreateBatchGroupsAsChildrenOfThis, ExcludeChildBatchObjectsFromBatching }

    [Authored] private OverrideBehavior overrideBehavior;

    private readonly Dictionary<(Material, int, ShadowMode), RuntimeStaticBatchGroup> batchGroups = [];

    public void RegisterBatchObject(RuntimeStaticBatchObject piece)
    {
        if (overrideBehavior == OverrideBehavior.ExcludeChildBatchObjectsFromBatching) return;

        if (!batchGroups.TryGetValue(piece.GroupKey, out var group)) group = batchGroups[piece.GroupKey] = piece.MakeGroup(Transform);
        group.RegisterBatchObject(piece);
    }
}
