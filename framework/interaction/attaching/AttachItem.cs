namespace QuillfenVR;

public delegate void AttachItemAttachmentEventHandler(AttachItem thisItem, Attachment attachment);

/// <summary>Lets an item hang on others, and others on it. It owns all of the item's <see cref="AttachPoint"/>s.</summary>
/// <remarks>
/// Items stand at scale 1: what is attached goes by its parent's scale, and is back at 1 when it comes off.
/// Here: the points, and what hangs where. The rest stands beside it: Attaching (in the hand, letting go, pulling off),
/// Points (those made at run time), Saving.
/// </remarks>
public partial class AttachItem : PropertyItem
{
    [Authored] private PhysicsItem physicsItem;
    [Authored] private HighlightModel highlightModel;
    [Authored] private InteractableItem interactableItem;
    [Authored] private List<AttachPoint> attachPoints = [];

    /// <summary>Children give up their bodies even if this item has none.</summary>
    [Authored] private bool forceRemoveChildPhysics;

    private readonly Dictionary<string, AttachPoint> attachPointsByName = [];
    private readonly HashSet<object> physicsOperationsSuppressors = [];
    private readonly List<Collider> collidersDisabledOnAttach = [];
    private AttachPoint lastProcessedAuthoritativeAttachPoint;

    // As a child or as a parent, then as the one of the two.
    public event AttachItemAttachmentEventHandler OnAttached;
    public event AttachItemAttachmentEventHandler OnAttachedToParent;
    public event AttachItemAttachmentEventHandler OnChildAttached;
    public event AttachItemAttachmentEventHandler OnDetached;
    public event AttachItemAttachmentEventHandler OnDetachedFromParent;
    public event AttachItemAttachmentEventHandler OnChildDetached;

    /// <summary>With the attachment that letting go would make now, or none.</summary>
    public event AttachItemAttachmentEventHandler OnBestParentCandidateChanged;

    public PhysicsItem PhysicsItem => physicsItem;
    public HighlightModel HighlightModel => highlightModel;
    public InteractableItem InteractableItem => interactableItem;
    public List<AttachPoint> AttachPoints => attachPoints;
    public bool IsBeingDestroyed { get; private set; }

    /// <summary>What the item hangs by; none while it hangs on nothing.</summary>
    public Attachment ParentAttachment { get; private set; }
    public AttachPoint ParentPoint => ParentAttachment?.ParentPoint;
    public AttachItem ParentItem => ParentAttachment?.ParentItem;
    public bool HasParent => ParentAttachment != null;

    /// <summary>It waits to be taken, and nobody puts it back: a ticket in its machine, an apple on its tree.</summary>
    public bool IsHandedOut => ParentAttachment is { RelationData: { ProgrammaticAttachOnly: true, ProgrammaticDetachOnly: false } };

    /// <summary>A click pulls it off, and the hand keeps it.</summary>
    public bool IsTakenByClick => IsHandedOut || ParentPoint?.GetAbove<MeansTaking>() is not null;

    public Body Rigidbody => physicsItem != null ? physicsItem.PrimaryRigidbody : null;
    public bool IsGrabbed => HoldingHand != null;
    internal InteractionHandController HoldingHand => GrabbableItem is { IsCurrInHand: true } grabbable && grabbable ? grabbable.CurrInteractableHand : null;

    // ---- what conditions and brains ask ----
    public static bool IsItemAttachedToAnything(WorldItem worldItem) => worldItem.GetPropertyItem<AttachItem>() is { IsAttached: true };
    public static bool IsItemAttachedToParent(WorldItem worldItem) => worldItem.GetPropertyItem<AttachItem>() is { HasParent: true };
    public static bool DoesItemHaveAttachedChildren(WorldItem worldItem) => worldItem.GetPropertyItem<AttachItem>() is { HasChildren: true };
    public static bool HasNumberOfChildrenAttached(WorldItem worldItem, int numChildren) =>
        worldItem.GetPropertyItem<AttachItem>() is { } item && item.GetNumAttachedChildren() == numChildren;

    public static bool HasAttachRelationData(WorldItem worldItem, AttachRelationData attachRelationData, AttachRelationRole relationRole) =>
        worldItem.GetPropertyItem<AttachItem>() is { } item && item.attachPoints.Exists(p =>
            p != null
            && p.HasAllowedRelation(attachRelationData, relationRole));

