/// <summary>Shows some things while there are fish in a zone, and others while there are none.</summary>
public class ToggleObjectsBasedOnFishInZone : FishZoneWatcher
{
    [Authored] private List<SceneObject> activeWhenFishInZone = [], inactiveWhenFishInZone = [];

    protected override void Show(FishCollectionZone fishZone)
    {
        bool isAnyIn = fishZone.Count > 0;
        foreach (var thing in activeWhenFishInZone) thing.SetActive(isAnyIn);
        foreach (var thing in inactiveWhenFishInZone) thing.SetActive(!isAnyIn);
    }
}
