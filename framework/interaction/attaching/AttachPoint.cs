namespace QuillfenVR;

/// <summary>The part that a point plays in a relation. As a setting, neutral means either; as a state, that nothing is attached.</summary>
public enum AttachRelationRole { Child, Parent, Neutral }

/// <summary>What attaching by a point does to the item's other points.</summary>
public enum AttachPointAuthority { None, EnableOtherPointsOnAttach, DisableOtherPointsOnAttach }

public delegate void AttachPointAttachmentEventHandler(AttachPoint thisPoint, Attachment attachment);
public delegate void AttachPointEventHandler(AttachPoint thisPoint);

/// <summary>A place of an item: others hang on it there, or it hangs there itself.</summary>
/// <remarks>
/// Its forward axis looks out of the item; attached points face each other. Here: which relations it allows, and what hangs on it.
/// The rest stands beside it: Contacts (who comes near), Attaching, Refill (children that grow back).
/// </remarks>
public partial class AttachPoint : Component
{
    /// <summary>A relation that a point allows, and the part it plays in it.</summary>
    public class _RelationEntry
    {
        public AttachRelationData RelationData;
        public AttachRelationRole Role;
    }

    [Authored] private AttachItem attachItem;
    [Authored] private Collider detectionTrigger;

    /// <summary>Small, deep inside the other: a held item that gets here attaches at once.</summary>
    [Authored] private Collider forceAttachTrigger;
    [Authored] private List<_RelationEntry> allowedRelations = [];
    [Authored] private AttachPointParentModifier parentModifier;

    /// <summary>Counts only with a modifier: a plain point holds one child.</summary>
    [Authored] private int maxChildCount = 9001;
    [Authored] private AttachPointAuthority authority;

    /// <summary>Children come from the front alone.</summary>
    [Authored] private bool useOneSidedDetection;

    /// <summary>Metres that the item adds to a stack.</summary>
    [Authored] private float thickness;
    [Authored] private MeshRenderer childHighlightOverride;
    [Authored] private bool serializeChildAttachments = true;
    [Authored] private List<Component> enabledOnAttach = [], disabledOnAttach = [];
    [Authored] private List<SceneObject> activatedOnAttach = [], deactivatedOnAttach = [];
    [Authored] private bool disableChildCollidersOnAttach;

    // Two lists in step: each attachment, and the point at its other end.
    private readonly List<Attachment> attachments = [];
    private readonly List<AttachPoint> attachedPoints = [];

    // Both ends hear of each other; the child's end first.
    public event AttachPointAttachmentEventHandler OnAttached;
    public event AttachPointAttachmentEventHandler OnAttachedToParent;
    public event AttachPointAttachmentEventHandler OnChildAttached;

    /// <summary>Raised while the child is still where it was let go.</summary>
    public event AttachPointAttachmentEventHandler OnChildWillAttach;

    public event AttachPointAttachmentEventHandler OnDetached;
    public event AttachPointAttachmentEventHandler OnDetachedFromParent;
    public event AttachPointAttachmentEventHandler OnChildDetached;

    /// <summary>The component was switched off.</summary>
    public event AttachPointEventHandler OnPointDisabled;

    // ---- life ----

    private const float SettlingSeconds = 0.2f;

    private float timeOfWaking;

    /// <summary>Until then, its first children aren't there.</summary>
    public bool HasWoken { get; private set; }

    /// <summary>What a place lays out as it opens, or changes back to how it was left, is not to be heard.</summary>
    private bool IsSettled => HasWoken && Time.Now - timeOfWaking > SettlingSeconds;

    protected override void OnCreated() => _AwakeIfNeeded();

    public void _AwakeIfNeeded()
    {
        if (!HasWoken) FlexibleAwake();
    }

    private void FlexibleAwake()
    {
        RecordDetection();
        if (forceAttachTrigger != null)
        {
            forceAttachTrigger.Enabled = false;
            if (forceAttachTrigger.SceneObject != SceneObject) forceAttachTrigger.Add<DeafTrigger>();
        }
        if (childHighlightOverride != null) childHighlightOverride.Enabled = false;
        if (attachItem == null && GetAbove<WorldItem>(includeInactive: true) is { } item) attachItem = item.Get<AttachItem>();
        if (attachItem != null)
        {
            attachItem.AwakeIfNeeded();
            attachItem.RegisterAttachPoint(this);
            if (parentModifier != null) parentModifier.Initialize(this);
            for (int missing = initialChildCount - attachments.Count; missing > 0; missing--) Refill(immediate: true, playAudio: true);
            RefreshTogglableObjects();
        }
        else Log.Error("AttachPoint was spawned without a containing AttachItem. This is unacceptable.", this);
        HasWoken = true;
        timeOfWaking = Time.Now;
    }

    protected override void OnEnabled()
    {
        RefreshTriggerEnabledStates();
        if (isRefilling) FinishRefill();
        else RefreshChildrenGrabbabilities();
        if (isWaitingToRefill || attachments.Count < minChildCount) RestartWaitToRefill();
    }

