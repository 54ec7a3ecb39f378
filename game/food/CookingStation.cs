/*
 * Lets brain effects wait until a station has made a fitting item. A station reports through
 * ReportMade, which raises OnMadeItem. A module's public methods go through WaitFor, which
 * registers a callback for the effect, and the callback tests each item it hears of until one
 * passes. Only items made after that registration count.
 */
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Makes food out of what a guest puts into it. Brains can wait for what comes out.</summary>
public abstract class CookingStation : Component
{
    public event Action<WorldItem> OnMadeItem;

    protected void ReportMade(WorldItem item) => OnMadeItem?.Invoke(item);
}

/// <summary>Waits until a station has made something that meets conditions.</summary>
public class BrainCallback_CookingStation : BrainCallback
{
    /// <summary>
    /// The base gets one handler and the two ways to add and remove it, so the same delegate can be
    /// taken off the station again. An item that fails the conditions leaves the callback waiting
    /// for the next.
    /// </summary>
    public BrainCallback_CookingStation(
        BrainEffectInstance effect, Action<BrainEffectInstance, string> complete,
        CookingStation station, PropertyItemConditionParameterList condition)
        : base(effect, complete) =>
        Listen<Action<WorldItem>>(item => FinishIf(condition.Evaluate(item)), h => station.OnMadeItem += h, h => station.OnMadeItem -= h);
}

public abstract class BrainControlledModule_CookingStation : BrainControlledModule
{
    /// <summary>
    /// A missing list becomes an empty one here, so Evaluate is not called on null.
    /// </summary>
    protected void WaitFor(BrainEffectInstance effect, CookingStation station, PropertyItemConditionParameterList conditions) =>
        RegisterCallback(new BrainCallback_CookingStation(effect, AutoUnregisterCallbackAndComplete, station, conditions ?? new()));
}

/// <summary>Lets brains wait for a waffle.</summary>
public class BrainControlledModule_WaffleMaker : BrainControlledModule_CookingStation
{
    [Authored] private WaffleMaker waffleMaker;

    /// <summary>
    /// The single condition is wrapped, so WaitFor gets a list object even if the condition is
    /// null.
    /// </summary>
    public void WaitForMadeWaffleWithCondition(BrainEffectInstance effect, PropertyItemCondition condition = null) =>
        WaitFor(effect, waffleMaker, new(condition));
    public void WaitForMadeWaffleWithConditionList(BrainEffectInstance effect, PropertyItemConditionParameterList conditions = null) =>
        WaitFor(effect, waffleMaker, conditions);
}

/// <summary>Lets brains wait for a pancake.</summary>
public class BrainControlledModule_PancakeMaker : BrainControlledModule_CookingStation
{
    [Authored] private PancakeMaker pancakeMaker;

    public void WaitForMadePancakerWithCondition(BrainEffectInstance effect, PropertyItemCondition condition = null) =>
        WaitFor(effect, pancakeMaker, new(condition));
    public void WaitForMadePancakerWithConditionList(BrainEffectInstance effect, PropertyItemConditionParameterList conditions = null) =>
        WaitFor(effect, pancakeMaker, conditions);
}
