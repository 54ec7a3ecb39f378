/*
 * Saves the controller's current spot and gives it back after loading. The getter reads it live,
 * while the setter only holds the loaded value until DeserializationCompleted hands it to
 * ChangeHikeSpot, so that paths and scenery follow.
 */
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Lets a saved game go on at the spot to which the guest had come.</summary>
public class HikeMemory : PropertyItem
{
    [Authored] private HikeController hikeController;

    private HikeSpotData savedSpot;

    [SaveAndLoad]
    public HikeSpotData Spot
    {
        get => hikeController.CurrentHikeSpot;
        set => savedSpot = value;
    }

    protected override void FlexibleAwake() => hikeController.OnChangedHikeSpot += TakeNewSpot;

    protected override void OnDestroyed()
    {
        if (hikeController) hikeController.OnChangedHikeSpot -= TakeNewSpot;
        base.OnDestroyed();
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        // Without a loaded spot the controller keeps its own choice.
        if (savedSpot != null) hikeController.ChangeHikeSpot(savedSpot);
    }

    private void TakeNewSpot(HikeSpotData from, HikeSpotData to) => StateChanged();
}
