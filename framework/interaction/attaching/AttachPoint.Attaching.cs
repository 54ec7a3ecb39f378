/*
 * Makes and breaks the link between a parent point and a child point. ForceAttachTo looks for a
 * valid attachment and leaves the rest to the item; _PerformAttachment and _PerformDetachment do
 * the work, updating the lists and roles of both points before they tell the items, raise the
 * points' events and report to the world. A point's attachments and attachedPoints run in
 * parallel, so one index means the same child in both. The Refresh methods work out grabbing,
 * triggers and switched objects from the current state, so they must run after the lists and roles
 * have changed.
 */
using QuillfenVR.Audio;

namespace QuillfenVR;

// The steps of attaching and detaching. Their order matters to many listeners: points first, then items, then the world.
public partial class AttachPoint
{
    public const float FORCE_ATTACH_TRIGGER_SCALE = 0.15f;
    public const float DETACH_FINISHED_HAPTIC_BASE_INTENSITY = 630f;
    public const float DETACH_FINISHED_HAPTIC_BASE_LENGTH = 0.015f;

    /// <summary>
    /// Compared with the y of the point's forward direction: at -0.15, about 8.6 degrees below
    /// level, the child still comes off, while at -0.2 an unheld parent keeps it.
    /// </summary>
    private const float LeastUpToDetach = -0.15f;

    /// <summary>Attaches to a parent point if both are free and a relation fits.</summary>
    /// <param name="fitScale">How much it was shrunk when it hung there before.</param>
    public Attachment ForceAttachTo(AttachPoint parentPoint, bool playEffects, bool mute, float fitScale = 0f)
    {
        _AwakeIfNeeded();
        if (GetValidAttachmentToParent(parentPoint) is not { } attachment) return null;

        // Must be set before attaching, because the size normalizer reads it as soon as the child
        // is reported. Zero means not measured yet and makes it calculate the scale; a positive
        // value is taken over as it is.
        attachment.FitScale = fitScale;
        return AttachItem.AttachIfFree(attachment, playEffects, mute);
    }

    /// <summary>Makes an attachment real. A child that is held is only let go: its item attaches it on that release.</summary>
    public static void _PerformAttachment(Attachment attachment, bool playEffects, bool mute)
    {
        var (parent, child) = (attachment.ParentPoint, attachment.ChildPoint);
        var (parentItem, childItem, relation) = (parent.attachItem, child.attachItem, attachment.RelationData);
        if (childItem.HoldingHand is { } hand)
        {
            // Nothing has been listed or reported at this point, so leaving here keeps both points
            // as they were until the release brings the attachment back.
            hand.TryRelease(applyReleaseForces: false, forced: true);
            return;
        }
        parent.OnChildWillAttach?.Invoke(parent, attachment);
        attachment._SetHighlightState(false);
        attachment._CalculateDesiredAttachingAlignmentOffsets();
        child.List(attachment, parent, child.attachments.Count);
        child.SetRole(AttachRelationRole.Child, relation);
        // A refill from the back puts the new child in front of the others at index 0; otherwise
        // it goes to the end.
        parent.List(attachment, child, parent is { isRefilling: true, refillFromBack: true } ? 0 : parent.attachments.Count);
        parent.SetRole(AttachRelationRole.Parent, relation);
        // Kept after detaching too. Until the child leaves the parent's detection trigger, the
        // force-attach trigger of this parent is ignored, so a child just pulled off isn't caught
        // again at once.
        child.lastAttachedParentPointStillInRange = parent;
        if (parent.isRefilling) attachment._ApplyAngleJitter();
        attachment._AlignAttaching();
        parent.RefreshChildrenGrabbabilities();
        parent.RefreshTriggerEnabledStates();
        child.RefreshTriggerEnabledStates();

        // Recorded before the events, since listeners read it: the size normalizer animates the
        // shrinking when it is true and sets the scale at once when it is false. It holds what was
        // asked for, even if the sounds below are left out during a refill.
        attachment._SetEffectsPlayedOnAttach(playEffects);
        if (relation.MirrorDetachHapticsToOppositeHand) PulseHandOf(parentItem, relation);
        if (playEffects && child.HasWoken && parent.IsSettled && !parent.isRefilling) child.PlayEffects(relation.AttachSounds, relation.AttachEffect, mute);
        child.RefreshTogglableObjects();
        parent.RefreshTogglableObjects();

        var (parentBody, childBody) = (parentItem.PhysicsItem, childItem.PhysicsItem);
        bool bothHaveBodies = parentBody != null && childBody != null;
        // A child without a body is still attached; just the registration between the bodies and
        // its events are left out.
        if (childBody == null) Log.Warning($"Missing PhysicsItem Child:{childItem}", childItem);
        // The bodies are linked quietly here, so that items and listeners find them joined, and
        // their own events follow at the very end.
        if (bothHaveBodies) parentBody.RegisterPhysicsItemChild(childBody, suppressEvents: true);
        childItem._NotifyAttachedToParent(attachment);
        parentItem._NotifyChildAttached(attachment);

        child.OnAttached?.Invoke(child, attachment);
        child.OnAttachedToParent?.Invoke(child, attachment);
        parent.OnAttached?.Invoke(parent, attachment);
        // The modifier hears of the child before the outside listeners, which may ask it to
        // realign, as the size normalizer does with a pile.
        if (parent.parentModifier != null) parent.parentModifier.OnChildAttached(attachment);
        parent.OnChildAttached?.Invoke(parent, attachment);

        if (WorldEventsManager.Instance && parentItem != null && parentItem.WorldItem != null)
        {
            parentItem.WorldItem.Report(WorldEvents.ATTACHED_ANY_TO);
            WorldEventsManager.Instance.EventOccurredItemAppliedToItem(childItem.WorldItem.Data, parentItem.WorldItem.Data, WorldEvents.ATTACHED_TO);
        }
        if (bothHaveBodies) parentBody.ManualPhysicsItemChildAddedEvents(childBody);
    }

