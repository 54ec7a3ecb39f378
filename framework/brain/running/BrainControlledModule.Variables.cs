/*
 * Finds the variables that brain references point to and tests conditions on them. Holds resolves
 * its reference through GetVariableStatusFromReference, which searches the global list, the
 * effect's own brain, or another running brain found by FindRunning. A failed lookup is logged and
 * comes back as null, so callers must tell "not found" from false.
 */
namespace QuillfenVR.Brain;

// What brains remember.
public abstract partial class BrainControlledModule
{
    /// <summary>Null, with a warning, when the variable isn't there.</summary>
    protected bool? Holds(BrainVariableCondition condition, BrainEffectInstance effect)
    {
        if (GetVariableStatusFromReference(condition.brainVariableReference, effect) is not { } variable)
        {
            Log.Warning("BrainVarStatusController was null. Skipping for safety.", this);
            return null;
        }
        // Int variables are compared with compareInt, all other types with compareBool.
        return variable.Variable.DataType == BrainVariable.BrainVariableDataTypes.Int
            ? variable.EvaluateVariableState(condition.comparisonType, condition.compareInt)
            : variable.EvaluateVariableState(condition.comparisonType, condition.compareBool);
    }

    protected BrainVariableStatusController GetVariableStatusFromReference(BrainVariableReference reference, BrainEffectInstance effect)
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
        // For a template run by brain A this is A; a brain without a TemplateCaller uses its own
        // list. A reference that is neither global nor to self goes to the brain running
        // referenceBrain.
        var brain = isSelf ? owner.TemplateCaller ?? owner : FindRunning(reference.referenceBrain);
        // FindRunning has already logged this case.
        if (brain is null) return null;
        if (brain.LocalVariableListStatus.VariableStatuses.TryGetValue(reference.variableID, out var local)) return local;

        Log.Error(
            $"Local variable named '{reference.variableID}' couldn't be found in '{brain.Data.Name}' brain{(isSelf ? $" (WasRunAsTemplate = {owner.WasRunAsTemplate})" : "")}",
            SceneObject);
        return null;
    }

    /// <summary>
    /// Returns null after logging when no object runs the brain; the message allows for null data.
    /// </summary>
    protected BrainDataStatusController FindRunning(BrainData data)
    {
        var brain = BrainManager.Instance.GetBrainStatusFromBrainData(data, warnAboutMultiple: true);
        if (brain is null) Log.Error($"Couldn't find any object running the '{(data == null ? "" : data.Name)}' brain, whose variable is wanted", SceneObject);
        return brain;
    }
}
