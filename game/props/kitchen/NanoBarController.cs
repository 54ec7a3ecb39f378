/*
 * Runs a small fridge's door, hum and voice lines. Opening the door restocks and shows the
 * contents, and shutting it hides them; leaving the set teleport zone shuts it. An item that
 * leaves trackedVolume, or is detached from a tracked point, leads to PlayVO, which plays a sound
 * at once and has PlayVORoutine speak after a pause. What OnEnabled subscribes and registers,
 * OnDisabled has to undo.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>A small fridge that is full whenever it is opened, and has something to say about what is taken.</summary>
public partial class NanoBarController : Component, ICaptionTrigger, IStocksItself
{
    private const float SecondsToShut = 0.2f, SecondsToLookInside = 0.1f;

    [Authored] private PickupableItemCollectionZone trackedVolume;
    [Authored] private AttachPoint[] trackedAttachPoints = [];

    /// <summary>Only what it had in stock is worth a word, and only once.</summary>
    [Authored] private bool onlyPlayVoiceForOriginalSetOfItems = true;
    [Authored] private Transform audioLocation;
    [Authored] private SoundClip removalSound, optionalFirstVO;
    [Authored] private SoundClip[] voClips = [];

    /// <summary>Seconds after the last thing was taken.</summary>
    [Authored] private float delayBeforeVO = 1f;

    /// <summary>Shut at its upper end.</summary>
    [Authored] private GrabbableHinge hinge;

    // Its own hum, behind the door and without it.
    [Authored] private LowPassFilter fridgeLowPass;
    [Authored] private float minLowPass = 1500f, maxLowPass = 22000f;
    [Authored] private TeleportZoneData closeDoorWhenLeavingZone;

    /// <summary>
    /// Items whose removal still earns a line while onlyPlayVoiceForOriginalSetOfItems is on.
    /// Restocking adds them and leaving the zone strikes them out, so one that is put back and
    /// taken again is passed over, unless it was restocked in between.
    /// </summary>
    private readonly List<PickupableItem> itemsToTrack = [];
    private ElementSequence<SoundClip> voClipSequence;
    /// <summary>
    /// Moved on by each removal while PlayVORoutine is still waiting: things taken at 10 s and 10.6
    /// s, with a delay of 1 s, lead to speech at 11.6 s.
    /// </summary>
    private float playVOTime;
    private bool isPlayingVO, hasDoneFirstVO;
    private Routine playVORoutine;

    public CaptionEvents Captions { get; } = new();

    protected override void OnEnabled()
    {
        trackedVolume.OnPropertyItemExited += TrackedVolume_OnPropertyItemExited;
        voClipSequence = new(voClips);
        hinge.OnHingeActivated += Hinge_OnHingeActivated;
        hinge.OnHingeDeactivated += Hinge_OnHingeDeactivated;
        foreach (var point in trackedAttachPoints) point.OnChildDetached += NanoBarController_OnChildDetached;
        ItemRetrievalManager.Instance.RegisterContinuousItemSupplier(this);
        TeleportManager.Instance.OnTeleport += PlayerTeleport;
        Captions.Enable(this);
        Start(HideIfShut());
    }

    protected override void OnStarted()
    {
        // isContentsHidden starts out true, so what is spawned here is switched off and goes into
        // the stash.
        EnsureFridgeIsStocked();
        if (hinge.IsUpperLocked) HideContents(force: true);
    }

    protected override void OnDisabled()
    {
        trackedVolume.OnPropertyItemExited -= TrackedVolume_OnPropertyItemExited;
        hinge.OnHingeActivated -= Hinge_OnHingeActivated;
        hinge.OnHingeDeactivated -= Hinge_OnHingeDeactivated;
        foreach (var point in trackedAttachPoints) point.OnChildDetached -= NanoBarController_OnChildDetached;
        ItemRetrievalManager.Instance?.UnregisterContinuousItemSupplier(this);
        TeleportManager.Instance?.OnTeleport -= PlayerTeleport;
        // A routine cut short never reaches the line that clears this, and PlayVO would then stop
        // at the removal sound.
        isPlayingVO = false;
        Captions.Disable(this);
    }

    // ---- door ----
    private void Hinge_OnHingeDeactivated(GrabbableHinge door)
    {
        fridgeLowPass.Cutoff = maxLowPass;
        // Comes before ShowContents, which empties the stash: the other way round, each spawner
        // would find nothing there and add a new item beside the old.
        EnsureFridgeIsStocked();
        ShowContents();
    }

    private void Hinge_OnHingeActivated(GrabbableHinge door)
    {
        fridgeLowPass.Cutoff = minLowPass;
        HideContents(force: false);
    }

    /// <summary>The door shuts behind the guest, and is shut on return before anybody has noticed what is inside.</summary>
    private IEnumerator HideIfShut()
    {
        yield return Wait.Seconds(SecondsToLookInside);
        if (hinge.IsUpperLocked) HideContents(force: true);
    }

    private void PlayerTeleport(TeleportZone to, TeleportZone from)
    {
        // With no zone set this does nothing. 1 is the hinge's upper end, where the door is shut.
        if (closeDoorWhenLeavingZone != null && from && from.TeleportZoneData == closeDoorWhenLeavingZone && !hinge.IsUpperLocked) hinge.TweenToNormalizedAxisValue(1f, SecondsToShut);
    }

    // ---- what it says ----
    private void TrackedVolume_OnPropertyItemExited(PickupableItem item)
    {
        if (!isContentsHidden && item && item.Transform.IsBelow(Transform)) item.Transform.SetParent(this.GetTransientSceneRoot()); // now it is the guest's
        // Remove comes first, so a known item is struck out whatever the flag says; with the flag
        // off, each exit speaks.
        if (!isContentsHidden && (itemsToTrack.Remove(item) || !onlyPlayVoiceForOriginalSetOfItems)) PlayVO();
    }

    private void NanoBarController_OnChildDetached(AttachPoint point, Attachment attachment)
    {
        if (!attachment.ChildItem.IsBeingDestroyed) PlayVO();
    }

    private void PlayVO()
    {
        if (!AudioManager.Instance) return;

        AudioManager.Instance.Play(removalSound, audioLocation);
        if (isPlayingVO) return;

        playVOTime = Time.Now + delayBeforeVO;
        if (IsActive) StartOnce(ref playVORoutine, PlayVORoutine());
    }

    private IEnumerator PlayVORoutine()
    {
        while (Time.Now < playVOTime) yield return null;

        isPlayingVO = true;
        var next = voClipSequence.GetNext();
        // hasDoneFirstVO changes only after the clip has run out, so a first line that was cut
        // short is tried again.
        var clip = !hasDoneFirstVO && optionalFirstVO != null ? optionalFirstVO : next;
        for (clip.Load(); clip.State == SoundClipState.Loading;) yield return null;

        var source = AudioManager.Instance.GetTemporaryAudioSource();
        if (source)
        {
            AudioManager.Instance.SetTemporaryAudioSourceTargetTransform(source, audioLocation);
            (source.VolumeScale, source.PitchScale, source.Volume, source.Pitch, source.Loop) = (1f, 1f, 1f, 1f, false);
            source.Play(clip);
            Captions.Begin(this, source);
        }
        // Waits even without a source, so isPlayingVO holds off further lines for the clip's
        // length.
        yield return Wait.Seconds(clip.Length);

        if (source) Captions.End(this, source);
        hasDoneFirstVO = true;
        isPlayingVO = false;
    }
}
