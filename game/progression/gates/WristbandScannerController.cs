/*
 * Compares the memories counted by the player's watch with what a gate asks for, and completes the
 * gate's goal once there are enough. A watch that enters its zone leads to Read, and so can a
 * click by way of Click. Read then calls either BeginUnlocking, which starts Unlock, or Refuse,
 * which starts BlinkFail. The fields blinking and hasBegunUnlocking act as locks between these
 * paths: while either is set, Read returns at once. SetScannerUnlockData fits the look to the
 * current ScannerUnlock and switches the object off if its goal is already complete.
 */
using System.Collections;
using System.Globalization;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>What a gate asks for, and what it gives.</summary>
public class ScannerUnlock
{
    /// <summary>Said instead of one of the usual lines.</summary>
    [Authored] private SoundClip optionalAltPassVO;

    // -1 asks for none.
    [Authored] private int requiredLocalMemories = -1, requiredGlobalMemories = -1;

    /// <summary>Reached once the gate is open, for good.</summary>
    [Authored] private GoalData goalOnComplete;
    [Authored] private Material scannerMaterial;

    public SoundClip OptionalAltPassVO => optionalAltPassVO;
    public int RequiredLocalMemories => requiredLocalMemories;
    public int RequiredGlobalMemories => requiredGlobalMemories;
    public GoalData GoalOnComplete => goalOnComplete;
    public Material ScannerMaterial => scannerMaterial;
    /// <summary>
    /// Asked of GoalManager at each read, so a goal completed elsewhere counts here at once.
    /// </summary>
    public bool IsUnlocked => GoalManager.Instance.IsGoalCompleted(goalOnComplete);
}

/// <summary>An area's picture on a scanner.</summary>
public class SceneGroupIcon
{
    [Authored] private string sceneGroupID = "";
    [Authored] private SceneObject[] activeWhenRelevant = [], inactiveWhenRelevant = [];

    public string SceneGroupID => sceneGroupID;

    public void SetState(bool isRelevant)
    {
        foreach (var thing in activeWhenRelevant) thing.SetActive(isRelevant);
        foreach (var thing in inactiveWhenRelevant) thing.SetActive(!isRelevant);
    }
}

/// <summary>Guards a gate: it opens for a wrist whose watch has counted enough memories.</summary>
/// <remarks>What the gate hides reacts to the goal. Once that is complete, the scanner is gone. Its voice stands beside it.</remarks>
public partial class WristbandScannerController : Component
{
    /// <summary>
    /// SecondsToHoldWatch has two uses that belong together: how long Click shows the wrist, and
    /// how long after a click WatchEnteredZone accepts a watch led by a pointer.
    /// </summary>
    private const float PassVolume = 0.65f, FailVolume = 0.5f, SecondsToHoldWatch = 1.2f, SecondsBeforeNext = 0.3f;

    // Set in the template.
    [Authored] private TidewickWatchCollectionZone watchCollectionZone;
    [Authored] private BodyPartItemCollectionZone handDetectionZone;
    [Authored] private ScannerUnlock scannerUnlock;
    [Authored] private SceneGroupIcon[] sceneGroupIcons = [];

    /// <summary>Opens the gate at once; gone where developers don't work.</summary>
    [Authored] private GrabbableHinge debugUnlockSwitch;
    [Authored] private MeshRenderer lightsMeshRenderer, meshRenderer;
    [Authored] private Text memoryCountLabel;

    /// <summary>Says how many are missing, once the player has asked.</summary>
    [Authored] private Text missingLabel;
    [Authored] private Material defaultMaterial, passMaterial, failMaterial;
    [Authored] private int numberOfBlinks = 3;
    [Authored] private float timeBetweenBlinks = 0.3f;
    [Authored] private ParticleSystem acceptPFX;
    [Authored] private ClipPlayer acceptedAnimation;
    [Authored] private SoundClip passClip, failClip;

    /// <summary>Named in events; without it there are none.</summary>
    [Authored] private WorldItemData worldItemData;
    [Authored] private UniqueObjectData watchUniqueObjectData;
    [Authored] private bool forceGrabAllUngrabbedMemoriesOnUse = true;

    /// <summary>
    /// Not null while the fail lights blink, which keeps Read from judging the watch again in that
    /// time.
    /// </summary>
    private Routine blinking;
    private bool hasBegunUnlocking, tellsMissing, isClicked;
    /// <summary>
    /// Starts at minus infinity, so a watch led by a pointer is ignored until the first click.
    /// </summary>
    private float clickedAt = float.NegativeInfinity;