    protected override void OnDisabled()
    {
        StopRoutines();
        if (detectionTrigger != null) detectionTrigger.Enabled = false;
        _UntrackAllChildCandidates();
        OnPointDisabled?.Invoke(this);
        RefreshChildrenGrabbabilities();
    }

    protected override void OnDestroyed()
    {
        if (attachItem is not null) attachItem.UnregisterAttachPoint(this);
        attachItem = null;
    }

    // ---- settings ----
    public AttachItem AttachItem => attachItem;
    public Collider DetectionTrigger => detectionTrigger;
    public Collider ForceAttachTrigger => forceAttachTrigger;
    public AttachPointParentModifier ParentModifier => parentModifier;
    public AttachPointAuthority Authority { get => authority; set => authority = value; }
    public bool UseOneSidedDetection { get => useOneSidedDetection; set => useOneSidedDetection = value; }
    public float Thickness { get => thickness; set => thickness = value; }

    /// <summary>Shown in place of the ghost of a child that would fit.</summary>
    public MeshRenderer ChildHighlightOverride { get => childHighlightOverride; set => childHighlightOverride = value; }
    public bool DisableChildCollidersOnAttach { get => disableChildCollidersOnAttach; set => disableChildCollidersOnAttach = value; }
    public bool SerializeChildAttachments { get => serializeChildAttachments; set => serializeChildAttachments = value; }
    public List<Component> EnabledOnAttach => enabledOnAttach;
    public List<Component> DisabledOnAttach => disabledOnAttach;
    public List<SceneObject> ActivatedOnAttach => activatedOnAttach;
    public List<SceneObject> DeactivatedOnAttach => deactivatedOnAttach;

    /// <summary>Made at run time on a side of the item.</summary>
    public bool IsProcedural { get; private set; }

    public int MaxChildCount
    {
        get => maxChildCount;
        set
        {
            maxChildCount = value;
            RefreshTriggerEnabledStates();
        }
    }

    public void _SetAttachItem(AttachItem item) => attachItem = item;
    public void _SetDetectionTrigger(Collider trigger) => detectionTrigger = trigger;
    public void _SetForceAttachTrigger(Collider trigger) => forceAttachTrigger = trigger;
    public void _MarkAsProcedural() => IsProcedural = true;

    // ---- relations ----
    public List<_RelationEntry> _AllowedRelations => allowedRelations;
    public bool CanBeParent => AllowsOtherThan(AttachRelationRole.Child);
    public bool CanBeChild => AllowsOtherThan(AttachRelationRole.Parent);

    private bool AllowsOtherThan(AttachRelationRole role)
    {
        foreach (var entry in allowedRelations)
            if (entry.Role != role) return true;
        return false;
    }

    private _RelationEntry FindRelation(AttachRelationData relationData)
    {
        foreach (var entry in allowedRelations)
            if (ReferenceEquals(entry.RelationData, relationData)) return entry;
        return null;
    }

    /// <summary>A relation that is there already keeps its role.</summary>
    public void AddAllowedRelation(AttachRelationData relationData, AttachRelationRole relationRole)
    {
        if (relationData == null) Log.Error("Attempted to add a null relation data to attach point.", this);
        else if (!HasAllowedRelation(relationData)) allowedRelations.Add(new() { RelationData = relationData, Role = relationRole });
    }

    public void RemoveAllowedRelation(AttachRelationData relationData) => allowedRelations.Remove(FindRelation(relationData));
    public void ClearAllowedRelations() => allowedRelations.Clear();
    public bool HasAllowedRelation(AttachRelationData relationData) => FindRelation(relationData) != null;

    public bool HasAllowedRelation(AttachRelationData relationData, AttachRelationRole role)
    {
        foreach (var entry in allowedRelations)
            if (ReferenceEquals(entry.RelationData, relationData) && (entry.Role == role || entry.Role == AttachRelationRole.Neutral)) return true;
        return false;
    }

    public AttachRelationRole GetRoleOfRelation(AttachRelationData relationData) => FindRelation(relationData)?.Role ?? AttachRelationRole.Neutral;

    /// <summary>The first of this point's relations by which it could hang on another; null when there is none.</summary>
    public AttachRelationData GetValidRelationToParent(AttachPoint parentPoint)
    {
        if (parentPoint.attachItem == attachItem) return null;
        if (attachItem != null && parentPoint.Transform.IsBelow(attachItem.Transform)) return null; // it hangs on this one already

        foreach (var own in allowedRelations)
        {
            if (own.Role == AttachRelationRole.Parent) continue;

            foreach (var theirs in parentPoint.allowedRelations)
                if (theirs.Role != AttachRelationRole.Child && ReferenceEquals(own.RelationData, theirs.RelationData)) return own.RelationData;
        }
        return null;
    }

