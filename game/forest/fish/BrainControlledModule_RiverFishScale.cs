/*
 * Runs a scale that names the fish on it and judges it against the first request set whose goal is
 * open. An attached fish goes to Watch, which follows its property changes and lets Show write
 * name, icon and verdict; an empty attach point leads to ShowNoFish. A fish taken off is kept in
 * removedFish and ignores collisions with the scale until it is let go or leaves the zone. Brains
 * ask through DoesAttachedItemMatchOrder, or wait with a callback that listens to the same attach
 * point and fish.
 */
using QuillfenVR;
using QuillfenVR.Brain;
using FishColoring = FishController.FishColoring;

/// <summary>Holds one fish, says what it is, and whether somebody asked for the like of it.</summary>
public partial class BrainControlledModule_RiverFishScale : BrainControlledModule
{
    private const string NoFish = "NO FISH";
    private const float BumpSize = 1.05f, BumpSeconds = 0.13f;

    [Authored] private Text fishText, reasonWrongText;
    [Authored] private MeshRenderer reasonWrongBackground;
    [Authored] private List<FishColorPatternSet> fishColorPatternSets = [];
    [Authored] private SpriteRenderer fishBreedIcon;

    /// <summary>The pictures of each species.</summary>
    [Authored] private List<FishBreedIconSet> fishBreedIconSets = [];
    [Authored] private AttachPoint fishAttach;
    [Authored] private BaseCollectionZone fishTouchingScaleZone;
    [Authored] private List<Collider> fishScaleColliders = [];

    /// <summary>One set after the other.</summary>
    [Authored] private List<FishRequestSet> fishRequestSets = [];

    private readonly Dictionary<FishColoring, Material> fishColorToMaterialMap = [];
    /// <summary>
    /// Each of the two holds a subscription, so it is replaced only after Watch or
    /// LetRemovedFishCollide has unsubscribed from the former fish.
    /// </summary>
    private FishController shownFish, removedFish;

    public AttachPoint FishAttach => fishAttach;

    protected override void OnCreated()
    {
        base.OnCreated();
        // Add throws if a colour is listed twice, and Show needs an entry for each colour that can
        // be judged wrong.
        foreach (var pattern in fishColorPatternSets) fishColorToMaterialMap.Add(pattern.FishingColoring, pattern.PatternMaterial);
        fishText.Color = Color.Black;
        ShowNoFish();
    }

    protected override void OnEnabled()
    {
        fishTouchingScaleZone.OnItemExitTrigger += FishTouchingScaleZone_OnItemExitTrigger;
        fishAttach.OnChildAttached += FishAttach_OnChildAttached;
        fishAttach.OnChildDetached += FishAttach_OnChildDetached;
        // A fish may be there already, and then no attach event comes for it.
        if (FindFish() is { } fish) Watch(fish);
        else ShowNoFish();
    }

    protected override void OnDisabled()
    {
        fishTouchingScaleZone.OnItemExitTrigger -= FishTouchingScaleZone_OnItemExitTrigger;
        fishAttach.OnChildAttached -= FishAttach_OnChildAttached;
        fishAttach.OnChildDetached -= FishAttach_OnChildDetached;
        Watch(null);
        LetRemovedFishCollide();
        isPlaying = false; // its creaking ends
    }

    /// <summary>
    /// Only the first attachment counts; null if there is none or it is no fish.
    /// </summary>
    private FishController FindFish() => fishAttach.Attachments is [var first, ..] && first.ChildItem.TryGet(out FishController fish) ? fish : null;

    // ---- for brains ----
    public void WaitForContentsUpdated(BrainEffectInstance effect) =>
        RegisterCallback(new BrainCallback_RiverFishUpdated(effect, AutoUnregisterCallbackAndComplete, this, FindFish()));

