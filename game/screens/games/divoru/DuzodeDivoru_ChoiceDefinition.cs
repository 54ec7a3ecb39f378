/*
 * Holds one option of a choice: its text and, if it has one, the condition under which it can be
 * chosen. WriteOut turns the short written form into labelled entries, GetRequirementSet names the
 * arguments to expect, and SetupFromRequirementProviderSet reads them into the properties under
 * the same labels.
 */
using QuillfenVR.Brain;

/// <summary>Something to answer, perhaps only under a condition. Written as its text alone, or <c>{ text: "Knock" if: hasKey }</c>.</summary>
public class DuzodeDivoru_ChoiceDefinition : ICustomBrainArgument
{
    private const string TextLabel = "text", HasConditionLabel = "hasCondition", ConditionLabel = "condition";

    public string ChoiceText { get; private set; }
    public bool HasCondition { get; private set; }
    public BrainVariableCondition Condition { get; private set; }

    public BrainArgumentRequirementSet GetRequirementSet(BrainSystemCachedInfo info)
    {
        var set = new BrainArgumentRequirementSet();
        set.AddRequirement<string>(TextLabel);
        set.AddRequirement<bool>(HasConditionLabel);
        // Depends on the current state: two requirements while HasCondition is false, three once
        // it is true.
        if (HasCondition) set.AddRequirement<BrainVariableCondition>(ConditionLabel);
        return set;
    }

    public void SetupFromRequirementProviderSet(BrainEffect effect, BrainArgumentProviderSet inputs, BrainDataStatusController running)
    {
        ChoiceText = inputs.GetValueFromProvider<string>(effect, TextLabel, running);
        HasCondition = inputs.GetValueFromProvider<bool>(effect, HasConditionLabel, running);
        // Without a condition this property isn't touched, so check HasCondition before reading
        // it.
        if (HasCondition) Condition = inputs.GetValueFromProvider<BrainVariableCondition>(effect, ConditionLabel, running);
    }

    /// <summary>
    /// A bare text has no "text" entry and is taken whole, with "no" for the condition. The mere
    /// presence of "if" writes "yes" and adds its value as the condition.
    /// </summary>
    public Sheet WriteOut(Sheet written, BrainData brain) => Sheet.Map([
        new(TextLabel, written[TextLabel] ?? written),
        new(HasConditionLabel, Sheet.Word(written["if"] is null ? "no" : "yes")),
        .. written["if"] is { } condition ? [new(ConditionLabel, condition)] : Array.Empty<KeyValuePair<string, Sheet>>(),
    ], written.Line);
}
