using System.Collections;
using QuillfenVR.Audio;

namespace QuillfenVR;

public enum ItemSelectionMode { Cycle, Random }

/// <summary>What the wait for a new child counts from: the child's leaving, or the moment when the hand lets go of it.</summary>
public enum WaitForRefillType { AfterDelay, AfterDetachedChildReleasedPlusDelay }

// Children that grow back: dispensers, racks, stacks that never run out.
public partial class AttachPoint
{
    private const float SmallestChildScale = 0.1f;

    [Authored] private List<SceneObject> childPrefabs = [];
    [Authored] private int initialChildCount;

    /// <summary>The point refills when it has fewer children.</summary>
    [Authored] private int minChildCount;
    [Authored] private WaitForRefillType waitForRefillBehaviour;

    // Seconds: after a child has left, while the new one grows, and between two of them.
    [Authored] private float refillDelay = 1f;
    [Authored] private float refillDuration = 0.5f;
    [Authored] private float refillCooldown = 0.5f;
    [Authored] private bool refillFromBack;
    [Authored] private bool scaleRefillingChild = true;
    [Authored] private ItemSelectionMode childPrefabSelectionMode;
    [Authored] private OneShotEffect refillEffect;
    [Authored] private List<SoundClip> refillSounds = [];
    [Authored] private AttachItemAssimilator refillAssimilator;

    private bool isWaitingToRefill, isRefilling;
    private Attachment refillingAttachment;
    private float timeOfLastChildDetach, timeOfLastRefillFinish;
    private AttachItem detachedChildWaitingForReleaseBeforeRefill;

    /// <summary>A new child hangs here and starts to grow.</summary>
    public event AttachPointAttachmentEventHandler OnRefillStarted;
    public event AttachPointAttachmentEventHandler OnRefilled;

    public List<SceneObject> ChildPrefabs => childPrefabs;
    public int InitialChildCount { get => initialChildCount; set => initialChildCount = value; }
    public int MinChildCount { get => minChildCount; set => minChildCount = value; }
    public WaitForRefillType WaitForRefillBehaviour { get => waitForRefillBehaviour; set => waitForRefillBehaviour = value; }
    public float RefillDelay { get => refillDelay; set => refillDelay = value; }
    public float RefillDuration { get => refillDuration; set => refillDuration = value; }
    public float RefillCooldown { get => refillCooldown; set => refillCooldown = value; }
    public bool RefillFromBack { get => refillFromBack; set => refillFromBack = value; }
    public bool ScaleRefillingChild { get => scaleRefillingChild; set => scaleRefillingChild = value; }
    public ItemSelectionMode ChildPrefabSelectionMode { get => childPrefabSelectionMode; set => childPrefabSelectionMode = value; }
    public OneShotEffect RefillEffect { get => refillEffect; set => refillEffect = value; }
    public List<SoundClip> RefillSounds => refillSounds;
    public AttachItemAssimilator RefillAssimilator { get => refillAssimilator; set => refillAssimilator = value; }
    public bool IsRefilling => isRefilling;

    /// <summary>Whether a saved game says what hangs here. Stock comes anew, unless a guest has bitten into it, or hung something else in its place or onto it.</summary>
    internal bool SavesChildren => serializeChildAttachments || (childPrefabs.Count > 0 && !HoldsStock);

    private bool HoldsStock => attachments.TrueForAll(a =>
        IsStock(a.ChildItem) && !IsBitten(a.ChildItem) && a.ChildItem.AttachPoints.TrueForAll(static own => !own.IsParent || own.HoldsStock));

    private static bool IsBitten(AttachItem item) => item.WorldItem.GetPropertyItem<EdibleItem>() is { NumberOfBitesTaken: > 0 };

    /// <summary>It is of the kinds that grow here.</summary>
    internal bool IsStock(AttachItem item) => childPrefabs.Exists(t => WorldItemData.GetWorldItemDataOfPrefab(t) == item.WorldItem.Data);

    public void ForceRefill(bool immediate, bool playAudio)
    {
        _AwakeIfNeeded();
        Refill(immediate, playAudio);
    }

