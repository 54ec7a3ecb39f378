/*
 * Makes one root for each set of loose things, all asleep below spawnersRoot, and turns the snaps
 * of a slider or hinge into the index of the set to lay out. The roots come from Setup or, if none
 * came before OnCreated, from the default templates. OnCreated then finds the spawners and home
 * points below them, OnStarted registers what brains must know there, and OnEnabled asks for the
 * first set. groupRoots, stashedItems and spawnersPerGroup share that index, so their order and
 * length must stay the same.
 */
using AddressableHandler;
using QuillfenVR;
using QuillfenVR.Brain;
using QuillfenVR.Saving;
using QuillfenVR.Teleportation;

/// <summary>A counter with several sets of loose things and one tray. Its selector lowers the
/// tray, what lies there is put aside, and up comes the next set.</summary>
public abstract partial class LooseContentsSwitcher : Component, IContinuousItemSupplier, IManualFixedUpdate
{
    // The slider counts if there is one. Its snaps are the sets.
    [Authored] private GrabbableSlider modeSlider;
    [Authored] private GrabbableHinge modeHinge;

    [Authored] private Transform spawnersRoot;
    [Authored] private Renderer[] renderersWithBaseMaterial = [];

    /// <summary>One for each set, shown with it.</summary>
    [Authored] private SceneObject[] indexToggles = [];

    /// <summary>What can be picked up in it belongs to the set.</summary>
    [Authored] private PickupableItemCollectionZone stashZone;
    [Authored] private TeleportZoneData myZone;
    [Authored] private Renderer[] renderersToHideWhenNotInZone = [];
    [Authored] private SceneObject[] defaultGroupRootTemplates = [];

    /// <summary>The sets wake once as they are made, before they wait for their turn.</summary>
    [Authored] private bool runRootsOnSpawn;

    // Things in a frame, or all at once for 0.
    [Authored] private int highPerfSpawnsPerFrame = 4, lowPerfSpawnsPerFrame = 2;

    /// <summary>
    /// Null until the sets are made, which is how Setup and OnCreated tell whether that is still to
    /// be done.
    /// </summary>
    private SceneObject[] groupRoots;
    /// <summary>
    /// By set, then by spawner. Holds just those that IsOfLooseThing lets through.
    /// </summary>
    private BaseTemplateSpawner[][] spawnersPerGroup;
    private ItemHomePoint[] homePoints;
    private int spawnsPerFrame;

    /// <summary>With the set, also when it lies there already.</summary>
    public event Action<int> OnContentsIndexSelected = delegate { };

    /// <summary>-1 while none is laid out.</summary>
    public int CurrentIndex { get; private set; } = -1;
    /// <summary>
    /// A hand door asks this when it shuts, so that a change which shuts the door itself doesn't
    /// set off a second one.
    /// </summary>
    public bool CanChangeIndex => changingIndexRoutine is null;
    public bool NoSlider => modeSlider == null;
    public bool NoHinge => modeHinge == null;

    private LimitedIndirectGrabbableController Selector => NoSlider ? modeHinge : modeSlider;
    /// <summary>
    /// False as well when there is no TeleportManager, and then renderersToHideWhenNotInZone stay
    /// hidden.
    /// </summary>
    protected bool IsPlayerHere => TeleportManager.Instance && TeleportManager.Instance.CurrentZoneData == myZone;

    // ---- setup ----
    public void Setup(SceneObject[] groupRootTemplates, Material baseMaterial, TeleportZoneData homeZone)
    {
        SetupGroups(groupRootTemplates, homeZone);
        foreach (var renderer in renderersWithBaseMaterial) renderer.SharedMaterial = baseMaterial;
    }

    public void Setup(SceneObject[] groupRootTemplates, AssetReferenceMaterial baseMaterial, TeleportZoneData homeZone)
    {
        SetupGroups(groupRootTemplates, homeZone);
        // The material is known only by reference here, so a loader gets the renderers, where the
        // other Setup can assign it at once.
        Add<AddressableLoader_Material>().Init(baseMaterial, renderersWithBaseMaterial);
    }

    private void SetupGroups(SceneObject[] templates, TeleportZoneData homeZone)
    {
        // Comes before the refresh, since IsPlayerHere compares with it. A second Setup still
        // changes the zone, though its templates are refused.
        myZone = homeZone;
        SetupSpawnerRootParents(templates);
        RefreshZoneRenderers();
    }

    private void SetupSpawnerRootParents(SceneObject[] templates)
    {
        // The first call wins, even with an empty array. New roots would no longer match the lists
        // that OnCreated builds from the old ones.
        if (groupRoots is not null)
        {
            Log.Error($"Tried to setup spawner root parents when they had already been set up on {Name}", this);
            return;
        }
        groupRoots = Array.ConvertAll(templates, template =>
        {
            var root = SpawnUtils.SpawnFromTemplate(template, template.Transform.Position, template.Transform.Rotation, spawnersRoot, spawnDeactivated: !runRootsOnSpawn);
            root.SetActive(false);
            // Replaces the template's world pose used for spawning, so a set sits right at
            // spawnersRoot wherever its template stood.
            root.Transform.SetLocalPose(Vector3.Zero, Quaternion.Identity);
            root.Transform.LocalScale = Vector3.One;
            return root;
        });
    }

