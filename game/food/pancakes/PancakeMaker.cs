/*
 * Turns fluid poured on a plate into a pancake and feeds it as more is poured. The first pour onto
 * a free plate spawns one through MakePancake, and later pours go to whatever pancake is attached.
 * Only one lies here at a time, since the attach point is checked before anything is made.
 */
using QuillfenVR;

/// <summary>A hot plate: what is poured on it becomes a pancake, whatever it is.</summary>
public class PancakeMaker : CookingStation
{
    [Authored] private PhysicsItem physicsItem;

    /// <summary>Where the pancake lies.</summary>
    [Authored] private AttachPoint stoveAttachPoint;
    [Authored] private ParticleImpactZone particleImpactZone;
    [Authored] private TemperatureModifierArea[] temperatureModifierAreas = [];

    /// <summary>No pancake begins while anything is in here.</summary>
    [Authored] private PickupableItemCollectionZone obstructionZone;
    [Authored] private PancakeItem pancakePrefab;

    public event Action<PancakeMaker, PancakeItem> OnCreatedPancake;

    /// <summary>The heat belongs to the place: the plate itself is warmed by it, too.</summary>
    protected override void OnCreated()
    {
        foreach (var area in temperatureModifierAreas)
        {
            // Under the plate's parent, the area no longer follows the plate when that is moved.
            area.Transform.SetParent(Transform.Parent);
            area.Get<BaseCollectionZone>().ForceRevalidatePhysicsItemInTrigger(physicsItem);
        }
    }

    protected override void OnEnabled() => particleImpactZone.OnSpecificParticleAppliedUpdate += Pour;
    protected override void OnDisabled() => particleImpactZone.OnSpecificParticleAppliedUpdate -= Pour;

    private void Pour(ParticleImpactZone zone, WorldItemData fluid, float quantity, Vector3 position)
    {
        // An attached item that is no pancake takes the pour without effect, and also keeps a new
        // one from being made.
        if (stoveAttachPoint.HasChildren)
            stoveAttachPoint.FirstAttachedItem.WorldItem.GetPropertyItem<PancakeItem>()?.ApplyFluidQuantity(fluid, quantity, comesFromStove: true);
        else if (obstructionZone.Count == 0) MakePancake(fluid);
    }

    private void MakePancake(WorldItemData fluid)
    {
        // The order matters: attaching makes the pancake read its batter and its size. With the
        // default values its radius equals the maximum, so without the step to 0 it would count as
        // fully grown.
        var pancake = SpawnUtils.SpawnFromTemplate(pancakePrefab, stoveAttachPoint.Transform.Position);
        pancake.SetWorldItemContents(fluid);
        pancake.SetNormalizedRadius(0f);
        pancake.AttachItem.ForceAttachTo(stoveAttachPoint, playEffects: true, mute: false);
        // It starts as warm as the air around it; without an active temperature scene it keeps its
        // own temperature.
        if (pancake.WorldItem.GetPropertyItem<TemperatureItem>() is { } warmth && TemperatureManager.Instance.ActiveTemperatureScene is { } air)
            warmth.ForceSetTemperature(air.TemperatureCelsius);
        OnCreatedPancake?.Invoke(this, pancake);
        ReportMade(pancake.WorldItem);
    }
}

/// <summary>
/// Collects pancakes only, and adds nothing else to the generic zone.
/// </summary>
public class PancakeItemCollectionZone : GenericPropertyItemCollectionZone<PancakeItem>;
