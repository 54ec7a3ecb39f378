/*
 * Runs one hand through each frame and decides what it would take. OnFrame is the hub: a full hand
 * goes through Hold, an empty one through SelectAndGrab, where GetClosestGrabbableItem scores what
 * lies in the grab zone and the winner is selected, announced and, on a press or a tracked
 * gesture, taken. Two fields carry the state between the steps: currClosestGrabbableItem, the
 * selected item, and currGrabbedItem, the held one. OnCreated has to come first, since it makes
 * the joint, the haptic object and the lookup that the later steps use. Switching the hand off
 * lets go of the item and leaves only the haptics running.
 */
namespace QuillfenVR;

/// <summary>One hand of the player: finds what it could take, takes it, holds it and throws it.</summary>
/// <remarks>
/// Here: the order of a frame, and the choice of the item that a grab would take. The rest stands beside it:
/// Grabbing (grab, hold, release, throw), Joint (what joins the item to the hand), Colliders (what the hand pushes and what not).
/// </remarks>
public partial class InteractionHandController : Component
{
    /// <summary>
    /// Metres per second. TakeAlong takes a faster hand as one put elsewhere and shifts the held
    /// item after it instead of giving it the speed. In a step of 0.01 s that is the last of its
    /// frame, this means a jump of more than 1 m.
    /// </summary>
    public const float MAX_VELOCITY = 100f;
    public const int DEFAULT_MAX_VELOCITY_SAMPLES = 4;
    public const int DEFAULT_VELOCITY_SAMPLE_FRAME_DELAY = 0;
    public const float GRAB_MAX_DISTANCE_FROM_GRAB_POINT = 0.12f;
    public const float HAPTICS_GRAB_PULSE_RATE_MICRO_SEC = 500f;
    public const float HAPTICS_GRAB_LENGTH_SECONDS = 0.02f;

    /// <summary>
    /// Metres that a probing ray reaches. A collider farther away counts as missed and so gives a
    /// distance of 0.
    /// </summary>
    private const float FarthestProbe = 100f;

    public delegate void OnHandVisualChange(bool visible);

    [Authored] private HandController handController;
    [Authored] private WorldItem handWorldItem;
    [Authored] private Transform grabPointTransform;
    /// <summary>
    /// Snapped items are placed by this transform: SnapPosition and SnapRotation are offsets in its
    /// space, so turning it turns the pose that they are drawn into.
    /// </summary>
    [Authored] private Transform mountOrientation;
    /// <summary>
    /// TakeAlong reads from here where the hand wants the held item, and applies to it the grip
    /// that was taken relative to cfjTransform.
    /// </summary>
    [Authored] private Transform followerAlignTransform;
    [Authored] private HapticsController hapticsController;
    [Authored] private SceneObject controllerVisualContainer;
    [Authored] private HandBaseCollectionZone grabHandCollectionZone;
    [Authored] private SphereCollider grabHandCollectionZoneTrigger;

    /// <summary>Never a trigger itself: only tells where a bare hand's grab zone sits, and how large it is.</summary>
    [Authored] private SphereCollider grabHandCollectionZoneTriggerInfoForHandTracking;

    /// <summary>
    /// Stays as it was while something is held, since only an empty hand selects in OnFrame.
    /// </summary>
    private GrabbableItem currClosestGrabbableItem;
    private QuickLookupManager quickLookupManager;
    private HapticInfoObject hapticHandObjectInteractionInfoObj;
    private InteractionHandController otherHandInteractionHandController;
    /// <summary>
    /// The last value told to OnHandInRangeOfInteractableChange, so that listeners hear of changes
    /// only and not of every frame.
    /// </summary>
    private bool wasHandInRangeOfInteractables;

    // Where the grab zone sits for a controller and for a bare hand.
    private (Vector3 Position, float Radius) controllerGrabZone = (Vector3.Zero, 1f), trackedGrabZone = (Vector3.Zero, 1f);
    /// <summary>
    /// The first flag keeps FitGrabZone from writing the placeholder zones above before
    /// CaptureGrabZones has read the real ones. The second tells which of the two zones is in force
    /// now.
    /// </summary>
    private bool backupGrabItemPositionAndRadiusReady, isHandTrackingSetup;

