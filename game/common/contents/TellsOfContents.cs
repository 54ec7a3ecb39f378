using QuillfenVR;

/// <summary>Tells what is put into a container, and taken out of it. Brains ask for its kind: there may be several, here and elsewhere, or none.</summary>
public class TellsOfContents : Component
{
    [Authored] private BaseCollectionZone zone;

    private readonly HashSet<PhysicsItem> contents = [];

    protected override void OnEnabled()
    {
        zone.OnItemEnterTrigger += TellOfMore;
        zone.OnItemExitTrigger += TellOfLess;
    }

    protected override void OnDisabled()
    {
        zone.OnItemEnterTrigger -= TellOfMore;
        zone.OnItemExitTrigger -= TellOfLess;
    }

    private void TellOfMore(PhysicsItem item, BaseCollectionZone within)
    {
        if (contents.Add(item)) Tell(item, WorldEvents.ADDED_TO, WorldEvents.MISC_ITEM_ADDED);
    }

    private void TellOfLess(PhysicsItem item, BaseCollectionZone within)
    {
        // What falls asleep with the place still lies in it, and is no news when it wakes.
        if (item.IsActive && contents.Remove(item)) Tell(item, WorldEvents.REMOVED_FROM, WorldEvents.MISC_ITEM_REMOVED);
    }

    private void Tell(PhysicsItem item, string verb, string verbOfContainer)
    {
        if (item.WorldItem == null || GetAbove<WorldItem>() is not { } container || !WorldEventsManager.Instance) return;

        WorldEventsManager.Instance.EventOccurredItemAppliedToItem(item.WorldItem.Data, container.Data, verb);
        container.Report(verbOfContainer);
    }
}
