/*
 * Ties a waiting brain effect to a drink maker through a callback that hears each fluid dispensed
 * and checks it against the one wanted. With a null wid the first fluid will do.
 */
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Lets brains wait for a drink: of a kind, or any.</summary>
public class BrainControlledModule_DrinkMaker : BrainControlledModule
{
    [Authored] private DrinkMakerController drinkMaker;

    public void WaitForMadeAnyDrink(BrainEffectInstance effect) => WaitForMadeDrinkWithWID(effect, null);
    public void WaitForMadeDrinkWithWID(BrainEffectInstance effect, WorldItemData wid) =>
        RegisterCallback(new BrainCallback_DrinkMaker(effect, AutoUnregisterCallbackAndComplete, drinkMaker, wid));
}

/// <summary>
/// Gives Listen one lambda that adds the handler and one that removes it, so the same handler can
/// be taken off the drink maker again.
/// </summary>
public class BrainCallback_DrinkMaker : BrainCallback
{
    public BrainCallback_DrinkMaker(
        BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, DrinkMakerController drinkMaker, WorldItemData wid)
        : base(effect, complete) =>
        Listen<Action<DrinkMakerController, WorldItemData>>((_, fluid) => FinishIf(wid == null || fluid.IsConsideredAs(wid)),
            h => drinkMaker.OnFluidDispensed += h, h => drinkMaker.OnFluidDispensed -= h);
}