    /// <summary>
    /// Comes with null when nothing is selected any more. The field is already changed by then, so
    /// a listener that reads CurrClosestGrabbableItem gets the new value.
    /// </summary>
    public event Action<GrabbableItem> OnCurrClosestGrabbableItemChanged;
    public event Action<InteractionHandController, GrabbableItem> OnGrabSuccess;
    public event Action<InteractionHandController> OnGrabFailure;
    public event Action<InteractionHandController> OnReleasedFailure;
    public event Action<InteractionHandController, GrabbableItem> OnReleasedGrabbable;

    /// <summary>With whether the hand's looks go too.</summary>
    public event Action<InteractionHandController, bool> OnInteractionDeactivation;
    public event Action<InteractionHandController, bool> OnInteractionReactivation;
    public event Action<bool> OnHandInRangeOfInteractableChange;
    public event Action<InteractionHandController, bool> OnHandPausedStateChange;
    public event OnHandVisualChange handVisualsChangedEvent;

    public HandController HandController => handController;
    public WorldItem HandWorldItem => handWorldItem;
    public Transform FollowerAlignTransform => followerAlignTransform;
    public HapticsController HapticsController => hapticsController;
    public Transform MountOrientation => mountOrientation;
    public GrabbableItem CurrClosestGrabbableItem => currClosestGrabbableItem;
    public bool IsCurrClosestGrabbleItem => currClosestGrabbableItem != null;
    /// <summary>
    /// OnFrame obeys this flag. It does not test IsPausedState, which is passed on to listeners.
    /// </summary>
    public bool IsInteractionActive { get; private set; } = true;
    public bool IsPausedState { get; private set; }

    /// <summary>Null for a hand that is tracked.</summary>
    public HandGuide Guide { get; set; }

    /// <summary>A mouse or a pad leads it: it is wherever the player points, also on the way past things.</summary>
    public bool IsLedByPointer => Guide is not null;
    public InteractionHandController OtherHandInteractionHandController => otherHandInteractionHandController;
    public Transform GetGrabPointTransform() => grabPointTransform;
    public Vector3 GetGrabPointPos() => grabPointTransform.Position;

    // ---- input, as the hand's controller has it ----
    private TrackedController Controller => handController.TrackedController;
    public bool IsGrabInputButton() => Controller.GetButton(TrackedController.ControllerButton.GrabCustom);
    public bool IsGrabInputButtonDown() => Controller.GetButtonDown(TrackedController.ControllerButton.GrabCustom);
    public bool IsGrabInputButtonUp() => Controller.GetButtonUp(TrackedController.ControllerButton.GrabCustom);
    public bool IsTriggerInputButton() => Controller.GetButton(TrackedController.ControllerButton.Trigger);
    public bool IsTriggerInputButtonDown() => Controller.GetButtonDown(TrackedController.ControllerButton.Trigger);
    public bool IsTriggerInputButtonUp() => Controller.GetButtonUp(TrackedController.ControllerButton.Trigger);
    public bool IsSqueezedButton() => Controller.GetButton(TrackedController.ControllerButton.InteractCustom);
    public bool IsSqueezedButtonDown() => Controller.GetButtonDown(TrackedController.ControllerButton.InteractCustom);
    public bool IsSqueezedButtonUp() => Controller.GetButtonUp(TrackedController.ControllerButton.InteractCustom);
    public bool IsTrackPadTouched() => Controller.GetButtonTouch(TrackedController.ControllerButton.Trackpad);
    public bool IsTrackPadButton() => Controller.GetButton(TrackedController.ControllerButton.Trackpad);
    public bool IsTrackPadButtonDown() => Controller.GetButtonDown(TrackedController.ControllerButton.Trackpad);
    public bool IsTrackPadButtonUp() => Controller.GetButtonUp(TrackedController.ControllerButton.Trackpad);
    public Vector2 GetTrackPadVector2() => Controller.GetTrackPadPosPercentage();

