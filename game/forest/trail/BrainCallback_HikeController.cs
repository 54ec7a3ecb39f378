using QuillfenVR.Brain;

/// <summary>Waits until the player has come to a spot of the trail, or has left it.</summary>
public class BrainCallback_HikeController : BrainCallback
{
    public BrainCallback_HikeController(
        BrainEffectInstance requestingEffect, Action<BrainEffectInstance, string> completeDelegate, HikeController hikeController, HikeSpotData matchHikeSpot, bool matchTo)
        : base(requestingEffect, completeDelegate) =>
        Listen<Action<HikeSpotData, HikeSpotData>>(
            (_, to) => FinishIf(to == matchHikeSpot == matchTo),
            h => hikeController.OnChangedHikeSpot += h,
            h => hikeController.OnChangedHikeSpot -= h);
}