    /// <summary>
    /// Undoes an attachment in the same order: state, effects, bodies, items, events, world. With
    /// childWillBeDestroyed the child's triggers and switched objects are left alone.
    /// </summary>
    public static void _PerformDetachment(Attachment attachment, bool playEffects, bool mute, bool childWillBeDestroyed)
    {
        var (parent, child) = (attachment.ParentPoint, attachment.ChildPoint);
        // With the parent gone, nothing is unlisted, played or reported.
        if (parent == null || parent.attachItem == null) return;

        var (parentItem, childItem, relation) = (parent.attachItem, child.attachItem, attachment.RelationData);
        if (parent.waitForRefillBehaviour == WaitForRefillType.AfterDetachedChildReleasedPlusDelay)
            parent.detachedChildWaitingForReleaseBeforeRefill = childItem;

        child.attachments.Clear();
        child.attachedPoints.Clear();
        child.SetRole(AttachRelationRole.Neutral, null);
        parent.Unlist(attachment);
        parent.timeOfLastChildDetach = Time.Now;
        // A parent that still has other children keeps its role, and what can be grabbed among
        // them is judged again; the last child to leave makes it neutral.
        if (parent.IsAttached) parent.RefreshChildrenGrabbabilities();
        else parent.SetRole(AttachRelationRole.Neutral, null);
        parent.RefreshTriggerEnabledStates();
        if (!childWillBeDestroyed) child.RefreshTriggerEnabledStates();

        attachment._SetEffectsPlayedOnDetach(playEffects);
        PulseHandOf(childItem, relation);
        if (relation.MirrorDetachHapticsToOppositeHand) PulseHandOf(parentItem, relation);
        if (playEffects && child.HasWoken && parent.IsSettled) child.PlayEffects(relation.DetachSounds, relation.DetachEffect, mute);
        if (!childWillBeDestroyed) child.RefreshTogglableObjects();
        parent.RefreshTogglableObjects();

        // A child that is being destroyed may have left already.
        var (parentBody, childBody) = (parentItem.PhysicsItem, childItem.PhysicsItem);
        bool wasPhysicsChild = parentBody != null && parentBody.PhysicsItemChildren.Contains(childBody);
        if (wasPhysicsChild) parentBody.UnRegisterPhysicsItemChild(childBody, suppressEvents: true);
        parentItem._NotifyChildDetached(attachment);
        childItem._NotifyDetachedFromParent(attachment);

        child.OnDetached?.Invoke(child, attachment);
        child.OnDetachedFromParent?.Invoke(child, attachment);
        parent.OnDetached?.Invoke(parent, attachment);
        if (parent.parentModifier != null) parent.parentModifier.OnChildDetached(attachment);
        parent.OnChildDetached?.Invoke(parent, attachment);

        ReportDetached(parentItem, childItem);
        if (wasPhysicsChild) parentBody.ManualPhysicsItemChildRemovedEvents(childBody);
        // Comes last, so the listeners have dealt with the old child before a new one is due. With
        // a minimum of 3, going from 3 children to 2 starts the wait, but going from 4 to 3
        // doesn't.
        if (!parent.isRefilling && parent.attachments.Count < parent.minChildCount) parent.WaitToRefill();
    }

