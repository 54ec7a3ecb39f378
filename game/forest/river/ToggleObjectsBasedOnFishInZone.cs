/// <summary>Shows some things while there are fish in a zone, and others while there are none.</summary>
public class ToggleObjectsBasedOnFishInZone : Component
{
    [Authored] private FishCollectionZone fishZone;
    [Authored] private List<SceneObject> activeWhenFishInZone = [], inactiveWhenFishInZone = [];

    protected override void OnEnabled()
    {
        fishZone.OnPropertyItemEntered += FishCameOrWent;
        fishZone.OnPropertyItemExited += FishCameOrWent;
        FishCameOrWent(null);
    }

    protected override void OnDisabled()
    {
        fishZone.OnPropertyItemEntered -= FishCameOrWent;
        fishZone.OnPropertyItemExited -= FishCameOrWent;
    }

    private void FishCameOrWent(FishController fish)
    {
        bool isAnyIn = fishZone.Count > 0;
        foreach (var thing in activeWhenFishInZone) thing.SetActive(isAnyIn);
        foreach (var thing in inactiveWhenFishInZone) thing.SetActive(!isAnyIn);
    }
}
