/*
 * Describes what a brain waits for, without keeping how far the waiting has come; the status
 * controllers do that. A cause turns its event and kinds into a WorldEventKey, under which
 * BrainManager files it and finds it when the same key is reported. A group joins causes with the
 * rule that decides when they suffice. IsValid has to hold before Key is read, since Key uses the
 * event and kinds without checking them.
 */
namespace QuillfenVR.Brain;

/// <summary>Something that can happen in the world, as brains wait for it: a verb, the kinds of items concerned, and at least how much.</summary>
public class BrainCause
{
    public BrainCause() { }
    public BrainCause(WorldEventData defaultEvent) => WorldEventData = defaultEvent;

    public WorldEventData WorldEventData { get; private set; }
    public WorldItemData WorldItemData1 { get; private set; }
    public WorldItemData WorldItemData2 { get; private set; }
    /// <summary>
    /// It is not part of the key; BrainManager compares it once the key has matched. With 0.5 here,
    /// a reported 0.3 is ignored and 0.5 completes the cause.
    /// </summary>
    public float Amount { get; private set; }

    /// <summary>Whether a counting group counts it up or down.</summary>
    public bool IsPositive { get; private set; } = true;

    /// <summary>Whether a counting group counts it more than once.</summary>
    public bool AllowRepeatedContribution { get; private set; } = true;

    /// <summary>
    /// A missing event ends the check before its format is read. Kinds that the format doesn't call
    /// for are not looked at, here or in Key.
    /// </summary>
    public bool IsValid => WorldEventData != null && WorldEventData.FormatType switch
    {
        WorldEventData.FormatTypes.SingleWorldItemData => WorldItemData1 != null,
        WorldEventData.FormatTypes.WorldItemDataAppliedToWorldItemData => WorldItemData1 != null && WorldItemData2 != null,
        _ => true,
    };

    /// <summary>What a valid cause waits for.</summary>
    internal WorldEventKey Key => WorldEventData.FormatType switch
    {
        WorldEventData.FormatTypes.SingleWorldItemData => new(WorldEventData.WorldEventName, WorldItemData1.ItemName),
        WorldEventData.FormatTypes.WorldItemDataAppliedToWorldItemData => new(WorldEventData.WorldEventName, WorldItemData1.ItemName, WorldItemData2.ItemName),
        _ => new(WorldEventData.WorldEventName),
    };

    /// <summary>
    /// Unregistering works out the key anew, so the event and kinds must not change while a status
    /// for this cause is registered, or it would not be found under its old key.
    /// </summary>
    public void EditorSetWorldEventData(WorldEventData data) => WorldEventData = data;
    public void EditorSetWorldItem1(WorldItemData kind) => WorldItemData1 = kind;
    public void EditorSetWorldItem2(WorldItemData kind) => WorldItemData2 = kind;
    public void EditorSetAmount(float amount) => Amount = amount;
    public void EditorSetIsPositive(bool isPositive) => IsPositive = isPositive;
    public void EditorSetAllowRepeat(bool allow) => AllowRepeatedContribution = allow;

    /// <summary>
    /// The copy is shallow: it has its own amount and flags but shares the event and item assets.
    /// </summary>
    public BrainCause Copy() => (BrainCause)MemberwiseClone();

    public override string ToString() => !IsValid ? GetType().FullName : WorldEventData.FormatType switch
    {
        WorldEventData.FormatTypes.SingleWorldItemData => $"[Cause: {WorldEventData.WorldEventName}({WorldItemData1.ItemName})]",
        WorldEventData.FormatTypes.WorldItemDataAppliedToWorldItemData =>
            $"[Cause: {WorldEventData.WorldEventName}({WorldItemData1.ItemName}->{WorldItemData2.ItemName})]",
        _ => $"[Cause: {WorldEventData.WorldEventName}]",
    };
}

/// <summary>Causes, and how many of them it takes.</summary>
public class BrainCauseGroup
{
    /// <summary>
    /// The first is the default. ExecuteAfterNumberComplete goes by a running count, the others by
    /// which causes are completed.
    /// </summary>
    public enum LogicTypes { ExecuteOnAllComplete, ExecuteOnAnyComplete, ExecuteAfterNumberComplete }

    public LogicTypes LogicType { get; private set; }
    /// <summary>
    /// Read for ExecuteAfterNumberComplete alone.
    /// </summary>
    public int NumberRequiredToComplete { get; private set; } = 1;

    /// <summary>It starts anew each time it is complete.</summary>
    public bool ResetOnComplete { get; private set; }
    public List<BrainCause> Causes { get; } = [];

    public void EditorSetLogicType(LogicTypes type) => LogicType = type;
    public void EditorSetNumberRequiredToComplete(int number) => NumberRequiredToComplete = number;
    public void EditorSetResetOnComplete(bool reset) => ResetOnComplete = reset;

    public BrainCauseGroup Copy()
    {
        var copy = new BrainCauseGroup { LogicType = LogicType, NumberRequiredToComplete = NumberRequiredToComplete, ResetOnComplete = ResetOnComplete };
        // Causes can be changed through their setters, so each is copied to keep edits of one
        // group out of the other.
        copy.Causes.AddRange(Causes.Select(static c => c.Copy()));
        return copy;
    }

    public override string ToString() => $"{{CauseGroup: {LogicType}{string.Concat(Causes.Select(static c => " " + c))}}}";
}
