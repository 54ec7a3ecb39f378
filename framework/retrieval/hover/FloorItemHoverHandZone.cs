/*
 * Keeps a box on the floor ahead of one hand and passes on, after a delay, which items come into
 * it and leave it. The manager spawns it and calls ConnectToHand, without which the updates do
 * nothing. On its turns ManualFixedUpdate asks IsWanted, moves the zone, schedules switching it on
 * or off and fits the box. FloorItemHoverManager hears the item events and decides what floats;
 * IsWanted in turn asks it what floats already.
 */
namespace QuillfenVR;

/// <summary>The piece of floor before a hand that reaches down. It goes along with the hand, and is there only while the hand may want something.</summary>
public class FloorItemHoverHandZone : Component, IManualFixedUpdate
{
    /// <summary>Metres that it begins behind the palm.</summary>
    private const float BehindPalm = 0.15f;

    [Authored] private PickupableItemCollectionZone itemZone;
    [Authored] private Body rb;
    [Authored] private BoxCollider boxCollider;

    // Game seconds.
    [Authored] private float activateZoneDelayTime, deactivateZoneDelayTime;
    [Authored] private float enterTriggerEventDelayTime, exitTriggerEventDelayTime;

    /// <summary>Scale of the box by the metres between hand and floor.</summary>
    [Authored] private Curve triggerScaleToHandHeight = Curve.Constant(1f);
    [Authored] private float forwardScaleAmount;

    // What the hand has to do for it. Degrees between the palm's direction and straight down; metres above the floor; metres a second.
    [Authored] private float minHandAngleToGround = 90f;
    [Authored] private float handHeightGlobalMinimum = 0.08f, handheightGlobalMaximum = 0.7f, headHeightGlobalMinimum = 0.2f;
    [Authored] private bool allowHoverWhenHandIsGrabbing, allowHoverWhenHandIsHighlighting;
    [Authored] private float handVelocityCutoff = 2f;
    [Authored] private bool handMustBeWithinFovToHover = true;
    [Authored] private float handWithinFovPadding;

    private Vector3 originalBoxColliderSize, originalBoxColliderCenter;
    private Transform palmForwardTransform;
    /// <summary>
    /// Both start true, so a hand that has no use for the zone at its first turn counts as a
    /// change, and the switching off is scheduled.
    /// </summary>
    private bool previousDesiredState = true, isPhysicallyActive = true;
    private int frameMod, lastFrameRan = -1;

    public event Action<PickupableItem, FloorItemHoverHandZone> OnItemEntered;
    public event Action<PickupableItem, FloorItemHoverHandZone> OnItemExited;

    /// <summary>Shows every zone, and where its palm is.</summary>
    public static bool DrawDebugGraphics { get; set; }

    public PickupableItemCollectionZone ItemZone => itemZone;
    public HandController ConnectedHand { get; private set; }

    private static FloorItemHoverManager Manager => FloorItemHoverManager.Instance;

    // ---- life ----
    protected override void OnCreated()
    {
        (originalBoxColliderSize, originalBoxColliderCenter) = (boxCollider.Size, boxCollider.Center);
        World.Current.Scenes.Keep(SceneObject);
    }

    protected override void OnEnabled()
    {
        itemZone.OnPropertyItemEntered += ItemZone_OnEntered;
        itemZone.OnPropertyItemExited += ItemZone_OnExited;
        Manager.RegisterHandZone(this);
        UpdateManager.RegisterManualFixedUpdate(this);
    }

    protected override void OnDisabled()
    {
        itemZone.OnPropertyItemEntered -= ItemZone_OnEntered;
        itemZone.OnPropertyItemExited -= ItemZone_OnExited;
        if (Manager) Manager.UnregisterHandZone(this);
        UpdateManager.UnRegisterManualFixedUpdate(this);
    }

    public void ConnectToHand(HandController hand)
    {
        ConnectedHand = hand;
        // ManualFixedUpdate skips frames with this remainder: the left hand runs on odd frames,
        // the right on even ones.
        frameMod = hand.Handedness == Handedness.Left ? 0 : 1;
        if (hand.TryGet(out HandGestureController gestures)) palmForwardTransform = gestures.PickupPointTransform;
        if (palmForwardTransform != null) return;

        Log.Error("Couldn't find a HandGestureController on hand, it's required by FloorItemHoverHandZone to get the palm forward transform", hand);
        Enabled = false;
    }

    // ---- items that come and go ----
    private void ItemZone_OnEntered(PickupableItem item)
    {
        // An item that slips out and back within the exit delay sends no exit but a second entry,
        // which changes nothing in the manager.
        TimeManager.CancelInvoke(SendItemExitedEvent, item);
        TimeManager.Invoke(SendItemEnteredEvent, item, enterTriggerEventDelayTime);
    }

    private void ItemZone_OnExited(PickupableItem item)
    {
        // An item that passes through faster than the entry delay sends an exit without an entry;
        // the manager ignores it if it doesn't track the item.
        TimeManager.CancelInvoke(SendItemEnteredEvent, item);
        TimeManager.Invoke(SendItemExitedEvent, item, exitTriggerEventDelayTime);
    }

