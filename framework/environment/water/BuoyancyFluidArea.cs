/*
 * Keeps the list of bodies in one trigger volume and the surface they are measured against. The
 * zone's enter and exit events lead to ItemEntered and ItemExited, which list or drop the body,
 * hook or unhook its reports, and tell BuoyancyManager when the area has something in it or is
 * empty. Those reports go out again through the area's own events.
 * ApplyBuoyancyForcesToAllBodiesWithin and ManualUpdate hand each call down to the bodies that
 * name this area as their active one. Depth is the sampled wave height, if an ocean was found,
 * less the signed distance to FluidPlane.
 */
using QuillfenVR.Environment;

namespace QuillfenVR;

/// <summary>A body's test point went under (true) or came out, so fast, there.</summary>
public delegate void BuoyancyPointEventHandler(BuoyancyBodyController body, Vector3 point, Vector3 velocity, bool isUnderwater);

/// <summary>Water that items float in: a trigger volume with a flat surface, or one that follows the ocean's waves.</summary>
/// <remarks>Who moves the surface calls <see cref="ForceRefreshFluidPlane"/>.</remarks>
public class BuoyancyFluidArea : Component
{
    public enum BodyType { River, Ocean, Tub, DeepSea, Pool }

    // What rests at the surface, as a share of itself under water.
    private const float LeastAfloat = 0.42f, MostAfloat = 0.58f;

    [Authored] private WorldItem worldItem;
    [Authored] private BodyType areaBodyType = BodyType.Tub;

    /// <summary>Lies in the surface; its up is the surface's normal.</summary>
    [Authored] private Transform surfacePlanePoint;
    /// <summary>
    /// Makes OnEnabled look up the ocean through environmentSettingsManagerUOD; while none is
    /// found, the surface is the bare plane.
    /// </summary>
    [Authored] private bool usePatchOceanForOceanHeight;
    [Authored] private UniqueObjectData environmentSettingsManagerUOD;
    [Authored] private bool useEffectCulling = true, forceNoVisualEffects, forceNoAudioEffects;
    [Authored] private BaseCollectionZone baseCollectionZone;
    [Authored] private FlowSurface flowSurface;

    /// <summary>Knows what floats here for fish to eat.</summary>
    [Authored] private EdibleItemCollectionZone edibleItemCollectionZone;

    // What fills a cup that is dipped in: its kind, and where its colour and its warmth come from.
    [Authored] private ParticleCollectionZone associatedParticleCollectionZone;
    [Authored] private TemperatureModifierArea temperatureModifierArea;
    [Authored] private WorldItemData fluidType;
    [Authored] private float dragWhenFullySubmerged = 4.5f, angularDragWhenFullySubmerged = 4f;
    [Authored] private bool useUnderwaterAudioEffects = true;
    [Authored] private float buoyanceMultiplier = 1f;

    /// <summary>
    /// Holds a body at most once. Where waters overlap a body may be in the lists of several areas,
    /// and its ActiveFluidArea decides which of them drives it.
    /// </summary>
    private readonly List<BuoyancyBodyController> allBuoyancyBodiesWithin = [];
    private EnvironmentSettingsManager manager;
    private PatchOcean ocean;

    /// <summary>
    /// Raised last in ItemEntered, when the body is listed and its reports are already passed on.
    /// </summary>
    public event Action<BuoyancyFluidArea, BuoyancyBodyController> OnBodyEntered;
    public event Action<BuoyancyFluidArea, BuoyancyBodyController> OnBodyExited;

    // What its bodies report.
    public event BuoyancyPointEventHandler OnPointChangedUnderwaterState;
    /// <summary>
    /// Names the body but not the area; a listener that needs the water reads body.ActiveFluidArea.
    /// </summary>
    public event Action<BuoyancyBodyController> OnBodyMovedWhilePartiallyUnderwater;
    public event Action<BuoyancyBodyController> OnBodyMovedWhileCompletelyUnderwater;

