using QuillfenVR;

/// <summary>Hands on whatever water falls on it, for as long as it does.</summary>
public class WaterRelay : Component
{
    [Authored] private ParticleImpactZone impactController;

    /// <summary>Keeps what has arrived until it is poured on.</summary>
    [Authored] private ParticleCollectionZone collectionZone;

    /// <summary>Whichever of them looks down pours.</summary>
    [Authored] private GravityDispensingItem[] dispensingItem = [];
    [Authored] private ParticleSystem supportingParticle;

    /// <summary>Seconds that it pours on after the last drop.</summary>
    [Authored] private float timeToStopDispensingFluid = 0.25f;

    private readonly FluidImpactParticleManager.FluidImpactDetails impactDetails = new();
    private float timeParticleLastHit;
    private bool pours;

    protected override void OnEnabled()
    {
        impactController.OnAnyParticleAppliedUpdate += WaterArrived;
        Pour(false);
    }

    protected override void OnDisabled() => impactController.OnAnyParticleAppliedUpdate -= WaterArrived;

    protected override void OnFrame()
    {
        if (pours && Time.Now > timeParticleLastHit) Pour(false);
    }

    protected virtual void WaterArrived(ParticleImpactZone zone, ParticleImpactZone.ParticleImpactParams water)
    {
        if (collectionZone.MajorityFluidData is { } fluid)
            foreach (var spout in dispensingItem)
                if (spout.FluidToDispense != fluid) spout.SetFluidToDispense(fluid);
        collectionZone.RemoveParticleQuantity(water.totalAmountOfFluid, impactDetails);
        if (!pours) Pour(true);
        timeParticleLastHit = Time.Now + timeToStopDispensingFluid;
    }

    private void Pour(bool on)
    {
        pours = on;
        foreach (var spout in dispensingItem) spout.Enabled = on;
        if (supportingParticle == null) return;

        if (on) supportingParticle.Play();
        else supportingParticle.Stop();
    }
}
