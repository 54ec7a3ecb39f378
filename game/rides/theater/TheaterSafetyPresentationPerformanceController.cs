using System.Collections;
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Leaves the stage to a host who explains how one behaves here, until the host's brain has had enough.</summary>
/// <remarks>Whoever drops litter meanwhile, or throws things into the water, gives the host something to explain.</remarks>
public class TheaterSafetyPresentationPerformanceController : TheaterPerformanceController
{
    private const float SecondsBetweenLooks = 0.5f;

    // Set in the scene.
    [Authored] private WorldItemData DramaBotWID;

    /// <summary>A switch of that brain ends the act.</summary>
    [Authored] private BrainData brainToListenForVariable;
    [Authored] private string variableToListenFor = "";
    [Authored] private PickupableItemCollectionZone litteringZone;
    [Authored] private WorldItemData dataToTriggerPerformanceEvents;
    [Authored] private UniqueObjectData riverCollectionZoneData;

    private PickupableItemCollectionZone riverCollectionZone;

    private bool IsToldToEnd =>
        BrainManager.Instance.GetBrainStatusFromBrainData(brainToListenForVariable, warnAboutMultiple: true) is { } brain
        && brain.LocalVariableListStatus.GetBoolVariable(variableToListenFor);

    protected override IEnumerator DoPerformanceAsync()
    {
        if (PerformerType == TheaterPerformerType.Bot) yield break; // goes on until somebody interrupts it

        Report(DramaBotWID, WorldEvents.ACTIVATED);
        yield return Wait.Seconds(0.1f);

        riverCollectionZone = riverCollectionZoneData == null
            ? null
            : UniqueObjectManager.Instance.GetComponentByUniqueObjectData<PickupableItemCollectionZone>(riverCollectionZoneData);
        Watch(true);
        while (!IsToldToEnd) yield return Wait.Seconds(SecondsBetweenLooks);
        Finish();
    }

    protected override void CleanUp()
    {
        Watch(false);
        Report(DramaBotWID, WorldEvents.CLOSED);
    }

    private void Watch(bool watches)
    {
        if (litteringZone != null) litteringZone.OnPropertyItemEntered -= ItemLittered;
        if (riverCollectionZone != null) riverCollectionZone.OnPropertyItemEntered -= ItemThrownInRiver;
        if (!watches) return;

        if (litteringZone != null) litteringZone.OnPropertyItemEntered += ItemLittered;
        if (riverCollectionZone != null) riverCollectionZone.OnPropertyItemEntered += ItemThrownInRiver;
    }

    private void ItemLittered(PickupableItem item) => Report(dataToTriggerPerformanceEvents, WorldEvents.RELEASED);
    private void ItemThrownInRiver(PickupableItem item) => Report(dataToTriggerPerformanceEvents, WorldEvents.CAST_INTO_FISH_ZONE);
    private static void Report(WorldItemData kind, string verb) => WorldEventsManager.Instance.EventOccurredSingleItem(kind, verb);
}
