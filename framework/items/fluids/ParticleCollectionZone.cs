using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>The liquid in a vessel: millilitres of each kind, with a common colour and temperature.</summary>
/// <remarks>World events name the fluid, and the item that holds it.</remarks>
[Needs(typeof(ParticleImpactZone))]
public class ParticleCollectionZone : Component
{
    public const int MAX_NUM_OF_PARTICLES_COLLECTED = 20;

    private const float LeastQuantity = 0.01f;
    private static readonly Color EmptyColor = new(1f, 1f, 1f, 0f);

    [Authored] private WorldItem collectionZoneWorldItem;
    [Authored] private TemperatureItem temperatureItem;
    [Authored] private PickupableItemCollectionZone containedItemCollectionZone;
    [Authored] private Transform surfaceLocationTransform;

    private readonly List<CollectedParticleQuantityInfo> particleQuantities = [];
    private readonly CombinedColorBuilder colorBuilder = new();

    /// <summary>The last one that ran out: what flows straight through a trough comes and goes in every frame.</summary>
    private CollectedParticleQuantityInfo spare;
    private Plane surfacePlane;
    private float totalVolumeCollected;
    private WorldItemData majorityFluidData;
    private bool isColorDirty = true;
    private Color lastCalculatedColor;

    public event Action<ParticleCollectionZone, WorldItemData> OnParticleTypeAdded;
    public event Action<ParticleCollectionZone, WorldItemData> OnParticleTypeRemoved;

    /// <summary>Another whole millilitre of a fluid.</summary>
    public event Action<ParticleCollectionZone, WorldItemData> OnParticleQuantityUnitAdded;

    /// <summary>Any addition, with the new quantity of that fluid. The total doesn't count it yet.</summary>
    public event Action<ParticleCollectionZone, WorldItemData, float> OnParticleIsCollecting;
    public event Action<ParticleCollectionZone> OnParticlesBeingRemoved;

    /// <summary>What has been collected of each fluid, in the order in which they first came.</summary>
    public List<CollectedParticleQuantityInfo> ParticleQuantities => particleQuantities;
    public WorldItem CollectionZoneWorldItem => collectionZoneWorldItem;

    /// <summary>The last fluid that was more than half of all when some of it was added.</summary>
    public WorldItemData MajorityFluidData => majorityFluidData;
    public TemperatureItem TemperatureItem => temperatureItem;

    /// <summary>Things that lie in the vessel, such as ice.</summary>
    public PickupableItemCollectionZone ContainedItemCollectionZone => containedItemCollectionZone;
    public float AvgTemperatureCelsius => temperatureItem != null ? temperatureItem.TemperatureCelsius : TemperatureManager.ROOM_TEMPERATURE_CELSIUS;

    protected override void OnCreated()
    {
        if (temperatureItem != null) return;

        if (collectionZoneWorldItem != null) temperatureItem = collectionZoneWorldItem.Get<TemperatureItem>();
        Log.Error(temperatureItem == null
            ? $"{collectionZoneWorldItem} contains a ParticleCollectionZone, so it needs a TemperatureItem."
            : $"{this} of {collectionZoneWorldItem}'s TemperatureItem reference was not assigned.", this);
    }

    public float GetTotalQuantity() => totalVolumeCollected;

    /// <summary>For a saved game.</summary>
    public SerializedParticleQuantityInfo[] Describe() => [.. particleQuantities.Select(static f => new SerializedParticleQuantityInfo(f))];

    /// <summary>Holds nothing but this from now on.</summary>
    public void Restore(IEnumerable<SerializedParticleQuantityInfo> saved)
    {
        Clear();
        foreach (var entry in saved.Where(static f => f is { Quantity: > 0f and < float.PositiveInfinity } && f.FluidData != null))
            ApplyParticleQuantity(entry.FluidData, entry.MixedColor, entry.Quantity, AvgTemperatureCelsius);
    }

    /// <summary>Of this very fluid or, failing that, of the first one that counts as it.</summary>
    public float GetQuantityOfFluidOfTypeInContainer(WorldItemData fluid)
    {
        if (Find(fluid) is { } exact) return exact.Quantity;

        foreach (var entry in particleQuantities)
            if (entry.FluidData.IsConsideredAs(fluid)) return entry.Quantity;
        return 0f;
    }

