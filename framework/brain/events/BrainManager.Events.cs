namespace QuillfenVR.Brain;

/// <summary>What happened or is waited for: a verb and the names of up to two kinds of items. How much of it is a matter of its own.</summary>
public readonly record struct WorldEventKey(string Verb, string Item = null, string AppliedTo = null)
{
    private const string KEY_SEPERATOR = ":";

    public override string ToString() => string.Join(KEY_SEPERATOR, new[] { Verb, Item, AppliedTo }.Where(static part => part is not null));
}

// Brings world events to the causes that wait for them. An event that nobody waits for costs one look-up.
public partial class BrainManager
{
    private readonly Dictionary<WorldEventKey, List<BrainCauseStatusController>> quickLookupForCauses = [];

    /// <summary>An event without an amount is enough for every cause, whatever amount that one asks for.</summary>
    public void EventOccurred(WorldEventKey happened, float? amount = null)
    {
        if (!quickLookupForCauses.TryGetValue(happened, out var causes)) return;

        if (causes.Count == 1) Tell(causes[0]);
        else
            foreach (var cause in causes.ToArray()) Tell(cause); // what follows can end waits and begin others

        void Tell(BrainCauseStatusController cause)
        {
            if (amount is null || amount >= cause.Cause.Amount) cause.Complete();
        }
    }

    /// <summary>Something that concerns a brain instead of an item.</summary>
    public void EventOccurredGlobalBrainEvent(string verb, BrainData brain) => EventOccurred(new(verb, brain.Name));

    /// <summary>Watches the world for a group of causes from now on. Everybody who waits gets a status of their own.</summary>
    public BrainCauseGroupStatusController RegisterCauseGroup(BrainCauseGroup group)
    {
        var status = new BrainCauseGroupStatusController(group);
        foreach (var cause in status.CauseStatusControllerList)
        {
            if (IsMissingInfo(cause.Cause)) continue;

            var key = cause.Cause.Key;
            if (!quickLookupForCauses.TryGetValue(key, out var causes)) quickLookupForCauses[key] = causes = [];
            causes.Add(cause);
        }
        return status;
    }

    public void UnregisterCauseGroup(BrainCauseGroupStatusController status)
    {
        foreach (var cause in status.CauseStatusControllerList)
        {
            if (!cause.Cause.IsValid || !quickLookupForCauses.TryGetValue(cause.Cause.Key, out var causes)) continue;

            causes.Remove(cause);
            if (causes.Count == 0) quickLookupForCauses.Remove(cause.Cause.Key);
        }
    }

    /// <summary>A cause that lacks something never comes true.</summary>
    private static bool IsMissingInfo(BrainCause cause)
    {
        if (cause.IsValid) return false;

        Log.Error("Cause is missing " + (cause.WorldEventData == null ? "a WorldEventData"
            : cause.WorldEventData.FormatType == WorldEventData.FormatTypes.SingleWorldItemData ? "the WorldItemData reference"
            : cause.WorldItemData1 == null ? "the WorldItemData1 reference" : "the WorldItemData2 reference"));
        return true;
    }
}