    public WorldItem WorldItem => worldItem;
    public BodyType AreaBodyType => areaBodyType;
    public bool UseEffectCulling => useEffectCulling;
    public bool ForceNoVisualEffects => forceNoVisualEffects;
    public bool ForceNoAudioEffects => forceNoAudioEffects;
    public FlowSurface FlowSurface => flowSurface;
    public EdibleItemCollectionZone EdibleItemCollectionZone => edibleItemCollectionZone;
    public ParticleCollectionZone AssociatedParticleCollectionZone => associatedParticleCollectionZone;
    public TemperatureModifierArea TemperatureModifierArea => temperatureModifierArea;
    public WorldItemData FluidType => fluidType;
    public float DragWhenFullySubmerged => dragWhenFullySubmerged;
    public float AngularDragWhenFullySubmerged => angularDragWhenFullySubmerged;
    public bool UseUnderwaterAudioEffects => useUnderwaterAudioEffects;
    public float BuoyanceMultiplier => buoyanceMultiplier;

    /// <summary>
    /// Setting this doesn't touch SurfaceHeight, and the next ForceRefreshFluidPlane overwrites it
    /// if there is a surfacePlanePoint.
    /// </summary>
    public Plane FluidPlane { get; set; }
    /// <summary>
    /// World height of surfacePlanePoint or, without one, of this object; waves aren't counted in.
    /// </summary>
    public float SurfaceHeight { get; private set; }

    /// <summary>False where waves keep everything moving.</summary>
    public bool AllowBodiesToSuspendAtSurface { get; set; }

    // ---- life ----

    protected override void OnCreated()
    {
        ForceRefreshFluidPlane();
        if (baseCollectionZone.DetectChildrenEnterExit) Log.Warning("BuoyancyFluidAreas should not be set to detect children", this);
    }

    protected override void OnEnabled()
    {
        // The water may have been moved while disabled, so the surface is read anew before any
        // body is taken in.
        ForceRefreshFluidPlane();
        // Takes in what is already inside before listening for later arrivals. The loop runs over
        // a copy, so a change to the zone's collection during ItemEntered can't break it.
        foreach (var entry in baseCollectionZone.ActivePhysicsItemsTriggerInfo.ToArray()) ItemEntered(entry.PhysicsItem, baseCollectionZone);
        baseCollectionZone.OnItemEnterTrigger += ItemEntered;
        baseCollectionZone.OnItemExitTrigger += ItemExited;
        if (usePatchOceanForOceanHeight) FollowOcean();
        // With no waves to follow the surface is still, so bodies may rest there; with an ocean,
        // FollowOcean has already decided.
        if (ocean == null) AllowBodiesToSuspendAtSurface = true;
        BuoyancyManager.Instance.RegisterFluidArea(this);
    }

    protected override void OnDisabled()
    {
        baseCollectionZone.OnItemEnterTrigger -= ItemEntered;
        baseCollectionZone.OnItemExitTrigger -= ItemExited;
        // Every body has to leave by ItemExited, or it would keep this area's handlers and go on
        // reporting to it.
        foreach (var entry in baseCollectionZone.ActivePhysicsItemsTriggerInfo.ToArray()) ItemExited(entry.PhysicsItem, baseCollectionZone);
        // The pattern tests the bare reference and ignores any overloaded ==. If FollowOcean
        // stopped for want of an ocean, nothing was subscribed and the removal does nothing.
        if (manager is not null) manager.OnOceanChangedOptimizedState -= Manager_OnOceanChangedOptimizedState;
        BuoyancyManager.Instance?.UnregisterFluidArea(this);
    }

