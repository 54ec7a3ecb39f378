/// <summary>What an endless task is about.</summary>
public class InfiniteMode_TaskSubjectData : Asset
{
    [Authored] private SerializedItemConditionList itemConditionList = new();

    public SerializedItemConditionList ItemConditionList => itemConditionList;
}
