namespace QuillfenVR;

/// <summary>Where the game reports what happens: a verb, and the kinds of the items concerned.</summary>
public class WorldEventsManager : SingletonBehaviour<WorldEventsManager>
{
    private const string KEY_SEPERATOR = ":";

    /// <summary>Hears every event as its key: "GRABBED:Mug", "ATTACHED_TO:Lid:Pot".</summary>
    public event Action<string> OnEventOccurred;

    public void EventOccurredNoItem(string verb) => OnEventOccurred?.Invoke(verb);

    public void EventOccurredSingleItem(WorldItemData item, string verb)
    {
        if (item != null) OnEventOccurred?.Invoke(verb + KEY_SEPERATOR + item.ItemName);
    }

    public void EventOccurredItemAppliedToItem(WorldItemData item, WorldItemData appliedTo, string verb)
    {
        if (item != null && appliedTo != null)
            OnEventOccurred?.Invoke(verb + KEY_SEPERATOR + item.ItemName + KEY_SEPERATOR + appliedTo.ItemName);
    }
}
