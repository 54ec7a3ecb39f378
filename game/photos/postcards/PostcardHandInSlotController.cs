/*
 * Judges photos put on an attach point against one postcard and tells its listeners what came of
 * it. HandleAttached starts a look, ProcessPicture ends it a quarter second later, and then Accept
 * keeps the photo and completes the goal, or Refuse pushes it out. Restored photos attach
 * silently: an accepted one needs no look, an unseen one has its look started directly. A look is
 * held in lastPicture, isWaitingToProcessPicture and the point's Enabled, which LookAt and
 * FinishLooking change together. It outlives a disable: only the timer is cancelled, and OnEnabled
 * starts it anew.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

/// <summary>A place on the board for the photo that one postcard wants. It looks at each photo for a moment, and keeps it or gives it back.</summary>
public class PostcardHandInSlotController : Component
{
    private const float SecondsToLook = 0.25f, EjectDistance = 0.04f;
    private const int SmallWidth = 450, SmallHeight = 300;

    // Set in the template.
    [Authored] private PostcardData postcardData;
    [Authored] private AttachPoint attachPoint;
    [Authored] private SpriteRenderer hintSpriteRenderer;
    [Authored] private Text flavorLabel;
    [Authored] private SoundClip failSound;
    [Authored] private OneShotEffect destroyEffect;

    /// <summary>Metres a second.</summary>
    [Authored] private float pictureEjectForce = 1f;

    // Hardware this weak sees hint and photo only from the slot's own zone, keeps small photos, and only one.
    [Authored] private PerformanceLevel hideHintSpriteInOtherZonesPerfThreshold = PerformanceLevel.BelowAverage;
    [Authored] private PerformanceLevel hideAttachedPictureInOtherZonesPerfThreshold = PerformanceLevel.BelowAverage;
    [Authored] private PerformanceLevel downResAttachPhotoPerfThreshold = PerformanceLevel.VeryLowMobile;
    [Authored] private PerformanceLevel destroyReplacedPhotoPerfThresold = PerformanceLevel.VeryLowMobile;

    private TeleportZone closestTeleportZone;
    /// <summary>
    /// Set only during a look and null otherwise. It is null during the look as well when the
    /// attached thing has no CameraPicture.
    /// </summary>
    private CameraPicture lastPicture;
    private bool hasBeenSetup, isAttachingSilently, isWaitingToProcessPicture;

    /// <summary>A photo was accepted; and whether the postcard was complete before.</summary>
    public event Action<PostcardHandInSlotController, bool> OnPostcardComplete;
    public event Action<PostcardHandInSlotController> OnPostcardFail;
    /// <summary>
    /// Raised when a photo is accepted or when a correct slot loses its last photo; a refusal
    /// raises only OnPostcardFail.
    /// </summary>
    public event Action OnStateChanged;

    public PostcardData Data => postcardData;
    public bool ContainsCorrectPostcard { get; private set; }
    public AttachItem ContainedPostcard => attachPoint.HasChildren ? attachPoint.Attachments[0].ChildItem : null;

    /// <summary>The photo it is still looking at, if any: perhaps over another one that it keeps.</summary>
    public AttachItem UnseenPostcard => lastPicture.Alive?.Get<AttachItem>();

    // ---- life ----
    // The board tells its points apart by their names.
    protected override void OnCreated() => attachPoint.SceneObject.Name += $"_{Transform.Parent.Name}{Name}";

    protected override void OnEnabled()
    {
        ShowHint(!attachPoint.HasChildren);
        attachPoint.OnChildAttached += HandleAttached;
        attachPoint.OnChildDetached += HandleDetached;
        HideInOtherZones();
        if (isWaitingToProcessPicture) TimeManager.Invoke(ProcessPicture, SecondsToLook); // its guest left before it had seen it
    }

    protected override void OnStarted()
    {
        // A slot that was given its postcard before it started is left alone. Setup(null) is
        // avoided too, because it would destroy a photo already restored here.
        if (!hasBeenSetup && postcardData != null) Setup(postcardData);
    }

    protected override void OnDisabled()
    {
        attachPoint.OnChildAttached -= HandleAttached;
        attachPoint.OnChildDetached -= HandleDetached;
        TimeManager.CancelInvoke(ProcessPicture);
        if (closestTeleportZone)
        {
            closestTeleportZone.OnPlayerEntered -= ShowToGuest;
            closestTeleportZone.OnPlayerExited -= HideFromGuest;
        }
        closestTeleportZone = null;
    }

    /// <summary>Gives the slot another postcard, or none. A photo stays if there is one.</summary>
    public void Setup(PostcardData data)
    {
        postcardData = data;
        hintSpriteRenderer.Sprite = data == null ? null : data.HintSprite;
        if (flavorLabel != null) flavorLabel.Value = data == null ? "" : data.FlavorText;
        // hasBeenSetup still tells of the previous postcard here, so the effect plays on a change
        // or removal but not the first time.
        if (hasBeenSetup) Play(destroyEffect, attachPoint.Transform.Position);
        hasBeenSetup = data != null;
        if (data == null) ClearContents();
        else ContainsCorrectPostcard = CheckPostcard(GetAttachedPicture()); // a saved photo may be here before its postcard
    }

    public void ClearContents()
    {
        CancelPictureProcessing();
        // The flag goes down before the photos are destroyed, so a detach raised by that finds
        // nothing to report and OnStateChanged stays quiet.
        ContainsCorrectPostcard = false;
        attachPoint.DestroyChildren(playEffects: true);
    }

    private void ShowHint(bool isOn) => hintSpriteRenderer.SceneObject.SetActive(isOn);

    private static void Play(OneShotEffect effect, Vector3 position)
    {
        if (effect != null) OneShotEffectManager.Instance?.PlayEffect(effect, position);
    }

    // ---- photos come and go ----
    public CameraPicture GetAttachedPicture() => ContainedPostcard is { } item ? item.WorldItem.GetPropertyItem<CameraPicture>() : null;
    public bool CheckPostcard(CameraPicture photo) => postcardData != null && photo != null && postcardData.IsFulfilledBy(photo);

    /// <summary>The place of a kind among what a photo shows; -1 for none.</summary>
    public static int GetIndexOfSubject(string kind, CameraPicture photo) =>
        Array.FindIndex(photo.Subjects ?? [], s => s.WorldItemData != null && s.WorldItemData.Name == kind);

    /// <summary>Puts back a photo that was accepted before the game was saved.</summary>
    public void SilentlyAttachCorrectPostcard(AttachItem photo)
    {
        AttachSilently(photo);
        // Checked again, not assumed; without a postcard it is false until Setup checks once more.
        // OnPostcardComplete isn't raised, so the board doesn't take this for a new completion.
        ContainsCorrectPostcard = CheckPostcard(GetAttachedPicture());
        if (postcardData == null || postcardData.IsComplete) return;

        Log.Warning($"Postcard {postcardData.Subgoal.Name} was in the slot but the goal was not completed, completing now.", SceneObject);
        GoalManager.Instance.CompleteGoal(postcardData.Subgoal);
    }

    /// <summary>Puts back a photo that it had not seen when the game was saved, and looks at it now.</summary>
    public void AttachUnseenPostcard(AttachItem photo)
    {
        AttachSilently(photo);
        // HandleAttached ignores a silent attach, and wouldn't hear it in a disabled slot, so the
        // look is started once from here.
        LookAt(photo);
    }

    private void AttachSilently(AttachItem photo)
    {
        isAttachingSilently = true;
        photo.ForceAttachTo(attachPoint, playEffects: false, mute: true);
        isAttachingSilently = false;
        ShowHint(false);
    }

    private void HandleAttached(AttachPoint point, Attachment attachment)
    {
        ShowHint(false);
        if (isAttachingSilently) return;

        if (isWaitingToProcessPicture)
        {
            Log.Error($"processing too many pictures at once: {this}", SceneObject);
            return;
        }
        LookAt(attachment.ChildItem);
    }

    private void LookAt(AttachItem photo)
    {
        isWaitingToProcessPicture = true;
        attachPoint.Enabled = false;
        lastPicture = photo.WorldItem.GetPropertyItem<CameraPicture>();
        // An inactive slot only notes that it is waiting; OnEnabled starts the timer.
        if (IsActive) TimeManager.Invoke(ProcessPicture, SecondsToLook);
    }

    private void HandleDetached(AttachPoint point, Attachment attachment)
    {
        ShowHint(!point.HasChildren);
        // Whoever takes it back before the slot has seen it has shown nothing.
        if (attachment.ChildItem.WorldItem.GetPropertyItem<CameraPicture>() == lastPicture) CancelPictureProcessing();
        // When Accept ejects an earlier photo, the new one is still on the point, so the slot
        // stays correct. Only losing the last photo of a correct slot changes the state.
        if (point.HasChildren || !ContainsCorrectPostcard) return;

        ContainsCorrectPostcard = false;
        OnStateChanged?.Invoke();
    }

    private void CancelPictureProcessing()
    {
        if (!isWaitingToProcessPicture) return;

        TimeManager.CancelInvoke(ProcessPicture);
        FinishLooking();
    }

    private void FinishLooking()
    {
        lastPicture = null;
        isWaitingToProcessPicture = false;
        attachPoint.Enabled = true;
    }

    private void ProcessPicture()
    {
        var seen = lastPicture;
        // Ends the look before judging: this clears lastPicture, hence the copy above, and the
        // detach in Refuse then finds no look to cancel.
        FinishLooking();
        if (seen == null) Log.Error($"Attached something that's not a picture: {this}", SceneObject);
        else if (CheckPostcard(seen)) Accept();
        else Refuse(seen);
    }

    private void Accept()
    {
        ContainsCorrectPostcard = true;
        // More than one means the accepted photo lies over one kept from before. That one is at
        // index 0 and has to go, so that ContainedPostcard becomes the new photo.
        if (attachPoint.NumAttachments > 1)
        {
            var earlier = attachPoint.Attachments[0].ChildItem;
            if (FenPlatformManager.GetPerformanceLevel() <= destroyReplacedPhotoPerfThresold) Destroy(earlier.SceneObject);
            else Eject(earlier);
        }
        if (TidewickWatchManager.Instance) Play(TidewickWatchManager.Instance.GeneralProgressEffect, Transform.Position);
        // Read before CompleteGoal, or a first completion would be reported as a repeat: the board
        // answers true with USED and false with ACTIVATED.
        bool wasAlreadyComplete = postcardData.IsComplete;
        if (!wasAlreadyComplete) GoalManager.Instance.CompleteGoal(postcardData.Subgoal);
        OnPostcardComplete?.Invoke(this, wasAlreadyComplete);
        // The photo is shrunk only after it was judged and the completion was told. OnStateChanged
        // follows, so its listeners find the small one.
        if (FenPlatformManager.GetPerformanceLevel() <= downResAttachPhotoPerfThreshold && GetAttachedPicture() is { } photo)
            photo.Resize(SmallWidth, SmallHeight);
        OnStateChanged?.Invoke();
    }

    private void Refuse(CameraPicture photo)
    {
        this.PlayHere(failSound);
        // Raised while the photo is still attached. A correct photo from before stays, and
        // ContainsCorrectPostcard with it.
        OnPostcardFail?.Invoke(this);
        Eject(photo.WorldItem.GetPropertyItem<AttachItem>());
    }

    private void Eject(AttachItem photo)
    {
        var way = attachPoint.Transform.Forward;
        photo.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: false);
        photo.Transform.Position += way * EjectDistance;
        // Adds to the speed it has: a photo at rest leaves at 1 metre a second with the default
        // force. Without a living body it is only moved by EjectDistance.
        if (photo.Rigidbody.Alive is { } body) body.Velocity += way * pictureEjectForce;
    }

    // ---- weak hardware ----
    private bool HidesHint => FenPlatformManager.GetPerformanceLevel() <= hideHintSpriteInOtherZonesPerfThreshold;
    private bool HidesPhoto => FenPlatformManager.GetPerformanceLevel() <= hideAttachedPictureInOtherZonesPerfThreshold;

    private void HideInOtherZones()
    {
        if (!TeleportManager.Instance || (!HidesHint && !HidesPhoto)) return;

        closestTeleportZone = TeleportManager.Instance.GetNearestZoneInRegisteredNetworks(Transform.Position);
        if (closestTeleportZone == null) return;

        closestTeleportZone.OnPlayerEntered += ShowToGuest;
        closestTeleportZone.OnPlayerExited += HideFromGuest;
        // The events tell only of later moves, so the present zone decides how the slot starts.
        SetVisible(TeleportManager.Instance.CurrentZone == closestTeleportZone);
    }

    private void ShowToGuest(TeleportZone zone, TeleportZone from) => SetVisible(true);
    private void HideFromGuest(TeleportZone zone, TeleportZone to) => SetVisible(false);

    private void SetVisible(bool isVisible)
    {
        // ShowHint switches the object and this the renderer, so the two don't undo each other: an
        // empty slot in another zone keeps its hint active but undrawn.
        if (HidesHint) hintSpriteRenderer.Enabled = isVisible;
        if (HidesPhoto) attachPoint.SceneObject.SetActive(isVisible);
    }
}
