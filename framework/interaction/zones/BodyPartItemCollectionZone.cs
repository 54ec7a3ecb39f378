/*
 * Sorts the parts inside a zone into lists of heads, hands and bones, and raises events from what
 * the lists then hold. Parts come and go through the base class's enter and exit calls, or change
 * type while inside; all of these end in LogEntry and LogExit. Both change the lists first, so
 * listeners see them up to date, then tell of the part's own kind, of any part, and last of the
 * first or last one.
 */
using static QuillfenVR.BodyPartItem;

namespace QuillfenVR;

/// <summary>Knows which heads and hands are inside a zone, and tells of the first that comes and the last that goes.</summary>
/// <remarks>A bare hand has a collider on each bone. It counts as one hand from its first bone inside to its last.</remarks>
public class BodyPartItemCollectionZone : GenericPropertyItemCollectionZone<BodyPartItem>
{
    /// <summary>Tells of each bone of a bare hand by itself.</summary>
    [Authored] private bool _fireHandTrackingBoneEvents;

    public event Action<BodyPartItem> OnHeadEntered;
    public event Action<BodyPartItem> OnHeadExited;
    public event Action<BodyPartItem> OnHandEntered;
    public event Action<BodyPartItem> OnHandExited;
    public event Action<BodyPartItem> OnFirstHandEntered;
    public event Action<BodyPartItem> OnLastHandExited;
    public event Action<BodyPartItem> OnHandTrackingBoneEntered;
    public event Action<BodyPartItem> OnHandTrackingBoneExited;
    public event Action<BodyPartItem> OnAnyPartEntered;
    public event Action<BodyPartItem> OnAnyPartExited;
    public event Action<BodyPartItem> OnFirstPartEntered;
    public event Action<BodyPartItem> OnLastPartExited;

    // One entry for each part inside; a hand and what it holds are two.
    public List<HeadController> DetectedHeadControllers { get; } = [];
    public List<HandController> DetectedHandControllers { get; } = [];
    public List<HandTrackingBoneCollider> DetectedHandBoneColliders { get; } = [];

    protected override void PropertyItemEnteredEvents(BodyPartItem part)
    {
        base.PropertyItemEnteredEvents(part);
        // Listened to for as long as the part is inside, so that the lists follow its type and the
        // exit finds it under the type it has by then.
        part.OnChangedBodyPartType += ItemWithinChangedBodyPartType;
        LogEntry(part, part.BodyPartType, fire: true);
    }

    protected override void PropertyItemExitedEvents(BodyPartItem part)
    {
        base.PropertyItemExitedEvents(part);
        part.OnChangedBodyPartType -= ItemWithinChangedBodyPartType;
        LogExit(part, part.BodyPartType, fire: true);
    }

    /// <summary>Only a part that becomes one, or is none any more, is news.</summary>
    private void ItemWithinChangedBodyPartType(BodyPartItem part, BodyPartTypes from, BodyPartTypes to)
    {
        // From Hand to HandProxy both calls are silent and just the lists change. From Unassigned
        // to Hand the exit does nothing and the entry is told; from Hand to Unassigned it is the
        // other way round.
        LogExit(part, from, fire: to == BodyPartTypes.Unassigned);
        LogEntry(part, to, fire: from == BodyPartTypes.Unassigned);
    }

