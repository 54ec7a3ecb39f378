namespace QuillfenVR;

/// <summary>A thing that takes the place of a hand. The grab button works it, until it is stowed or another hand takes it.</summary>
public class HandTool : Component
{
    public const float HAPTICS_GRAB_PULSE_RATE_MICRO_SEC = 3000f, HAPTICS_GRAB_LENGTH_SECONDS = 0.09f;

    private const float SNAP_TO_HAND_DURATION = 0.05f;

    /// <summary>The press that takes the tool doesn't work it yet.</summary>
    private const int FramesUntilUse = 4;

    [Authored] private WorldItem worldItem;
    [Authored] private GrabbableItem grabbable;

    private HandController handController;
    private InteractionHandController interactionHandController;
    private HapticInfoObject hapticInfoObject;
    private int frameAssignedToHand;
    private Vector3 snapToHandStartPos;
    private Quaternion snapToHandStartRot = Quaternion.Identity;
    private float snapToHandProgress;

    public event Action<HandTool, ToolUser> OnAssignedToHand = delegate { };
    public event Action<HandTool, ToolUser> OnUnassignedFromHand = delegate { };

    public ToolUser CurrentUser { get; private set; }
    public bool IsInUse { get; protected set; }
    public virtual bool CanStow => true;

    /// <summary>Who closes the hand where the tool belongs puts it away, and doesn't work it.</summary>
    public virtual bool IsAtItsPlace => false;

    /// <summary>Where it hangs while nobody wears it; none for one that is gone then.</summary>
    public virtual AttachPoint Place => null;

    protected override void OnCreated()
    {
        if (worldItem == null) worldItem = Get<WorldItem>();
    }

    protected override void OnEnabled()
    {
        if (grabbable != null) grabbable.OnGrabbed += ToolGrabbed;
    }

    protected override void OnDisabled()
    {
        if (grabbable is not null) grabbable.OnGrabbed -= ToolGrabbed;
        IsInUse = false;
        if (CurrentUser && interactionHandController) UnassignFromHand(); // or the hand would stay away for good
    }

    /// <summary>A tool isn't held as other things are: the hand lets go at once. Tools that want the
    /// hand give themselves to its <see cref="ToolUser"/> here.</summary>
    protected virtual void ToolGrabbed(GrabbableItem item, InteractionHandController hand) => hand.TryRelease(applyReleaseForces: false, forced: true);

    // What the tool does with the button.
    protected virtual void StartUsing() { }
    protected virtual void UseUpdate() { }
    protected virtual void StopUsing() { }

    /// <summary>Called by the hand that takes it.</summary>
    public virtual void AssignToHand(ToolUser user)
    {
        hapticInfoObject ??= new HapticInfoObject(HAPTICS_GRAB_PULSE_RATE_MICRO_SEC, HAPTICS_GRAB_LENGTH_SECONDS);
        (CurrentUser, handController, interactionHandController) = (user, user.HandController, user.InteractionHandController);
        (snapToHandProgress, snapToHandStartPos, snapToHandStartRot) = (0f, Transform.Position, Transform.Rotation);
        interactionHandController.SetControllerVisual(false);
        interactionHandController.DeactivateHandInteractions(hideVisual: true);
        SetIsBeingHeld(true); // or a place that clears what lies there would take it off the hand
        frameAssignedToHand = Time.FrameCount;
        OnAssignedToHand(this, user);
        Report(WorldEvents.TOOL_EQUIPPED);
    }

    public virtual void UnassignFromHand()
    {
        IsInUse = false;
        SetIsBeingHeld(false);
        if (interactionHandController.HapticsController.ContainsHaptic(hapticInfoObject))
            interactionHandController.HapticsController.RemoveHaptic(hapticInfoObject);
        interactionHandController.SetControllerVisual(true);
        interactionHandController.ReactivateHandInteractions(showVisual: true);
        var user = CurrentUser;
        (CurrentUser, handController, interactionHandController) = (null, null, null);
        OnUnassignedFromHand(this, user);
        Report(WorldEvents.TOOL_UNEQUIPPED);
    }

    /// <summary>Puts it away: here for good, elsewhere where it came from.</summary>
    public virtual void Stow()
    {
        IsInUse = false;
        if (CurrentUser != null) UnassignFromHand();
        Destroy(SceneObject);
    }

    public void DoHapticTick(InteractionHandController hand)
    {
        if (hapticInfoObject is not null) hand.HapticsController.Play(hapticInfoObject);
    }

    protected override void OnFrame()
    {
        if (CurrentUser == null) return;

        SnapToHand();
        if (Time.FrameCount - frameAssignedToHand < FramesUntilUse) return;

        if (!IsInUse && !IsAtItsPlace && interactionHandController.IsGrabInputButtonDown())
        {
            IsInUse = true;
            StartUsing();
        }
        else if (IsInUse && interactionHandController.IsGrabInputButtonUp())
        {
            IsInUse = false;
            StopUsing();
        }
        if (IsInUse && interactionHandController.IsGrabInputButton()) UseUpdate();
    }

    private void SnapToHand()
    {
        snapToHandProgress = MathF.Min(snapToHandProgress + (Time.Delta / SNAP_TO_HAND_DURATION), 1f);
        var hand = handController.Transform;
        Transform.SetPose(Vector3.Lerp(snapToHandStartPos, hand.Position, snapToHandProgress), Quaternion.Slerp(snapToHandStartRot, hand.Rotation, snapToHandProgress));
    }

    private void SetIsBeingHeld(bool isHeld)
    {
        if (worldItem != null && worldItem.GetPropertyItem<PhysicsItem>() is { } body) body.SetIsBeingHeld(isHeld);
    }

    private void Report(string verb)
    {
        if (worldItem != null) worldItem.Report(verb);
    }
}
