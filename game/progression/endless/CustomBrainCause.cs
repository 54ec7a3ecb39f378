/*
 * Describes one cause by inputs that are resolved when an effect runs, and turns it into a regular
 * BrainCause. GetRequirementSet says which inputs are needed, and SetupFromRequirementProviderSet
 * reads them; both depend on the event, which decides whether items and an amount belong to it.
 * WriteOut turns the short written form into a map with the same input names. ToRegularCause
 * copies the values once they are set up.
 */
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>A cause whose items a brain may have been given: <c>[ADDED_TO $fruit Basket]</c>.</summary>
public class CustomBrainCause : ICustomBrainArgument
{
    /// <summary>
    /// These names are the keys that the requirements, the reading and WriteOut share. A sheet that
    /// is already a map is passed on as it is, so its keys have to match them too.
    /// </summary>
    private const string Event = "World Event Data", First = "World Item Data 1", Second = "World Item Data 2",
        Quantity = "Amount", Positive = "Is Positive", Repeated = "Allow Repeated Contribution";

    public WorldEventData WorldEventData { get; private set; }
    public WorldItemData WorldItemData1 { get; private set; }
    public WorldItemData WorldItemData2 { get; private set; }
    public float Amount { get; private set; }
    public bool IsPositive { get; private set; } = true;
    public bool AllowRepeatedContribution { get; private set; } = true;

    /// <summary>
    /// False while there is no event, as are the two below, so items and amount are asked for only
    /// once the event is known.
    /// </summary>
    private bool HasFirst => WorldEventData is { FormatType: not WorldEventData.FormatTypes.NoWorldItemData };
    private bool HasSecond => WorldEventData is { FormatType: WorldEventData.FormatTypes.WorldItemDataAppliedToWorldItemData };
    private bool HasAmount => WorldEventData is { ContainsAmount: true };

    public BrainArgumentRequirementSet GetRequirementSet(BrainSystemCachedInfo info)
    {
        var set = new BrainArgumentRequirementSet();
        set.AddRequirement<WorldEventData>(Event);
        if (HasFirst) set.AddRequirement<WorldItemData>(First);
        if (HasSecond) set.AddRequirement<WorldItemData>(Second);
        if (HasAmount) set.AddRequirement<float>(Quantity);
        set.AddRequirement<bool>(Positive, isOptional: true, defaultValue: true);
        set.AddRequirement<bool>(Repeated, isOptional: true, defaultValue: true);
        return set;
    }

    public void SetupFromRequirementProviderSet(BrainEffect effect, BrainArgumentProviderSet inputs, BrainDataStatusController running)
    {
        // The event comes first, because the three checks below look at it to decide what else to
        // read.
        WorldEventData = inputs.GetValueFromProvider<WorldEventData>(effect, Event, running);
        if (HasFirst) WorldItemData1 = inputs.GetValueFromProvider<WorldItemData>(effect, First, running);
        if (HasSecond) WorldItemData2 = inputs.GetValueFromProvider<WorldItemData>(effect, Second, running);
        if (HasAmount) Amount = inputs.GetValueFromProvider<float>(effect, Quantity, running);
        IsPositive = inputs.GetValueFromProvider<bool>(effect, Positive, running);
        AllowRepeatedContribution = inputs.GetValueFromProvider<bool>(effect, Repeated, running);
    }

    /// <summary><c>[VERB Kind Kind amount]</c>, as far as the verb has them.</summary>
    public Sheet WriteOut(Sheet written, BrainData brain)
    {
        // A map names its inputs already and needs no reading by position.
        if (written.IsMap) return written;

        var words = written.IsList ? written.Items.ToList() : [written];
        List<KeyValuePair<string, Sheet>> inputs = [new(Event, words[0])];
        // A number at the end is the amount, and is taken off so that it doesn't pass for an item.
        // [ADDED_TO $fruit Basket 3] gives the amount 3, then $fruit as the first item and Basket
        // as the second. The count check keeps a lone verb from being tested.
        if (words.Count > 1 && words[^1].TryNumber(out _))
        {
            inputs.Add(new(Quantity, words[^1]));
            words.RemoveAt(words.Count - 1);
        }
        if (words.Count > 1) inputs.Add(new(First, words[1]));
        if (words.Count > 2) inputs.Add(new(Second, words[2]));
        // The two flags aren't written, which leaves them to their optional default, true.
        return Sheet.Map(inputs, written.Line);
    }

    internal BrainCause ToRegularCause()
    {
        var cause = new BrainCause(WorldEventData);
        cause.EditorSetWorldItem1(WorldItemData1);
        cause.EditorSetWorldItem2(WorldItemData2);
        cause.EditorSetAmount(Amount);
        cause.EditorSetIsPositive(IsPositive);
        cause.EditorSetAllowRepeat(AllowRepeatedContribution);
        return cause;
    }
}
