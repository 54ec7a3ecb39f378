using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A board that turns: each side wants the photos for one collection of postcards. Once the
/// watch has the memory of a collection, the next side shows.</summary>
public partial class PostcardHandInBoardController : ChangesUnnoticed, IManualUpdate
{
    /// <summary>Postcards that belong together.</summary>
    public class PostcardCollection
    {
        [Authored] private PostcardData[] postcardDatas = [];
        [Authored] private GoalData goalData;

        /// <summary>Once it is complete, the board begins with a later collection. Without one, that is when the watch has the memory.</summary>
        [Authored] private GoalData memoryGivenGoalData;

        public PostcardData[] PostcardDatas => postcardDatas;
        public GoalData GoalData => goalData;
        public bool IsMemoryGiven =>
            memoryGivenGoalData != null ? memoryGivenGoalData.IsComplete : TidewickWatchManager.Instance.GoalsCompleted.Contains(goalData);
        public bool AreAllPostcardGoalsCompleted => Array.TrueForAll(postcardDatas, static p => p.IsComplete);
    }

    /// <summary>A photo in its slot, as saved.</summary>
    [SaveAndLoadSupportedClass]
    public class CompletedPostcardState
    {
        [SaveAndLoad] public int slotIndex;
        [SaveAndLoad] public WorldItemState postcardState;

        /// <summary>The slot has yet to look at it.</summary>
        [SaveAndLoad] public bool isUnseen;
    }

    /// <summary>What one collection looks like from afar: a mesh for each part.</summary>
    public class LODMeshDef
    {
        public Mesh[] meshes = [];
    }

    private const float TurnTime = 0.5f, SecondsBetweenLooks = 1f;

    // Set in the template.
    [Authored] private UniqueObject uniqueObject;

    /// <summary>One group for each side. It holds spawners of slots.</summary>
    [Authored] private SceneObject[] postcardSlotGroups = [];

    /// <summary>Below the slots of each side. Until it is that side's turn, they send to the other one.</summary>
    [Authored] private Text[] requestLabels = [];
    [Authored] private string request = "";

    /// <summary>What turns: by itself, or by hand.</summary>
    [Authored] private GrabbableHinge hinge;

    /// <summary>Looks different for each collection.</summary>
    [Authored] private MeshRenderer meshFilter;
    [Authored] private Mesh[] baseMeshes = [];

    /// <summary>What is seen from afar, with less detail.</summary>
    [Authored] private MeshRenderer[] lodMeshFilters = [];
    [Authored] private LODMeshDef[] lodMeshes = [];

    /// <summary>What wears the colours of the place.</summary>
    [Authored] private MeshRenderer[] meshRenderers = [];

    private PostcardHandInSlotController[][] postcardSlots = [];
    private PostcardHandInSlotController[] allSlots;
    private PostcardCollection[] postcardCollections = [];
    private UniqueObjectData botUniqueObjectData;
    private Bot postcardBot;
    private int currentCollectionIndex = -1;
    private float lastTimeCheckedSpin = -1f, lastSpinAngle;
    private bool isAngleRestored; // and not to be changed by the start
    private bool isFrontHeld;

    /// <summary>The postcard that was completed last; one that was complete before doesn't count.</summary>
    public PostcardData MostRecentCompletion { get; private set; }

    [SaveAndLoad]
    public CompletedPostcardState[] AttachedPostcards
    {
        get => allSlots == null ? null : [.. allSlots.SelectMany(static (slot, i) => PhotosIn(slot)
            .Select(p => new CompletedPostcardState { slotIndex = i, postcardState = p.WorldItem.BuildWorldItemState(representsInstance: true), isUnseen = p == slot.UnseenPostcard }))];
        set => PutBack(value ?? []);
    }

    private static IEnumerable<AttachItem> PhotosIn(PostcardHandInSlotController slot)
    {
        if (slot.ContainsCorrectPostcard && slot.ContainedPostcard is { } seen && seen != slot.UnseenPostcard) yield return seen;
        if (slot.UnseenPostcard is { } unseen) yield return unseen;
    }

    /// <summary>Degrees.</summary>
    [SaveAndLoad]
    public float SpinAngle
    {
        get => hinge.Transform.LocalRotation.EulerAngles.y;
        set
        {
            hinge.SetNormalizedAxisValue(ValueAt(value), suppressEvents: true, suppressSounds: true);
            isAngleRestored = true;
        }
    }

    /// <summary>As the hinge counts: half a turn to either side.</summary>
    private static float ValueAt(float angle) => (AngleUtils.NormalizedAngle(angle) + 180f) / 360f;

    // ---- life ----

