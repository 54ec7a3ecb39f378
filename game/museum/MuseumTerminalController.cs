/*
 * Runs the passes and the start of a visit. OnEnabled reads a summary for each slot, then starts
 * the photos, whose routine switches on the home points; these make the passes, and PassCreated
 * fills them in. Putting in or taking out a pass refreshes screens and task selector. LeverPulled
 * locks the choice and leads, sometimes after a pause, to PerformSceneTransition, which changes
 * scenes and waits for OnGameLoaded; SlotLoaded then settles how the guest looks. A slot number is
 * the common index into summaries, pass kinds, home points, mannequins and photos, so these arrays
 * must keep the same order.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>Where a visit begins: a pass stands for each saved game. Put one in, and pull the lever.</summary>
/// <remarks>Here: the passes and the start. Beside it: Mode (holiday or work, and with which task), Shredder.</remarks>
public partial class MuseumTerminalController : Component
{
    /// <summary>
    /// The arrays set in the template need at least this many entries, because the loops here index
    /// them up to it.
    /// </summary>
    public const int SlotCount = 5;

    private const float SecondsBeforeFirstShift = 2.4f, SecondsToComeUp = 0.4f;
    private const string ResortAnalytics = "Resort";

    // Set in the template.
    [Authored] private WorldItem myWorldItem;
    [Authored] private AttachPoint guestPassAttachPoint;
    [Authored] private GrabbableHinge lever;
    [Authored] private SoundClip failSound, enterSimulationSound;

    /// <summary>Sounds on while the places change.</summary>
    [Authored] private UniqueObjectData multiSceneAudioUnique;
    [Authored] private SceneObject insertPassLabel;
    [Authored] private Text pullLeverLabel;
    [Authored] private MeshRenderer[] terminalRenderers = [];
    [Authored] private Material insertPassMaterial, insertPassDLCMaterial, pullLeverMaterial, pullLeverDLCMaterial;

    /// <summary>One kind of pass for each slot, and the place where it lies.</summary>
    [Authored] private WorldItemData[] saveSlotWIDs = [];
    [Authored] private ItemHomePoint[] passportHomePoints = [];

    [Authored] private GoalData gameProgressGoal, startedMainGameGoal, startedDLCGoal;

    /// <summary>Complete for whoever has been through here before.</summary>
    [Authored] private GoalData startedGameGoal;

    /// <summary>What guests look like who never chose a look, and what they may wear to work.</summary>
    [Authored] private AvatarCustomization newGuestLook;
    [Authored] private AvatarCustomization[] dlcBackupAvatarOptions = [];

    // Where one arrives, by the group of scenes: new, come back, or at work. The first is where the terminal stands.
    [Authored] private string newUserSceneGroup = Scenes.RESORT, continuingUserSceneGroup = Scenes.RESORT;
    [Authored] private TeleportZoneData museumTeleportZone, newUserResortTeleportZone, continuingUserResortTeleportZone, dlcStartZoneData;

    /// <summary>It goes on with the holiday played last, or begins a new one if that was shredded, and so is closed to who has put in a pass.</summary>
    [Authored] private TeleportZoneData gate;

    /// <summary>
    /// Read on enabling, and emptied by DeleteSlot. Later questions about a slot are answered from
    /// here and not from the disk.
    /// </summary>
    private readonly SlotSummary[] slots = new SlotSummary[SlotCount];
    private readonly SavePassController[] activeSavePasses = new SavePassController[SlotCount];

    /// <summary>
    /// A snapshot taken at the start, so completing the goal later does not change it. LeverPulled
    /// uses it to tell a first visit.
    /// </summary>
    private bool wasStartedGameGoalComplete;
    /// <summary>
    /// Set just before the change of scenes, for SlotLoaded; -1 until then.
    /// </summary>
    private int saveIndexToLoad = -1;

    /// <summary>A slot is being started: nothing else can be chosen any more.</summary>
    public bool IsEnteringSimulation { get; private set; }
    public bool CanChangeGameLoadingState => !IsEnteringSimulation;
    public event Action<MuseumTerminalController> OnTerminalActivatedWithPassport = delegate { };

    private SavePassController InsertedPass => guestPassAttachPoint.FirstAttachedItem.Alive is { } pass ? pass.Get<SavePassController>() : null;

    // ---- life ----

    protected override void OnStarted() => wasStartedGameGoalComplete = GoalManager.Instance.IsGoalCompleted(startedGameGoal);

    protected override void OnEnabled()
    {
        AnalyticsManager.CustomEvent("Game_Loaded_Success", "Game_Loaded_Success");
        guestPassAttachPoint.OnChildAttached += PassInserted;
        guestPassAttachPoint.OnChildDetached += PassRemoved;
        lever.OnHingeActivated += LeverPulled;
        for (int i = 0; i < SlotCount; i++)
        {
            // A home point that is already on could make its pass before PassCreated listens and
            // before the photo is taken.
            if (passportHomePoints[i].IsActive)
                Log.Error("The passport home point gameobject must be off when the scene starts! Otherwise weird things will happen.", this);
            slots[i] = SlotSummary.Read(i, gameProgressGoal, startedMainGameGoal, startedDLCGoal, startedGameGoal);
            passportHomePoints[i].OnReplacementCreated += PassCreated;
        }
        // Freeplay, or one slot that has been started, is enough to count as having been here
        // before.
        if (ProgressionManager.IsFreeplay || Array.Exists(slots, static s => s.HasStartedGame)) GoalManager.Instance.CompleteGoal(startedGameGoal);
        // Has to come after the loop above, because it reads the summaries and ends by switching
        // on the home points, whose passes PassCreated must hear of.
        Start(TakePhotos());
        ListenToMode();
        ListenToShredder();
        // Repeated here because SetDLCMode returns without refreshing when a slot is already being
        // started.
        RefreshScreens();
    }

    protected override void OnDisabled()
    {
        guestPassAttachPoint.OnChildAttached -= PassInserted;
        guestPassAttachPoint.OnChildDetached -= PassRemoved;
        lever.OnHingeActivated -= LeverPulled;
        foreach (var home in passportHomePoints) home.OnReplacementCreated -= PassCreated;
        // Matters when the terminal is disabled before the game has loaded. The manager may
        // already be gone.
        SaveStateManager.Instance?.OnGameLoaded -= SlotLoaded;
        StopListeningToMode();
        StopListeningToShredder();
        // The render targets belong to the terminal, so they are released here; slots without a
        // photo are skipped.
        for (int i = 0; i < SlotCount; i++) DropPhoto(i);
    }

    // ---- passes ----

    public bool DoesPassportHaveData(int slot) => MathUtils.IsIndexInRange(slots, slot) && slots[slot].HasData;
    public bool DoesPassportHaveMainGameStarted(int slot) => DoesPassportHaveData(slot) && slots[slot].HasStartedMainGame;
    public bool DoesPassportHaveDLCStarted(int slot) => DoesPassportHaveData(slot) && slots[slot].HasStartedDLC;
    /// <summary>
    /// Unlike the questions above it does not check the range: the slot must be from 0 to SlotCount
    /// - 1.
    /// </summary>
    public PassMode GetPassModeForSaveIndex(int slot) => slots[slot].PassMode;

    /// <summary>
    /// Goes by the kind of item, not by the object, so a replacement pass finds the same slot as
    /// the one before it. Gives -1 for an unknown kind.
    /// </summary>
    private int SlotOf(SavePassController pass) => Array.IndexOf(saveSlotWIDs, pass.WorldItem.Data);

    /// <summary>
    /// Finds the slot by the home point's place in the array. The new pass takes the old one's
    /// place in activeSavePasses.
    /// </summary>
    private void PassCreated(ItemHomePoint home, WorldItem item)
    {
        int slot = Array.IndexOf(passportHomePoints, home);
        activeSavePasses[slot] = item.Get<SavePassController>();
        ShowSummary(slot);
    }

    private void ShowSummary(int slot)
    {
        var (pass, summary) = (activeSavePasses[slot], slots[slot]);
        pass.SetMainGameCompletion(summary.PercentCompletion);
        pass.SetDLCCompletion(summary.DLCPercentCompletion);
        pass.SetStarCount(summary.StarCount);
        pass.SetPassMode(summary.PassMode);
        // Last on purpose: without a photo it hides both job marks, one of which SetPassMode has
        // just shown.
        pass.SetPhoto(passportPhotos[slot]);
    }

    /// <summary>
    /// The attached item must have a GuestPassController as well as being a pass for a slot.
    /// </summary>
    private void PassInserted(AttachPoint point, Attachment attachment)
    {
        attachment.ChildItem.Get<GuestPassController>().OpenPassport();
        PassChanged();
    }

    private void PassRemoved(AttachPoint point, Attachment attachment)
    {
        attachment.ChildItem.Get<GuestPassController>().ClosePassport();
        PassChanged();
    }

    /// <summary>
    /// The selector depends on whose pass is in, so it has to follow each change along with the
    /// screens.
    /// </summary>
    private void PassChanged()
    {
        RefreshScreens();
        RefreshTaskSelector();
    }

    /// <summary>
    /// Works everything out from the inserted pass and the mode, so it can be called at any time
    /// and as often as needed.
    /// </summary>
    private void RefreshScreens()
    {
        bool hasPass = InsertedPass != null;
        // With a pass in, the gate's links are closed and the lever is the way to start; they open
        // again when the pass is taken out.
        if (gate != null) TeleportManager.Instance.SetEnabledStateOfAllLinksGoingToZone(gate, !hasPass);
        insertPassLabel.SetActive(!hasPass);
        pullLeverLabel.SceneObject.SetActive(hasPass);
        pullLeverLabel.Value = "Pull Lever\nTo " + (inDLCMode ? "JOB" : "Tidewick");
        // Four cases: with a pass at work it is pullLeverDLCMaterial, with one on holiday
        // pullLeverMaterial, and without one the matching insert material.
        var material = hasPass ? (inDLCMode ? pullLeverDLCMaterial : pullLeverMaterial) : inDLCMode ? insertPassDLCMaterial : insertPassMaterial;
        foreach (var screen in terminalRenderers) screen.SharedMaterial = material;
    }

    // ---- off we go ----

    private void LeverPulled(GrabbableHinge pulled)
    {
        // Pulling during a fade is ignored too, since the mode has changed but the room has not
        // yet caught up.
        if (!CanChangeGameLoadingState || IsChangingDLCMode) return;

        if (InsertedPass is not { } pass)
        {
            AudioManager.Instance.Play(failSound, lever.Transform.Position);
            myWorldItem.Report(WorldEvents.DEACTIVATED);
            // A pull without a pass starts nothing, so the lever has to rise again for the next
            // try.
            Start(LetLeverUp());
            return;
        }
        // Before IsEnteringSimulation is set, while the slider still speaks for what the guest has
        // chosen.
        SetStartingTask();
        myWorldItem.Report(WorldEvents.ACTIVATED);
        IsEnteringSimulation = true;
        // The pass must stay in, as its slot is now being started.
        pass.WorldItem.PickupableItem.Enabled = false;
        int slot = SlotOf(pass);
        OnTerminalActivatedWithPassport(this);
        // The first day at work is worth a moment.
        if (inDLCMode
            && !DoesPassportHaveDLCStarted(slot)
            && !wasStartedGameGoalComplete)
        {
            // Waits 2.4 seconds if it is work, this slot has not started it, and the goal was not
            // complete at the start. If one of these fails, the change begins at once.
            TimeManager.Invoke(PerformSceneTransition, slot, SecondsBeforeFirstShift);
        }
        else PerformSceneTransition(slot);
    }

    /// <summary>Ready for the next pull, once the hand is off it.</summary>
    private IEnumerator LetLeverUp()
    {
        while (lever.IsHeld || lever.IsTweening) yield return null;
        // 1 is the raised end of the lever's way. Waiting for the hand and any running tween keeps
        // this one from pulling against them.
        lever.TweenToNormalizedAxisValue(1f, SecondsToComeUp);
    }

    private void PerformSceneTransition(int slot)
    {
        var sound = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<AudioSourceHelper>(multiSceneAudioUnique);
        sound.VolumeScale = 1f;
        sound.Play(enterSimulationSound);
        var saves = SaveStateManager.Instance;
        // Scenes need cleaning up just when another save is applied to them. With -1, none is
        // applied yet: false. With 2 applied, loading 2 gives false and loading 3 gives true.
        bool needsReload = saves.SaveStateIndex != -1 && saves.SaveStateIndex != slot;
        Log.Info($"Performing scene transition: blankPassport={!DoesPassportHaveData(slot)}, needToReload={needsReload} saveIndex={saves.SaveStateIndex} loadingIndex={slot}");
        // A choice is passed on just when a slot is already set there; a negative one is left
        // alone.
        if (ContinueSavedGame.Slot >= 0) ContinueSavedGame.Choose(slot);
        saveIndexToLoad = slot;
        // Listens before the transition begins, so that the load it leads to is not missed.
        saves.OnGameLoaded += SlotLoaded;

        // Asks about the holiday, not about data in general: a save that has been to work but
        // never on holiday still arrives as new.
        bool isNew = !DoesPassportHaveMainGameStarted(slot);
        string group = inDLCMode ? Scenes.VERODIRAV : isNew ? newUserSceneGroup : continuingUserSceneGroup;
        // Chosen by the same conditions as the group above; change both together, or the guest
        // would be sent to a zone outside the group.
        var zone = inDLCMode ? dlcStartZoneData : isNew ? newUserResortTeleportZone : continuingUserResortTeleportZone;
        AnalyticsManager.CustomEvent("Scene_Load", "Scene_Name", inDLCMode ? Scenes.VERODIRAV : ResortAnalytics);
        MultiSceneController.Instance.DoSceneGroupTransition(
            group, fadeOutDuration: 1f, fadeInDuration: 0.5f, zone, cleanUpExistingScenes: needsReload, allowHeldItemsToBeKept: false);
        MiscAudioDataManager.Instance.ForceOnTeleport(zone, museumTeleportZone);
    }

    // ---- whom the slot belongs to ----

    private void SlotLoaded()
    {
        // Once is enough; a later load must not dress the guest again.
        SaveStateManager.Instance.OnGameLoaded -= SlotLoaded;
        GoalManager.Instance.CompleteGoal(startedGameGoal);
        if (Rig.Head.Avatar.Alive is not { } avatar) return;

        // Own look means three things: the slot has a save, a look can be read from it, and that
        // look differs from the one new guests get. The summary is the one read on enabling.
        bool hasOwnLook = MathUtils.IsIndexInRange(slots, saveIndexToLoad)
            && slots[saveIndexToLoad].Save is { } save
            && DummyAvatarController.LookIn(save) is { } look
            && !look.IsLike(newGuestLook.Data);
        // At work a guest without an own look gets a random one, and it is saved. On holiday a
        // slot that has not started the main game gets the default look. In other cases the avatar
        // stays as it was loaded.
        if (inDLCMode && !hasOwnLook) avatar.ApplyCustomizationData(MathUtils.Random(dlcBackupAvatarOptions).Data, saveChange: true);
        else if (!inDLCMode && !DoesPassportHaveMainGameStarted(saveIndexToLoad)) avatar.ReapplyDefaultCustomizationData();
    }
}
