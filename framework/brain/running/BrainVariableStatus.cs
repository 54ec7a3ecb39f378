/*
 * Keeps the values of brain variables while brains run and lets effects wait until a value meets a
 * comparison. A value comes in through SetVariable or through the events of a cause group
 * registered with BrainManager; the status controller stores it and raises OnVariableChanged, on
 * which each wait on that variable tests its condition again. A wait that is met first leaves
 * event and list, then calls its effect back. The inline controller works without a variable and
 * turns the events of one cause group into OnComplete and OnUncomplete. Constructors register the
 * cause groups; Cleanup and Cancel unregister them.
 */
namespace QuillfenVR.Brain;

/// <summary>A set of variables with their values: the one that all brains share, or those of one running brain.</summary>
public class BrainVariableListStatusController
{
    private readonly Dictionary<string, BrainVariableStatusController> variableStatuses = [];
    /// <summary>
    /// Waits that are not met yet. A wait takes itself out through the delegate that Wait gives it,
    /// so this list must not be enumerated while waits are cancelled.
    /// </summary>
    private readonly List<BrainVariableConditionCallback> activeCallbacks = [];

    /// <summary>The variables that all brains share.</summary>
    public BrainVariableListStatusController() : this(BrainVariableListData.Global.Variables) { }

    public BrainVariableListStatusController(List<BrainVariable> variables)
    {
        foreach (var variable in variables) variableStatuses[variable.ID] = new(variable);
    }

    public IReadOnlyDictionary<string, BrainVariableStatusController> VariableStatuses => variableStatuses;

    /// <summary>0 for a variable that isn't there or is no number.</summary>
    public int GetIntVariable(string id) => variableStatuses.TryGetValue(id, out var found) ? found.GetIntValue() : 0;
    public bool GetBoolVariable(string id) => variableStatuses.TryGetValue(id, out var found) && found.GetBoolValue();

    public void SetVariable(string id, int value)
    {
        if (FindToSet(id, BrainVariable.BrainVariableDataTypes.Int) is { } found) found.SetIntValue(value);
    }

    public void SetVariable(string id, bool value)
    {
        if (FindToSet(id, BrainVariable.BrainVariableDataTypes.Bool) is { } found) found.SetBoolValue(value);
    }

    /// <summary>
    /// Gives the variable only if it exists and has the wanted type. Otherwise it logs which of the
    /// two failed and gives null, which the callers take as nothing to do.
    /// </summary>
    private BrainVariableStatusController FindToSet(string id, BrainVariable.BrainVariableDataTypes type)
    {
        if (!variableStatuses.TryGetValue(id, out var found)) Log.Error($"Can't set variable, variable not found: {id}");
        else if (found.Variable.DataType != type)
            Log.Error($"{id} is not {(type == BrainVariable.BrainVariableDataTypes.Int ? "an int" : "a bool")} variable!");
        else return found;
        return null;
    }

    /// <summary>Calls back once, as soon as the comparison holds, which can be right now.</summary>
    public void RegisterVariableCallback(
        string id, BrainEffectInstance effect, Action<BrainEffectInstance> callback,
        BrainVariable.BrainVariableComparisonTypes comparison, bool value) =>
        Wait(id, effect, callback, variable => variable.EvaluateVariableState(comparison, value));

    /// <inheritdoc cref="RegisterVariableCallback(string, BrainEffectInstance, Action{BrainEffectInstance}, BrainVariable.BrainVariableComparisonTypes, bool)"/>
    public void RegisterVariableCallback(
        string id, BrainEffectInstance effect, Action<BrainEffectInstance> callback,
        BrainVariable.BrainVariableComparisonTypes comparison, int value) =>
        Wait(id, effect, callback, variable => variable.EvaluateVariableState(comparison, value));

    private void Wait(string id, BrainEffectInstance effect, Action<BrainEffectInstance> callback, Predicate<BrainVariableStatusController> condition)
    {
        if (!variableStatuses.TryGetValue(id, out var variable))
        {
            Log.Error($"Can't register variable callback, variable not found: {id}");
            return;
        }
        var wait = new BrainVariableConditionCallback(variable, effect, callback, condition, w => activeCallbacks.Remove(w));
        // It has to be in the list before the check: if the condition already holds, ForceCheck
        // cancels the wait, and that removes it from the list. Added afterwards, a finished wait
        // would stay there.
        activeCallbacks.Add(wait);
        effect.VariablesWaitedFor = this;
        wait.ForceCheck();
    }

