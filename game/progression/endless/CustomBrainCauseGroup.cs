/*
 * Gathers several CustomBrainCause inputs and the rule for when they count as complete, and
 * converts them to a regular BrainCauseGroup. WriteOut spreads the short written forms into named
 * inputs, with a size and one numbered entry for each cause. SetupFromRequirementProviderSet reads
 * these back, and ConvertToRegularCauseGroup builds the result from them, so setup has to come
 * first.
 */
using QuillfenVR.Brain;

/// <summary>Causes with items that a brain may have been given, and how many of them it takes. Written as other causes are.</summary>
public class CustomBrainCauseGroup : ICustomBrainArgument
{
    private const string Logic = "Logic Type", Number = "Number Required To Complete", Reset = "Reset on Complete", Size = "Cause List Size", Cause = "Cause ";

    public CustomBrainCause[] CustomBrainCauses { get; private set; }
    public BrainCauseGroup.LogicTypes LogicType { get; private set; }
    public int NumberRequiredToComplete { get; private set; } = 1;
    public bool ResetOnComplete { get; private set; }
    public int Length => CustomBrainCauses?.Length ?? 0;

    /// <summary>
    /// Only this logic has use for a number; with the others it is neither asked for nor read.
    /// </summary>
    private bool Counts => LogicType == BrainCauseGroup.LogicTypes.ExecuteAfterNumberComplete;

    public BrainArgumentRequirementSet GetRequirementSet(BrainSystemCachedInfo info)
    {
        var set = new BrainArgumentRequirementSet();
        set.AddRequirement<BrainCauseGroup.LogicTypes>(Logic);
        if (Counts) set.AddRequirement<int>(Number);
        set.AddRequirement<bool>(Reset, isOptional: true);
        set.AddRequirement<int>(Size);
        // Length is 0 until a setup has read the size, so the causes are asked for only after
        // that. Two causes give "Cause 0" and "Cause 1".
        for (int i = 0; i < Length; i++) set.AddRequirement<CustomBrainCause>(Cause + i);
        return set;
    }

    public void SetupFromRequirementProviderSet(BrainEffect effect, BrainArgumentProviderSet inputs, BrainDataStatusController running)
    {
        // Read before the number, because Counts depends on it.
        LogicType = inputs.GetValueFromProvider<BrainCauseGroup.LogicTypes>(effect, Logic, running);
        if (Counts) NumberRequiredToComplete = inputs.GetValueFromProvider<int>(effect, Number, running);
        ResetOnComplete = inputs.GetValueFromProvider<bool>(effect, Reset, running);
        // A negative size gives an empty array. The array has to stand before the loop, which
        // takes its length from it.
        CustomBrainCauses = new CustomBrainCause[Math.Max(inputs.GetValueFromProvider<int>(effect, Size, running), 0)];
        for (int i = 0; i < Length; i++) CustomBrainCauses[i] = inputs.GetValueFromProvider<CustomBrainCause>(effect, Cause + i, running);
    }

    /// <summary><c>[VERB Kind]</c>, several in a list, <c>{ any: [...] }</c> or <c>{ times: 3 of: [...] repeats: yes }</c>.</summary>
    public Sheet WriteOut(Sheet written, BrainData brain)
    {
        // A sheet with a size is in the full form already.
        if (written[Size] is not null) return written;

        var (times, any) = (written["times"], written["any"]);
        var causes = any ?? written["of"] ?? written;
        // A list that begins with a list holds several causes; anything else is one cause. [[A x]
        // [B y]] gives two items, while [A x] begins with a word and is wrapped as a single one.
        var items = causes.Items is [{ IsList: true }, ..] ? causes.Items : [causes];
        // The word "times" decides before "any", and with neither of them all causes are required.
        // { times: 3 of: [[A x] [B y]] } gives ExecuteAfterNumberComplete, size 2 and number 3.
        var logic = times is not null ? BrainCauseGroup.LogicTypes.ExecuteAfterNumberComplete
            : any is not null ? BrainCauseGroup.LogicTypes.ExecuteOnAnyComplete : BrainCauseGroup.LogicTypes.ExecuteOnAllComplete;
        List<KeyValuePair<string, Sheet>> inputs =
        [
            new(Logic, Sheet.Word($"{logic}")),
            new(Size, Sheet.Word($"{items.Count}")),
            .. items.Select(static (cause, i) => new KeyValuePair<string, Sheet>(Cause + i, cause)),
        ];
        if (times is not null) inputs.Add(new(Number, times));
        if (written["repeats"] is { } repeats) inputs.Add(new(Reset, repeats));
        return Sheet.Map(inputs, written.Line);
    }

    /// <summary>
    /// Needs the causes from setup. The number is handed over with any logic, and is 1 if none was
    /// ever read.
    /// </summary>
    public BrainCauseGroup ConvertToRegularCauseGroup()
    {
        var group = new BrainCauseGroup();
        group.EditorSetLogicType(LogicType);
        group.EditorSetNumberRequiredToComplete(NumberRequiredToComplete);
        group.EditorSetResetOnComplete(ResetOnComplete);
        group.Causes.AddRange(CustomBrainCauses.Select(static c => c.ToRegularCause()));
        return group;
    }
}