    public event Action OnComplete = delegate { };

    // ---- life ----

    protected override void OnEnabled()
    {
        SetLights(defaultMaterial);
        watchCollectionZone.OnPropertyItemEntered += WatchEnteredZone;
        TeleportManager.Instance.OnTeleport += PlayerTeleported;
        TidewickWatchManager.Instance.OnLoggedMemory += CountAgain;
        // Only a player without the watch needs to be told that a bare hand isn't enough.
        if (!IsWatchWorn(out _)) handDetectionZone.OnHandEntered += OnHandEntered;
        if (debugUnlockSwitch != null && !DebugGraphics.ShouldRun) Destroy(debugUnlockSwitch.SceneObject);
        else if (debugUnlockSwitch != null) debugUnlockSwitch.OnHingeActivated += UnlockForNothing;
        ListenToBots();
        hasBegunUnlocking = false;
        Captions.Enable(this);
        SetScannerUnlockData(scannerUnlock); // it may be gone with that
    }

    protected override void OnDisabled()
    {
        watchCollectionZone.OnPropertyItemEntered -= WatchEnteredZone;
        // Removing a handler that was never added does nothing, so this needs no test of whether
        // OnEnabled added it.
        handDetectionZone.OnHandEntered -= OnHandEntered;
        TeleportManager.Instance?.OnTeleport -= PlayerTeleported;
        TidewickWatchManager.Instance?.OnLoggedMemory -= CountAgain;
        if (debugUnlockSwitch != null) debugUnlockSwitch.OnHingeActivated -= UnlockForNothing;
        // A handle left here would make Read refuse every watch after the scanner is enabled
        // again.
        blinking = voice = null;
        StopListeningToBots();
        Captions.Disable(this);
    }

    /// <summary>For a placeholder that knows what this gate is for.</summary>
    public void Setup(ScannerUnlock unlock, bool autoUnlockInFreeplayMode, bool forceGrabMemories, WorldItemData itemData, SoundClip[] notEnoughMemoriesVO)
    {
        // Comes before SetScannerUnlockData, which then finds the goal complete and hides the
        // scanner.
        if (autoUnlockInFreeplayMode && ProgressionManager.IsFreeplay) GoalManager.Instance.CompleteGoal(unlock.GoalOnComplete);
        forceGrabAllUngrabbedMemoriesOnUse = forceGrabMemories;
        SetScannerUnlockData(unlock);
        // Null item data and a null or empty list of clips leave the values from the template in
        // place.
        if (itemData != null) worldItemData = itemData;
        if (notEnoughMemoriesVO is { Length: > 0 }) failVOClips = notEnoughMemoriesVO;
    }

    // ---- face ----

    public void SetScannerUnlockData(ScannerUnlock unlock)
    {
        scannerUnlock = unlock;
        // The last frame of the animation shows an open scanner, the first one a waiting scanner.
        acceptedAnimation.SetToNormalizedTimeAndSample(unlock.IsUnlocked ? 1f : 0f);
        if (unlock.IsUnlocked) SceneObject.SetActive(false);
        SetLights(unlock.IsUnlocked ? passMaterial : defaultMaterial);
        if (unlock.ScannerMaterial != null) meshRenderer.SharedMaterial = unlock.ScannerMaterial;

        // A global requirement goes before a local one, and 0 counts as a requirement: global -1
        // and local 5 show "5", global 0 shows "0". If both are -1 the label keeps its text.
        int required = unlock.RequiredGlobalMemories >= 0 ? unlock.RequiredGlobalMemories : unlock.RequiredLocalMemories;
        if (required >= 0) memoryCountLabel.Value = required.ToString(CultureInfo.InvariantCulture);
        if (sceneGroupIcons.Length == 0) return;

        string here = MultiSceneController.Instance.GetGroupBySceneName(SceneObject.Scene.Name)?.Name;
        // A global requirement makes every icon relevant. Otherwise it is the one whose ID is the
        // group of this scene; if no group is found, here is null and none matches.
        foreach (var icon in sceneGroupIcons) icon.SetState(unlock.RequiredGlobalMemories >= 0 || icon.SceneGroupID == here);
    }

    private void SetLights(Material material) => lightsMeshRenderer.SharedMaterial = material;