    /// <summary>
    /// An effect can have several waits. Each Cancel removes its wait from the list, so the search
    /// starts anew each time and ends once Find gives null.
    /// </summary>
    public void CancelVariableCallback(BrainEffectInstance effect)
    {
        while (activeCallbacks.Find(c => c.RequestingEffect == effect) is { } wait) wait.Cancel();
    }

    /// <summary>Forgets the variables and no longer watches the world for them.</summary>
    public void Cleanup()
    {
        // Unregister needs the variables, so it comes before the list is emptied. From then on
        // reads give 0 or false, and setting or waiting only logs an error.
        foreach (var variable in variableStatuses.Values) variable.Unregister();
        variableStatuses.Clear();
    }
}

/// <summary>A variable and its value, which others set or which follows a group of causes.</summary>
public class BrainVariableStatusController
{
    private bool boolValue;
    private int intValue;
    private BrainCauseGroupStatusController causeGroupStatusController;

    public BrainVariableStatusController(BrainVariable variable)
    {
        Variable = variable;
        // A variable whose cause group is missing or has no causes registers nothing and changes
        // only when it is set. The others start at false or 0 as well, until the group raises its
        // first event.
        if (variable.VariableType != BrainVariable.BrainVariableTypes.DefinedByCauseGroup || variable.CauseGroup is not { Causes.Count: > 0 } group) return;

        causeGroupStatusController = BrainManager.Instance.RegisterCauseGroup(group);
        causeGroupStatusController.OnCauseGroupCompleted += CauseGroupCompleted;
        causeGroupStatusController.OnCauseGroupUncompleted += CauseGroupUncompleted;
        causeGroupStatusController.OnCauseGroupCountChanged += CauseGroupCountChanged;
    }

    /// <summary>The value was set, perhaps to what it was.</summary>
    public event Action<BrainVariableStatusController> OnVariableChanged;

    public BrainVariable Variable { get; }
    private bool IsBool => Variable.DataType == BrainVariable.BrainVariableDataTypes.Bool;

    public bool GetBoolValue() => boolValue;
    public int GetIntValue() => intValue;

    public void SetBoolValue(bool value)
    {
        // Stored before the event, because the waits compare against the field.
        boolValue = value;
        OnVariableChanged?.Invoke(this);
    }

    public void SetIntValue(int value)
    {
        intValue = value;
        OnVariableChanged?.Invoke(this);
    }

    /// <summary>
    /// A wrong data type or an ordering comparison is logged and counts as not met. A wait built on
    /// it therefore stays, and logs again each time the variable is set.
    /// </summary>
    public bool EvaluateVariableState(BrainVariable.BrainVariableComparisonTypes comparison, bool value)
    {
        if (!IsBool) Log.Error($"Can't use a compareBool if the variable's dataType isn't bool! ({Variable.ID})");
        else if (comparison == BrainVariable.BrainVariableComparisonTypes.IsEqualTo) return boolValue == value;
        else if (comparison == BrainVariable.BrainVariableComparisonTypes.IsNotEqualTo) return boolValue != value;
        else Log.Error($"Can't use comparison type {comparison} with a bool variable! ({Variable.ID})");
        return false;
    }

    public bool EvaluateVariableState(BrainVariable.BrainVariableComparisonTypes comparison, int value)
    {
        if (IsBool)
        {
            Log.Error($"Can't use a compareInt if the variable's dataType isn't int! ({Variable.ID})");
            return false;
        }
        // The last arm stands for greater than or equal, and takes in any value without an arm of
        // its own.
        return comparison switch
        {
            BrainVariable.BrainVariableComparisonTypes.IsEqualTo => intValue == value,
            BrainVariable.BrainVariableComparisonTypes.IsNotEqualTo => intValue != value,
            BrainVariable.BrainVariableComparisonTypes.IsLessThan => intValue < value,
            BrainVariable.BrainVariableComparisonTypes.IsLessThanOrEqualTo => intValue <= value,
            BrainVariable.BrainVariableComparisonTypes.IsGreaterThan => intValue > value,
            _ => intValue >= value,
        };
    }