    /// <summary>Whoever puts a thing back finds room for it: the one that has grown in its place goes, and a pile has it once it has grown. False if something else is there.</summary>
    public bool MakeRoomFor(AttachItem returning)
    {
        bool hasGrown = !HasModifier && IsStock(returning) && FirstAttachedItem is { GrabbableItem: { TimeOfLastGrab: 0f } } && HoldsStock;
        if (hasGrown) DestroyChildren(playEffects: false);
        return IsFreeToBeParent || (isRefilling && HasModifier);
    }

    /// <summary>A pile that has grown again is no higher once the thing is back on it: the lowest one goes.</summary>
    public void DropSurplus()
    {
        if (isRefilling || minChildCount == 0 || attachments.Count <= minChildCount) return;
        if (attachments[0].ChildItem is not { GrabbableItem: { TimeOfLastGrab: 0f } } lowest || !IsStock(lowest)) return;

        Destroy(lowest.SceneObject);
        lowest._ForceSetBeingDestroyed();
        _PerformDetachment(attachments[0], playEffects: false, mute: true, childWillBeDestroyed: true);
    }

    /// <summary>Unless the next one is on its way already.</summary>
    public void RefillIfEmpty(bool immediate, bool playAudio)
    {
        if (!HasChildren && !IsRefilling) ForceRefill(immediate, playAudio);
    }

    /// <summary>From now on it holds nothing but these: what hung there goes, and one comes at once.</summary>
    public void SupplyOnly(SceneObject childPrefab)
    {
        DestroyChildren(playEffects: false);
        childPrefabs = [childPrefab];
        ForceRefill(immediate: true, playAudio: true);
    }

    /// <summary>Makes one more child; immediately, as always while the point sleeps, or growing within the next frames.</summary>
    public void Refill(bool immediate, bool playAudio)
    {
        if (isRefilling)
        {
            Log.Error($"'{Name}' on '{NameOf(attachItem)}' is attempting to refill while a refill is already in progress.", this);
            return;
        }
        immediate |= !IsActive;
        var steps = RefillAsync(immediate, playAudio);
        if (!immediate) Start(steps);
        else while (steps.MoveNext()) { }
    }

    private static string NameOf(AttachItem item) => item != null ? item.Name : "";

    private IEnumerator RefillAsync(bool immediate, bool playAudio)
    {
        if (!IsFreeToBeParent) yield break;

        isRefilling = true;
        if (!AttachNewChild()) yield break;

        if (!immediate) AnnounceRefill(playAudio);
        immediate |= refillDuration <= 0f;
        OnRefillStarted?.Invoke(this, refillingAttachment);
        for (float progress = 0f; progress < 1f;)
        {
            if (!isRefilling) yield break; // the point has woken meanwhile, and that finished it

            progress = immediate ? 1f : MathF.Min(progress + (Time.Delta / refillDuration), 1f);
            if (refillingAttachment.ChildItem == null) break;

            Grow(progress, scaleRefillingChild ? Maths.Lerp(SmallestChildScale, 1f, progress) : 1f, setScale: scaleRefillingChild);
            if (!immediate) yield return null;
        }
        if (!isRefilling) yield break; // in its last frame, somebody has hung another thing there

        FinishRefill();
        if (!immediate && attachments.Count < minChildCount) WaitToRefill();
    }

    private bool AttachNewChild()
    {
        WorldItem spawned = null;
        if (SelectChildPrefab().Alive is { } template)
        {
            spawned = SpawnUtils.SpawnFromTemplate<WorldItem>(template, Transform.Position, Transform.Rotation);
            if (minChildCount > 0 || initialChildCount == 0) ItemRetrievalManager.Instance?.NoteRenewal(template);
        }
        AttachItem child = null;
        if (spawned != null)
            child = refillAssimilator == null
                ? spawned.GetPropertyItem<AttachItem>()
                : refillAssimilator.Assimilate(spawned) is { } point
                ? point.attachItem
                : null;

        // The point is refilling, and so not free for anybody else.
        refillingAttachment = child != null ? child.GetValidAttachmentToParentPoint(this) : null;
        if (refillingAttachment is { ChildPoint.IsFreeToBeChild: true })
        {
            _PerformAttachment(refillingAttachment, playEffects: false, mute: false);
            if (refillingAttachment.IsAttached) return true;
        }
        Log.Error($"Refill attachment failed. Parent: {NameOf(attachItem)}, Child: {(spawned != null ? spawned.Name : "")}", this);
        (isRefilling, refillingAttachment) = (false, null);
        return false;
    }