    public Color CalculateCombinedFluidColor(bool forceRecalculation)
    {
        if (!isColorDirty && !forceRecalculation) return lastCalculatedColor;

        float total = 0f; // also for who asks before the common one counts what comes in
        foreach (var entry in particleQuantities) total += entry.Quantity;
        colorBuilder.Clear();
        foreach (var entry in particleQuantities) colorBuilder.AddColor(entry.MixedColor, entry.Quantity, total);
        isColorDirty = false;
        return lastCalculatedColor = particleQuantities.Count == 0 ? EmptyColor : colorBuilder.GetCombinedResult();
    }

    // ---- in ----

    public void ApplyParticleQuantity(WorldItemData worldItemFluidData, Color fluidColor, float quantity, float temperature)
    {
        if (quantity <= 0f || worldItemFluidData == null) return;

        var entry = Find(worldItemFluidData) ?? AddType(worldItemFluidData);
        float before = entry.Quantity;
        entry.AddFluid(quantity, fluidColor);
        isColorDirty = true;
        if (MathF.Floor(before) < MathF.Floor(entry.Quantity)) OnParticleQuantityUnitAdded?.Invoke(this, worldItemFluidData);
        OnParticleIsCollecting?.Invoke(this, worldItemFluidData, entry.Quantity);

        totalVolumeCollected += quantity;
        if (temperatureItem != null)
        {
            float share = quantity / totalVolumeCollected;
            temperatureItem.ForceSetTemperature((share * temperature) + ((1f - share) * temperatureItem.TemperatureCelsius));
        }
        if (majorityFluidData != worldItemFluidData && entry.Quantity > totalVolumeCollected / 2f) majorityFluidData = worldItemFluidData;
        ReportAmount(worldItemFluidData, entry.Quantity);
        ReportTotal();
    }

    private CollectedParticleQuantityInfo Find(WorldItemData fluid)
    {
        foreach (var entry in particleQuantities)
            if (ReferenceEquals(entry.FluidData, fluid)) return entry;
        return null;
    }

    private CollectedParticleQuantityInfo AddType(WorldItemData fluid)
    {
        if (particleQuantities.Count >= MAX_NUM_OF_PARTICLES_COLLECTED) RemoveSmallestParticleCollectionAndDistributeAmongstTheOthers();
        var entry = spare ?? new();
        spare = null;
        entry.SetValuesDirectly(fluid, fluid.OverallColor, 0f);
        particleQuantities.Add(entry);
        isColorDirty = true;
        Report(WorldEvents.FLUID_ADDED_TO, fluid);
        OnParticleTypeAdded?.Invoke(this, fluid);
        return entry;
    }

    /// <summary>Makes room for another kind. Nobody will miss a few drops out of twenty fluids.</summary>
    private void RemoveSmallestParticleCollectionAndDistributeAmongstTheOthers()
    {
        var smallest = particleQuantities[0];
        foreach (var entry in particleQuantities)
            if (entry.Quantity < smallest.Quantity) smallest = entry;

        float quantity = smallest.Quantity;
        smallest.SetEmpty();
        particleQuantities.Remove(smallest);
        isColorDirty = true;
        ReportAmount(smallest.FluidData, 0f);
        ReportRemoved(smallest.FluidData);
        float share = quantity / particleQuantities.Count;
        foreach (var entry in particleQuantities)
        {
            entry.AddFluid(share, entry.MixedColor);
            ReportAmount(entry.FluidData, entry.Quantity);
        }
        ReportTotal();
    }

    // ---- out ----

    /// <summary>Takes from one fluid. Tells whether none of it is left, so that the next one has its place in the list.</summary>
    public void RemoveParticleQuantity(CollectedParticleQuantityInfo collection, float quantity, out bool wasCollectionRemoved)
    {
        wasCollectionRemoved = false;
        if (collection.Quantity <= 0f) return;

        wasCollectionRemoved = Take(collection, MathF.Min(collection.Quantity, quantity));
        FinishRemoval();
    }