    /// <summary>
    /// Tests breed before colour: for a red trout against an order for a blue salmon the answer is
    /// wrongBreed. It looks at this one request and not at goals, so it can differ from the verdict
    /// of Judge.
    /// </summary>
    [BrainEffectOutcomes("match", "wrongColor", "wrongBreed", "noFishPresent")]
    public void DoesAttachedItemMatchOrder(BrainEffectInstance effect, FishControllerRequestData fishRequest)
    {
        // Show writes the verdict but does not reveal it; it is seen from here on until ShowNoFish
        // hides it.
        if (fishAttach.Attachments.Count > 0) reasonWrongText.SceneObject.SetActive(true);
        Complete(
            effect,
            FindFish() is not { } fish
                ? "noFishPresent"
                : fish.Species != fishRequest.Species ? "wrongBreed"
                : fish.Coloring != fishRequest.Coloring ? "wrongColor"
                : "match");
    }

    public void ToggleFishAttach(BrainEffectInstance effect, bool attachEnabled)
    {
        fishAttach.Enabled = attachEnabled;
        Complete(effect);
    }

    // ---- what it shows ----
    private void ShowNoFish()
    {
        fishText.Value = NoFish;
        reasonWrongBackground.SceneObject.SetActive(false);
        reasonWrongText.SceneObject.SetActive(false);
        fishBreedIcon.SceneObject.SetActive(false);
    }

    private void Watch(FishController fish)
    {
        // Unsubscribing first keeps it to one subscription, even for the same fish again. Null
        // ends the watch but leaves the display as it is; ShowNoFish clears that.
        if (shownFish is not null) shownFish.OnPropertyStateChanged -= Show;
        shownFish = fish;
        if (fish is null) return;

        fish.OnPropertyStateChanged += Show;
        Show(fish);
    }

    private void Show(PropertyItem changed)
    {
        var fish = (FishController)changed;
        // The list follows the order of FishSpecies: with five sets, Goldfish, number 5, goes
        // without an icon. Each set needs its sprites in the order of FishColoring, Pink first.
        bool isKnown = MathUtils.IsIndexInRange(fishBreedIconSets, (int)fish.Species); // somebody may bring one from the sea
        fishBreedIcon.SceneObject.SetActive(isKnown);
        if (isKnown) fishBreedIcon.Sprite = fishBreedIconSets[(int)fish.Species].ColorSprites[(int)fish.Coloring];
        fishText.Value = $"{fish.Coloring} {fish.Species}".ToUpperInvariant();
        var icon = fishBreedIcon.Transform.Parent;
        // A bump cut short would leave the icon enlarged, so it starts again from one. Two runs,
        // up to 1.05 and back, take 0.26 seconds.
        icon.StopTweens();
        icon.LocalScale = Vector3.One;
        icon.ScaleTo(BumpSize, BumpSeconds).Ease(Easing.CubicOut).Repeat(2, pingPong: true);

        var (verdict, isWrongColor) = Judge(fish);
        reasonWrongText.Value = verdict;
        reasonWrongBackground.SceneObject.SetActive(isWrongColor);
        if (isWrongColor) reasonWrongBackground.SharedMaterial = fishColorToMaterialMap[fish.Coloring];
    }

    private (string Verdict, bool IsWrongColor) Judge(FishController fish)
    {
        var goals = GoalManager.Instance;
        // Sets count in their order: the first whose own goal is open is used, whatever the later
        // ones hold.
        if (fishRequestSets.Find(s => !goals.IsGoalCompleted(s.Goal)) is not { } wanted) return ("NICE\nFISH", false);

        var sameBreed = wanted.Requests.FindAll(r => r.Species == fish.Species);
        if (sameBreed.FindLast(r => r.Coloring == fish.Coloring) is { } match)
            return (goals.IsGoalCompleted(match.GoalData) ? "ALREADY\nCOMPLETE" : "MATCH", false);

        // Say blue trout is open and red trout done: a red one is ALREADY COMPLETE, a blue one
        // MATCH, a green one WRONG COLOR. Once blue is done too, while the set's goal is still
        // open, green becomes WRONG BREED, as no trout is wanted any more.
        return sameBreed.Exists(r => !goals.IsGoalCompleted(r.GoalData)) ? ("WRONG\nCOLOR", true) : ("WRONG\nBREED", false);
    }

