using QuillfenVR;
using static FishController;

public delegate void GrowthRequestedEventHandler(PlantableItem plant);
public delegate void FinishedGrowingEventHandler(PlantableItem plant);
public delegate void PlantDestroyedEventHandler(PlantableItem plant);

/// <summary>Makes a plant of an item. It has roots, and while it stands in soil, watering makes it grow.</summary>
/// <remarks>Growth is 0 to 1 between the smallest and the largest scale; sizes are radii in metres. Beside it: Growing, Styles.</remarks>
public partial class PlantableItem : PropertyItem
{
    /// <summary>What the plant looks like in one style.</summary>
    public struct MaterialAndColor
    {
        public Material material;
        public Color color;
        public FishColoring coloring;
    }

    internal const string FluidZoneName = "FluidZone";

    private const string ShrubSettingsPath = "ShrubSettings", RootsPath = "Prefabs/Forest/PlantRoots";
    private const float LeastWidth = 0.01f, SoilDepth = 0.005f;

    private static ShrubSettings shrubSettings;
    private static PlantRootsController rootsPrefab;

    /// <summary>Makes it shrink; all else that is poured on it is water to it.</summary>
    [Authored] private WorldItemData weedKillerData;
    [Authored] private Vector3 minGrowthScale = Vector3.One * 0.7f, maxGrowthScale = Vector3.One * 2f;

    /// <summary>The plant's radius at scale 1. Measured, unless the template has a fluid zone of its own.</summary>
    [Authored] private float neutralRadius = 0.05f;
    [Authored] private HighlightModel highlightModel;

    /// <summary>Makes roots of its own kind.</summary>
    [Authored] private BaseTemplateSpawner rootsSpawner;
    [Authored] private bool shouldRootsScale = true;

    /// <summary>What grows. Without one, all that hangs on the item does.</summary>
    [Authored] private Transform growthRoot;

    /// <summary>Open while the plant stands in soil.</summary>
    [Authored] private ParticleImpactZone fluidZone;

    private PhysicsItem physicsItem;
    private AttachItem attachItem;
    private PlantRootsController roots;
    private PlantShape ownShape;
    private Vector3 rootsPosRelToGrowthRoot;
    private float minRadius, maxRadius;

    /// <summary>It was watered, or poisoned: somebody must say how large it may be.</summary>
    public event GrowthRequestedEventHandler OnGrowthRequested;
    public event FinishedGrowingEventHandler OnFinishedGrowing;
    public event PlantDestroyedEventHandler OnPlantDestroyed;

    public float MinRadius => minRadius;
    public float MaxRadius => maxRadius;
    public Transform GrowthRoot => growthRoot;
    public PlantRootsController Roots => roots;
    public HighlightModel HighlightModel => highlightModel;

    /// <summary>None on items that look the same from everywhere.</summary>
    protected LODController LodController { get; private set; }

    public static void LoadResources() =>
        (shrubSettings, rootsPrefab) = (Assets.Load<ShrubSettings>(ShrubSettingsPath), Assets.Load<PlantRootsController>(RootsPath));

    public void SetWeedKillerData(WorldItemData data) => weedKillerData = data;
    public void SetFluidZoneEnabled(bool isEnabled) => fluidZone.SceneObject.SetActive(isEnabled);

    // ---- life ----
    protected override void FlexibleAwake()
    {
        LodController = Get<LODController>();
        physicsItem = Awake<PhysicsItem>();
        attachItem = Awake<AttachItem>();
        roots = rootsSpawner != null ? rootsSpawner.LastSpawnedObject.Get<PlantRootsController>() : SpawnRoots();
        if (growthRoot == null) growthRoot = (ownShape = new PlantShape(SceneObject, roots.Transform)).GrowthRoot;
        rootsPosRelToGrowthRoot = growthRoot.ToLocalPoint(roots.Transform.Position);
        if (highlightModel == null) highlightModel = Get<HighlightModel>();
        if (highlightModel != null) highlightModel.AddChild(roots.HighlightModel);
        RefreshPhysicsAndHighlights();
        if (fluidZone == null) CreateFluidZone();
        SetNeutralRadius(neutralRadius);
        SetFluidZoneEnabled(false);
        growth = desiredGrowth = Maths.InverseLerp(minGrowthScale.x, maxGrowthScale.x, 1f);
        ReflectGrowth();
        ReflectStyle();
    }

    private T Awake<T>() where T : PropertyItem, new()
    {
        var neighbour = Get<T>() ?? Add<T>();
        neighbour.AwakeIfNeeded();
        return neighbour;
    }

