using QuillfenVR.Brain;

namespace QuillfenVR;

/// <summary>Where the game reports what happens: a verb, the kinds of the items concerned, and how much.</summary>
/// <remarks>Brains wait for it. Who only wants to watch, as a test, listens to <see cref="OnEventOccurred"/>.</remarks>
public class WorldEventsManager : SingletonBehaviour<WorldEventsManager>
{
    /// <summary>What each event is called. While something pours, several come in each frame.</summary>
    private readonly Dictionary<WorldEventKey, string> names = [];

    /// <summary>Hears every event as text: "GRABBED:Mug", "ATTACHED_TO:Lid:Pot".</summary>
    public event Action<string> OnEventOccurred;

    public void EventOccurredNoItem(string verb) => Report(new(verb));

    public void EventOccurredSingleItem(WorldItemData item, string verb)
    {
        if (item != null) Report(new(verb, item.ItemName));
    }

    public void EventOccurredSingleItemWithAmount(WorldItemData item, string verb, float amount)
    {
        if (item != null) Report(new(verb, item.ItemName), amount);
    }

    public void EventOccurredItemAppliedToItem(WorldItemData item, WorldItemData appliedTo, string verb)
    {
        if (item != null && appliedTo != null) Report(new(verb, item.ItemName, appliedTo.ItemName));
    }

    public void EventOccurredItemAppliedToItemWithAmount(WorldItemData item, WorldItemData appliedTo, string verb, float amount)
    {
        if (item != null && appliedTo != null) Report(new(verb, item.ItemName, appliedTo.ItemName), amount);
    }

    /// <summary>All kinds of events there are.</summary>
    public static WorldEventData[] LoadAllActionEvents() => Assets.LoadAll<WorldEventData>();

    private void Report(WorldEventKey happened, float? amount = null)
    {
        if (OnEventOccurred is { } listeners)
        {
            if (!names.TryGetValue(happened, out string name)) names[happened] = name = happened.ToString();
            listeners(name);
        }
        BrainManager.Instance?.EventOccurred(happened, amount);
    }
}
