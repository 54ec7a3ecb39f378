namespace QuillfenVR.Brain;

// Numbers and truth values that brains keep.
public partial class BrainControlledModule_Core
{
    private const string Variables = "Variables";

    [BrainEffectSettings(Category = Variables, Comment = "This function makes it possible to utilize a bool value passed in through a template for branching logic.")]
    [BrainEffectOutcomes(True, False)]
    public void IfBoolValue(BrainEffectInstance requestingEffect, bool boolValue) => Answer(requestingEffect, boolValue);

    [BrainEffectSettings(Category = Variables)]
    [BrainEffectOutcomes(True, False)]
    public void IfBoolVariable(BrainEffectInstance requestingEffect, BrainVariableReference variableReference) =>
        AnswerFor(requestingEffect, variableReference, static v => v.EvaluateVariableState(BrainVariable.BrainVariableComparisonTypes.IsEqualTo, true));

    [BrainEffectSettings(Category = Variables, PreviewText = "{1} {2}")]
    [BrainEffectOutcomes(True, False)]
    public void IfIntVariable(BrainEffectInstance requestingEffect, BrainVariableReference variableReference, BrainVariable.BrainVariableComparisonTypes comparisonType, int compareValue) =>
        AnswerFor(requestingEffect, variableReference, v => v.EvaluateVariableState(comparisonType, compareValue));

    [BrainEffectSettings(Category = Variables, PreviewText = "{1} {2}")]
    [BrainEffectOutcomes(True, False)]
    public void IfIntVariableWID(BrainEffectInstance requestingEffect, BrainVariableReference variableReference, BrainVariable.BrainVariableComparisonTypes comparisonType, WorldItemData compareValueWID) =>
        IfIntVariable(requestingEffect, variableReference, comparisonType, compareValueWID.NameAsNumber);

    [BrainEffectSettings(Category = Variables, PreviewText = "MultiVariableCondition")]
    [BrainEffectOutcomes(True, False)]
    public void IfMultiVariableCondition(BrainEffectInstance requestingEffect, BrainMultiVariableCondition multiVariableCondition)
    {
        bool isOr = multiVariableCondition.logicType == BrainMultiVariableCondition.BrainMultiVariableConditionLogicTypes.Or;
        bool result = !isOr;
        foreach (var condition in multiVariableCondition.brainVariableConditions.Take(multiVariableCondition.numberOfConditions))
        {
            if (GetVariableStatusFromReference(condition.brainVariableReference, requestingEffect) is not { } variable)
            {
                Log.Warning("BrainVarStatusController was null. Skipping for safety.", this);
                continue;
            }
            result = variable.Variable.DataType == BrainVariable.BrainVariableDataTypes.Int
                ? variable.EvaluateVariableState(condition.comparisonType, condition.compareInt)
                : variable.EvaluateVariableState(condition.comparisonType, condition.compareBool);
            if (result == isOr) break; // decided
        }
        Answer(requestingEffect, result == multiVariableCondition.compareBool);
    }

    [BrainEffectSettings(Category = Variables, PreviewText = "{1}")]
    public void SetBoolVariable(BrainEffectInstance requestingEffect, BrainVariableReference variableReference, bool valueToSet)
    {
        GetVariableStatusFromReference(variableReference, requestingEffect)?.SetBoolValue(valueToSet);
        Complete(requestingEffect);
    }

    [BrainEffectSettings(Category = Variables, PreviewText = "{1}")]
    public void SetIntVariable(BrainEffectInstance requestingEffect, BrainVariableReference variableReference, int valueToSet)
    {
        GetVariableStatusFromReference(variableReference, requestingEffect)?.SetIntValue(valueToSet);
        Complete(requestingEffect);
    }

    [BrainEffectSettings(Category = Variables, PreviewText = "+={1}")]
    public void IncrementIntVariable(BrainEffectInstance requestingEffect, BrainVariableReference variableReference, int incrementAmount)
    {
        if (GetVariableStatusFromReference(variableReference, requestingEffect) is { } variable) variable.SetIntValue(variable.GetIntValue() + incrementAmount);
        Complete(requestingEffect);
    }

    [BrainEffectSettings(Category = Variables, PreviewText = "{1} {2}")]
    public void WaitForBoolVariable(BrainEffectInstance requestingEffect, BrainVariableReference variableReference, BrainVariable.BrainVariableComparisonTypes comparisonType, bool compareValue) =>
        GetListToWaitOn(variableReference, requestingEffect)?.RegisterVariableCallback(variableReference.variableID, requestingEffect, Complete, comparisonType, compareValue);

    [BrainEffectSettings(Category = Variables, PreviewText = "{1} {2}")]
    public void WaitForIntVariable(BrainEffectInstance requestingEffect, BrainVariableReference variableReference, BrainVariable.BrainVariableComparisonTypes comparisonType, int compareValue) =>
        GetListToWaitOn(variableReference, requestingEffect)?.RegisterVariableCallback(variableReference.variableID, requestingEffect, Complete, comparisonType, compareValue);

    /// <summary>No outcome for a variable that isn't there: neither branch is right then.</summary>
    private void AnswerFor(BrainEffectInstance effect, BrainVariableReference reference, Predicate<BrainVariableStatusController> test)
    {
        if (GetVariableStatusFromReference(reference, effect) is { } variable) Answer(effect, test(variable));
        else Complete(effect);
    }

    private BrainVariableStatusController GetVariableStatusFromReference(BrainVariableReference reference, BrainEffectInstance effect)
    {
        if (reference.referenceType == BrainVariableReference.BrainVariableReferenceTypes.Global)
        {
            if (BrainManager.Instance.GlobalVariableListStatus.VariableStatuses.TryGetValue(reference.variableID, out var global)) return global;

            Log.Error($"Global variable named '{reference.variableID}' couldn't be found", SceneObject);
            return null;
        }
        // A template works with the variables of the brain that runs it.
        var owner = effect.ParentNodeStatus.ParentDataStatus;
        bool isSelf = reference.referenceType == BrainVariableReference.BrainVariableReferenceTypes.LocalToSelf;
        var brain = isSelf ? owner.TemplateCaller ?? owner : FindRunning(reference.referenceBrain);
        if (brain is null) return null;
        if (brain.LocalVariableListStatus.VariableStatuses.TryGetValue(reference.variableID, out var local)) return local;

        Log.Error($"Local variable named '{reference.variableID}' couldn't be found in '{brain.Data.Name}' brain{(isSelf ? $" (WasRunAsTemplate = {owner.WasRunAsTemplate})" : "")}", SceneObject);
        return null;
    }

    /// <summary>Unlike the other verbs, a template waits on its own variables.</summary>
    private BrainVariableListStatusController GetListToWaitOn(BrainVariableReference reference, BrainEffectInstance effect) => reference.referenceType switch
    {
        BrainVariableReference.BrainVariableReferenceTypes.Global => BrainManager.Instance.GlobalVariableListStatus,
        BrainVariableReference.BrainVariableReferenceTypes.LocalToSelf => effect.ParentNodeStatus.ParentDataStatus.LocalVariableListStatus,
        _ => FindRunning(reference.referenceBrain)?.LocalVariableListStatus,
    };

    private BrainDataStatusController FindRunning(BrainData data)
    {
        var brain = BrainManager.Instance.GetBrainStatusFromBrainData(data, warnAboutMultiple: true);
        if (brain is null) Log.Error($"Couldn't find any object running the '{(data == null ? "" : data.Name)}' brain, whose variable is wanted", SceneObject);
        return brain;
    }
}
