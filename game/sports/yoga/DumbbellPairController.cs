using System.Collections;
using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>The rack of the dumbbells. It tells when somebody holds both, and has those again that were thrown away or left elsewhere.</summary>
public class DumbbellPairController : Component
{
    private const float Near = 3.5f; // metres

    [Authored] private WorldItem myWorldItem;
    [Authored] private AttachPoint leftDumbbellAttachPoint, rightDumbbellAttachPoint;
    [Authored] private WorldItemData dumbbellData;

    /// <summary>For guests who play with one hand: there is only the right one.</summary>
    [Authored] private bool OneHanded;

    private AttachPoint FreePlace => leftDumbbellAttachPoint.IsFreeToBeParent && !OneHanded ? leftDumbbellAttachPoint
        : rightDumbbellAttachPoint.IsFreeToBeParent ? rightDumbbellAttachPoint : null;

    private bool IsGuestNear => Vector3.Distance(Rig.Head.Transform.Position, Transform.Position) < Near;

    protected override void OnEnabled()
    {
        TeleportManager.Instance.OnTeleport += Teleported;
        Start(FetchThoseLeftElsewhere());
    }

    protected override void OnDisabled() => TeleportManager.Instance?.OnTeleport -= Teleported;

    /// <param name="isSecond">The other hand holds one already.</param>
    public void DumbbellGrabbed(bool isSecond)
    {
        if (OneHanded || isSecond) myWorldItem.Report(WorldEvents.ACTIVATED);
    }

    /// <summary>If there is room. Elsewhere, guests may put it down.</summary>
    public void TakeBack(AttachItem dumbbell)
    {
        if (!dumbbell.HasParent && IsGuestNear && FreePlace is { } place) dumbbell.ForceAttachTo(place, playEffects: true, mute: false);
    }

    private void Teleported(TeleportZone to, TeleportZone from) => Start(FetchThoseLeftElsewhere());

    /// <summary>There are never more than the two, wherever a guest has gone with them.</summary>
    private IEnumerator FetchThoseLeftElsewhere()
    {
        yield return null;
        if (!IsGuestNear) yield break;

        var all = WorldItemTrackingManager.Instance.AllWorldItems.Where(i => i.Data == dumbbellData && i.SceneObject is { IsDoomed: false, ActiveSelf: true }).Select(static i => i.GetPropertyItem<AttachItem>()).ToArray();
        foreach (var dumbbell in all)
            if (dumbbell is { HasParent: false, IsGrabbed: false } && FreePlace is { } place) dumbbell.ForceAttachTo(place, playEffects: false, mute: true);
        for (int number = all.Length; number < (OneHanded ? 1 : 2) && FreePlace is { } place; number++) place.ForceRefill(immediate: true, playAudio: false);
    }
}