    private IEnumerator BlinkFail()
    {
        // At least one blink, even if the number is set to 0. Three blinks of 0.3 seconds with two
        // pauses between them take 1.5 seconds.
        for (int i = 0; i < Math.Max(numberOfBlinks, 1); i++)
        {
            if (i > 0) yield return Wait.Seconds(timeBetweenBlinks);

            SetLights(failMaterial);
            yield return Wait.Seconds(timeBetweenBlinks);
            SetLights(defaultMaterial);
        }
        blinking = null;
    }

    // ---- who comes ----

    protected override void OnFrame()
    {
        // Compares this frame with the last one, so that a button held down clicks once and must
        // be let go before it clicks again.
        bool wasClicked = isClicked;
        isClicked = false;
        foreach (var hand in handDetectionZone.DetectedHandControllers)
        {
            if (!IsClickedBy(hand)) continue;

            isClicked = true;
            if (!wasClicked) Click(hand);
            break; // a click may change who is there
        }
    }

    /// <summary>A hand that a mouse leads comes past here on its way to other things.</summary>
    private bool IsClickedBy(HandController hand) =>
        hand.InteractionHandController is { CurrGrabbedItem: null, Guide: { IsPressing: true } guide } && guide.Pointed == Get<Body>();

    private void WatchEnteredZone(TidewickWatchController watch)
    {
        // After a click at 10 seconds, a watch led by a pointer is read until 11.2 and ignored
        // later. A watch on a tracked hand is read whenever it comes in.
        bool onlyPasses = Wearer.IsLedByPointer && Time.Now > clickedAt + SecondsToHoldWatch;
        if (!onlyPasses) Read(watch);
    }

    private void Read(TidewickWatchController watch)
    {
        if (blinking is not null || hasBegunUnlocking || scannerUnlock.IsUnlocked) return;

        var memories = TidewickWatchManager.Instance;
        // Has to come before the comparison below, so that the memories it grabs can still count.
        if (forceGrabAllUngrabbedMemoriesOnUse) memories.ForceGrabAllUngrabbedMemories();
        // Freeplay passes without any count. Otherwise the local and the global requirement must
        // both be met.
        if (ProgressionManager.IsFreeplay
            || (memories.HasMemoriesInCurrentSceneGroup(scannerUnlock.RequiredLocalMemories) && memories.HasGlobalMemories(scannerUnlock.RequiredGlobalMemories)))
        {
            Report(WorldEvents.WATCH_SCANNER_USED_SUCCESS);
            BeginUnlocking();
            return;
        }
        Report(WorldEvents.WATCH_SCANNER_USED_FAIL);
        Refuse(isHandOnly: false);
        if (missingLabel != null)
        {
            // From here on CountAgain keeps the label up to date. The flag is set only where a
            // label exists, so TellMissing needs no null test of its own.
            tellsMissing = true;
            TellMissing(watch);
            DesktopPlayer.Show(missingLabel.Transform.Position);
        }
        watch.PlayTierTooLowAnimation();
    }

    private void CountAgain(GoalData memory)
    {
        if (tellsMissing && TidewickWatchManager.Instance.ActiveWatch.Alive is { } watch) TellMissing(watch);
    }

    private void TellMissing(TidewickWatchController watch)
    {
        // The larger gap decides. With global -1 and local 5, a watch with 10 global and 3 local
        // memories gives the larger of -11 and 2, so "2 to go". A requirement of -1 always comes
        // out below zero and can't hide a real gap.
        int missing = Math.Max(
            scannerUnlock.RequiredGlobalMemories - watch.GetGlobalMemoriesComplete(),
            scannerUnlock.RequiredLocalMemories - watch.GetMemoriesCompleteInCurrentSceneGroup());
        missingLabel.Value = $"{Math.Max(missing, 0)} to go";
    }

    private void OnHandEntered(BodyPartItem part)
    {
        bool isHand = part.BodyPartType is BodyPartItem.BodyPartTypes.Hand or BodyPartItem.BodyPartTypes.HandProxy;
        if (isHand && part.HandController.InteractionHandController.IsLedByPointer) return; // until it clicks

        // The watch may come back even when the answer is false: it exists then, but isn't on the
        // wrist. The test below needs it to spare the hand that is just holding the watch.
        bool isWorn = IsWatchWorn(out var watch);
        if (isHand
            && !isWorn
            && (watch == null || watch.PickupableItem.CurrInteractableHand != part.HandController.InteractionHandController))
        {
            Refuse(isHandOnly: true);
        }
        else handDetectionZone.OnHandEntered -= OnHandEntered;
    }

