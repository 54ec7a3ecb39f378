/*
 * Switches two lists of scene objects in opposite ways each time the buoyancy body reports a
 * change of its underwater state, for as long as this component is enabled.
 */
using QuillfenVR;

/// <summary>Shows some things in the water, and others out of it.</summary>
public class SetActiveStateUnderWater : Component
{
    [Authored] private BuoyancyBodyController buoyancyBodyController;
    [Authored] private List<SceneObject> activeInWaterOnly = [], activeAboveWaterOnly = [];

    protected override void OnEnabled() => buoyancyBodyController.OnUnderwaterStateChange += Body_OnUnderwaterStateChange;
    protected override void OnDisabled() => buoyancyBodyController.OnUnderwaterStateChange -= Body_OnUnderwaterStateChange;

    private void Body_OnUnderwaterStateChange(BuoyancyBodyController body)
    {
        // Partly under counts as under: a body that only dips in shows this list and hides the
        // other.
        foreach (var thing in activeInWaterOnly) thing.SetActive(body.IsAnyPercentageUnderwater);
        foreach (var thing in activeAboveWaterOnly) thing.SetActive(!body.IsAnyPercentageUnderwater);
    }
}