    // ---- life ----
    protected override void OnCreated()
    {
        spawnsPerFrame = FenPlatformManager.IsPerformanceLevelBelowStandard ? lowPerfSpawnsPerFrame : highPerfSpawnsPerFrame;
        originalSlidePosition = slideTransform.LocalPosition;
        // All the lists below are built from groupRoots, so it must be filled by now.
        if (groupRoots is null) SetupSpawnerRootParents(defaultGroupRootTemplates);
        stashedItems = Array.ConvertAll(groupRoots, static _ => new List<PickupableItem>());
        // The roots are asleep, so without includeInactive the search would miss what lies in
        // them. The points of all sets go into one flat list.
        homePoints = [.. groupRoots.SelectMany(static root => root.AllBelow<ItemHomePoint>(includeInactive: true))];
        // The filter also acts: it spawns fixed things while it sorts, so running it again over
        // the same spawners would make them twice.
        spawnersPerGroup = Array.ConvertAll(groupRoots, static root => Array.FindAll(root.AllBelow<BaseTemplateSpawner>(includeInactive: true), IsOfLooseThing));
    }

    /// <summary>What can't be picked up stands there for good, and is made at once.</summary>
    private static bool IsOfLooseThing(BaseTemplateSpawner spawner)
    {
        if (spawner.SpawnsByItself) return false;
        // A spawner without a template counts as loose too. A cup whose template has a
        // PickupableItem stays in the list; a rack without one is spawned below and left out.
        if (BaseTemplateSpawner.GetBaseLevelTemplateOfSpawner(spawner) is not { } template || template.Get<PickupableItem>() != null) return true;

        // Below its spawner it sleeps and wakes with the set.
        spawner.SpawnObject().Transform.SetParent(spawner.Transform);
        return false;
    }

    /// <summary>Brains know what sleeps in a set that has yet to be shown.</summary>
    protected override void OnStarted()
    {
        foreach (var unique in SceneObject.AllBelow<UniqueObject>(includeInactive: true)) unique.Register();
        foreach (var instance in SceneObject.AllBelow<BrainControlledObjectInstance>(includeInactive: true))
        {
            // The modules find their instance before it registers.
            foreach (var module in instance.SceneObject.All<BrainControlledModule>()) module.FindParentInstance();
            instance.RegisterIfNeeded(autoStart: false);
        }
    }

    protected override void OnEnabled()
    {
        ShowSliding(isSliding: false);
        if (Selector is { } selector)
        {
            // Below 0 no snap is current, so the initial one is taken: with -1 and an initial snap
            // of 2, set 2 is asked for. It is muted, as no hand chose it.
            SetTargetIndex(selector.CurrentSnapIndex < 0 ? selector.InitialSnapIndex : selector.CurrentSnapIndex, force: false, mute: true);
            // Letting go at a snap and reaching one end in the same handler, so one move of the
            // selector may ask for the same index twice.
            selector.OnReleasedAtSnapIndex += Selector_OnSnapIndex;
            if (modeSlider != null) modeSlider.OnSnapIndexSelected += Selector_OnSnapIndex;
            else modeHinge.OnSnapIndexSelected += Selector_OnSnapIndex;
        }
        stashZone.OnPropertyItemExited += StashZone_OnItemExited;
        ItemRetrievalManager.Instance?.RegisterContinuousItemSupplier(this);
        TeleportManager.Instance?.OnTeleport += PlayerTeleported;
        SaveStateManager.Instance?.OnPreprocessSave += WillSave;
        // Teleports went unheard while this was disabled, so the renderers catch up here.
        RefreshZoneRenderers();
    }

    protected override void OnDisabled()
    {
        // Makes the same choice between slider and hinge as OnEnabled. If modeSlider were swapped
        // in between, the handlers would stay on the old one.
        if (Selector is { } selector)
        {
            selector.OnReleasedAtSnapIndex -= Selector_OnSnapIndex;
            if (modeSlider != null) modeSlider.OnSnapIndexSelected -= Selector_OnSnapIndex;
            else modeHinge.OnSnapIndexSelected -= Selector_OnSnapIndex;
        }
        stashZone.OnPropertyItemExited -= StashZone_OnItemExited;
        ItemRetrievalManager.Instance?.UnregisterContinuousItemSupplier(this);
        TeleportManager.Instance?.OnTeleport -= PlayerTeleported;
        SaveStateManager.Instance?.OnPreprocessSave -= WillSave;
    }

    /// <summary>
    /// Doesn't force, unlike a hand door being shut, which asks for the current index again to have
    /// the set refilled.
    /// </summary>
    private void Selector_OnSnapIndex(LimitedIndirectGrabbableController selector, int index) => SetTargetIndex(index, force: false, mute: false);

    protected virtual void PlayerTeleported(TeleportZone to, TeleportZone from) => RefreshZoneRenderers();
    /// <summary>
    /// A null zone gives false, so a teleport from nowhere doesn't count as leaving this one.
    /// </summary>
    protected bool IsMyZone(TeleportZone zone) => zone != null && zone.TeleportZoneData == myZone;

    private void RefreshZoneRenderers()
    {
        foreach (var renderer in renderersToHideWhenNotInZone) renderer.Enabled = IsPlayerHere;
    }
}
