/*
 * Holds the camera's parts together and ties their events to the handlers of the class. OnCreated
 * builds the view and controls and registers the camera with CameraToolManager; OnEnabled
 * subscribes and then brings everything up to the present state, since events tell only of later
 * changes. OnFrame moves the camera and watches the head, while OnDisabled unsubscribes and resets
 * through Cleanup. Changes of IsDeployed and the picture events reach the rest of the game through
 * the manager, which forwards them.
 */
using QuillfenVR;

/// <summary>The hand camera: shows on its back what its lens sees, and makes photos one can take in the hand.</summary>
public partial class CameraTool : Component, IWorksByTrigger, ITakesPhotos, IHangsInAir
{
    // Set in the template: the body.
    [Authored] private AttachItem attachItem;
    [Authored] private GrabbableItem grabbable;
    [Authored] private AutoOrientPickupable autoOrient;
    [Authored] private HighlightModel highlightModel;
    /// <summary>
    /// May be missing, so test for null before each use.
    /// </summary>
    [Authored] private HandGestureListener gestureListener;

    /// <summary>All that is drawn of it but the screen, and what that wears at work.</summary>
    [Authored] private MeshRenderer[] mainRenderers = [];
    [Authored] private Material vavavMat;

    /// <summary>How this camera hangs in the backpack, where there is no room for a photo on it.</summary>
    [Authored] private AttachRelationData backpackAttachRelationData;

    /// <summary>
    /// Change it through IsDeployed, or listeners won't hear of it.
    /// </summary>
    private bool isDeployed;

    public event CameraToolDeployedEventHandler OnDeployedStateChanged;
    public event CameraToolEventHandler OnWillTakePicture;
    public event CameraToolPictureEventHandler OnPictureTaken;

    public AttachItem AttachItem => attachItem;
    public GrabbableItem Grabbable => grabbable;
    public Camera ExternalCamera => externalCam;

    /// <summary>Whether somebody has it out of the backpack and the holsters. One that nobody has taken yet films nothing.</summary>
    public bool IsDeployed
    {
        get => isDeployed;
        set
        {
            // Taking it out can set this from both HandleGrab and HandleTakenOut; the event still
            // fires once.
            if (isDeployed == value) return;

            // Stored before the event, so that a listener reading the property sees the new value.
            isDeployed = value;
            OnDeployedStateChanged?.Invoke(this, value);
        }
    }

    private bool IsStowed => attachItem.HasParent;
    bool ITakesPhotos.HasPhoto => pictureAttachPoint.HasChildren;

    protected override void OnCreated()
    {
        // Creates screenRT, which OnEnabled clears, so it must have run by then.
        SetUpView();
        SetUpControls();
        CameraToolManager.Instance._RegisterActiveCameraTool(this);
    }

    protected override void OnEnabled()
    {
        wokeAt = Time.Now;
        // Each subscription here needs its counterpart in OnDisabled, or the handler would run
        // twice after the camera is switched off and on.
        attachItem.OnAttachedToParent += HandlePutAway;
        attachItem.OnDetachedFromParent += HandleTakenOut;
        grabbable.OnGrabbed += HandleGrab;
        grabbable.OnGrabbedUpdate += HandleHeld;
        grabbable.OnReleasedWasNotSwappedBetweenHands += HandleRelease;
        screenVisibilityEvents.OnObjectBecameVisible += HandleScreenVisibility;
        screenVisibilityEvents.OnObjectBecameInvisible += HandleScreenVisibility;
        lensAttach.OnChildAttached += HandleLensAttached;
        lensAttach.OnChildDetached += HandleLensDetached;
        if (gestureListener != null) gestureListener.OnWaveIdentified += HandleWave;
        grabbable.PhysicsItem.OnLocalBoundsRecalculated += PlaceBelow;
        if (VEROdiravManager.Instance.Alive is { } job) job.OnChangedDLCMode += DressForWork;
        DressForWork(VEROdiravManager.IsAtWork);
        // Keeps a stale picture off the screen until the lens draws again.
        GPUPaint.ClearRenderTexture(screenRT, Color.Black);
        UpdateScreenCameraActivationState();
        UpdateFOV();
        PlaceButton(atOnce: true);
        // ParentAttachment is null for a camera that hangs nowhere, which counts as having room.
        RefreshHangingPhoto(attachItem.ParentAttachment);
    }

    protected override void OnDisabled()
    {
        attachItem.OnAttachedToParent -= HandlePutAway;
        attachItem.OnDetachedFromParent -= HandleTakenOut;
        grabbable.OnGrabbed -= HandleGrab;
        grabbable.OnGrabbedUpdate -= HandleHeld;
        grabbable.OnReleasedWasNotSwappedBetweenHands -= HandleRelease;
        screenVisibilityEvents.OnObjectBecameVisible -= HandleScreenVisibility;
        screenVisibilityEvents.OnObjectBecameInvisible -= HandleScreenVisibility;
        lensAttach.OnChildAttached -= HandleLensAttached;
        lensAttach.OnChildDetached -= HandleLensDetached;
        if (gestureListener != null) gestureListener.OnWaveIdentified -= HandleWave;
        grabbable.PhysicsItem.OnLocalBoundsRecalculated -= PlaceBelow;
        if (VEROdiravManager.Instance.Alive is { } job) job.OnChangedDLCMode -= DressForWork;
        Cleanup();
        UpdateScreenCameraActivationState();
        // Can only turn it off: a camera disabled while stowed is no longer deployed, one disabled
        // elsewhere keeps its state.
        IsDeployed &= !IsStowed;
    }

    protected override void OnDestroyed()
    {
        // The manager may already be gone when the game shuts down.
        CameraToolManager.Instance?._UnregisterActiveCameraTool(this);
        ReleaseView();
    }

    protected override void OnFrame()
    {
        // Comes before WatchHead, which measures angles and distance from where the camera is now.
        FollowHandIfReleasedJustNow();
        HandlePointers();
        WatchHead();
    }

    private void DressForWork(bool isAtWork)
    {
        foreach (var part in mainRenderers) part.SharedMaterials = isAtWork ? [vavavMat] : [];
    }

    /// <summary>Ends all that goes on: a picture on its way is given up.</summary>
    private void Cleanup()
    {
        CancelCountdown();
        StopRoutines();
        EndFlash();
        takePictureAnimation.Stop();
        // Leaves selfie mode and takes back the happy emote. That may start a turn of the screen
        // and queue a recalculation of the bounds, which is why both are dealt with below.
        ShowAsHeldBy(selfie: false, looking: false, smiling: false);
        // Skips the turn just begun and puts the screen straight at once.
        selfieRotater.StopTweens();
        selfieRotater.LocalRotation = Quaternion.Identity;
        SetHoverRing(false);
        autoOrient.Enabled = true;
        TimeManager.CancelInvoke(RecalculateBounds);
        // Done at once in place of the cancelled call. It also clears isUpdateBoundsInvokeRunning;
        // if that stayed set, RecalculateBoundsIn would ignore every later request.
        RecalculateBounds();
    }
}
