using System.Collections;
using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>A tool that a hand wears until it goes back to its place: over the shoulder, onto a place
/// that lights up, at the other button, or when its guest leaves.</summary>
public class BackpackStowableHandTool : HandTool
{
    /// <summary>The press that takes a tool off doesn't put it on again, and the one that puts it on doesn't take it off.</summary>
    private const int FramesUntilWorn = 3, FramesUntilStowed = 4;

    /// <summary>None for a tool without a place, which is gone once it is put away.</summary>
    [Authored] private AttachItem attachItem;

    private AttachPoint stowAttachPoint;
    private Routine worn;
    private int frameStowed, frameAssigned;
    private bool isInShoulderStowRange, isWaitingForReleaseInStowRange;

    /// <summary>Since it is worn: the button that took it may still be down.</summary>
    private bool isPressed;

    public event Action<BackpackStowableHandTool> OnStowed;

    public bool IsStowed { get; private set; }
    public override bool IsAtItsPlace => isInShoulderStowRange || WouldHang;
    public override AttachPoint Place => stowAttachPoint;
    private bool WouldHang => attachItem is { BestParentCandidate.IsHighlighted: true };

    protected override void OnEnabled()
    {
        base.OnEnabled();
        TeleportManager.Instance.OnTeleport += StayHere;
        if (attachItem is null) return;

        if (attachItem.HasParent) Rest(attachItem, attachItem.ParentAttachment);
        attachItem.OnAttachedToParent += Rest;
        attachItem.OnDetachedFromParent += Leave;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        TeleportManager.Instance?.OnTeleport -= StayHere;
        if (CurrentUser != null) UnassignFromHand();
        if (attachItem is null) return;

        attachItem.OnAttachedToParent -= Rest;
        attachItem.OnDetachedFromParent -= Leave;
    }

    private void Rest(AttachItem item, Attachment attachment)
    {
        stowAttachPoint = attachment.ParentPoint;
        Stow();
    }

    private void Leave(AttachItem item, Attachment attachment) => IsStowed = false;

    private void StayHere(TeleportZone to, TeleportZone from)
    {
        if (CurrentUser != null) Stow();
    }

    // ---- on the hand ----
    protected override void ToolGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        base.ToolGrabbed(item, hand);
        UnlockEncyclopediaEntryOnGrab.Meet(item.PhysicsItem); // the hand, which let go at once, tells nobody that it took something
        var wearer = hand.HandWorldItem;
        if (wearer.GetPropertyItem<ToolUser>() is not { } user)
        {
            user = wearer.SceneObject.Add<ToolUser>();
            user.SetHandController(hand.HandController);
        }
        if (Time.FrameCount - frameStowed > FramesUntilWorn) user.SetTool(this);
    }

    public override void AssignToHand(ToolUser user)
    {
        (IsStowed, isPressed) = (false, false);
        frameAssigned = Time.FrameCount;
        if (attachItem is { HasParent: true }) attachItem.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: false);
        if (Get<Body>().Alive is { } body) body.IsKinematic = true;
        base.AssignToHand(user);
        StartOnce(ref worn, StayUntilTheVisitEnds());
    }

    /// <summary>Whoever ends the visit with it on finds it at its place the next day.</summary>
    private IEnumerator StayUntilTheVisitEnds()
    {
        try
        {
            while (CurrentUser != null) yield return null;
        }
        finally
        {
            if (CurrentUser != null) Stow();
        }
    }

    public override void UnassignFromHand()
    {
        isWaitingForReleaseInStowRange = false;
        frameStowed = Time.FrameCount;
        base.UnassignFromHand();
    }

    /// <summary>Puts it where it came from; one without a place is gone.</summary>
    public override void Stow()
    {
        Log.Info("Stow In Hand Tool", this);
        if (IsStowed) return;

        IsStowed = true;
        IsInUse = false;
        if (CurrentUser != null) UnassignFromHand();
        if (!stowAttachPoint) Destroy(SceneObject);
        else if (attachItem.ParentPoint != stowAttachPoint) attachItem.ForceAttachTo(stowAttachPoint, playEffects: true, mute: false);
        OnStowed?.Invoke(this);
    }

    protected override void OnFrame()
    {
        if (IsStowed || CurrentUser == null) return;

        base.OnFrame();
        if (CurrentUser == null || Time.FrameCount - frameAssigned < FramesUntilStowed || !CanStow) return;

        var hand = CurrentUser.InteractionHandController;
        bool wasInRange = isInShoulderStowRange;
        isInShoulderStowRange = BackpackShoulderZone.IsInStowRange(hand.Transform.Position, useLargeStowRange: false);
        if (isInShoulderStowRange && !wasInRange && !hand.IsGrabInputButton()) DoHapticTick(hand);
        isWaitingForReleaseInStowRange &= isInShoulderStowRange;
        if (hand.IsGrabInputButtonDown()) isWaitingForReleaseInStowRange = isInShoulderStowRange;

        isPressed |= hand.IsGrabInputButtonDown();
        bool isHung = WouldHang && isPressed && (hand.IsGrabInputButtonDown() || hand.IsGrabInputButtonUp());
        if (isHung) stowAttachPoint = attachItem.BestParentCandidate.ParentPoint; // also another stand
        bool isLetGo = hand.IsGrabInputButtonUp() && isWaitingForReleaseInStowRange;
        if (isHung || isLetGo || hand.HandController.TrackedController.GetButtonDown(TrackedController.ControllerButton.InteractCustom)) Stow();
    }

    protected override void OnLateFrame()
    {
        if (CurrentUser != null && attachItem is not null) attachItem._ForceInHandUpdate(); // no hand holds it, and yet it may find a place
    }
}