    /// <summary>Who plays without a headset clicks the scanner with one hand; the other one brings the watch.
    /// If it is full, or clicks itself, the watch is read from where it is.</summary>
    private void Click(HandController hand)
    {
        // The speech and the animation of an opening gate aren't disturbed by more clicks.
        if (hasBegunUnlocking) return;

        // Set before anything else, because the wrist shown below brings the watch into the zone,
        // and WatchEnteredZone lets it through only within the time counted from here.
        clickedAt = Time.Now;
        if (!IsWatchWorn(out var watch)) Refuse(isHandOnly: true);
        else if (Wearer.IsGrabbableCurrInHand || Wearer == hand.InteractionHandController) Read(watch);
        else if (Rig.TryGet(out DesktopPlayer player)) player.ShowWrist(SecondsToHoldWatch, Transform.Position);
    }

    /// <summary>
    /// Looked up anew at each use, so a change of the watch hand takes effect at once.
    /// </summary>
    private static InteractionHandController Wearer =>
        Rig.GetHand(Rig.Head.WorldItem.GetPropertyItem<PlayerPropertyItem>().WatchHandedness).InteractionHandController;

    private bool IsWatchWorn(out TidewickWatchController watch)
    {
        var all = UniqueObjectManager.Instance;
        // Asks whether the watch exists before it fetches it; without one, watch is null and the
        // result false.
        watch = all.UniqueObjectExists(watchUniqueObjectData) ? all.GetComponentByUniqueObjectData<TidewickWatchController>(watchUniqueObjectData) : null; // it is yet to be given
        return watch != null && watch.IsAttachedToParent;
    }

    private void Refuse(bool isHandOnly)
    {
        // Ends a blink that is still going, so that two routines don't switch the same lights. The
        // new one also holds off Read until it is done, even if only a bare hand was refused.
        Stop(blinking);
        blinking = Start(BlinkFail());
        if (failClip != null) AudioManager.Instance.Play(failClip, audioHelper.Transform.Position, FailVolume);
        PlayVoice(isFailure: true, isHandOnly);
    }

    private void Report(string verb)
    {
        if (worldItemData != null) WorldEventsManager.Instance.EventOccurredSingleItem(worldItemData, verb);
    }

    // ---- open ----

    private void UnlockForNothing(GrabbableHinge used)
    {
        // The switch works once. It skips the count of memories and the success event, but opens
        // the gate through the same routine as the watch.
        Destroy(used.SceneObject);
        if (blinking is null && !scannerUnlock.IsUnlocked) BeginUnlocking();
    }

    private void BeginUnlocking()
    {
        if (!hasBegunUnlocking) Start(Unlock());
        // May follow Start, because Unlock waits for its animation at least once before it clears
        // this flag.
        hasBegunUnlocking = true;
    }

    /// <summary>The gate opens even if the player doesn't wait for the end of the speech.</summary>
    private IEnumerator Unlock()
    {
        SetLights(passMaterial);
        AudioManager.Instance.Play(passClip, audioHelper.Transform.Position, PassVolume);
        acceptPFX.Play();
        if (worldItemData != null) AnalyticsManager.CustomEvent("Unlock_Scanner", "Unlock_Data", worldItemData.ItemName);
        PlayVoice(isFailure: false, isHandOnly: false);
        try
        {
            while (voice is not null) yield return null;
        }
        finally
        {
            // Runs as well when the routine is disposed of during the wait. OnComplete and the
            // animation below follow only a wait that reached its end.
            GoalManager.Instance?.CompleteGoal(scannerUnlock.GoalOnComplete);
        }
        // A listener may call SetScannerUnlockData with another requirement here, which is why
        // scannerUnlock is read again after the animation.
        OnComplete();
        acceptedAnimation.Play();
        yield return Wait.Seconds(acceptedAnimation.Clip.Length);

        // It may ask for more by now, but not the hand that is still there.
        bool asksForMore = !scannerUnlock.IsUnlocked;
        // The flag stays set through this extra 0.3 seconds, so a watch still in the zone isn't
        // read against the new requirement right away.
        if (asksForMore)
        {
            acceptedAnimation.SetToNormalizedTimeAndSample(0f);
            yield return Wait.Seconds(SecondsBeforeNext);
        }
        hasBegunUnlocking = false;
        if (!asksForMore) SceneObject.SetActive(false);
    }
}
