using System.Collections;
using QuillfenVR;

/// <summary>The rack of the dumbbells. It tells when somebody holds both, and puts up another for one that got lost.</summary>
public class DumbbellPairController : Component
{
    private const float Near = 3.5f; // metres
    private const float SecondsToSettle = 1f;

    [Authored] private WorldItem myWorldItem;
    [Authored] private AttachPoint leftDumbbellAttachPoint, rightDumbbellAttachPoint;
    [Authored] private WorldItemData dumbbellData;

    /// <summary>For guests who play with one hand: there is only the right one.</summary>
    [Authored] private bool OneHanded;

    protected override void OnEnabled()
    {
        ItemRetrievalManager.Instance.OnItemExitedPlayspace += BarbellExitedPlayspace;
        Start(ReplaceThoseLeftElsewhere());
    }

    protected override void OnDisabled() => ItemRetrievalManager.Instance?.OnItemExitedPlayspace -= BarbellExitedPlayspace;

    /// <param name="isSecond">The other hand holds one already.</param>
    public void DumbbellGrabbed(bool isSecond)
    {
        if (OneHanded || isSecond) myWorldItem.Report(WorldEvents.ACTIVATED);
    }

    /// <summary>If it lies near, and there is room.</summary>
    public void TakeBack(AttachItem dumbbell)
    {
        if (dumbbell.HasParent || Vector3.Distance(dumbbell.Transform.Position, Transform.Position) > Near) return;

        var room = leftDumbbellAttachPoint.IsFreeToBeParent && !OneHanded ? leftDumbbellAttachPoint : rightDumbbellAttachPoint;
        if (room.IsFreeToBeParent) dumbbell.ForceAttachTo(room, playEffects: true, mute: false);
    }

    /// <summary>The player may have gone far away with them, and come back without.</summary>
    private IEnumerator ReplaceThoseLeftElsewhere()
    {
        yield return Wait.Seconds(SecondsToSettle);
        if (!OneHanded) Replace(leftDumbbellAttachPoint, pair: 2);
        Replace(rightDumbbellAttachPoint, OneHanded ? 1 : 2);

        void Replace(AttachPoint place, int pair)
        {
            if (place.IsFreeToBeParent && WorldItemTrackingManager.Instance.GetCurrentNumberOfItems(dumbbellData, includeDisabled: false) < pair)
                place.ForceRefill(immediate: true, playAudio: false);
        }
    }

    private void BarbellExitedPlayspace(WorldItem item, ItemRetrievalPlayspace playspace)
    {
        if (item.Data != dumbbellData) return;

        Log.Info("playspace exit", item);
        if (!OneHanded && leftDumbbellAttachPoint.IsFreeToBeParent) leftDumbbellAttachPoint.ForceRefill(immediate: false, playAudio: true);
        else if (rightDumbbellAttachPoint.IsFreeToBeParent) rightDumbbellAttachPoint.ForceRefill(immediate: false, playAudio: true);
    }
}
