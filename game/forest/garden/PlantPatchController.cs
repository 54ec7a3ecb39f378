/*
 * Keeps a list of the plants on a piece of soil and settles how wide each may grow. Attaching a
 * plant or its request to grow queues one resolution, which runs a moment later for all of them.
 * ResolvePlants reads places and wished radii, lets PushApart compare the pairs, and only then
 * tells each plant its radius. Listeners hear of plants that come, go or finish growing. The three
 * lists share their indexes, so Add and Remove must change them together.
 */
using System.Runtime.InteropServices;
using QuillfenVR;

/// <summary>A piece of soil. Plants stand anywhere on it, and none grows into another: the one that is watered pushes its neighbours back.</summary>
public class PlantPatchController : Component
{
    /// <summary>Metres along either side of the soil: farther neighbours never meet.</summary>
    private const float MAX_PLANT_RESOLUTION_DISTANCE = 0.5f;

    /// <summary>
    /// Short enough not to be noticed, long enough to gather several requests into one pass.
    /// </summary>
    private const float SecondsUntilResolved = 0.05f;

    [Authored] private AttachPoint plantAttachPoint;

    // In step, in the order in which the plants came.
    private readonly List<PlantableItem> plants = [];
    /// <summary>
    /// Filled in by ResolvePlants; between passes these values may be out of date.
    /// </summary>
    private readonly List<Vector2> plantCenters = [];
    private readonly List<float> plantDesiredRadii = [];
    private bool plantResolutionQueued;

    public event Action<PlantPatchController, PlantableItem> OnPlantAdded;
    public event Action<PlantPatchController, PlantableItem> OnPlantRemoved;
    public event Action<PlantPatchController> OnPlantGrowthChanged;

    public AttachPoint PlantAttachPoint => plantAttachPoint;
    public IReadOnlyList<PlantableItem> Plants => plants;
    public int NumPlants => plants.Count;

    /// <summary>Game time at which one came or went.</summary>
    public float LastPlantChangeTime { get; set; }

    /// <summary>
    /// The index is only good until a plant is removed, as those behind it move up.
    /// </summary>
    public PlantableItem GetPlant(int index) => plants[index];
    /// <summary>
    /// A copy, which stays as it is when plants come or go, unlike Plants.
    /// </summary>
    public PlantableItem[] GetAllPlants() => [.. plants];

    // ---- coming and going ----
    protected override void OnEnabled()
    {
        // Plants attached before this was enabled raise no event here any more, so they are
        // gathered by hand.
        foreach (var point in plantAttachPoint.IsParent ? plantAttachPoint.AttachedPoints : [])
            if (point.AttachItem.TryGet(out PlantableItem plant)) Add(plant);
        plantAttachPoint.OnChildAttached += Soil_OnChildAttached;
        plantAttachPoint.OnChildDetached += Soil_OnChildDetached;
        QueueResolution();
    }

    protected override void OnDisabled()
    {
        while (plants.Count > 0) Remove(plants[^1]);
        // The plants are let go first, so that each has lost its handlers and listeners have heard
        // of it.
        plantAttachPoint.OnChildAttached -= Soil_OnChildAttached;
        plantAttachPoint.OnChildDetached -= Soil_OnChildDetached;
    }

    private void Soil_OnChildAttached(AttachPoint point, Attachment attachment)
    {
        if (attachment.ChildItem.TryGet(out PlantableItem plant)) Add(plant);
        QueueResolution();
    }

    private void Soil_OnChildDetached(AttachPoint point, Attachment attachment)
    {
        if (attachment.ChildItem is { } item && item.Get<PlantableItem>() is { } plant) Remove(plant);
    }

    private void Add(PlantableItem plant)
    {
        // A plant can be found on enabling and also be reported by the event; a second entry would
        // subscribe twice.
        if (plants.Contains(plant)) return;

        plants.Add(plant);
        // Placeholders that keep the lists in step until the next pass.
        plantCenters.Add(default);
        plantDesiredRadii.Add(0f);
        plant.SetFluidZoneEnabled(true);
        plant.OnGrowthRequested += Plant_OnGrowthRequested;
        plant.OnFinishedGrowing += Plant_OnFinishedGrowing;
        // A destroyed plant takes itself off the lists this way, without being detached first.
        plant.OnPlantDestroyed += Remove;
        // Written before the event, because the flower combiner compares this time to see whether
        // changes have ended.
        LastPlantChangeTime = Time.Now;
        OnPlantAdded?.Invoke(this, plant);
    }