    protected override void OnCreated()
    {
        areHandCollidersActive = handColliderGO.ActiveSelf;
        SpawnFollowerIfNecessary();
        // The listener sits on the joint's transform and not on the joint, so it outlives each
        // joint that breaks and needs no new subscription when MakeNewCFJ puts in the next.
        jointEvents = cfjTransform.Add<JointEvents>();
        jointEvents.OnJointBreakEvent += JointBreakJointHasBrokenAndBeenDestroyed;
        ListenToHandBody(handPhysicsItem);
        quickLookupManager = QuickLookupManager.Instance;
        prevPos = Transform.Position;
        MakeNewCFJ();
        // One haptic object serves every pulse. It is made permanent and silent before it is
        // added, and StartHapticBasicHandObjInteraction only restarts it.
        hapticHandObjectInteractionInfoObj = new HapticInfoObject(HAPTICS_GRAB_PULSE_RATE_MICRO_SEC, HAPTICS_GRAB_LENGTH_SECONDS);
        hapticHandObjectInteractionInfoObj.SetAsPermanent();
        hapticHandObjectInteractionInfoObj.DeactiveHaptic();
        hapticsController.AddNewHaptic(hapticHandObjectInteractionInfoObj);
        AdjustThrowToHardware();
        handClearOfCollidersZone.SceneObject.SetActive(false);
    }

    protected override void OnStarted()
    {
        if (!spawnHandFollower) return;

        MoveTransformsToFollower();
        Start(WaitFrameAndAlignTransferredColliders());
    }

    protected override void OnEnabled()
    {
        handController.OnOtherHandChange += SetOtherHand;
        handController.OnHandednessChange += HandController_OnHandednessChange;
        var storage = QuillfenVRStorage.Instance;
        // Without a storage or an input controller to ask, the hand counts as not tracked, and the
        // colliders are aligned.
        if (!storage || storage.MasterHMDAndInputController == null || !storage.MasterHMDAndInputController.IsUsingHandTracking)
            Start(WaitFrameAndAlignTransferredColliders());
    }

    protected override void OnDisabled()
    {
        handController.OnOtherHandChange -= SetOtherHand;
        handController.OnHandednessChange -= HandController_OnHandednessChange;
        if (currGrabbedItem != null)
        {
            Log.Info($"Hand was disabled while holding an item ({currGrabbedItem.Name}), releasing it now.");
            // Forced and without release forces: the item is let go where it is and not thrown,
            // because the hand didn't mean to open.
            TryRelease(applyReleaseForces: false, forced: true);
        }
        if (currClosestGrabbableItem != null) currClosestGrabbableItem.InteractableItem.DeselectItem(this);
        // Once cleared, the same item counts as a change when the hand is enabled again, and so is
        // selected afresh.
        currClosestGrabbableItem = null;
    }

    protected override void OnDestroyed()
    {
        if (jointEvents != null) jointEvents.OnJointBreakEvent -= JointBreakJointHasBrokenAndBeenDestroyed;
        if (handPhysicsItem != null) StopListeningToHandBody(handPhysicsItem);
        if (originalHandPhysicsItem != null) StopListeningToHandBody(originalHandPhysicsItem);
    }

    private void HandController_OnHandednessChange(Handedness handedness)
    {
        if (IsActive) Start(WaitFrameAndAlignTransferredColliders());
    }

