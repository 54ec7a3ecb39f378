/*
 * Describes variables and comparisons as custom arguments that nest: a multiple condition holds
 * single conditions, and each of those holds a variable reference. They carry the data of a
 * comparison and don't evaluate it. In each class WriteOut expands a short spelling into a map of
 * labelled inputs, GetRequirementSet lists the labels that count for what is set so far, and
 * SetupFromRequirementProviderSet reads the values by those labels. The labels are the only tie
 * between the three methods, so a changed label has to change in all of them.
 */
namespace QuillfenVR.Brain;

/// <summary>Names a variable: one that all brains share, one of the brain that asks, or one of another brain.</summary>
public class BrainVariableReference : ICustomBrainArgument
{
    /// <summary>
    /// Global comes first and is therefore what a missing referenceType input turns into.
    /// </summary>
    public enum BrainVariableReferenceTypes { Global, LocalToSelf, LocalToBrain }

    public BrainData referenceBrain;
    public string variableID;
    public BrainVariableReferenceTypes referenceType;

    /// <summary>
    /// Depends on referenceType being set already: a new instance asks for two inputs, and the
    /// third appears only once the type is LocalToBrain.
    /// </summary>
    public BrainArgumentRequirementSet GetRequirementSet(BrainSystemCachedInfo info)
    {
        var set = new BrainArgumentRequirementSet();
        set.AddRequirement<BrainVariableReferenceTypes>("referenceType");
        set.AddRequirement<string>("variableID");
        if (referenceType == BrainVariableReferenceTypes.LocalToBrain) set.AddRequirement<BrainData>("referenceBrain");
        return set;
    }

    public void SetupFromRequirementProviderSet(BrainEffect effect, BrainArgumentProviderSet inputs, BrainDataStatusController running)
    {
        // Read first, since it decides whether a brain is read at all. For the other two types
        // referenceBrain keeps what it had.
        referenceType = inputs.GetValueFromProvider<BrainVariableReferenceTypes>(effect, "referenceType", running);
        variableID = inputs.GetValueFromProvider<string>(effect, "variableID", running);
        if (referenceType == BrainVariableReferenceTypes.LocalToBrain)
            referenceBrain = inputs.GetValueFromProvider<BrainData>(effect, "referenceBrain", running);
    }

    /// <summary><c>met</c>: the brain's own, or else one that all share. <c>Terrace/Greeter.met</c>: another brain's.</summary>
    public Sheet WriteOut(Sheet written, BrainData brain)
    {
        if (written.IsMap) return written;

        string name = written.Text;
        // The last point divides, so a brain's name may contain points itself: "A.B.met" is the
        // variable "met" of the brain "A.B". A variable with a point in its own ID can't be named
        // in the short form.
        int point = name.LastIndexOf('.');
        if (point >= 0) return Spell(BrainVariableReferenceTypes.LocalToBrain, name[(point + 1)..], name[..point]);
        // The brain's own variables are searched before the shared ones, so an own variable hides
        // a shared one with the same ID.
        if (brain.LocalVariables.Exists(v => v.ID == name)) return Spell(BrainVariableReferenceTypes.LocalToSelf, name);
        if (BrainVariableListData.Global.Variables.Exists(v => v.ID == name)) return Spell(BrainVariableReferenceTypes.Global, name);

        // A template works with the variables of whoever runs it, who is not known yet.
        if (brain.TemplateRequirements.Count > 0) return Spell(BrainVariableReferenceTypes.LocalToSelf, name);
        throw new SheetException(written.Line, $"there is no variable '{name}'");

        // Writes referenceBrain in each case, as "none" where there is no other brain, although
        // GetRequirementSet asks for it only with LocalToBrain.
        Sheet Spell(BrainVariableReferenceTypes type, string id, string owner = "none") => Sheet.Map(
            [new("referenceType", Sheet.Word($"{type}")), new("variableID", Sheet.Word(id)), new("referenceBrain", Sheet.Word(owner, written.Line))], written.Line);
    }
}

/// <summary>Compares a variable with a value.</summary>
public class BrainVariableCondition : ICustomBrainArgument
{
    public BrainVariableReference brainVariableReference;
    public BrainVariable.BrainVariableComparisonTypes comparisonType;
    public bool compareBool = true;
    public int compareInt;

    public BrainArgumentRequirementSet GetRequirementSet(BrainSystemCachedInfo info)
    {
        var set = new BrainArgumentRequirementSet();
        set.AddRequirement<BrainVariableReference>("brainVariableReference");
        set.AddRequirement<BrainVariable.BrainVariableComparisonTypes>("comparisonType");
        // The kind of value to compare with follows from the variable. While no reference is set,
        // or when the variable is neither Bool nor Int, no value is asked for.
        switch (brainVariableReference is null ? null : info.GetDataTypeOfVariable(brainVariableReference))
        {
            case BrainVariable.BrainVariableDataTypes.Bool: set.AddRequirement<bool>("compareBool", isOptional: true, true); break;
            case BrainVariable.BrainVariableDataTypes.Int: set.AddRequirement<int>("compareInt"); break;
        }
        return set;
    }