    private void LogEntry(BodyPartItem part, BodyPartTypes type, bool fire)
    {
        var (heads, hands, bones) = (DetectedHeadControllers, DetectedHandControllers, DetectedHandBoneColliders);
        bool isNewHand = false;
        switch (type)
        {
            case BodyPartTypes.Head:
                heads.Add(part.HeadController);
                if (fire) OnHeadEntered?.Invoke(part);
                break;
            case BodyPartTypes.Hand or BodyPartTypes.HandProxy:
                isNewHand = true;
                hands.Add(part.HandController);
                if (fire) OnHandEntered?.Invoke(part);
                break;
            case BodyPartTypes.HandTrackingBone:
                bones.Add(part.BoneCollider);
                if (fire && _fireHandTrackingBoneEvents) OnHandTrackingBoneEntered?.Invoke(part);
                // The first bone brings its hand into the list, later ones find it there. A bone
                // without a hand controller brings none.
                isNewHand = part.HandController != null && !hands.Contains(part.HandController);
                if (isNewHand) hands.Add(part.HandController);
                if (isNewHand && fire) TellAsHand(OnHandEntered, part);
                // A further bone of a known hand is listed but not told, not even as any part,
                // unless bone events are on.
                if (!isNewHand && !_fireHandTrackingBoneEvents) return;
                break;
            default:
                return;
        }
        if (!fire) return;

        OnAnyPartEntered?.Invoke(part);
        // The part is in the lists already, so alone means a count of 1. A hand's first bone
        // leaves 1 hand and 1 bone and still counts as first; at the second bone isNewHand is
        // false, so it doesn't.
        bool isOnlyHand = heads.Count == 0 && hands.Count == 1 && (bones.Count == 0 || (isNewHand && type == BodyPartTypes.HandTrackingBone));
        bool isOnlyHead = heads.Count == 1 && hands.Count == 0 && bones.Count == 0;
        if (isOnlyHand || isOnlyHead) OnFirstPartEntered?.Invoke(part);
        // A head inside doesn't matter here: the first hand to join it is told, though it is not
        // the first part.
        if (isNewHand && hands.Count == 1) TellAsHand(OnFirstHandEntered, part);
    }

    private void LogExit(BodyPartItem part, BodyPartTypes type, bool fire)
    {
        var (heads, hands, bones) = (DetectedHeadControllers, DetectedHandControllers, DetectedHandBoneColliders);
        bool isHandGone = false;
        switch (type)
        {
            case BodyPartTypes.Head:
                heads.Remove(part.HeadController);
                if (fire) OnHeadExited?.Invoke(part);
                break;
            case BodyPartTypes.Hand or BodyPartTypes.HandProxy:
                isHandGone = true;
                hands.Remove(part.HandController);
                if (fire) OnHandExited?.Invoke(part);
                break;
            case BodyPartTypes.HandTrackingBone:
                bones.Remove(part.BoneCollider);
                if (fire && _fireHandTrackingBoneEvents) OnHandTrackingBoneExited?.Invoke(part);
                // The bone must be out of its list before this check, or it would keep its own
                // hand inside. With two bones in, the first to leave finds the other and the hand
                // stays; the second finds none and the hand goes.
                isHandGone = hands.Contains(part.HandController) && !HasBoneOf(part.HandController);
                if (isHandGone) hands.Remove(part.HandController);
                if (isHandGone && fire) TellAsHand(OnHandExited, part);
                if (!isHandGone && !_fireHandTrackingBoneEvents) return;
                break;
            default:
                return;
        }
        if (!fire) return;

        OnAnyPartExited?.Invoke(part);
        // Bones count too, so a hand that leaves while another's bones are still inside is not the
        // last part.
        if (heads.Count + hands.Count + bones.Count == 0) OnLastPartExited?.Invoke(part);
        if (isHandGone && hands.Count == 0) TellAsHand(OnLastHandExited, part);
    }

    private bool HasBoneOf(HandController hand)
    {
        foreach (var bone in DetectedHandBoneColliders)
            if (bone.HandController == hand) return true;
        return false;
    }

    /// <summary>To who listens for hands, a bone that brings or takes one away is a hand.</summary>
    private static void TellAsHand(Action<BodyPartItem> listeners, BodyPartItem part)
    {
        if (listeners is null) return;

        bool isBone = part.BodyPartType == BodyPartTypes.HandTrackingBone;
        // The type changes just for this call: the same bone reaches the listeners for any part
        // and first or last part as a bone.
        if (isBone) part.OverrideType(BodyPartTypes.Hand);
        try
        {
            listeners(part);
        }
        finally
        {
            // Also runs when a listener throws, so that the bone doesn't stay a hand and get filed
            // wrongly when it leaves.
            if (isBone) part.ClearTypeOverride();
        }
    }
}