    protected override void OnFrame()
    {
        if (!IsInteractionActive)
        {
            // A pulse that was already running still has to be carried on and ended while the hand
            // is switched off.
            hapticsController.HapticsManualUpdate();
            return;
        }
        bool tracking = handController.IsUsingHandTracking(out var trackedHand);
        FitGrabZone(tracking);
        if (currGrabbedItem != null) Hold(tracking, trackedHand);
        // An item let go just now leaves the hand free to see the next one in the same frame.
        if (currGrabbedItem == null) SelectAndGrab(tracking, trackedHand);
        UpdateHandColliders();
        // Asked once more and not joined to the branches above, as an item taken in this very
        // frame gets its first update here too.
        if (currGrabbedItem != null) currGrabbedItem.InHandUpdate(this);

        bool inRange = currClosestGrabbableItem != null || currGrabbedItem != null;
        if (inRange != wasHandInRangeOfInteractables)
        {
            wasHandInRangeOfInteractables = inRange;
            OnHandInRangeOfInteractableChange?.Invoke(inRange);
        }
        hapticsController.HapticsManualUpdate();
        // Has to come after the grab and hold steps: RampBreakForce adds up the way from this
        // position to the present one. Stored any earlier, that way would be zero and the fresh
        // grab's strength would never wear off.
        previousHandPositionForGrabbing = Transform.Position;
    }

    // ---- grab zone ----
    private void CaptureGrabZones()
    {
        // While a bare hand's settings are in force, the zone doesn't show those of the controller.
        if (!isHandTrackingSetup)
        {
            // Without a trigger the radius known so far is kept, which is 1 at the start.
            float radius = grabHandCollectionZoneTrigger != null ? grabHandCollectionZoneTrigger.Radius : controllerGrabZone.Radius;
            controllerGrabZone = (grabHandCollectionZone.Transform.LocalPosition, radius);
        }
        // Without this collider the bare hand keeps its starting zone, at the origin with radius
        // 1.
        if (grabHandCollectionZoneTriggerInfoForHandTracking.Alive is { } info)
            trackedGrabZone = (info.Transform.LocalPosition, info.Radius);
        backupGrabItemPositionAndRadiusReady = true;
    }

    private void FitGrabZone(bool tracking)
    {
        // Writes only when the hand changes between controller and tracking, so the call in each
        // frame costs next to nothing and doesn't overwrite what others set in between.
        if (tracking == isHandTrackingSetup || !backupGrabItemPositionAndRadiusReady) return;

        var (position, radius) = tracking ? trackedGrabZone : controllerGrabZone;
        grabHandCollectionZone.Transform.LocalPosition = position;
        if (grabHandCollectionZoneTrigger != null) grabHandCollectionZoneTrigger.Radius = radius;
        isHandTrackingSetup = tracking;
    }

    // ---- selection ----
    private void SelectAndGrab(bool tracking, HandTrackingController trackedHand)
    {
        var closest = GetClosestGrabbableItem();
        // Compares the references themselves, whatever == means for the type. The old item is
        // deselected while it is still in the field, and the new one is stored before it is
        // selected and announced.
        if (!ReferenceEquals(closest, currClosestGrabbableItem))
        {
            if (currClosestGrabbableItem != null) currClosestGrabbableItem.InteractableItem.DeselectItem(this);
            currClosestGrabbableItem = closest;
            // The gesture check starts anew for each new target, before ShouldGrab is asked about
            // it below.
            if (tracking) trackedHand.ResetGrabCheck();
            if (closest != null) closest.InteractableItem.SelectItem(this);
            OnCurrClosestGrabbableItemChanged?.Invoke(closest);
        }
        // ShouldGrab is asked even when nothing is selected, so it must cope with null. A grab by
        // gesture ends the step, and the button isn't looked at in that frame.
        if (tracking && trackedHand.ShouldGrab(closest))
        {
            GrabGrabbable(closest);
            return;
        }
        if (IsGrabInputButtonDown()) TryGrab(null);
        // Asks whether the button is up now, not whether it went up in this frame. OnFrame skips
        // this while the hand is switched off, so a release in that time would be missed
        // otherwise. A grab that has just failed waits here until the player lets go.
        if (hasDoneFailedGrab && !IsGrabInputButton())
        {
            ReleaseEmptyHand();
            hasDoneFailedGrab = false;
        }
    }

