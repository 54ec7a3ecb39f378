/*
 * Verbs that test, set and await the variables of brains. A reference says whose variable is
 * meant: a global one, one of the brain itself or one of another running brain. Tests on a single
 * variable go through AnswerFor, which completes without an outcome if it is missing. The setters
 * then change nothing but still complete. The waiting verbs leave completion to the variable list,
 * which is given Complete to call.
 */
namespace QuillfenVR.Brain;

// Numbers and truth values that brains keep.
public partial class BrainControlledModule_Core
{
    /// <summary>
    /// Put before the verb's name for authors, as in "Variables/IfIntVariable".
    /// </summary>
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
    public void IfIntVariable(
        BrainEffectInstance requestingEffect,
        BrainVariableReference variableReference,
        BrainVariable.BrainVariableComparisonTypes comparisonType,
        int compareValue) =>
        AnswerFor(requestingEffect, variableReference, v => v.EvaluateVariableState(comparisonType, compareValue));

    /// <summary>
    /// Compares with the number that stands for a kind of item, so an int variable can hold a kind
    /// and be tested against it.
    /// </summary>
    [BrainEffectSettings(Category = Variables, PreviewText = "{1} {2}")]
    [BrainEffectOutcomes(True, False)]
    public void IfIntVariableWID(
        BrainEffectInstance requestingEffect,
        BrainVariableReference variableReference,
        BrainVariable.BrainVariableComparisonTypes comparisonType,
        WorldItemData compareValueWID) =>
        IfIntVariable(requestingEffect, variableReference, comparisonType, compareValueWID.NameAsNumber);

    /// <summary>
    /// Joins several conditions with And or Or, then compares the result with compareBool, so a
    /// compareBool of false turns the answer round.
    /// </summary>
    [BrainEffectSettings(Category = Variables, PreviewText = "MultiVariableCondition")]
    [BrainEffectOutcomes(True, False)]
    public void IfMultiVariableCondition(BrainEffectInstance requestingEffect, BrainMultiVariableCondition multiVariableCondition)
    {
        // The result starts at the value that an empty list should give: true for And, false for
        // Or.
        bool isOr = multiVariableCondition.logicType == BrainMultiVariableCondition.BrainMultiVariableConditionLogicTypes.Or;
        bool result = !isOr;
        // Only the first numberOfConditions entries count, even if the list holds more; a shorter
        // list is simply used up.
        foreach (var condition in multiVariableCondition.brainVariableConditions.Take(multiVariableCondition.numberOfConditions))
        {
            // A condition for which Holds gives null is passed over and leaves the result as it
            // was.
            if (Holds(condition, requestingEffect) is not { } holds) continue;

            result = holds;
            // One true settles an Or and one false settles an And. For And with true, null and
            // false, the result stays true over the first two and turns false at the third, which
            // ends the loop; with compareBool true the answer is False.
            if (result == isOr) break; // decided
        }
        Answer(requestingEffect, result == multiVariableCondition.compareBool);
    }

    [BrainEffectSettings(Category = Variables, PreviewText = "{1}")]
    public void SetBoolVariable(BrainEffectInstance requestingEffect, BrainVariableReference variableReference, bool valueToSet)
    {
        // A missing variable is not created; the value is dropped and the effect completes.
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
        // Reads, adds and writes back through SetIntValue, as SetIntVariable does. A negative
        // amount counts down: 5 with -2 becomes 3.
        if (GetVariableStatusFromReference(variableReference, requestingEffect) is { } variable) variable.SetIntValue(variable.GetIntValue() + incrementAmount);
        Complete(requestingEffect);
    }

    /// <summary>
    /// Doesn't complete the effect itself. The list that owns the variable gets the comparison and
    /// Complete, and decides when to call it.
    /// </summary>
    [BrainEffectSettings(Category = Variables, PreviewText = "{1} {2}")]
    public void WaitForBoolVariable(
        BrainEffectInstance requestingEffect,
        BrainVariableReference variableReference,
        BrainVariable.BrainVariableComparisonTypes comparisonType,
        bool compareValue) =>
        GetListToWaitOn(variableReference, requestingEffect)?.RegisterVariableCallback(variableReference.variableID, requestingEffect, Complete, comparisonType, compareValue);

    /// <summary>
    /// Takes the same path as WaitForBoolVariable, with an int to compare.
    /// </summary>
    [BrainEffectSettings(Category = Variables, PreviewText = "{1} {2}")]
    public void WaitForIntVariable(
        BrainEffectInstance requestingEffect,
        BrainVariableReference variableReference,
        BrainVariable.BrainVariableComparisonTypes comparisonType,
        int compareValue) =>
        GetListToWaitOn(variableReference, requestingEffect)?.RegisterVariableCallback(variableReference.variableID, requestingEffect, Complete, comparisonType, compareValue);

    /// <summary>No outcome for a variable that isn't there: neither branch is right then.</summary>
    private void AnswerFor(BrainEffectInstance effect, BrainVariableReference reference, Predicate<BrainVariableStatusController> test)
    {
        // The test runs only on a variable that was found, so the predicates passed in need no
        // null check.
        if (GetVariableStatusFromReference(reference, effect) is { } variable) Answer(effect, test(variable));
        else Complete(effect);
    }

    /// <summary>Unlike the other verbs, a template waits on its own variables.</summary>
    private BrainVariableListStatusController GetListToWaitOn(BrainVariableReference reference, BrainEffectInstance effect) => reference.referenceType switch
    {
        BrainVariableReference.BrainVariableReferenceTypes.Global => BrainManager.Instance.GlobalVariableListStatus,
        BrainVariableReference.BrainVariableReferenceTypes.LocalToSelf => effect.ParentNodeStatus.ParentDataStatus.LocalVariableListStatus,
        _ => FindRunning(reference.referenceBrain)?.LocalVariableListStatus,
    };
}
