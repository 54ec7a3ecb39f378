using QuillfenVR.Brain;

/// <summary>The sets of the staff's counter, in their order.</summary>
public enum DLCFoodStations { Pie, Breakfast, Smoothie, IceCream }

/// <summary>Lets brains wait until somebody changes a counter to a set.</summary>
public class BrainControlledModule_FoodStationChooser : BrainControlledModule
{
    [Authored] private LooseContentsSwitcher looseContentsSwitcher;

    /// <summary>At once when it lies there already.</summary>
    public void WaitForIndexSelected(BrainEffectInstance requestingEffect, DLCFoodStations foodStation)
    {
        if (looseContentsSwitcher.CurrentIndex == (int)foodStation) Complete(requestingEffect);
        else
            RegisterCallback(new BrainCallback_FoodStationChooser(requestingEffect, AutoUnregisterCallbackAndComplete, looseContentsSwitcher, (int)foodStation));
    }
}

public class BrainCallback_FoodStationChooser : BrainCallback
{
    public BrainCallback_FoodStationChooser(
        BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, LooseContentsSwitcher looseContentsSwitcher, int foodStationIndex)
        : base(effect, complete) =>
        Listen<Action<int>>(
            index => FinishIf(index == foodStationIndex),
            h => looseContentsSwitcher.OnContentsIndexSelected += h,
            h => looseContentsSwitcher.OnContentsIndexSelected -= h);
}