    private static void ReportDetached(AttachItem parentItem, AttachItem childItem)
    {
        if (!WorldEventsManager.Instance) return;

        bool hasParent = parentItem != null && parentItem.WorldItem != null, hasChild = childItem != null && childItem.WorldItem != null;
        if (hasParent) parentItem.WorldItem.Report(WorldEvents.DETACHED_ANY_FROM);
        else Log.Warning("Unable to fire world event: DETACHED_ANY_FROM");
        if (hasParent && hasChild)
            WorldEventsManager.Instance.EventOccurredItemAppliedToItem(childItem.WorldItem.Data, parentItem.WorldItem.Data, WorldEvents.DETACHED_FROM);
        else Log.Warning("Unable to fire world event: DETACHED_FROM");
    }

    private void SetRole(AttachRelationRole role, AttachRelationData relationData) => (CurrentRelationRole, CurrentRelationData) = (role, relationData);

    /// <summary>
    /// Does nothing for an item that no hand holds. The relation scales both base values: an
    /// intensity multiplier of 2 gives 1260, a length multiplier of 2 gives 0.03.
    /// </summary>
    private static void PulseHandOf(AttachItem item, AttachRelationData relation)
    {
        if (item.HoldingHand is not { } hand) return;

        hand.HapticsController.BeginBasicHaptic(
            DETACH_FINISHED_HAPTIC_BASE_INTENSITY * relation.DetachCompleteHapticIntensityMultiplier,
            DETACH_FINISHED_HAPTIC_BASE_LENGTH * relation.DetachCompleteHapticLengthMultiplier);
    }

    /// <summary>At this point. Where there are sounds, the effect keeps its own to itself.</summary>
    private void PlayEffects(IReadOnlyList<SoundClip> sounds, OneShotEffect effect, bool mute)
    {
        if (!mute && sounds.Count > 0 && AudioManager.Instance)
            this.PlayHere(MathUtils.Random(sounds), SharedRandom.Range(0.85f, 1f), SharedRandom.Range(0.8f, 1.2f));
        // Muting takes away the sound, not the effect itself.
        if (effect != null && OneShotEffectManager.Instance)
            OneShotEffectManager.Instance.PlayEffect(effect, Transform.Position, Quaternion.Identity, mute || sounds.Count > 0);
    }

    // ---- letting go ----
    public void ForceDetach(bool playEffects)
    {
        if (IsParent) ForceDetachChildren(playEffects);
        else ForceDetachFromParent(playEffects, mute: false);
    }

    public void ForceDetachFromParent(bool playEffects, bool mute)
    {
        // A child hangs by one attachment, so it is at index 0.
        if (IsChild) _PerformDetachment(attachments[0], playEffects, mute, childWillBeDestroyed: false);
    }

    public void ForceDetachChildren(bool playEffects)
    {
        if (!IsParent) return;

        // Runs backwards and is clamped, as listeners may detach more children meanwhile. From 5
        // children, i starts at 4; if 2 are left after that step, the next i is min(4, 2) - 1 = 1.
        for (int i = attachments.Count - 1; i >= 0; i = Math.Min(i, attachments.Count) - 1)
            _PerformDetachment(attachments[i], playEffects, mute: false, childWillBeDestroyed: false);
    }

    public void DestroyChildren(bool playEffects)
    {
        if (!IsParent) return;

        if (isRefilling) FinishRefill(); // or the point would take nobody else
        foreach (var point in attachedPoints)
        {
            Destroy(point.attachItem.SceneObject);
            // Marked before detaching, so that listeners can tell: the size normalizer doesn't let
            // such a child grow back.
            point.attachItem._ForceSetBeingDestroyed();
        }
        ForceDetachChildren(playEffects);
    }

