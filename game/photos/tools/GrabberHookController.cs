using QuillfenVR;

/// <summary>What a sharp yank of the rod does to the thing on its hook.</summary>
public enum QuickReelResponse { Allow, Ignore, Break }

/// <summary>Gives a thing its own answer to a yank.</summary>
public class CustomQuickReelResponse : Component
{
    [Authored] private QuickReelResponse response;

    public QuickReelResponse Response => response;
    public void SetResponse(QuickReelResponse answer) => response = answer;
}

/// <summary>The hook of the grabber: snatches what it touches, and holds on to hooks and rails.</summary>
public class GrabberHookController : Component
{
    private const string IsOpen = "IsOpen";
    private const float SeenByFish = 0.9f, LeapToHook = 3f, BetweenBites = 0.4f; // metres, metres a second, seconds

    [Authored] private AttachItem attachItem;

    /// <summary>Holds a thing as its child, or hangs on something itself.</summary>
    [Authored] private AttachPoint itemAttachPoint;
    [Authored] private AttachItemAssimilator itemAssimilator;
    [Authored] private Animator hookAnimator;

    /// <summary>What it snatches while it is away from the rod. Wider than the claws, or hardly a fish would be hit.</summary>
    [Authored] private Collider reach;

    private readonly Collider[] swimming = new Collider[32];
    private float nextBite;

    public event Action<GrabberHookController> OnLatched;
    public event Action<GrabberHookController> OnUnlatched;
    public event Action<GrabberHookController> OnQuickReel;

    public AttachItem AttachItem => attachItem;

    /// <summary>The rod pulls it.</summary>
    public bool IsReeled { get; set; }
    public bool HasItem => itemAttachPoint.HasChildren;
    public bool IsLatched => itemAttachPoint.IsAttached && !itemAttachPoint.IsParent;
    public AttachItem LatchedTo => IsLatched ? itemAttachPoint.Attachments[0].ParentItem : null;
    public PickupableItem AttachedItem => HasItem ? itemAttachPoint.Attachments[0].ChildItem.WorldItem.PickupableItem : null;
    public QuickReelResponse AttachedItemQuickReelResponse =>
        AttachedItem is { } item && item.TryGet(out CustomQuickReelResponse own) ? own.Response : QuickReelResponse.Allow;

    /// <summary>It flies, or swims, on its own.</summary>
    public void SetThrown(bool isThrown)
    {
        reach.Enabled = isThrown;
        if (!isThrown) itemAttachPoint.RefreshChildrenGrabbabilities(); // no hand takes anything off a hook that flies past
    }

    protected override void OnEnabled()
    {
        itemAttachPoint.OnChildAttached += ChildAttached;
        itemAttachPoint.OnChildDetached += ChildDetached;
        itemAttachPoint.OnChildCandidateAdded += Snatch;
        itemAttachPoint.OnHighlightedAsParent += Open;
        itemAttachPoint.OnUnhighlightedAsParent += Close;
        itemAttachPoint.OnAttachedToParent += Latch;
        itemAttachPoint.OnDetachedFromParent += Unlatch;
    }

    protected override void OnDisabled()
    {
        itemAttachPoint.OnChildAttached -= ChildAttached;
        itemAttachPoint.OnChildDetached -= ChildDetached;
        itemAttachPoint.OnChildCandidateAdded -= Snatch;
        itemAttachPoint.OnHighlightedAsParent -= Open;
        itemAttachPoint.OnUnhighlightedAsParent -= Close;
        itemAttachPoint.OnAttachedToParent -= Latch;
        itemAttachPoint.OnDetachedFromParent -= Unlatch;
    }

    private void Open(AttachPoint point) => hookAnimator.SetBool(IsOpen, true);
    private void Close(AttachPoint point) => hookAnimator.SetBool(IsOpen, false);

    private void Latch(AttachPoint point, Attachment attachment)
    {
        Open(point);
        OnLatched?.Invoke(this);
    }

    private void Unlatch(AttachPoint point, Attachment attachment)
    {
        Close(point);
        OnUnlatched?.Invoke(this);
    }

    // At the rod it keeps still, or nobody could take off what hangs there.
    private void Snatch(AttachPoint point, Attachment candidate)
    {
        if (reach.Enabled && !point.IsAttached && !candidate.ChildItem.IsGrabbed) candidate.ChildPoint.ForceAttachTo(point, playEffects: true, mute: false);
    }

    /// <summary>It floats, and most fish pass below it: the nearest one leaps for it.</summary>
    protected override void OnPhysicsStep()
    {
        if (!reach.Enabled
            || itemAttachPoint.IsAttached
            || Time.Now < nextBite
            || !BuoyancyBodyController.IsAnyPercentageUnderWaterByWorldItem(attachItem.WorldItem))
        {
            return;
        }

        nextBite = Time.Now + BetweenBites;
        FishController hungry = null;
        float nearest = SeenByFish;
        int count = Physics.OverlapSphere(Transform.Position, SeenByFish, swimming);
        for (int i = 0; i < count; i++)
        {
            if (swimming[i].Body is not { } body || !body.TryGet(out FishController fish) || fish.GrabbableItem.IsCurrInHand) continue;

            float distance = Vector3.Distance(body.Position, Transform.Position);
            if (distance < nearest) (hungry, nearest) = (fish, distance);
        }
        if (hungry is not null) hungry.ForceJump(new(Transform.Position, LeapToHook, lookAtPos: true));
    }

    // What hangs on the hook doesn't break when it knocks against something.
    private void ChildAttached(AttachPoint point, Attachment attachment)
    {
        Close(point);
        EncyclopediaManager.Meet(attachment.ChildItem.WorldItem);
        SetBreakable(attachment, false);
    }

    private void ChildDetached(AttachPoint point, Attachment attachment) => SetBreakable(attachment, true);

    private static void SetBreakable(Attachment attachment, bool canBreak)
    {
        if (attachment.ChildItem.WorldItem.GetPropertyItem<BreakableItem>() is { } breakable) breakable.Enabled = canBreak;
    }

    protected override void OnTriggerEntered(Collider other)
    {
        if (!HasItem
            && other.TryGet(out InteractableColliderPointer pointer)
            && pointer.GrabbableItem is PickupableItem { IsCurrInHand: false } item
            && item.WorldItem != attachItem.WorldItem)
        {
            SetItem(item);
        }
    }

    /// <summary>Hooks a thing, or what it is fixed to; null lets go.</summary>
    public void SetItem(PickupableItem item)
    {
        if (HasItem) itemAttachPoint.ForceDetachChildren(playEffects: true);
        while (item != null)
        {
            var point = item.WorldItem.GetPropertyItem<AttachItem>() is { } held
                ? itemAssimilator.Assimilate(held)
                : itemAssimilator.Assimilate(item.WorldItem);
            if (point == null) return;

            if (point.AttachItem.ParentAttachment is { } fixedTo)
            {
                if (!CanTakeOff(fixedTo))
                {
                    item = fixedTo.ParentItem.WorldItem.PickupableItem;
                    if (item == null || item.Rigidbody == null) return;
                    continue;
                }
                point.AttachItem.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: false);
            }
            point.ForceAttachTo(itemAttachPoint, playEffects: true, mute: false);
            return;
        }
    }

    private static bool CanTakeOff(Attachment attachment) =>
        !attachment.RelationData.ProgrammaticDetachOnly && !(attachment.RelationData.ParentMustBeHeldToDetach && attachment.ParentItem.Rigidbody != null);

    public void _NotifyQuickReel() => OnQuickReel?.Invoke(this);
}
