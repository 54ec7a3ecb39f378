/*
 * Moves critter homes up and down along a curve in each frame, until the geyser's OnPumpComplete
 * stops the motion and makes the critters flee. Homes, speeds and first heights are matched by
 * index.
 */
using QuillfenVR;

/// <summary>Lets critters ride up and down on the warm air over the geyser, until it blows them away.</summary>
public class CritterMotionController : Component
{
    [Authored] private CritterHome[] critterHomes = [];

    /// <summary>One for each home.</summary>
    [Authored] private float[] critterWaveSpeed = [];
    [Authored] private UniqueObjectData geyserUnique;
    [Authored] private Curve waveAnimation = CommonCurves.Wave;

    private GeyserController geyserController;
    private float[] critterInitYPos = [];
    private bool isCritterMotionOn = true;

    protected override void OnCreated()
    {
        geyserController = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<GeyserController>(geyserUnique);
        critterInitYPos = Array.ConvertAll(critterHomes, static h => h.Transform.Position.y);
    }

    protected override void OnEnabled() => geyserController.OnPumpComplete += GeyserController_OnPumpComplete;
    protected override void OnDisabled() => geyserController.OnPumpComplete -= GeyserController_OnPumpComplete;

    protected override void OnFrame()
    {
        if (!isCritterMotionOn) return;

        for (int i = 0; i < critterHomes.Length; i++)
        {
            // Only the height is ruled here; a home that something else moves sideways keeps its x
            // and z.
            var at = critterHomes[i].Transform.Position;
            // Added to the first height, not the present one, so nothing piles up over the frames:
            // a home at 2 with a wave value of 0.1 stands at 2.1. A home without a speed would put
            // the index out of range.
            float height = critterInitYPos[i] + waveAnimation.Evaluate(Time.Now * critterWaveSpeed[i]);
            critterHomes[i].Transform.Position = new Vector3(at.x, height, at.z);
        }
    }

    private void GeyserController_OnPumpComplete()
    {
        // Nothing in this class sets it back, so the homes stay at their last height, even when
        // the pump is reset.
        isCritterMotionOn = false;
        foreach (var home in critterHomes)
            if (home.Critter != null) home.Critter.ForceFleeState();
    }
}