    private void FollowOcean()
    {
        manager = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<EnvironmentSettingsManager>(environmentSettingsManagerUOD);
        if (manager == null) return;

        ocean = manager.Ocean;
        if (ocean == null)
        {
            Log.Error(
                $"FluidArea '{Name}' was set to use the ocean for height, but {environmentSettingsManagerUOD.Name}'s EnvironmentSettingsManager doesn't have an ocean.",
                this);
            return;
        }
        // An ocean that is drawn flat for speed is as still as a tub, so bodies may rest on it
        // until that state changes.
        AllowBodiesToSuspendAtSurface = manager.IsUsingOptimizedFlatOcean();
        manager.OnOceanChangedOptimizedState += Manager_OnOceanChangedOptimizedState;
    }

    private void Manager_OnOceanChangedOptimizedState(PatchOcean changed)
    {
        // On stronger devices the value set by FollowOcean stays as it was.
        if (!FenPlatformManager.IsPerformanceLevelBelowStandard) return;

        // When waves come back, all bodies lose their resting state. When the ocean goes flat,
        // only those about half under are put to rest: a share of 0.5 is, while 0.42 exactly or
        // 0.7 is not, and such a body goes on moving until it settles.
        AllowBodiesToSuspendAtSurface = manager.IsUsingOptimizedFlatOcean();
        foreach (var body in allBuoyancyBodiesWithin)
        {
            if (!AllowBodiesToSuspendAtSurface) body.RemoveFloatingOptimization();
            else if (body.PercentageUnderwater is > LeastAfloat and < MostAfloat) body.ForceSuspendAtSurface();
        }
    }

    // ---- surface ----

    public void ForceRefreshFluidPlane()
    {
        // Without a surfacePlanePoint the plane keeps its last value, and only SurfaceHeight is
        // refreshed.
        if (surfacePlanePoint != null) FluidPlane = new Plane(surfacePlanePoint.Up, surfacePlanePoint.Position);
        SurfaceHeight = (surfacePlanePoint != null ? surfacePlanePoint : Transform).Position.y;
        // A body at rest was settled for the old surface, so each one is released to find the new
        // one. RemoveFloatingOptimization must not change this list, since a foreach over a List
        // throws when it does.
        foreach (var body in allBuoyancyBodiesWithin) body.RemoveFloatingOptimization();
    }

    /// <summary>Metres below the surface, negative above it.</summary>
    /// <param name="position">In the world.</param>
    /// <param name="percentageOfWaveHeight">How much of the waves counts.</param>
    public float GetDistanceUnderWaterFromWorldPos(Vector3 position, float percentageOfWaveHeight) =>
        (ocean != null ? percentageOfWaveHeight * ocean.SampleLocalspaceOceanHeight(position) : 0f) - FluidPlane.DistanceTo(position);

    /// <summary>Metres across the water to where it ends, below 0 outside.</summary>
    public float DistanceToShore(Vector3 position)
    {
        // Stays at negative infinity, which reads as far outside, if the object has no collider.
        float farthest = float.NegativeInfinity;
        foreach (var component in SceneObject.Components)
        {
            if (component is not Collider collider) continue;

            // Only x and z matter below; how deep or high the position lies makes no difference.
            var (volume, way) = (collider.Bounds, Vector3.Abs(position - collider.Bounds.center));
            // The nearer side counts within one box, the best box among several. With half sizes 1
            // and 0.5, a place 0.7 and 0.1 from the middle gives min(0.3, 0.4) = 0.3; at 1.2 and
            // 0.1 it gives -0.2. BuoyancyEffect.InWater doubles this to get the widest ring that
            // fits.
            farthest = MathF.Max(farthest, MathF.Min(volume.extents.x - way.x, volume.extents.z - way.z));
        }
        return farthest;
    }

    /// <summary>
    /// Moves the point straight up or down, so x and z stay; neither waves nor the slope of a
    /// tilted plane count.
    /// </summary>
    public Vector3 GetClosestPointOnPlane(Vector3 point) => new(point.x, SurfaceHeight, point.z);

    /// <summary>The surface above a place as the map shows it.</summary>
    public Vector3 GetClosestPointOnPlane(Vector2 point) => new(point.x, SurfaceHeight, point.y);

