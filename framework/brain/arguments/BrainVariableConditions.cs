namespace QuillfenVR.Brain;

/// <summary>Names a variable: one that all brains share, one of the brain that asks, or one of another brain.</summary>
public class BrainVariableReference : ICustomBrainArgument
{
    public enum BrainVariableReferenceTypes { Global, LocalToSelf, LocalToBrain }

    public BrainData referenceBrain;
    public string variableID;
    public BrainVariableReferenceTypes referenceType;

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
        referenceType = inputs.GetValueFromProvider<BrainVariableReferenceTypes>(effect, "referenceType", running);
        variableID = inputs.GetValueFromProvider<string>(effect, "variableID", running);
        if (referenceType == BrainVariableReferenceTypes.LocalToBrain) referenceBrain = inputs.GetValueFromProvider<BrainData>(effect, "referenceBrain", running);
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
        compareBool = inputs.GetValueFromProvider<bool>(effect, "compareBool", running);
        compareInt = inputs.GetValueFromProvider<int>(effect, "compareInt", running);
    }
}

/// <summary>Several comparisons, of which all or any must hold.</summary>
public class BrainMultiVariableCondition : ICustomBrainArgument
{
    public enum BrainMultiVariableConditionLogicTypes { And, Or }

    public int numberOfConditions;
    public BrainVariableCondition[] brainVariableConditions;
    public BrainMultiVariableConditionLogicTypes logicType;

    /// <summary>The result that counts as true.</summary>
    public bool compareBool = true;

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
        var conditions = new List<BrainVariableCondition>();
        while (inputs.GetValueFromProvider<BrainVariableCondition>(effect, LabelOf(conditions.Count), running) is { } condition) conditions.Add(condition);
        brainVariableConditions = [.. conditions];
        logicType = inputs.GetValueFromProvider<BrainMultiVariableConditionLogicTypes>(effect, "logicType", running);
        compareBool = inputs.GetValueFromProvider<bool>(effect, "compareBool", running);
    }

    private static string LabelOf(int place) => $"brainVariableConditions[{place}]";
}
