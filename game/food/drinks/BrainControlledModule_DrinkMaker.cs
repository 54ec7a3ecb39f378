using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Lets brains wait for a drink: of a kind, or any.</summary>
public class BrainControlledModule_DrinkMaker : BrainControlledModule
{
    [Authored] private DrinkMakerController drinkMaker;

    public void WaitForMadeAnyDrink(BrainEffectInstance effect) => WaitForMadeDrinkWithWID(effect, null);
    public void WaitForMadeDrinkWithWID(BrainEffectInstance effect, WorldItemData wid) => RegisterCallback(new BrainCallback_DrinkMaker(effect, AutoUnregisterCallbackAndComplete, drinkMaker, wid));
}

public class BrainCallback_DrinkMaker : BrainCallback
{
    private readonly DrinkMakerController drinkMaker;
    private readonly WorldItemData wid;

    public BrainCallback_DrinkMaker(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, DrinkMakerController drinkMaker, WorldItemData wid) : base(effect, complete)
    {
        (this.drinkMaker, this.wid) = (drinkMaker, wid);
        drinkMaker.OnFluidDispensed += DrinkMaker_OnFluidDispensed;
    }

    private void DrinkMaker_OnFluidDispensed(DrinkMakerController maker, WorldItemData fluid)
    {
        if (wid != null && !fluid.IsConsideredAs(wid)) return;

        drinkMaker.OnFluidDispensed -= DrinkMaker_OnFluidDispensed;
        Finish();
    }

    public override void Cancel(bool beingDestroyed) => drinkMaker.OnFluidDispensed -= DrinkMaker_OnFluidDispensed;
}