    // ---- bodies ----

    // By number: what floats may wake something that leaves.
    public void ApplyBuoyancyForcesToAllBodiesWithin()
    {
        // Only the active area may push, or a body in two overlapping waters would be lifted
        // twice. Count is read again on each pass because the list may change meanwhile.
        for (int i = 0; i < allBuoyancyBodiesWithin.Count; i++)
            if (allBuoyancyBodiesWithin[i] is var body
                && ReferenceEquals(body.ActiveFluidArea, this)
                && body.SceneObject.ActiveInHierarchy)
            {
                body.ApplyBuoyancyForce();
            }
    }

    public void ManualUpdate()
    {
        // Unlike the forces, this also reaches bodies that are inactive in the hierarchy.
        for (int i = 0; i < allBuoyancyBodiesWithin.Count; i++)
            if (allBuoyancyBodiesWithin[i] is var body && ReferenceEquals(body.ActiveFluidArea, this)) body.ManualUpdate();
    }

    private void ItemEntered(PhysicsItem item, BaseCollectionZone zone)
    {
        var body = item.WorldItem.GetPropertyItem<BuoyancyBodyController>();
        // Any item that enters becomes able to float, even if it was made without a body
        // controller.
        if (body == null) body = item.Add<BuoyancyBodyController>();
        // A second entry must stop here, or the handlers would be hooked twice and each report
        // passed on twice.
        if (allBuoyancyBodiesWithin.Contains(body)) return;

        allBuoyancyBodiesWithin.Add(body);
        body.AddToFluidArea(this);
        body.OnPointChangedUnderwaterState += Body_OnPointChangedUnderwaterState;
        body.OnMovedWhilePartiallyUnderwater += Body_OnMovedWhilePartiallyUnderwater;
        body.OnMovedWhileCompletelyUnderwater += Body_OnMovedWhileCompletelyUnderwater;
        // Called for each new body, not just the first; the matching Remove comes once, when the
        // last has left.
        BuoyancyManager.Instance.Add(this);
        OnBodyEntered?.Invoke(this, body);
    }

    private void ItemExited(PhysicsItem item, BaseCollectionZone zone)
    {
        // Remove is both test and removal, so an item that was never listed, or has already left,
        // ends here.
        if (item.WorldItem.GetPropertyItem<BuoyancyBodyController>() is not { } body || !allBuoyancyBodiesWithin.Remove(body)) return;

        // The handlers come off only afterwards, so what the body reports while leaving is still
        // passed on.
        body.RemoveFromFluidArea(this);
        body.OnPointChangedUnderwaterState -= Body_OnPointChangedUnderwaterState;
        body.OnMovedWhilePartiallyUnderwater -= Body_OnMovedWhilePartiallyUnderwater;
        body.OnMovedWhileCompletelyUnderwater -= Body_OnMovedWhileCompletelyUnderwater;
        OnBodyExited?.Invoke(this, body);
        // The manager may already be gone when the scene closes, hence the null check that
        // ItemEntered does without.
        if (allBuoyancyBodiesWithin.Count == 0) BuoyancyManager.Instance?.Remove(this);
    }

    /// <summary>
    /// Passing reports on lets a listener subscribe once to the area instead of to each body that
    /// comes and goes.
    /// </summary>
    private void Body_OnPointChangedUnderwaterState(BuoyancyBodyController body, Vector3 point, Vector3 velocity, bool isUnderwater) =>
        OnPointChangedUnderwaterState?.Invoke(body, point, velocity, isUnderwater);

    private void Body_OnMovedWhilePartiallyUnderwater(BuoyancyBodyController body) => OnBodyMovedWhilePartiallyUnderwater?.Invoke(body);
    private void Body_OnMovedWhileCompletelyUnderwater(BuoyancyBodyController body) => OnBodyMovedWhileCompletelyUnderwater?.Invoke(body);
}