    /// <summary>Where the item is made to stand, or under its middle.</summary>
    private PlantRootsController SpawnRoots()
    {
        LoadResources();
        var bounds = physicsItem.LocalBounds;
        var foot = attachItem.GetAttachPoint(shrubSettings.ShrubAttachRelation);
        var position = foot != null ? foot.Transform.Position : Transform.ToWorldPoint(bounds.center + (Vector3.Down * bounds.extents.y));
        var rotation = foot != null ? foot.Transform.Rotation : Transform.Rotation * Quaternion.Euler(90f, 0f, 0f);
        var made = SpawnUtils.SpawnFromTemplate(rootsPrefab, position, rotation, Transform);
        made.Transform.LocalScale = Vector3.One;
        return made;
    }

    private void CreateFluidZone()
    {
        var bounds = physicsItem.LocalBounds;
        var zone = new SceneObject(FluidZoneName, growthRoot) { Layer = Layers.CONTAINER_HIGH_PRECISION_INT };
        zone.SetActive(false);
        fluidZone = zone.Add<ParticleImpactZone>();
        zone.Add<ParticleImpactZonePointer>().SetImpactZone(fluidZone);
        var box = zone.Add<BoxCollider>();
        (box.IsTrigger, box.Center, box.Size) = (true, bounds.center + (Vector3.Up * SoilDepth), bounds.Size);
        neutralRadius = MathF.Max((bounds.Size.x + bounds.Size.z) * 0.25f, LeastWidth) - LeastWidth;
    }

    public void SetNeutralRadius(float metres)
    {
        neutralRadius = metres;
        (minRadius, maxRadius) = (minGrowthScale.x * metres, maxGrowthScale.x * metres);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (PickupableItem != null)
        {
            PickupableItem.OnGrabbedWasNotSwappedBetweenHands += Item_OnGrabbed;
            PickupableItem.OnReleasedWasNotSwappedBetweenHands += Item_OnReleased;
        }
        attachItem.OnAttachedToParent += AttachItem_OnAttachedToParent;
        attachItem.OnDetachedFromParent += AttachItem_OnDetachedFromParent;
        fluidZone.OnSpecificParticleAppliedUpdate += FluidZone_OnFluid;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        StopGrowing();
        if (PickupableItem is not null)
        {
            PickupableItem.OnGrabbedWasNotSwappedBetweenHands -= Item_OnGrabbed;
            PickupableItem.OnReleasedWasNotSwappedBetweenHands -= Item_OnReleased;
        }
        attachItem.OnAttachedToParent -= AttachItem_OnAttachedToParent;
        attachItem.OnDetachedFromParent -= AttachItem_OnDetachedFromParent;
        fluidZone.OnSpecificParticleAppliedUpdate -= FluidZone_OnFluid;
        Transform.StopTweens();
        Transform.LocalScale = Vector3.One;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        OnPlantDestroyed?.Invoke(this);
        if (!roots || IsGoing(SceneObject)) return;

        ownShape?.GiveBack();
        if (highlightModel != null) highlightModel.RemoveChild(roots.HighlightModel);
        if (roots.AttachPoint.HasParent) LeaveSoil();
        Destroy(roots.SceneObject);
        physicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
        StateChanged();
    }

    /// <summary>The whole item ends, and not only this behaviour: nothing on it need be put right.</summary>
    internal static bool IsGoing(SceneObject item)
    {
        for (var at = item.Transform; at is not null; at = at.Parent)
            if (at.SceneObject.IsDoomed) return true;
        return false;
    }

    /// <summary>Without roots it can't stand there any more, except on a machine that takes anything.</summary>
    private void LeaveSoil()
    {
        var parent = roots.AttachPoint.ParentPoint.AttachItem;
        roots.AttachPoint.ForceDetach(playEffects: false);
        attachItem.UnregisterAttachPoint(roots.AttachPoint);
        if (!parent.TryGet(out ShrubMakerController maker)) return;

        maker.Assimilator.Assimilate(attachItem);
        attachItem.ForceAttachTo(parent, playEffects: false, mute: true);
    }

    // ---- taken, and hung elsewhere ----
    private void Item_OnGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        roots.NotifyGrabbed();
        StopGrowing();
    }

    private void Item_OnReleased(GrabbableItem item, InteractionHandController hand) => roots.NotifyReleased();

    protected virtual void AttachItem_OnAttachedToParent(AttachItem item, Attachment attachment)
    {
        if (attachment.ChildPoint != roots.AttachPoint) roots.Disappear();
    }

    protected virtual void AttachItem_OnDetachedFromParent(AttachItem item, Attachment attachment)
    {
        if (roots && attachment.ChildPoint != roots.AttachPoint) roots.Appear();
    }
}
