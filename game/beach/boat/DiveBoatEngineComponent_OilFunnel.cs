/*
 * Adds up what drains through the funnel and completes this engine part once enough of the
 * required fluid has passed.
 */
using QuillfenVR;

/// <summary>Wants so much of one fluid through its funnel.</summary>
public class DiveBoatEngineComponent_OilFunnel : DiveBoatEngineComponentController
{
    [Authored] private LiquidFunnelController funnel;

    /// <summary>Millilitres.</summary>
    [Authored] private float fluidRequired = 100f;
    [Authored] private WorldItemData requiredFluidData;

    /// <summary>
    /// Pours add up: 60 and then 50 make 110, which meets the default of 100. Other fluids neither
    /// add nor subtract.
    /// </summary>
    private float fluidDrained;

    protected override void OnEnabled() => funnel.OnFluidDrained += Funnel_OnFluidDrained;
    protected override void OnDisabled() => funnel.OnFluidDrained -= Funnel_OnFluidDrained;

    private void Funnel_OnFluidDrained(LiquidFunnelController from, float amount, WorldItemData fluid)
    {
        if (IsComplete || fluid != requiredFluidData) return;

        fluidDrained += amount;
        if (fluidDrained >= fluidRequired) CompleteComponent();
    }
}