    /// <summary>Preferably with the first as the child.</summary>
    public static AttachRelationData GetValidRelationBetween(AttachPoint point1, AttachPoint point2) =>
        point1.GetValidRelationToParent(point2) ?? point2.GetValidRelationToParent(point1);

    public Attachment GetValidAttachmentToParent(AttachPoint parentPoint) =>
        GetValidRelationToParent(parentPoint) is { } relation ? new Attachment(parentPoint, this, relation) : null;

    public Attachment GetValidAttachmentToParent(AttachItem parentItem)
    {
        foreach (var point in parentItem.AttachPoints)
            if (GetValidAttachmentToParent(point) is { } attachment) return attachment;
        return null;
    }

    // ---- what hangs on this point, or what it hangs on ----
    private bool HasModifier => parentModifier != null && parentModifier.Enabled;

    /// <summary>An item hangs on one parent at most, whichever of its points holds it.</summary>
    public bool IsFreeToBeChild => Enabled && attachments.Count == 0 && attachItem != null && !attachItem.HasParent;

    public bool IsFreeToBeParent => Enabled && attachItem != null && CurrentRelationRole != AttachRelationRole.Child && !isRefilling
        && attachments.Count < (HasModifier ? maxChildCount : 1) && (!HasModifier || parentModifier.IsFreeToBeParent);

    /// <summary>None while nothing is attached.</summary>
    public AttachRelationData CurrentRelationData { get; private set; }
    public AttachRelationRole CurrentRelationRole { get; private set; } = AttachRelationRole.Neutral;

    public List<Attachment> Attachments => attachments;
    public List<AttachPoint> AttachedPoints => attachedPoints;
    public int NumAttachments => attachments.Count;
    public int NumChildren => IsParent ? attachments.Count : 0;
    public bool IsAttached => attachments.Count > 0;
    public bool IsParent => CurrentRelationRole == AttachRelationRole.Parent;
    public bool HasChildren => IsParent;
    public bool IsChild => CurrentRelationRole == AttachRelationRole.Child;
    public bool HasParent => IsChild;
    public AttachPoint ParentPoint => IsChild ? attachedPoints[0] : null;
    public Attachment FirstAttachment => GetAttachment(0);
    public Attachment LastAttachment => GetAttachment(attachments.Count - 1);
    public AttachPoint FirstAttachedPoint => GetAttachedPoint(0);
    public AttachPoint LastAttachedPoint => GetAttachedPoint(attachments.Count - 1);
    public AttachItem FirstAttachedItem => GetAttachedItem(0);
    public AttachItem LastAttachedItem => GetAttachedItem(attachments.Count - 1);

    // By place; null for one that isn't there.
    public Attachment GetAttachment(int index) => MathUtils.IsIndexInRange(attachments, index) ? attachments[index] : null;
    public AttachPoint GetAttachedPoint(int index) => MathUtils.IsIndexInRange(attachedPoints, index) ? attachedPoints[index] : null;
    public AttachItem GetAttachedItem(int index) => GetAttachedPoint(index) is { } point ? point.attachItem : null;

    /// <summary>-1 when it isn't attached here.</summary>
    public int GetAttachedPointIndex(AttachPoint point) => attachedPoints.IndexOf(point);

    public int GetAttachedItemIndex(AttachItem item)
    {
        for (int i = 0; i < attachedPoints.Count; i++)
            if (attachedPoints[i].attachItem == item) return i;
        return -1;
    }

    public void SetAttachedItemIndex(AttachItem item, int index) => Move(GetAttachedItemIndex(item), index);
    public void SetAttachedPointIndex(AttachPoint point, int index) => Move(GetAttachedPointIndex(point), index);

    private void Move(int from, int to)
    {
        if (from < 0) return;

        var (attachment, point) = (attachments[from], attachedPoints[from]);
        Unlist(attachment);
        List(attachment, point, to);
    }

    private void List(Attachment attachment, AttachPoint otherPoint, int at)
    {
        attachments.Insert(at, attachment);
        attachedPoints.Insert(at, otherPoint);
    }

    private void Unlist(Attachment attachment)
    {
        int at = attachments.IndexOf(attachment);
        if (at < 0) return;

        attachments.RemoveAt(at);
        attachedPoints.RemoveAt(at);
    }

    public bool HasChild(AttachPoint otherPoint) => otherPoint.ParentPoint == this;
    public bool HasChild(AttachItem otherItem) => otherItem.ParentPoint == this;
    public bool IsAttachedTo(AttachPoint otherPoint) => HasChild(otherPoint) || otherPoint.HasChild(this);
    public bool IsAttachedTo(AttachItem otherItem) => HasChild(otherItem) || (attachItem != null && attachItem.HasParent && attachItem.ParentItem == otherItem);

    public Vector3 GetAlignmentPositionalOffsetFromParent() => IsChild ? attachments[0].GetAlignmentPositionalOffset() : Vector3.Zero;
    public Quaternion GetAlignmentRotationalOffsetFromParent() => IsChild ? attachments[0].GetAlignmentRotationalOffset() : Quaternion.Identity;
}