    public void SetupFromRequirementProviderSet(BrainEffect effect, BrainArgumentProviderSet inputs, BrainDataStatusController running)
    {
        brainVariableReference = inputs.GetValueFromProvider<BrainVariableReference>(effect, "brainVariableReference", running);
        comparisonType = inputs.GetValueFromProvider<BrainVariable.BrainVariableComparisonTypes>(effect, "comparisonType", running);
        // Both are read whatever the variable's type; the one that has no provider comes out as
        // false or 0.
        compareBool = inputs.GetValueFromProvider<bool>(effect, "compareBool", running);
        compareInt = inputs.GetValueFromProvider<int>(effect, "compareInt", running);
    }

    /// <summary><c>met</c>, or <c>[gifts > 2]</c>.</summary>
    public Sheet WriteOut(Sheet written, BrainData brain)
    {
        if (written.IsMap) return written;
        if (written.IsList && written.Items.Count != 3) throw new SheetException(written.Line, $"'{written}' is not a condition: [variable > value]");

        // "[gifts > 2]" gives the variable gifts, the comparison > and the value 2. A bare "met"
        // gives "=" and no value, which leaves it to the compareBool requirement with its default
        // of true.
        var entries = new List<KeyValuePair<string, Sheet>>
        {
            new("brainVariableReference", written.IsList ? written.Items[0] : written),
            new("comparisonType", written.IsList ? written.Items[1] : Sheet.Word("=")),
        };
        // The variable is still only text here, so its type can't decide between the two labels,
        // and the value goes under both.
        if (written.IsList) entries.AddRange([new("compareBool", written.Items[2]), new("compareInt", written.Items[2])]); // one of them is asked for
        return Sheet.Map(entries, written.Line);
    }
}

/// <summary>Several comparisons, of which all or any must hold.</summary>
public class BrainMultiVariableCondition : ICustomBrainArgument
{
    /// <summary>
    /// And comes first, so it is also the result when the logicType input is missing.
    /// </summary>
    public enum BrainMultiVariableConditionLogicTypes { And, Or }

    public int numberOfConditions;
    public BrainVariableCondition[] brainVariableConditions;
    public BrainMultiVariableConditionLogicTypes logicType;

    /// <summary>The result that counts as true.</summary>
    public bool compareBool = true;

    /// <summary>
    /// numberOfConditions has to be set before the conditions can be listed: at 0 none is asked
    /// for, at 2 the labels end in [0] and [1].
    /// </summary>
    public BrainArgumentRequirementSet GetRequirementSet(BrainSystemCachedInfo info)
    {
        var set = new BrainArgumentRequirementSet();
        set.AddRequirement<int>("numberOfConditions");
        for (int i = 0; i < numberOfConditions; i++) set.AddRequirement<BrainVariableCondition>(LabelOf(i));
        set.AddRequirement<BrainMultiVariableConditionLogicTypes>("logicType");
        set.AddRequirement<bool>("compareBool", isOptional: true, true);
        return set;
    }

    public void SetupFromRequirementProviderSet(BrainEffect effect, BrainArgumentProviderSet inputs, BrainDataStatusController running)
    {
        numberOfConditions = inputs.GetValueFromProvider<int>(effect, "numberOfConditions", running);
        // The length of the list is the next index to try, and the first label that gives null
        // ends the reading. With [0] and [2] but no [1], only one condition is kept.
        // numberOfConditions isn't the bound, so use the array's own length to go through it.
        var conditions = new List<BrainVariableCondition>();
        while (inputs.GetValueFromProvider<BrainVariableCondition>(effect, LabelOf(conditions.Count), running) is { } condition) conditions.Add(condition);
        brainVariableConditions = [.. conditions];
        logicType = inputs.GetValueFromProvider<BrainMultiVariableConditionLogicTypes>(effect, "logicType", running);
        compareBool = inputs.GetValueFromProvider<bool>(effect, "compareBool", running);
    }

    /// <summary>Conditions in a list must all hold; after <c>any:</c> one is enough.</summary>
    public Sheet WriteOut(Sheet written, BrainData brain)
    {
        bool isAny = written["any"] is not null;
        var conditions = (written["any"] ?? written).Items;
        // With no items to number, the sheet goes back as it was written.
        if (conditions.Count == 0) return written;

        // "[met, [gifts > 2]]" becomes a count of 2, met under [0], [gifts > 2] under [1], and
        // And. Each item counts as one condition, so a lone comparison needs a list around it:
        // [[gifts > 2]]. The conditions keep their short form, which
        // BrainVariableCondition.WriteOut can expand.
        return Sheet.Map([
            new("numberOfConditions", Sheet.Word($"{conditions.Count}")),
            .. conditions.Select(static (c, i) => new KeyValuePair<string, Sheet>(LabelOf(i), c)),
            new("logicType", Sheet.Word(isAny ? "Or" : "And")),
        ], written.Line);
    }

    /// <summary>
    /// Counts from 0. Asking, reading and writing all build the label here, so they agree on its
    /// spelling.
    /// </summary>
    private static string LabelOf(int place) => $"brainVariableConditions[{place}]";
}
