using System.Collections;
using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>With each new block a pick that lies about goes back to its holder. Who has left it elsewhere finds another.</summary>
public class IcePickResetController : Component
{
    private const float SettlingTime = 2f; // seconds, until all that lies here, or comes with the guest, is here

    [Authored] private IceSculptingStationController iceSculptingStation;
    [Authored] private AttachPoint icePickAttachPoint;
    [Authored] private PickupableItemCollectionZone collectionZone;
    [Authored] private WorldItemData icePickData;

    protected override void OnEnabled()
    {
        iceSculptingStation.OnReset += Station_OnReset;
        TeleportManager.Instance.OnTeleport += Teleported;
        Start(ReplaceLostPick());
    }

    protected override void OnDisabled()
    {
        iceSculptingStation.OnReset -= Station_OnReset;
        TeleportManager.Instance?.OnTeleport -= Teleported;
    }

    private void Teleported(TeleportZone to, TeleportZone from) => Start(ReplaceLostPick());

    private IEnumerator ReplaceLostPick()
    {
        yield return Wait.Seconds(SettlingTime);
        if (!icePickAttachPoint.HasChildren && !FindPicks().Any()) icePickAttachPoint.ForceRefill(immediate: false, playAudio: true);
    }

    private void Station_OnReset()
    {
        if (icePickAttachPoint.HasChildren) return;

        if (FindPicks().FirstOrDefault(static p => !p.IsCurrInHand) is { } pick)
            pick.WorldItem.GetPropertyItem<AttachItem>().ForceAttachTo(icePickAttachPoint, playEffects: true, mute: false);
    }

    private IEnumerable<PickupableItem> FindPicks() => collectionZone.CollectionList.Where(i => i != null && i.WorldItem.Data == icePickData);
}
