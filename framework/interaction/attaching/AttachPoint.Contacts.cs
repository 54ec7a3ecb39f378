namespace QuillfenVR;

// Who comes near: the point judges every contact as the one that would be the child; the other end does the same.
public partial class AttachPoint
{
    // In the order in which they came.
    private readonly List<Attachment> childCandidates = [];
    private SetOnceBool detectionTriggerOriginalEnabledState;
    private AttachPoint lastAttachedParentPointStillInRange;
    private bool isHighlightedAsParent;

    public event AttachPointAttachmentEventHandler OnChildCandidateAdded;
    public event AttachPointAttachmentEventHandler OnChildCandidateRemoved;

    /// <summary>One that could hang here is about to: the player sees it.</summary>
    public event AttachPointEventHandler OnHighlightedAsParent;
    public event AttachPointEventHandler OnUnhighlightedAsParent;

    /// <summary>Whose ghost is shown here.</summary>
    public Attachment HighlightedCandidate => childCandidates.Find(static candidate => candidate.IsHighlighted);

    public int CurrentChildCandidateLimit => HasModifier ? parentModifier.ChildCandidateLimit : 1;

    /// <summary>What was just pulled off doesn't snap back by itself before it has left the parent's reach.</summary>
    public AttachPoint _LastAttachedParentPointStillInRange => lastAttachedParentPointStillInRange;
    public void _ForceSetLastAttachedParentStillInRange(AttachPoint parentPoint) => lastAttachedParentPointStillInRange = parentPoint;

    protected override void OnTriggerEntered(Collider other)
    {
        if (IsNewsOfWhatHangsHere(other)) return;

        if (FindOwner(other) is not { } owner)
        {
            Log.Error($"{Name} entered trigger {other.Name} which does not belong to an AttachPoint. This should not happen.", this);
            return;
        }
        if (owner.attachItem == attachItem || !IsFreeToBeChild || !owner.IsFreeToBeParent) return;

        if (other == owner.detectionTrigger)
        {
            if (GetValidRelationToParent(owner) is { } relation) attachItem._TrackParentCandidate(this, owner, relation);
        }
        else if (other != owner.forceAttachTrigger)
            Log.Error($"Object {other.Name} entered trigger, but does not belong to an AttachPoint. This should not happen.", this);
        else if (owner != lastAttachedParentPointStillInRange) attachItem._OnEnteredForceAttachTrigger(this, owner);
    }

    /// <summary>Triggers of attached things tell all objects above them whom they met.</summary>
    private bool IsNewsOfWhatHangsHere(Collider met) => !Physics.Layers.Collide(SceneObject.Layer, met.SceneObject.Layer);

    protected override void OnTriggerLeft(Collider other)
    {
        if (!other.TryGet(out AttachPoint owner) || owner.attachItem == attachItem || other != owner.detectionTrigger) return;

        if (owner == lastAttachedParentPointStillInRange) lastAttachedParentPointStillInRange = null;
        if (attachItem != null && GetValidRelationToParent(owner) != null) attachItem._UntrackParentCandidate(this, owner);
    }

    /// <summary>A force-attach trigger may sit on an object below its point.</summary>
    private static AttachPoint FindOwner(Collider trigger)
    {
        if (trigger.TryGet(out AttachPoint point)) return point;

        return trigger.Transform.Parent is { } parent ? parent.Get<AttachPoint>() : null;
    }

    /// <summary>Ends the reports of a force-attach trigger that sits on its own object: only others notice it.</summary>
    private sealed class DeafTrigger : Component
    {
        protected override void OnTriggerEntered(Collider other) { }
        protected override void OnTriggerLeft(Collider other) { }
    }

    // ---- triggers, off whenever there is nothing to notice ----
    private void RecordDetection()
    {
        if (detectionTrigger != null) detectionTriggerOriginalEnabledState.Value = detectionTrigger.Enabled;
    }

    public void RefreshTriggerEnabledStates()
    {
        if (detectionTrigger == null) return;

        RecordDetection();
        detectionTrigger.Enabled = detectionTriggerOriginalEnabledState && (IsFreeToBeParent || IsFreeToBeChild);
        if (!detectionTrigger.Enabled && forceAttachTrigger != null) forceAttachTrigger.Enabled = false;
    }

    // ---- candidates ----
    /// <summary>First come, first served. But what only lies there keeps no hand off.</summary>
    public bool _IsAllowedChildCandidate(Attachment attachment)
    {
        int before = 0;
        foreach (var candidate in childCandidates)
        {
            if (candidate == attachment) return before < CurrentChildCandidateLimit;
            if (candidate.ChildItem == attachment.ChildItem) continue; // by another of its points, which may look the wrong way
            if (candidate.ChildItem.IsGrabbed || !attachment.ChildItem.IsGrabbed) before++;
        }
        return false;
    }

    public void _TrackChildCandidate(Attachment attachment)
    {
        childCandidates.Add(attachment);
        if (forceAttachTrigger != null) forceAttachTrigger.Enabled = true;
        attachment.ChildPoint.OnPointDisabled += ChildCandidatePoint_OnDisabled;
        OnChildCandidateAdded?.Invoke(this, attachment);
    }

    public void _UntrackChildCandidate(Attachment attachment)
    {
        if (!childCandidates.Remove(attachment)) return;

        attachment.ChildPoint.OnPointDisabled -= ChildCandidatePoint_OnDisabled;
        if (childCandidates.Count == 0)
        {
            if (forceAttachTrigger != null) forceAttachTrigger.Enabled = false;
            attachment._SetHighlightState(false);
        }
        OnChildCandidateRemoved?.Invoke(this, attachment);
    }

    public void _UntrackAllChildCandidates()
    {
        UntrackChildCandidates(null);
        childCandidates.Clear();
    }

    private void ChildCandidatePoint_OnDisabled(AttachPoint childPoint) => UntrackChildCandidates(childPoint);

    /// <summary>Has their items forget this point, for one child point or for all.</summary>
    private void UntrackChildCandidates(AttachPoint childPoint)
    {
        for (int i = childCandidates.Count - 1; i >= 0; i = Math.Min(i, childCandidates.Count) - 1)
        {
            var point = childCandidates[i].ChildPoint;
            if ((childPoint is null || ReferenceEquals(point, childPoint)) && point != null && point.attachItem != null)
                point.attachItem._UntrackParentCandidate(point, this);
        }
    }

    public void _CheckIfHighlightedAsParent()
    {
        bool isHighlighted = HighlightedCandidate is not null;
        if (isHighlighted == isHighlightedAsParent) return;

        isHighlightedAsParent = isHighlighted;
        if (childHighlightOverride != null) childHighlightOverride.Enabled = isHighlighted;
        if (isHighlighted) OnHighlightedAsParent?.Invoke(this);
        else OnUnhighlightedAsParent?.Invoke(this);
    }
}
