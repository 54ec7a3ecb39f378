using System.Collections;
using QuillfenVR;

/// <summary>With each new block a pick that lies about goes back to its holder. Who has lost it elsewhere, or down the slope, finds another.</summary>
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
        Start(ReplaceLostPicks());
    }

    protected override void OnDisabled() => iceSculptingStation.OnReset -= Station_OnReset;

    private IEnumerator ReplaceLostPicks()
    {
        while (true)
        {
            yield return Wait.Seconds(SettlingTime);
            if (!FindPicks().Any() && !Rig.Hands.Any(HoldsPick)) icePickAttachPoint.RefillIfEmpty(immediate: false, playAudio: true);
        }
    }

    private bool HoldsPick(HandController hand) => hand.InteractionHandController.CurrGrabbedItem.Alive?.Get<WorldItem>()?.Data == icePickData;

    private void Station_OnReset()
    {
        if (icePickAttachPoint.HasChildren) return;

        if (FindPicks().FirstOrDefault(static p => !p.IsCurrInHand) is { } pick)
            pick.WorldItem.GetPropertyItem<AttachItem>().ForceAttachTo(icePickAttachPoint, playEffects: true, mute: false);
    }

    private IEnumerable<PickupableItem> FindPicks() => collectionZone.CollectionList.Where(i => i != null && i.WorldItem.Data == icePickData);
}
