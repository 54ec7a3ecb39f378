using QuillfenVR.Brain;

namespace QuillfenVR;

/// <summary>Knows the items whose state brains may wait for wherever they are: any sandwich, any drink.</summary>
/// <remarks>A behaviour that takes part registers whenever it is enabled, and deregisters whenever it is disabled.</remarks>
public class GlobalPropertyItemStateListener : SingletonBehaviour<GlobalPropertyItemStateListener>
{
    private readonly Dictionary<WorldItem, List<PropertyItem>> itemToPropertiesMap = [];
    private readonly List<BrainCallback_GlobalPropertyItemState> callbacks = [];

    public void RegisterItem(PropertyItem behaviour)
    {
        var item = behaviour.WorldItem;
        if (itemToPropertiesMap.TryGetValue(item, out var behaviours)) behaviours.Add(behaviour);
        else
        {
            itemToPropertiesMap[item] = [behaviour];
            item.OnPropertyItemChangedState += WorldItem_OnPropertyItemChangedState;
        }
        EvaluateWorldItem(item);
    }

    public void DeregisterItem(PropertyItem behaviour)
    {
        if (behaviour is not { WorldItem: var item }
            || !itemToPropertiesMap.TryGetValue(item, out var behaviours)
            || !behaviours.Remove(behaviour)
            || behaviours.Count > 0)
        {
            return;
        }

        item.OnPropertyItemChangedState -= WorldItem_OnPropertyItemChangedState;
        itemToPropertiesMap.Remove(item);
    }

    public void AddCallback(BrainCallback_GlobalPropertyItemState callback) => callbacks.Add(callback);
    public void RemoveCallback(BrainCallback_GlobalPropertyItemState callback) => callbacks.Remove(callback);

    public bool DoesAnyExistingItemMeetCondition(PropertyItemCondition condition) => itemToPropertiesMap.Keys.Any(condition.Evaluate);
    public bool DoesAnyExistingItemMeetConditions(PropertyItemConditionParameterList conditions) => itemToPropertiesMap.Keys.Any(conditions.Evaluate);

    private void WorldItem_OnPropertyItemChangedState(PropertyItem changed) => EvaluateWorldItem(changed.WorldItem);

    private void EvaluateWorldItem(WorldItem item)
    {
        // One that completes takes itself off the list; others may join it.
        for (int i = 0; i < callbacks.Count;)
            if (!callbacks[i].Evaluate(item)) i++;
    }
}

/// <summary>Waits until any of the registered items meets conditions.</summary>
public class BrainCallback_GlobalPropertyItemState : BrainCallback
{
    private readonly PropertyItemConditionParameterList condition;

    public BrainCallback_GlobalPropertyItemState(
        BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, PropertyItemConditionParameterList condition)
        : base(effect, complete)
    {
        this.condition = condition;
        GlobalPropertyItemStateListener.Instance.AddCallback(this);
    }

    public override void Cancel(bool beingDestroyed)
    {
        GlobalPropertyItemStateListener.Instance?.RemoveCallback(this);
    }

    /// <summary>True when the item ended the wait.</summary>
    public bool Evaluate(WorldItem item)
    {
        if (!condition.Evaluate(item)) return false;

        Finish();
        return true;
    }
}

/// <summary>Lets brains wait for any item in the world to reach a state.</summary>
public class BrainControlledModule_GlobalPropertyItemState : BrainControlledModule
{
    public void WaitForAnyItemWithCondition(BrainEffectInstance effect, PropertyItemCondition condition) =>
        WaitForAnyItemWithConditionList(effect, new(condition));

    public void WaitForAnyItemWithConditionList(BrainEffectInstance effect, PropertyItemConditionParameterList conditionList)
    {
        if (GlobalPropertyItemStateListener.Instance.DoesAnyExistingItemMeetConditions(conditionList)) Complete(effect);
        else RegisterCallback(new BrainCallback_GlobalPropertyItemState(effect, AutoUnregisterCallbackAndComplete, conditionList));
    }
}