    // ---- life ----
    protected override void FlexibleAwake()
    {
        if (physicsItem == null) physicsItem = Get<PhysicsItem>();
        if (highlightModel == null) highlightModel = Get<HighlightModel>();
        if (interactableItem == null) interactableItem = Get<InteractableItem>();
        foreach (var point in attachPoints)
        {
            attachPointsByName[point.Name] = point;
            point._SetAttachItem(this);
        }
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (GrabbableItem != null)
        {
            GrabbableItem.OnGrabbed += GrabbableItem_OnGrabbed;
            GrabbableItem.OnGrabbedWasNotSwappedBetweenHands += GrabbableItem_OnGrabbedWasNotSwappedBetweenHands;
            GrabbableItem.OnReleasedWasNotSwappedBetweenHands += GrabbableItem_OnReleasedWasNotSwappedBetweenHands;
            GrabbableItem.OnGrabbedLateUpdate += GrabbableItem_OnGrabbedLateUpdate;
        }
        if (physicsItem != null)
        {
            RearrangeProceduralAttachPoints();
            physicsItem.OnLocalBoundsRecalculated += PhysicsItem_OnObjectSpaceBoundsRecalculated;
        }
        if (interactableItem != null) interactableItem.OnSelected += InteractableItem_OnSelected;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (bestParentCandidate is { ParentItem: { } candidateItem } && candidateItem)
        {
            bestParentCandidate._SetHighlightState(false);
            StopWatchingReleaseOf(candidateItem);
        }
        if (GrabbableItem is not null)
        {
            GrabbableItem.OnGrabbed -= GrabbableItem_OnGrabbed;
            GrabbableItem.OnGrabbedWasNotSwappedBetweenHands -= GrabbableItem_OnGrabbedWasNotSwappedBetweenHands;
            GrabbableItem.OnReleasedWasNotSwappedBetweenHands -= GrabbableItem_OnReleasedWasNotSwappedBetweenHands;
            GrabbableItem.OnGrabbedLateUpdate -= GrabbableItem_OnGrabbedLateUpdate;
        }
        if (physicsItem is not null) physicsItem.OnLocalBoundsRecalculated -= PhysicsItem_OnObjectSpaceBoundsRecalculated;
        if (interactableItem is not null) interactableItem.OnSelected -= InteractableItem_OnSelected;
    }

    protected override void OnDestroyed()
    {
        IsBeingDestroyed = true;
        if (HasParent) AttachPoint._PerformDetachment(ParentAttachment, playEffects: false, mute: true, childWillBeDestroyed: false);
        UntrackAllParentCandidates();
        base.OnDestroyed();
    }

    public void _ForceSetBeingDestroyed() => IsBeingDestroyed = true;
    public void _SetAttachPoints(List<AttachPoint> points) => attachPoints = points;
    public void _SetPhysicsItem(PhysicsItem item) => physicsItem = item;
    public void _SetHighlightModel(HighlightModel model) => highlightModel = model;
    public void _SetInteractableItem(InteractableItem item) => interactableItem = item;

    // ---- points ----
    public bool HasAttachPoint(AttachPoint attachPoint) => attachPoints.Contains(attachPoint);

    public AttachPoint GetAttachPoint(string pointName)
    {
        AwakeIfNeeded();
        return attachPointsByName.GetValueOrDefault(pointName);
    }

    /// <summary>The first that allows the relation, in whatever role.</summary>
    public AttachPoint GetAttachPoint(AttachRelationData relation)
    {
        foreach (var point in attachPoints)
            if (point != null && point.HasAllowedRelation(relation)) return point;
        return null;
    }

    /// <summary>Called by each point when it wakes.</summary>
    public void RegisterAttachPoint(AttachPoint attachPoint)
    {
        if (HasAttachPoint(attachPoint)) return;

        if (attachPointsByName.ContainsKey(attachPoint.Name))
            Log.Error($"{Name} has multiple attach points named {attachPoint.Name}. This is not allowed. Ignoring for now.", this);
        attachPoints.Add(attachPoint);
        attachPointsByName[attachPoint.Name] = attachPoint;
        attachPoint._SetAttachItem(this);
        ProcessAttachPointAuthority(attachPoint);
    }

    public void UnregisterAttachPoint(AttachPoint attachPoint)
    {
        if (!attachPoints.Remove(attachPoint)) return;

        attachPointsByName.Remove(attachPoint.Name);
        attachPoint._SetAttachItem(null);
        if (ReferenceEquals(attachPoint, lastProcessedAuthoritativeAttachPoint)) lastProcessedAuthoritativeAttachPoint = null;
    }