    private void Remove(PlantableItem plant)
    {
        int at = plants.IndexOf(plant);
        // Detaching and destroying may both report the same plant; the second report ends here.
        if (at < 0) return;

        plants.RemoveAt(at);
        plantCenters.RemoveAt(at);
        plantDesiredRadii.RemoveAt(at);
        plant.SetFluidZoneEnabled(false);
        plant.OnGrowthRequested -= Plant_OnGrowthRequested;
        plant.OnFinishedGrowing -= Plant_OnFinishedGrowing;
        plant.OnPlantDestroyed -= Remove;
        LastPlantChangeTime = Time.Now;
        OnPlantRemoved?.Invoke(this, plant);
    }

    private void Plant_OnGrowthRequested(PlantableItem plant) => QueueResolution();
    private void Plant_OnFinishedGrowing(PlantableItem plant) => OnPlantGrowthChanged?.Invoke(this);

    // ---- who may grow how far ----
    private void QueueResolution()
    {
        // Further requests join the pass that is already waiting.
        if (plantResolutionQueued) return;

        plantResolutionQueued = true;
        TimeManager.Invoke(ResolvePlants, SecondsUntilResolved);
    }

    private void ResolvePlants()
    {
        if (!plantResolutionQueued) return;

        // Cleared before the work, so that a request made during this pass queues another one.
        plantResolutionQueued = false;
        for (int i = 0; i < plants.Count; i++)
        {
            if (plants[i] == null) continue;

            // The soil lies in the local x and y plane; height above it doesn't count.
            var place = plants[i].Transform.LocalPosition;
            (plantCenters[i], plantDesiredRadii[i]) = (new(place.x, place.y), plants[i].DesiredRadius);
        }
        // Each pair meets once, as PushApart looks only at later plants. A wished radius of 0
        // takes no part.
        for (int i = 0; i < plants.Count - 1; i++)
            if (plants[i] != null && plantDesiredRadii[i] is not 0f and var radius) PushApart(i, radius);

        // Told only after all pairs are done, so no plant starts towards a radius that a later
        // pair still changes.
        for (int i = 0; i < plants.Count; i++)
            if (plants[i] != null) plants[i].GrowToRadius(plantDesiredRadii[i]);
    }

    /// <param name="radius">Of the plant at that place, as it was before it met the first of the others.</param>
    private void PushApart(int i, float radius)
    {
        // Writes go straight into the list, which must not grow or shrink while the span is in
        // use.
        var radii = CollectionsMarshal.AsSpan(plantDesiredRadii);
        for (int j = i + 1; j < plants.Count; j++)
        {
            if (plants[j] == null || radii[j] == 0f) continue;

            var way = plantCenters[i] - plantCenters[j];
            // A cheap test for each axis before the root is taken. Plants 0.4 apart on both axes,
            // about 0.57 m, still go on to the next test.
            if (MathF.Abs(way.x) > MAX_PLANT_RESOLUTION_DISTANCE || MathF.Abs(way.y) > MAX_PLANT_RESOLUTION_DISTANCE) continue;

            float overlap = radius + radii[j] - way.Length;
            // Circles that only touch are left alone.
            if (overlap <= 0f) continue;

            // The one that is watered keeps its size, or else the larger one; the other gives way first.
            bool firstKeeps = plants[i].WantsToIncreaseRadius != plants[j].WantsToIncreaseRadius ? plants[i].WantsToIncreaseRadius : radius > radii[j];
            // With equal wishes and equal radii the later plant keeps its size, since the
            // comparison is strict.
            var (keeps, yields) = firstKeeps ? (i, j) : (j, i);
            float kept = firstKeeps ? radius : radii[j], yielded = firstKeeps ? radii[j] : radius;
            // For a single pair: 0.2 keeps, 0.15 yields with a minimum of 0.1, and they stand 0.25
            // apart. The overlap is 0.1; the yielding one can give only 0.05 and ends at 0.1.
            radii[yields] = MathF.Max(plants[yields].MinRadius, yielded - overlap);
            // What the yielding plant couldn't give falls to the other: in that example 0.05,
            // which takes 0.2 down to 0.15. Neither goes below its minimum, even if some overlap
            // is left.
            float rest = overlap - (yielded - radii[yields]);
            radii[keeps] = rest > 0f ? MathF.Max(plants[keeps].MinRadius, kept - rest) : kept;
        }
    }
}
