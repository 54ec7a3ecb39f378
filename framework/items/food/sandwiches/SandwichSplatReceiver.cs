namespace QuillfenVR;

/// <summary>Catches what is poured on a face, and makes a splat of it once there is enough of one fluid.</summary>
public class SandwichSplatReceiver : Component
{
    private const float TriggerPerRadius = 1.5f;

    /// <summary>Millilitres.</summary>
    [Authored] private float splatFluidThreshold = 1f;

    /// <summary>Seconds between two.</summary>
    [Authored] private float splatTimeout = 0.2f;
    [Authored] private BoxCollider fluidTrigger;
    [Authored] private ParticleImpactZone fluidImpactZone;

    // With anything on the white list, only that; otherwise all but the black list.
    [Authored] private List<WorldItemData> fluidBlacklist = [], fluidWhitelist = [];

    private readonly Dictionary<WorldItemData, float> collectedFluidQuantities = [];
    private float radius, biteRatio, lastSplatTime;
    private AttachPoint targetAttachPoint, comparedAttachPoint;
    private SandwichFaceOrientation orientation;

    protected override void OnEnabled() => fluidImpactZone.OnSpecificParticleAppliedUpdate += FluidImpactZone_OnFluid;

    protected override void OnDisabled()
    {
        collectedFluidQuantities.Clear();
        fluidImpactZone.OnSpecificParticleAppliedUpdate -= FluidImpactZone_OnFluid;
    }

    /// <summary>Splats go onto the target. What lies on the compared point decides how they look, and how much of them is eaten.</summary>
    public void Init(SandwichFaceOrientation side, AttachPoint target, AttachPoint compared) =>
        (orientation, targetAttachPoint, comparedAttachPoint) = (side, target, compared);

    public void SetRadius(float newRadius)
    {
        radius = newRadius;
        RefreshFluidTrigger();
    }

    /// <summary>The eaten part of the face, 0 to 1.</summary>
    public void SetBiteRatio(float ratio)
    {
        biteRatio = ratio;
        RefreshFluidTrigger();
    }

    internal void SetBites(EdibleItem edible) => SetBiteRatio(edible.NumberOfBitesTaken / (float)edible.TotalNumOfBites);

    private void RefreshFluidTrigger()
    {
        float width = radius * TriggerPerRadius;
        fluidTrigger.Size = new Vector3(width, width * (1f - biteRatio), fluidTrigger.Size.z);
        fluidTrigger.Center = new Vector3(0f, -0.5f * biteRatio * width, fluidTrigger.Center.z);
    }

    // ---- which fluids ----
    public void AddFluidToBlacklist(WorldItemData fluid) => Add(fluidBlacklist, fluid);
    public void RemoveFluidFromBlacklist(WorldItemData fluid) => fluidBlacklist.Remove(fluid);
    public void ClearFluidBlacklist() => fluidBlacklist.Clear();
    public void AddFluidToWhitelist(WorldItemData fluid) => Add(fluidWhitelist, fluid);
    public void RemoveFluidFromWhitelist(WorldItemData fluid) => fluidWhitelist.Remove(fluid);
    public void ClearFluidWhitelist() => fluidWhitelist.Clear();
    public bool IsAcceptedFluidData(WorldItemData fluid) => fluidWhitelist.Count > 0 ? fluidWhitelist.Contains(fluid) : !fluidBlacklist.Contains(fluid);

    private static void Add(List<WorldItemData> list, WorldItemData fluid)
    {
        if (!list.Contains(fluid)) list.Add(fluid);
    }

    // ---- fluid arrives ----
    private void FluidImpactZone_OnFluid(ParticleImpactZone zone, WorldItemData fluid, float quantity, Vector3 position) => ApplyFluidQuantity(fluid, quantity);

    /// <summary>Millilitres. What can't become a splat yet is kept for later.</summary>
    public void ApplyFluidQuantity(WorldItemData fluid, float quantity)
    {
        if (Transform.Forward.y <= 0f || !IsAcceptedFluidData(fluid)) return;

        float collected = collectedFluidQuantities.GetValueOrDefault(fluid) + quantity;
        if (collected >= splatFluidThreshold && IsThereRoom)
        {
            if (LastSplat is not { } last || last.FluidData != fluid) MakeSplat(fluid);
            collected = 0f;
        }
        collectedFluidQuantities[fluid] = collected;
    }

    private bool IsThereRoom => Time.Now - lastSplatTime > splatTimeout && targetAttachPoint.IsFreeToBeParent
        && targetAttachPoint.Thickness + SandwichManager.Instance.SplatThickness <= SandwichManager.Instance.MaxSandwichThickness;

    private AttachItem Below => comparedAttachPoint.HasChildren ? comparedAttachPoint.LastAttachedItem : comparedAttachPoint.AttachItem;
    private SandwichSplatItem LastSplat => comparedAttachPoint.HasChildren ? Below.WorldItem.GetPropertyItem<SandwichSplatItem>() : null;

    private void MakeSplat(WorldItemData fluid)
    {
        // On another sauce it takes another form.
        int variant = LastSplat is { NumVariants: > 1 } last ? last.VariantIndex + SharedRandom.Range(1, last.NumVariants) : -1;
        int bites = Below.WorldItem.GetPropertyItem<EdibleItem>()?.NumberOfBitesTaken ?? 0;
        lastSplatTime = Time.Now;
        SandwichManager.Instance.CreateSplat(fluid, radius, bites, variant, orientation, targetAttachPoint);
    }
}
