using QuillfenVR;

/// <summary>Has a photo taken when a stone leaves the water again, and there is no other in it.</summary>
public class RockSkipListener : Component
{
    [Authored] private WorldItemFilteredCollectionZone filteredCollectionZone;
    [Authored] private SceneObject rockSkipPhotoTrigger;

    protected override void OnEnabled()
    {
        rockSkipPhotoTrigger.SetActive(false);
        filteredCollectionZone.OnTrackedWorldItemEntered += FilteredCollectionZone_OnTrackedWorldItemEntered;
        filteredCollectionZone.OnTrackedWorldItemExited += FilteredCollectionZone_OnTrackedWorldItemExited;
    }

    protected override void OnDisabled()
    {
        filteredCollectionZone.OnTrackedWorldItemEntered -= FilteredCollectionZone_OnTrackedWorldItemEntered;
        filteredCollectionZone.OnTrackedWorldItemExited -= FilteredCollectionZone_OnTrackedWorldItemExited;
    }

    // The zone has it in its list before it tells, and out of it likewise.
    private void FilteredCollectionZone_OnTrackedWorldItemEntered(WorldItem item) => rockSkipPhotoTrigger.SetActive(false);
    private void FilteredCollectionZone_OnTrackedWorldItemExited(WorldItem item) =>
        rockSkipPhotoTrigger.SetActive(filteredCollectionZone.CollectionList.Count == 0);
}