    // ---- on and off the scale ----
    private void FishAttach_OnChildAttached(AttachPoint point, Attachment attachment)
    {
        if (attachment.ChildItem.TryGet(out FishController fish)) Watch(fish);
    }

    private void FishAttach_OnChildDetached(AttachPoint point, Attachment attachment)
    {
        // There is room for one removed fish, so the former gets its collisions back before it is
        // replaced.
        LetRemovedFishCollide();
        if (attachment.ChildItem.TryGet(out FishController fish))
        {
            Watch(null);
            removedFish = fish;
            fish.GrabbableItem.OnReleased += RemovedFish_OnReleased;
            IgnoreScale(fish, true);
        }
        if (fishAttach.Attachments.Count == 0) ShowNoFish();
    }

    // Pulled off, it would knock the scale about.
    private void IgnoreScale(FishController fish, bool ignore)
    {
        foreach (var part in fish.GrabbableItem.PhysicsItem.AllColliders)
            foreach (var scale in fishScaleColliders)
                if (part != null) Physics.IgnorePair(part, scale, ignore);
    }

    private void RemovedFish_OnReleased(GrabbableItem item, InteractionHandController hand) => LetRemovedFishCollide();

    private void FishTouchingScaleZone_OnItemExitTrigger(PhysicsItem item, BaseCollectionZone zone)
    {
        // Release or leaving the zone, whichever comes first, lets the two collide again.
        if (removedFish && item == removedFish.GrabbableItem.PhysicsItem) LetRemovedFishCollide();
    }

    private void LetRemovedFishCollide()
    {
        if (removedFish)
        {
            removedFish.GrabbableItem.OnReleased -= RemovedFish_OnReleased;
            IgnoreScale(removedFish, false);
        }
        removedFish = null;
    }

    /// <summary>A species' pictures, by colour.</summary>
    public class FishBreedIconSet
    {
        [Authored] private string name;
        [Authored] private List<Sprite> colorSprites = [];

        public string Name => name;
        public List<Sprite> ColorSprites => colorSprites;
    }

    /// <summary>What stands behind a verdict about a colour.</summary>
    public class FishColorPatternSet
    {
        [Authored] private FishColoring fishingColoring;
        [Authored] private Material patternMaterial;

        public FishColoring FishingColoring => fishingColoring;
        public Material PatternMaterial => patternMaterial;
    }

    /// <summary>Fish that are wanted at the same time.</summary>
    public class FishRequestSet
    {
        [Authored] private GoalData goal;
        [Authored] private List<FishControllerRequestData> requests = [];

        public GoalData Goal => goal;
        public List<FishControllerRequestData> Requests => requests;
    }
}

/// <summary>Waits until the fish on a scale changes, or another one is put there.</summary>
public class BrainCallback_RiverFishUpdated : BrainCallback
{
    private FishController fish;

    public BrainCallback_RiverFishUpdated(
        BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, BrainControlledModule_RiverFishScale fishScale, FishController fish)
        : base(effect, complete)
    {
        // A new arrival finishes the wait. Removal does not: it only lets go of the old fish, and
        // the wait goes on for the next.
        Listen<AttachPointAttachmentEventHandler>((_, _) => Finish(), h => fishScale.FishAttach.OnChildAttached += h, h => fishScale.FishAttach.OnChildAttached -= h);
        Listen<AttachPointAttachmentEventHandler>((_, _) => Forget(), h => fishScale.FishAttach.OnChildDetached += h, h => fishScale.FishAttach.OnChildDetached -= h);
        this.fish = fish;
        if (fish is not null) fish.OnPropertyStateChanged += FishChanged;
    }

    public override void Cancel(bool beingDestroyed)
    {
        base.Cancel(beingDestroyed);
        // The fish's event was not registered through Listen, so it has to be dropped here.
        Forget();
    }

    private void FishChanged(PropertyItem changed) => Finish();

    private void Forget()
    {
        if (fish is not null) fish.OnPropertyStateChanged -= FishChanged;
        fish = null;
    }
}
