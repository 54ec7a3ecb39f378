namespace QuillfenVR;

/// <summary>A verb of world events, and what comes with it. The asset's name is the verb.</summary>
[Content(Ending = "event", Home = "WorldEvents")]
public class WorldEventData : Asset
{
    [Authored] private FormatTypes formatType;
    [Authored] private bool containsAmount;

    /// <summary>How many kinds of items the event names.</summary>
    public enum FormatTypes { NoWorldItemData, SingleWorldItemData, WorldItemDataAppliedToWorldItemData }

    public FormatTypes FormatType => formatType;
    public bool ContainsAmount => containsAmount;
    public string WorldEventName => Name;
}