    /// <summary>While a child grows, nobody takes or adds another.</summary>
    private void AnnounceRefill(bool playAudio)
    {
        var childPoint = refillingAttachment.ChildPoint;
        if (refillEffect != null && OneShotEffectManager.Instance)
            OneShotEffectManager.Instance.PlayEffect(refillEffect, childPoint.Transform.Position, Quaternion.Identity, mute: refillSounds.Count > 0);
        if (playAudio && refillSounds.Count > 0) childPoint.PlayHere(MathUtils.Random(refillSounds));
        foreach (var attachment in attachments)
            if (attachment.ChildItem != null && attachment.ChildItem.GrabbableItem != null) attachment.HoldChildBack(attachment.ChildItem.GrabbableItem, true);
        if (detectionTrigger != null) detectionTrigger.Enabled = false;
        if (forceAttachTrigger != null) forceAttachTrigger.Enabled = false;
        _UntrackAllChildCandidates();
    }

    private void Grow(float progress, float scale, bool setScale)
    {
        var position = refillingAttachment.DesiredAttachingAlignmentPositionalOffset;
        var rotation = refillingAttachment.DesiredAttachingAlignmentRotationalOffset;
        if (HasModifier) parentModifier.RefillUpdate(progress, refillingAttachment, ref position, ref rotation, ref scale);
        if (refillingAttachment.ChildItem == null) return;

        if (setScale) refillingAttachment.ChildItem.Transform.LocalScale = Vector3.One * scale;
        refillingAttachment.SetAlignmentOffsets(position, rotation);
    }

    private void FinishRefill()
    {
        Grow(progress: 1f, scale: 1f, setScale: true);
        timeOfLastRefillFinish = Time.Now;
        RefreshChildrenGrabbabilities();
        if (attachItem != null && attachItem.PhysicsItem != null) attachItem.PhysicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
        isRefilling = false;
        OnRefilled?.Invoke(this, refillingAttachment);
        refillingAttachment = null;
        RefreshTriggerEnabledStates();
    }

    /// <summary>The list itself turns, so that the order goes on from refill to refill.</summary>
    private SceneObject SelectChildPrefab()
    {
        if (childPrefabs.Count == 0)
        {
            Log.Error($"AttachPoint {Name} is attempting refill without specifying any child prefabs.", this);
            return null;
        }
        if (childPrefabSelectionMode == ItemSelectionMode.Random) return MathUtils.Random(childPrefabs);

        var next = childPrefabs[0];
        childPrefabs.RemoveAt(0);
        childPrefabs.Add(next);
        return next;
    }

    // ---- waiting ----
    private void WaitToRefill()
    {
        if (!isWaitingToRefill) RestartWaitToRefill();
    }

    /// <summary>A point that sleeps waits once it wakes.</summary>
    private void RestartWaitToRefill()
    {
        isWaitingToRefill = true;
        if (IsActive) Start(WaitToRefillAsync());
    }

    private IEnumerator WaitToRefillAsync()
    {
        yield return null;

        while (!isRefilling && !IsChild && attachments.Count < minChildCount)
        {
            if (IsDetachedChildStillHeld()) timeOfLastChildDetach = Time.Now;
            else if (Time.Now - timeOfLastChildDetach > refillDelay && Time.Now - timeOfLastRefillFinish > refillCooldown && !IsAnyChildHeld())
            {
                isWaitingToRefill = false;
                Refill(immediate: false, playAudio: true);
                yield break;
            }
            yield return null;
        }
        isWaitingToRefill = false;
    }

    private bool IsDetachedChildStillHeld()
    {
        if (detachedChildWaitingForReleaseBeforeRefill is not { } child) return false;
        if (child != null && child.PickupableItem != null && child.PickupableItem.IsCurrInHand) return true;

        detachedChildWaitingForReleaseBeforeRefill = null;
        return false;
    }

    private bool IsAnyChildHeld()
    {
        foreach (var point in attachedPoints)
            if (point.attachItem != null && point.attachItem.IsGrabbed) return true;
        return false;
    }
}