    // ---- put right again ----
    public void ForceRealignChildren()
    {
        if (!IsParent) return;

        if (HasModifier) parentModifier.ForceRealignChildren();
        else RealignEachChild();
    }

    internal void RealignEachChild()
    {
        foreach (var attachment in attachments)
        {
            // The offsets are calculated anew first, because the scale of child or point may have
            // changed since attaching.
            attachment._CalculateDesiredAttachingAlignmentOffsets();
            attachment._AlignAttaching();
        }
    }

    /// <summary>Decides which children a hand can take off, and whether a grab at the others takes the parent.</summary>
    public void RefreshChildrenGrabbabilities()
    {
        // Needs calling again when something it depends on changes, such as the parent being taken
        // in hand or let go.
        if (!IsParent) return;

        var parentGrabbable = attachItem != null ? attachItem.GrabbableItem : null;
        for (int i = 0; i < attachments.Count; i++)
        {
            var childPoint = attachedPoints[i];
            if (childPoint.attachItem == null || childPoint.attachItem.GrabbableItem.Alive is not { } child) continue;

            var relation = attachments[i].RelationData;
            // One failed condition is enough to hold the child back. If the relation wants the
            // parent held and it lies about, this is false, and with PropagateGrabs a grab at the
            // child then goes to the parent.
            bool isGrabbable = Enabled && !relation.ProgrammaticDetachOnly && !IsHeldBackBy(parentGrabbable, relation)
                && (!HasModifier || parentModifier.GetChildGrabbability(i, childPoint));
            attachments[i].HoldChildBack(child, !isGrabbable);
            if (parentGrabbable == null || !relation.PropagateGrabs) continue;

            if (!isGrabbable) child.SetRedirectGrabbable(parentGrabbable);
            else if (child.RedirectGrabbable == parentGrabbable) child.SetRedirectGrabbable(null);
        }
    }

    /// <summary>A parent that lies about unheld would come along with the child.</summary>
    private bool IsHeldBackBy(GrabbableItem parent, AttachRelationData relation) => parent != null && !parent.IsCurrInHand
        && (relation.ParentMustBeHeldToDetach
            || AttachSystemSettingsModifiers.IsParentMustBeHeldToDetachForced(attachItem)
            || (relation.UnheldParentMustBePointingUpToDetachChild && Transform.Forward.y < LeastUpToDetach));

    /// <summary>Switches whatever goes with being attached.</summary>
    public void RefreshTogglableObjects()
    {
        Switch(enabledOnAttach, nameof(enabledOnAttach), static (c, attached) => c.Enabled = attached);
        Switch(disabledOnAttach, nameof(disabledOnAttach), static (c, attached) => c.Enabled = !attached);
        Switch(activatedOnAttach, nameof(activatedOnAttach), static (o, attached) => o.SetActive(attached));
        Switch(deactivatedOnAttach, nameof(deactivatedOnAttach), static (o, attached) => o.SetActive(!attached));

        // A null entry is logged and skipped, so the rest of the list is still switched.
        void Switch<T>(List<T> things, string list, Action<T, bool> set) where T : EngineObject
        {
            foreach (var thing in things)
            {
                if (thing == null) Log.Error($"{Name} has a null entry in {list}.", this);
                else set(thing, IsAttached);
            }
        }
    }

    // ---- for an item that moves its parent attachment to another of its points ----
    public void _ForceSetParentAttachment(Attachment attachment)
    {
        // Changes this end alone and raises none of the attaching events. The parent's list has to
        // be brought in line separately, by _ForceReplaceChildAttachment. Null leaves the point
        // neutral.
        attachments.Clear();
        attachedPoints.Clear();
        lastAttachedParentPointStillInRange = attachment?.ParentPoint;
        if (attachment == null)
        {
            SetRole(AttachRelationRole.Neutral, null);
            return;
        }
        List(attachment, attachment.ParentPoint, 0);
        SetRole(AttachRelationRole.Child, attachment.RelationData);
    }

    public void _ForceReplaceChildAttachment(Attachment origAttachment, Attachment newAttachment)
    {
        // The new attachment takes the old one's index in both lists, so the order of the children
        // stays. If the old one isn't listed, nothing changes.
        int at = attachments.IndexOf(origAttachment);
        if (at >= 0) (attachments[at], attachedPoints[at]) = (newAttachment, newAttachment.ChildPoint);
    }
}