    private void SendItemEnteredEvent(object item) => OnItemEntered?.Invoke((PickupableItem)item, this);
    private void SendItemExitedEvent(object item) => OnItemExited?.Invoke((PickupableItem)item, this);

    // ---- following the hand ----

    /// <summary>The two hands take turns.</summary>
    public void ManualFixedUpdate()
    {
        int frame = Time.FrameCount;
        // Several physics steps can fall in one frame, so the frame number also stops a second run
        // within it.
        if (ConnectedHand == null || frame % 2 == frameMod || frame == lastFrameRan) return;

        lastFrameRan = frame;
        bool isWanted = IsWanted();
        // It follows as soon as it is wanted, before the delay is over, and so is in place when it
        // switches on. While it waits to be switched off it stays where it was.
        if (isWanted) FollowHand();
        if (isWanted != previousDesiredState)
        {
            previousDesiredState = isWanted;
            // A wish that flips back within its delay thus cancels the switch that was pending,
            // and the zone doesn't flicker.
            TimeManager.CancelInvoke(ActivateZone);
            TimeManager.CancelInvoke(DeactivateZone);
            if (isWanted) TimeManager.Invoke(ActivateZone, activateZoneDelayTime);
            else TimeManager.Invoke(DeactivateZone, deactivateZoneDelayTime);
        }
        if (isPhysicallyActive) FitBox();
    }

    private void ActivateZone() => Switch(true);
    private void DeactivateZone() => Switch(false);

    private void Switch(bool on)
    {
        isPhysicallyActive = on;
        itemZone.SceneObject.SetActive(on);
    }

    private bool IsWanted()
    {
        var hand = ConnectedHand.InteractionHandController;
        if (!allowHoverWhenHandIsGrabbing && hand.IsGrabbableCurrInHand) return false;
        // A highlighted item blocks the zone unless it floats; without that exception, an item
        // that has risen to the hand would end its own float by being highlighted.
        if (!allowHoverWhenHandIsHighlighting
            && hand.CurrClosestGrabbableItem.Alive is { } near
            && !(near.PhysicsItem != null && Manager.IsItemBeingFloated(near.PhysicsItem)))
        {
            return false;
        }

        // Despite its name, minHandAngleToGround is the upper limit: at 90 the palm may point
        // anywhere from straight down to level, but not upwards.
        if (hand.GetHandVelocity().Length >= handVelocityCutoff || Vector3.Angle(palmForwardTransform.Forward, Vector3.Down) > minHandAngleToGround)
            return false;

        float palmHeight = palmForwardTransform.Position.y - Manager.WorldFloorHeight, headHeight = Rig.CameraTransform.Position.y - Manager.WorldFloorHeight;
        return palmHeight >= handHeightGlobalMinimum && palmHeight <= handheightGlobalMaximum && headHeight >= headHeightGlobalMinimum
            && (!handMustBeWithinFovToHover || VisibilityEvents.IsRoughlyWithinCameraFOV(palmForwardTransform.Position, Rig.HMDCamera, handWithinFovPadding));
    }

    private void FollowHand()
    {
        // The direction is level, from head to palm. With the head above x 0, z 0 and the palm at
        // x 0, z 0.5, the zone stands on the floor at z 0.35 and faces along z.
        var palm = palmForwardTransform.Position;
        var outwards = MathUtils.SetY(palm - Rig.CameraTransform.Position, 0f).Normalized;
        rb.SetPose(MathUtils.SetY(palm - (outwards * BehindPalm), Manager.WorldFloorHeight), Quaternion.LookRotation(outwards, Vector3.Up));
    }

    /// <summary>A high hand chooses from more. The box reaches ahead from where the zone stands.</summary>
    private void FitBox()
    {
        // Reckoned from the original size, or the scale would compound at each turn. With an
        // original depth of 0.4, scale 1.5 and forwardScaleAmount 0.5, the depth is 0.8 and the
        // centre 0.4: the near face stays at the zone and the far one moves out.
        float scale = triggerScaleToHandHeight.Evaluate(palmForwardTransform.Position.y - rb.Position.y);
        float depth = (scale + forwardScaleAmount) * originalBoxColliderSize.z;
        boxCollider.Size = new Vector3(scale * originalBoxColliderSize.x, originalBoxColliderSize.y, depth);
        boxCollider.Center = MathUtils.SetZ(originalBoxColliderCenter, depth * 0.5f);
    }

    protected override void OnFrame()
    {
        if (!DrawDebugGraphics || ConnectedHand == null) return;

        DebugGraphics.SetColor(new Color(0f, 1f, 0f, 1f));
        DebugGraphics.DrawCollider(boxCollider, 0.005f);
        DebugGraphics.SetColor(new Color(1f, 1f, 0f, 1f));
        DebugGraphics.DrawPoint(palmForwardTransform.Position, 0.015f);
    }
}
