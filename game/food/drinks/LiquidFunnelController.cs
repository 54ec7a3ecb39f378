using QuillfenVR;

/// <summary>Lets out below what is poured in above.</summary>
public class LiquidFunnelController : Component
{
    [Authored] private FluidContainerController fluidContainer;

    /// <summary>Millilitres.</summary>
    [Authored] private float drainPerSecond = 100f;
    [Authored] private Transform drainPosition;

    /// <summary>Each frame, with how much of what should leave.</summary>
    public event Action<LiquidFunnelController, float, WorldItemData> OnFluidDrained = delegate { };

    protected override void OnFrame()
    {
        if (fluidContainer.FluidFullPercent <= 0f) return;

        float amount = drainPerSecond * Time.Delta;
        fluidContainer.ManualPourLiquid(amount, drainPosition.Position);
        OnFluidDrained(this, amount, fluidContainer.CurrMajorityFluidData);
    }
}
