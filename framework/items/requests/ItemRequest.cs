namespace QuillfenVR;

/// <summary>Something that is wanted: any item, a kind, or whatever is in a state.</summary>
public class ItemRequest(WorldItemData worldItemData, PropertyItemConditionParameterList stateCondition, bool includePreExistingItems, bool wasManuallyRegistered, int priority)
{
    public enum InterestFilterTypes { MatchAnything, MatchWorldItemData, MatchWorldItemDataAndState, MatchState }

    private readonly PropertyItemConditionParameterList stateCondition = stateCondition is { Length: > 0 } ? stateCondition : null;

    /// <summary>A matching item arrived, or left, while nobody asked for it with more right.</summary>
    public event Action<WorldItem> OnItemAdded, OnItemRemoved;

    /// <summary>The wanted kind; null for any.</summary>
    public WorldItemData WorldItemData { get; } = worldItemData;

    /// <summary>Registered by code, not by a brain that waits.</summary>
    public bool WasManuallyRegistered { get; } = wasManuallyRegistered;
    public bool IncludePreExistingItems { get; } = includePreExistingItems;

    /// <summary>The larger wins.</summary>
    public int Priority { get; } = priority;

    public InterestFilterTypes FilterType => (WorldItemData != null, stateCondition is not null) switch
    {
        (false, false) => InterestFilterTypes.MatchAnything,
        (true, false) => InterestFilterTypes.MatchWorldItemData,
        (true, true) => InterestFilterTypes.MatchWorldItemDataAndState,
        (false, true) => InterestFilterTypes.MatchState,
    };

    public bool DoesItemMatch(WorldItem item) =>
        (WorldItemData == null || item.Data == WorldItemData)
        && (stateCondition is null || stateCondition.Evaluate(item));

    public void DoItemAddedEvent(WorldItem item) => OnItemAdded?.Invoke(item);
    public void DoItemRemovedEvent(WorldItem item) => OnItemRemoved?.Invoke(item);

    public override string ToString() => $"{{[{Priority}] " + FilterType switch
    {
        InterestFilterTypes.MatchWorldItemData => $"Item: {WorldItemData.ItemName}",
        InterestFilterTypes.MatchWorldItemDataAndState => $"Item w/state: {WorldItemData.ItemName}, {stateCondition}",
        InterestFilterTypes.MatchState => $"Anything w/state: {stateCondition}",
        _ => "Anything",
    } + "}";
}