    /// <summary>Takes from all fluids in proportion, into a record of what leaves.</summary>
    public void RemoveParticleQuantity(float quantity, FluidImpactParticleManager.FluidImpactDetails fluidImpactDetails)
    {
        fluidImpactDetails.Clear();
        if (quantity <= 0f || totalVolumeCollected <= 0f) return;

        fluidImpactDetails.particleColor = CalculateCombinedFluidColor(forceRecalculation: false);
        fluidImpactDetails.temperatureCelsius = AvgTemperatureCelsius;
        float ratio = MathF.Min(quantity / totalVolumeCollected, 1f);
        for (int i = 0; i < particleQuantities.Count;)
        {
            var entry = particleQuantities[i];
            float part = ratio * entry.Quantity;
            fluidImpactDetails.Add(entry.FluidData, entry.MixedColor, part);
            if (!Take(entry, part)) i++;
        }
        FinishRemoval();
    }

    public void Clear()
    {
        foreach (var entry in particleQuantities)
        {
            if (entry.Quantity <= 0f) continue;

            ReportAmount(entry.FluidData, 0f);
            Report(WorldEvents.FLUID_REMOVED_FROM, entry.FluidData);
            WorldEventsManager.Instance?.EventOccurredSingleItemWithAmount(Kind, WorldEvents.AMOUNT_CHANGE_ANY_FLUID, 0f);
            OnParticleTypeRemoved?.Invoke(this, entry.FluidData);
        }
        particleQuantities.Clear();
        isColorDirty = true;
        majorityFluidData = null;
        if (totalVolumeCollected <= 0f) return;

        totalVolumeCollected = 0f;
        OnParticlesBeingRemoved?.Invoke(this);
    }

    /// <summary>True when the fluid is gone: its last trace goes too, from the total as well.</summary>
    private bool Take(CollectedParticleQuantityInfo entry, float quantity)
    {
        entry.AddFluid(-quantity, default);
        bool isGone = entry.Quantity < LeastQuantity;
        if (isGone)
        {
            quantity += entry.Quantity;
            entry.SetEmpty();
            particleQuantities.Remove(entry);
        }
        isColorDirty = true;
        totalVolumeCollected = particleQuantities.Count == 0 ? 0f : MathF.Max(totalVolumeCollected - quantity, 0f);
        if (isGone) ReportRemoved(entry.FluidData);
        ReportAmount(entry.FluidData, entry.Quantity);
        ReportTotal();
        if (isGone) spare = entry;
        return isGone;
    }

    private void FinishRemoval()
    {
        if (particleQuantities.Count == 0) majorityFluidData = null;
        OnParticlesBeingRemoved?.Invoke(this);
    }

    // ---- surface ----

    /// <summary>Marks the liquid's surface: it lies there, and the transform's up is its normal.</summary>
    public void SetSurfaceLocationTransform(Transform t)
    {
        surfaceLocationTransform = t;
        if (t != null) surfacePlane = new Plane(t.Up, t.Position);
    }

    /// <summary>How far along a ray the surface lies, negative behind its start; 0 for one that runs along it, -1 without a surface.</summary>
    public float GetRayIntersectWithPlane(Ray ray)
    {
        if (surfaceLocationTransform == null) return -1f;

        surfacePlane = new Plane(surfaceLocationTransform.Up, surfaceLocationTransform.Position);
        surfacePlane.Intersects(ray, out float along);
        return along;
    }

    // ---- what the world hears ----

    private WorldItemData Kind => collectionZoneWorldItem != null ? collectionZoneWorldItem.Data : null;

    private void ReportRemoved(WorldItemData fluid)
    {
        Report(WorldEvents.FLUID_REMOVED_FROM, fluid);
        OnParticleTypeRemoved?.Invoke(this, fluid);
    }

    private void Report(string verb, WorldItemData fluid)
    {
        WorldEventsManager.Instance?.EventOccurredItemAppliedToItem(fluid, Kind, verb);
    }

    private void ReportAmount(WorldItemData fluid, float quantity)
    {
        WorldEventsManager.Instance?.EventOccurredItemAppliedToItemWithAmount(fluid, Kind, WorldEvents.AMOUNT_CHANGE, quantity);
    }

    private void ReportTotal()
    {
        WorldEventsManager.Instance?.EventOccurredSingleItemWithAmount(Kind, WorldEvents.AMOUNT_CHANGE_ANY_FLUID, totalVolumeCollected);
    }
}
