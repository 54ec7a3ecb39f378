/*
 * Runs a subclass's operation at those lifecycle moments that are ticked in the scene, provided
 * its conditions pass. OnCreated fetches the conditions from SetConditions once, and every later
 * check evaluates that same list afresh. DoIfConditionsAcceptable can also be called from outside,
 * whatever is ticked.
 */
namespace QuillfenVR;

/// <summary>Does one thing at chosen moments of its life, if its conditions hold.</summary>
public abstract class ConditionalObject : Component
{
    [Authored] private bool _awake;
    [Authored] private bool _start;
    [Authored] private bool _update;
    [Authored] private bool _enable;
    [Authored] private bool _disable;
    [Authored] private ConditionLogicalRelation logicalRelation = ConditionLogicalRelation.ALL;

    private List<Condition> conditions = [];

    /// <summary>How many of the conditions must hold.</summary>
    public enum ConditionLogicalRelation { ONE, ALL, NONE }

    public bool CheckConditions()
    {
        foreach (var condition in conditions)
        {
            // One that decides ends the test.
            bool holds = condition.Evaluate();
            // A false decides for ALL, a true for ONE and NONE. Only ONE is satisfied by being
            // decided early; the other two fail.
            if (holds != (logicalRelation == ConditionLogicalRelation.ALL)) return logicalRelation == ConditionLogicalRelation.ONE;
        }
        // Nothing decided, so ALL and NONE pass and ONE fails. The same goes for an empty list.
        return logicalRelation != ConditionLogicalRelation.ONE;
    }

    public void DoIfConditionsAcceptable()
    {
        if (CheckConditions()) DoObjectOperation();
    }

    protected abstract List<Condition> SetConditions();
    protected abstract void DoObjectOperation();

    protected override void OnCreated()
    {
        // Has to come before the check below, which would otherwise test an empty list.
        conditions = SetConditions();
        if (_awake) DoIfConditionsAcceptable();
    }

    protected override void OnStarted()
    {
        if (_start) DoIfConditionsAcceptable();
    }

    protected override void OnFrame()
    {
        if (_update) DoIfConditionsAcceptable();
    }

    protected override void OnEnabled()
    {
        if (_enable) DoIfConditionsAcceptable();
    }

    protected override void OnDisabled()
    {
        if (_disable) DoIfConditionsAcceptable();
    }
}