    /// <summary>The item that the player points at, and no other on the way there; or else the one whose surface is nearest
    /// to the grab point, or that lies best ahead of it. What contains the point wins.</summary>
    private GrabbableItem GetClosestGrabbableItem()
    {
        // Nothing can be chosen when the zone is empty, while the guide presses, or while it idles
        // without a wanted item. A tracked hand has no guide, so only the first applies to it.
        if (!grabHandCollectionZone.DoesContainAnyActivePhysicsItems || Guide is { Presses: true } or { IsIdle: true, Wanted: null }) return null;

        GrabbableItem result = null;
        float best = float.PositiveInfinity;
        var point = grabPointTransform.Position;
        var ahead = grabPointTransform.Forward;
        bool isGuided = Guide?.Wanted != null;
        var entries = grabHandCollectionZone.ActivePhysicsItemsTriggerInfo;
        for (int i = 0; i < entries.Count; i++)
        {
            var colliders = entries[i].CollidersInside;
            for (int k = 0; k < colliders.Count; k++)
            {
                var collider = colliders[k];
                // A score can't be less than half the distance to the collider's bounds, because
                // only the ray ahead is halved. With a best of 0.1 and bounds 0.25 m away, at
                // least 0.125 would come out, so the collider is passed over. A guided hand skips
                // this test, as its wanted item may be farther than others.
                if (!isGuided && CanNotBeNearer(collider, point, best)) continue;
                if (FindGrabbable(collider) is not { } candidate) continue;
                if (candidate == Guide?.Wanted) return candidate;
                // With a wanted item, everything else is ignored, however near. If the wanted one
                // isn't in the zone, the result is null.
                if (isGuided) continue;

                float score = GetDistanceFromColliderToPointUsingColliderCenter(collider, point);
                // What lies straight ahead counts at half its distance. An item 0.3 m off towards
                // its middle, but hit 0.28 m ahead, scores 0.14 and beats one 0.2 m to the side. A
                // score of 0 can't be improved on, so the second ray is spared.
                if (score > 0f && collider.Raycast(point, ahead, out var hit, FarthestProbe)) score = MathF.Min(score, hit.Distance * 0.5f);
                // Among equals the first one found stays, so a later collider has to be truly
                // better to take over.
                if (score >= best) continue;

                (result, best) = (candidate, score);
            }
        }
        return result;
    }

    /// <summary>Without asking for its surface, which costs most. A mesh may be hollow, and be missed on the way to its middle.</summary>
    private static bool CanNotBeNearer(Collider collider, Vector3 point, float best) =>
        collider != null && collider is not MeshCollider && collider.Bounds.DistanceSquared(point) * 0.25f >= best * best;

    /// <summary>What a grab through a collider takes; null when there is nothing to take.</summary>
    private GrabbableItem FindGrabbable(Collider collider)
    {
        if (collider == null)
        {
            Log.Warning("Interactable layer gameobject was missing InteractableColliderPointer and it's collider was null");
            return null;
        }
        // This runs for the zone's colliders in every frame of an empty hand. The component is
        // searched for only when the collider's id has no entry yet, and is looked up by id after
        // that.
        if (!quickLookupManager.HasPointerKeyForColliderInstanceID(collider.Id))
            quickLookupManager.SetPointerForColliderInstanceID(collider.Get<InteractableColliderPointer>(), collider.Id);
        var pointer = quickLookupManager.GetPointerFromColliderInstanceID(collider.Id);
        if (pointer == null)
        {
            Log.Warning($"Interactable layer gameobject was missing InteractableColliderPointer:{collider.Name}", collider);
            return null;
        }
        var candidate = pointer.GrabbableItem;
        // The item taken may be another than the one touched, as each item names what is grabbed
        // in its stead. If that is missing or disabled, the collider offers nothing.
        return candidate != null && candidate.GrabbedInstead is { Enabled: true } item ? item : null;
    }

    /// <summary>Metres along a direction to a collider; 0 when it is missed, as from inside it.</summary>
    public static float GetDistanceFromColliderToPointUsingDirection(Collider collider, Vector3 point, Vector3 direction) =>
        collider.Raycast(point, direction.Normalized, out var hit, FarthestProbe) ? hit.Distance : 0f;

