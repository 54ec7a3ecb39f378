using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Becomes clean, or whatever its other material shows, when enough of one fluid has hit it, or when it is dunked.</summary>
public class LiquidChangingItem : PropertyItem
{
    [Authored] private WorldItemData fluidNeededData;
    [Authored] private Material changedMaterial;
    [Authored] private Renderer[] renderersToChange = [];
    [Authored] private BuoyancyBodyController buoyancyController;
    [Authored] private ParticleImpactZone particleZone;

    /// <summary>Other fluids set it back.</summary>
    [Authored] private float MLtoClean = 10f;

    /// <summary>Lift of the changed thing, by which what sank comes up again; 0 leaves it as it was.</summary>
    [Authored] private float changedBuoyance;

    [SaveAndLoad] private bool clean;
    private float MLApplied;

    public bool Clean => clean;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        particleZone.OnSpecificParticleAppliedUpdate += Fluid_OnApplied;
        if (buoyancyController != null) buoyancyController.OnMovedWhileCompletelyUnderwater += Dunked;
        if (clean) CleanItem();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        particleZone.OnSpecificParticleAppliedUpdate -= Fluid_OnApplied;
        if (buoyancyController is not null) buoyancyController.OnMovedWhileCompletelyUnderwater -= Dunked;
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        if (clean) CleanItem();
    }

    private void Dunked(BuoyancyBodyController body)
    {
        if (!clean) CleanItem();
    }

    private void Fluid_OnApplied(ParticleImpactZone zone, WorldItemData fluid, float amount, Vector3 position)
    {
        MLApplied = fluid == fluidNeededData ? MLApplied + amount : MathF.Max(MLApplied - amount, 0f);
        if (MLApplied >= MLtoClean) CleanItem();
    }

    public void CleanItem()
    {
        clean = true;
        foreach (var renderer in renderersToChange) renderer.SharedMaterial = changedMaterial;
        if (buoyancyController && changedBuoyance > 0f) buoyancyController.BuoyanceMultiplier = changedBuoyance;
        WorldEventsManager.Instance?.EventOccurredItemAppliedToItem(fluidNeededData, WorldItem.Data, WorldEvents.LIQUID_MODIFIED_ITEM);
        StateChanged();
    }
}
