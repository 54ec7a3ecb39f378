using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Something that a postcard's photo must show, so many times.</summary>
public class PostcardSubject
{
    /// <summary>Kinds that count; none means any.</summary>
    [Authored] private WorldItemData[] validWorldItemDatas = [];
    [Authored] private int numberOfUniqueInstances = 1;

    /// <summary>Saved truths of the thing that must hold, as <c>EdibleItem.IsBitten</c>, or <c>!</c> before one that must not.</summary>
    [Authored] private string[] stateCondition = [];

    private PropertyStateConditionList conditions;

    public WorldItemData[] ValidWorldItemDatas => validWorldItemDatas;
    public int NumberOfUniqueInstances => numberOfUniqueInstances;
    public bool HasStateCondition => stateCondition.Length > 0;
    public PropertyStateConditionList StateCondition => conditions ??= new(Array.ConvertAll(stateCondition, PropertyStateCondition.Parse));

    public bool IsIn(CameraPicture photo)
    {
        if (validWorldItemDatas.Length == 0) return GetInstanceCountOfSubject(null, photo) >= numberOfUniqueInstances;

        int count = 0;
        foreach (var kind in validWorldItemDatas)
            if (count < numberOfUniqueInstances) count += GetInstanceCountOfSubject(kind, photo);
        return count >= numberOfUniqueInstances;
    }

    /// <summary>How many of them a photo shows, also frozen into ice. Without a kind, anything counts.</summary>
    public int GetInstanceCountOfSubject(WorldItemData kind, CameraPicture photo)
    {
        int count = 0;
        foreach (var seen in photo == null ? [] : photo.Subjects ?? [])
            if (IsOfKind(seen, kind) && IsInState(seen)) count++;
        return count;
    }

    private static bool IsOfKind(CameraPictureSubject seen, WorldItemData kind) =>
        kind == null || seen.WorldItemData == null || seen.WorldItemData.IsConsideredAs(kind)
        || (seen.State?.GetPropertyStateValueByKey(nameof(IceBlockWithItem), IceBlockWithItem.KindKey) is WorldItemData frozen && frozen.IsConsideredAs(kind));

    private bool IsInState(CameraPictureSubject seen) =>
        !HasStateCondition || (seen.State is { } state && (StateCondition.Evaluate(state) || (FrozenIn(state) is { } frozen && StateCondition.Evaluate(frozen))));

    private static WorldItemState FrozenIn(WorldItemState block) =>
        block.GetPropertyStateValueByKey(nameof(IceBlockWithItem), IceBlockWithItem.StateKey) as WorldItemState;
}