    /// <summary>Makes a board fresh from its template that of a certain place. It is still asleep.</summary>
    public void Init(WorldItemData kind, UniqueObjectData identity, PostcardCollection[] collections, UniqueObjectData bot, Material material)
    {
        Get<WorldItem>().ManualSetData(kind);
        uniqueObject.ManualChangeUniqueObjectData(identity);
        (postcardCollections, botUniqueObjectData) = (collections, bot);
        if (material == null) return;

        foreach (var part in meshRenderers) part.SharedMaterials = [material];
    }

    protected override void FlexibleAwake()
    {
        postcardSlots = Array.ConvertAll(postcardSlotGroups, static group => group.AllBelow<BaseTemplateSpawner>(includeInactive: true)
            .Select(static s => (s.LastSpawnedObject ?? s.SpawnObject()).Get<PostcardHandInSlotController>()).ToArray());
        allSlots = [.. postcardSlots.SelectMany(static s => s)];
        foreach (var slot in allSlots) slot.SceneObject.SetActive(false);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        foreach (var slot in allSlots)
        {
            slot.OnPostcardComplete += PostcardComplete;
            slot.OnPostcardFail += PostcardFail;
            slot.OnStateChanged += StateChanged;
        }
        hinge.Grabbable.OnGrabbed += Grabbed;
        hinge.OnAxisValueChanged += Turned;
        if (currentCollectionIndex >= 0) FastForwardToFirstUncompleteSet(turns: true);
        TidewickWatchManager.Instance.OnLoggedMemory += MemoryCompletionLoggedInWatch;
        UpdateManager.RegisterManualUpdate(this, UpdateManager.LoadBalancedTypes.Frame0_Mod3);
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        currentCollectionIndex = -1;
        SetupNextCollection(rotate: false);
        FastForwardToFirstUncompleteSet(turns: !isAngleRestored);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        foreach (var slot in allSlots)
        {
            slot.OnPostcardComplete -= PostcardComplete;
            slot.OnPostcardFail -= PostcardFail;
            slot.OnStateChanged -= StateChanged;
        }
        hinge.Grabbable.OnGrabbed -= Grabbed;
        hinge.OnAxisValueChanged -= Turned;
        TidewickWatchManager.Instance?.OnLoggedMemory -= MemoryCompletionLoggedInWatch;
        UpdateManager.UnRegisterManualUpdate(this, UpdateManager.LoadBalancedTypes.Frame0_Mod3);
    }

    // However it was turned, it is saved as it stands.
    void IManualUpdate.ManualUpdate()
    {
        if (Time.Now - lastTimeCheckedSpin <= SecondsBetweenLooks) return;

        lastTimeCheckedSpin = Time.Now;
        if (SpinAngle == lastSpinAngle) return;

        lastSpinAngle = SpinAngle;
        StateChanged();
    }

    // ---- by hand ----
    private bool IsFrontSeen => Vector3.Dot(hinge.Transform.Forward, Rig.HMDCamera.Transform.Position - hinge.Transform.Position) < 0f;

    private void Grabbed(GrabbableItem panel, InteractionHandController hand) => isFrontHeld = IsFrontSeen;

    /// <summary>The hand slips off the side that turns away, and the panel goes on by itself: no arm reaches through it.</summary>
    private void Turned(LimitedIndirectGrabbableController panel)
    {
        if (panel.IsHeld && isFrontHeld != IsFrontSeen) panel.Grabbable.CurrInteractableHand.TryRelease(applyReleaseForces: true, forced: true);
    }

    private void PutBack(CompletedPostcardState[] saved)
    {
        if (allSlots == null)
        {
            Log.Error($"Tried to write postcard persisted info but allSlots wasn't built yet ({this})");
            return;
        }
        foreach (var slot in allSlots) slot.ClearContents();
        foreach (var entry in saved)
        {
            if (entry.slotIndex < 0 || entry.slotIndex >= allSlots.Length)
            {
                Log.Error($"Complete postcard info is out of range of slots: {entry.slotIndex}");
                continue;
            }
            var photo = entry.postcardState.InstantiateItemFromSerializedInfo();
            if (photo == null) continue;

            var (slot, item) = (allSlots[entry.slotIndex], photo.GetPropertyItem<AttachItem>());
            slot.SceneObject.SetActive(true);
            if (entry.isUnseen) slot.AttachUnseenPostcard(item);
            else slot.SilentlyAttachCorrectPostcard(item);
        }
    }

    // ---- what the slots tell ----
    private void PostcardComplete(PostcardHandInSlotController slot, bool wasAlreadyComplete)
    {
        if (wasAlreadyComplete) WorldItem.Report(WorldEvents.USED);
        else
        {
            MostRecentCompletion = slot.Data;
            WorldItem.Report(WorldEvents.ACTIVATED);
            CompleteCurrentIfAllPostcardsAre();
        }
        StateChanged();
    }

    private void PostcardFail(PostcardHandInSlotController slot)
    {
        WorldItem.Report(WorldEvents.DEACTIVATED);
        StateChanged();
    }
}
