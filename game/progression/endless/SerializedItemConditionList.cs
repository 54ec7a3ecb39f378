using QuillfenVR;

/// <summary>How many different items of these kinds, and in which state.</summary>
public class SerializedItemConditionList
{
    [Authored] private List<WorldItemData> validWIDs = [];
    [Authored] private PropertyItemCondition itemCondition;
    [Authored] private int numUniqueInstances = 1;

    public List<WorldItemData> ValidWIDs => validWIDs;

    /// <summary>None takes them in any state.</summary>
    public PropertyItemCondition ItemCondition => itemCondition;
    public bool HasItemCondition => itemCondition is not null;
    public int NumUniqueInstances => numUniqueInstances;
}