    public void Unregister()
    {
        // Without a manager there is nothing to unregister from. Clearing the field makes a second
        // call do nothing.
        if (causeGroupStatusController is not null) BrainManager.Instance?.UnregisterCauseGroup(causeGroupStatusController);
        causeGroupStatusController = null;
    }

    private void CauseGroupCompleted(BrainCauseGroupStatusController group)
    {
        if (IsBool) SetBoolValue(true);
    }

    private void CauseGroupUncompleted(BrainCauseGroupStatusController group)
    {
        if (IsBool) SetBoolValue(false);
    }

    private void CauseGroupCountChanged(BrainCauseGroupStatusController group, int count)
    {
        // A bool asks the group whether its logic holds at this count; an int takes the count
        // itself. For a wait for at least 3, counts 1 and 2 leave it waiting and 3 ends it.
        if (IsBool) SetBoolValue(group.CheckIfCauseGroupLogicCompleted());
        else SetIntValue(count);
    }
}

/// <summary>An effect that waits until a comparison with a variable holds.</summary>
public class BrainVariableConditionCallback
{
    private readonly Action<BrainEffectInstance> onConditionMetDelegate;
    private readonly Predicate<BrainVariableStatusController> condition;
    private readonly Action<BrainVariableConditionCallback> onShouldRemoveFromList;
    /// <summary>
    /// Unsubscribing does not reach an event that is already being raised, as that goes on with the
    /// handlers it began with. If two waits hang on one variable and the callback of the first
    /// cancels the second, the second is still called, and this flag stops it.
    /// </summary>
    private bool isOver;

    internal BrainVariableConditionCallback(BrainVariableStatusController variable, BrainEffectInstance requestingEffect,
        Action<BrainEffectInstance> onConditionMet, Predicate<BrainVariableStatusController> condition, Action<BrainVariableConditionCallback> onShouldRemoveFromList)
    {
        (Variable, RequestingEffect) = (variable, requestingEffect);
        (onConditionMetDelegate, this.condition, this.onShouldRemoveFromList) = (onConditionMet, condition, onShouldRemoveFromList);
        variable.OnVariableChanged += VariableChanged;
    }

    public BrainVariableStatusController Variable { get; }
    public BrainEffectInstance RequestingEffect { get; }

    public void ForceCheck() => VariableChanged(Variable);

    public void Cancel()
    {
        isOver = true; // a change that is being told may still come here
        Variable.OnVariableChanged -= VariableChanged;
        onShouldRemoveFromList(this);
    }

    private void VariableChanged(BrainVariableStatusController changed)
    {
        if (isOver || !condition(changed)) return;

        // First it ends: what follows may set the variable again.
        Cancel();
        onConditionMetDelegate(RequestingEffect);
    }
}

/// <summary>Follows the causes of a wait from the start of its brain, long before the wait itself runs.</summary>
public class BrainInlineVariableStatusController
{
    public BrainInlineVariableStatusController(BrainEffectInstance effect, BrainCauseGroup causeGroup)
    {
        Effect = effect;
        CauseStatus = BrainManager.Instance.RegisterCauseGroup(causeGroup);
        CauseStatus.OnCauseGroupCompleted += Update;
        CauseStatus.OnCauseGroupUncompleted += Update;
        CauseStatus.OnCauseGroupCountChanged += CountChanged;
    }

    public event Action<BrainInlineVariableStatusController> OnComplete;

    /// <summary>Something has been undone, so that the causes no longer hold.</summary>
    public event Action<BrainInlineVariableStatusController> OnUncomplete;

    public BrainEffectInstance Effect { get; }
    public BrainCauseGroupStatusController CauseStatus { get; }
    public bool IsCompleted { get; private set; }

    public void Cancel()
    {
        BrainManager.Instance?.UnregisterCauseGroup(CauseStatus);
    }

    private void CountChanged(BrainCauseGroupStatusController group, int count) => Update(group);

    /// <summary>
    /// Three events lead here and may report the same change, so only a flip against the last known
    /// state is passed on. If three causes are needed, counts 1 and 2 give false again and raise
    /// nothing, and 3 raises OnComplete.
    /// </summary>
    private void Update(BrainCauseGroupStatusController group)
    {
        bool isCompleted = group.CheckIfCauseGroupLogicCompleted();
        if (isCompleted == IsCompleted) return;

        IsCompleted = isCompleted;
        (isCompleted ? OnComplete : OnUncomplete)?.Invoke(this);
    }
}