    /// <summary>Lets a point that rules over the others switch them. One without authority follows the last that had some.</summary>
    public void ProcessAttachPointAuthority(AttachPoint attachPoint)
    {
        if (attachPoint.Authority == AttachPointAuthority.None)
        {
            if (lastProcessedAuthoritativeAttachPoint is { } ruler) attachPoint.Enabled = IsOpenUnder(ruler);
            return;
        }
        lastProcessedAuthoritativeAttachPoint = attachPoint;
        foreach (var other in attachPoints)
            if (other != attachPoint) other.Enabled = IsOpenUnder(attachPoint);

        static bool IsOpenUnder(AttachPoint ruler) => ruler.IsAttached == (ruler.Authority == AttachPointAuthority.EnableOtherPointsOnAttach);
    }

    // ---- what hangs where ----
    public bool IsAttached => attachPoints.Exists(static p => p != null && p.IsAttached);
    public bool HasChildren => attachPoints.Exists(static p => p != null && p.IsParent);

    public int GetNumAttachedChildren()
    {
        int count = 0;
        foreach (var point in attachPoints)
            if (point != null) count += point.NumChildren;
        return count;
    }

    /// <summary>Only a direct parent counts, whatever the name says.</summary>
    public bool IsDirectlyOrIndirectlyAttachedTo(AttachItem parent) => ParentItem != null && ParentItem == parent;

    /// <summary>By the first of the item's points that fits.</summary>
    public Attachment GetValidAttachmentToParentPoint(AttachPoint parentPoint)
    {
        foreach (var point in attachPoints)
            if (point.GetValidAttachmentToParent(parentPoint) is { } attachment) return attachment;
        return null;
    }

    public Attachment GetValidAttachmentToParent(AttachItem parent)
    {
        foreach (var point in attachPoints)
            if (point.GetValidAttachmentToParent(parent) is { } attachment) return attachment;
        return null;
    }

    public Attachment ForceAttachTo(AttachPoint parentPoint, bool playEffects, bool mute)
    {
        AwakeIfNeeded();
        parentPoint._AwakeIfNeeded();
        return HasParent || !parentPoint.IsFreeToBeParent ? null : AttachIfFree(GetValidAttachmentToParentPoint(parentPoint), playEffects, mute);
    }

    public Attachment ForceAttachTo(AttachItem parent, bool playEffects, bool mute)
    {
        AwakeIfNeeded();
        return HasParent ? null : AttachIfFree(GetValidAttachmentToParent(parent), playEffects, mute);
    }

    /// <summary>Straight from where it hangs now, if anywhere, without a sound of its leaving.</summary>
    public Attachment MoveTo(AttachPoint parentPoint, bool playEffects = true)
    {
        ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        return ForceAttachTo(parentPoint, playEffects, mute: !playEffects);
    }

    /// <summary>Returns what holds the child there then, if anything does.</summary>
    internal static Attachment AttachIfFree(Attachment attachment, bool playEffects, bool mute)
    {
        if (attachment is not { ParentPoint: { IsFreeToBeParent: true } parent, ChildPoint: { IsFreeToBeChild: true } child }) return null;

        AttachPoint._PerformAttachment(attachment, playEffects, mute);
        // A held child was only let go. It may have found a place by itself, here or elsewhere.
        if (child.IsFreeToBeChild && parent.IsFreeToBeParent) AttachPoint._PerformAttachment(attachment, playEffects, mute);
        return child.AttachItem.ParentAttachment is { } made && made.ParentPoint == parent ? made : null;
    }

    public void ForceDetachFromParent(bool playEffects, bool mute, bool willBeDestroyed)
    {
        if (!HasParent) return;

        IsBeingDestroyed |= willBeDestroyed;
        AttachPoint._PerformDetachment(ParentAttachment, playEffects, mute, willBeDestroyed);
    }

    public void ForceDetachChildren(bool playEffects)
    {
        foreach (var point in attachPoints.ToArray()) point.ForceDetachChildren(playEffects); // where a dart stuck, its point goes with it
    }

    public void DestroyChildren(bool playEffects)
    {
        foreach (var point in attachPoints.ToArray()) point.DestroyChildren(playEffects);
    }

    /// <summary>Only what can be picked up and hangs on nothing decides over its children; the others leave it to whom they hang on.</summary>
    public void RefreshChildrenGrabbabilities()
    {
        if (PickupableItem == null || HasParent) return;

        foreach (var point in attachPoints) point.RefreshChildrenGrabbabilities();
    }
}