    /// <summary>
    /// Measured along the line to the middle of the bounds, which need not be the shortest way to
    /// the surface. A ball of radius 0.1 with its middle 0.3 m away gives 0.2.
    /// </summary>
    public static float GetDistanceFromColliderToPointUsingColliderCenter(Collider collider, Vector3 point) =>
        GetDistanceFromColliderToPointUsingDirection(collider, point, collider.Bounds.center - point);

    public static float GetDistanceFromColliderUsingWorldPointForward(Collider collider, Transform from) =>
        GetDistanceFromColliderToPointUsingDirection(collider, from.Position, from.Forward);

    public bool GetIsDistanceOfGrabbableFromGrabPointValid(GrabbableItem item)
    {
        var point = GetGrabPointPos();
        // One collider within reach is enough. The distance is to its bounds and not to its
        // surface, so a slanted or hollow shape can pass while its surface is farther off. Both
        // sides are squared to save the root: 0.12 m becomes 0.0144.
        foreach (var collider in item.PhysicsItem.AllColliders)
            if (collider.Bounds.DistanceSquared(point) < GRAB_MAX_DISTANCE_FROM_GRAB_POINT * GRAB_MAX_DISTANCE_FROM_GRAB_POINT) return true;
        return false;
    }

    /// <summary>The item ends the selection on its side itself.</summary>
    public void ForceDeselect(InteractableItem item)
    {
        if (currClosestGrabbableItem == null || currClosestGrabbableItem.InteractableItem != item)
        {
            Log.Warning("Could not force deselect as it was not selected in the first place", this);
            return;
        }
        // If the item can still be grabbed and lies in the zone, the next SelectAndGrab may choose
        // it again. Who wants it to stay deselected has to make it ungrabbable too.
        currClosestGrabbableItem = null;
        if (handController.IsUsingHandTracking(out var trackedHand)) trackedHand.ResetGrabCheck();
        OnCurrClosestGrabbableItemChanged?.Invoke(null);
    }

    // ---- the other hand, looks, switching off ----
    public void SetOtherHand(HandController hand) =>
        SetOtherInteractionHand(hand == null ? null : hand.GetBelow<InteractionHandController>(includeInactive: true));

    public void SetOtherInteractionHand(InteractionHandController hand) => otherHandInteractionHandController = hand;

    public void DeactivateHandInteractions(bool hideVisual)
    {
        if (!IsInteractionActive) Log.Warning("DeactivateHandInteractions called more than once.");
        // Lets go before the flag is cleared, as OnFrame no longer looks after a held item from
        // then on. Whether the looks go too is left to the listeners, who get hideVisual.
        TryRelease(applyReleaseForces: false, forced: true);
        ToggleHandColliderSceneObjectActiveState(false);
        IsInteractionActive = false;
        OnInteractionDeactivation?.Invoke(this, hideVisual);
    }

    public void ReactivateHandInteractions(bool showVisual)
    {
        // A hand that already holds something leaves its colliders as they are.
        if (currGrabbedItem == null) ToggleHandColliderSceneObjectActiveState(true);
        IsInteractionActive = true;
        OnInteractionReactivation?.Invoke(this, showVisual);
    }

    public void SetHandPausedState(bool paused)
    {
        if (paused == IsPausedState) return;

        IsPausedState = paused;
        OnHandPausedStateChange?.Invoke(this, paused);
    }

    public void SetControllerVisual(bool visible)
    {
        controllerVisualContainer.SetActive(visible);
        handVisualsChangedEvent?.Invoke(visible);
    }

    public void _InternalSetHandVisuals(SceneObject visuals)
    {
        // The new looks take over whether the old ones were shown, and are shown when there were
        // none. The old object isn't switched off here, and handVisualsChangedEvent isn't raised.
        visuals.SetActive(controllerVisualContainer == null || controllerVisualContainer.ActiveSelf);
        controllerVisualContainer = visuals;
    }

    public void StartHapticBasicHandObjInteraction() => hapticHandObjectInteractionInfoObj.Restart();
}
