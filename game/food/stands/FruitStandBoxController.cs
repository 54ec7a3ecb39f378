using QuillfenVR;
using QuillfenVR.SceneManagement;

public enum LockState { Locked, Unlocked }

/// <summary>A crate of one kind of fruit. It is filled once somebody has brought the clerk such a fruit, and again whenever it is empty.</summary>
public class FruitStandBoxController : Component, IStocksItself
{
    [Authored] private WorldItemData fruitData;
    [Authored] private PickupableItemCollectionZone collectionZone;
    [Authored] private BaseTemplateSpawner[] spawners = [];
    [Authored] private LockState initialState;

    private LockState currentState;

    public WorldItemData FruitData => fruitData;
    public LockState InitialState => initialState;
    public LockState CurrentState => currentState;

    protected override void OnEnabled() => collectionZone.OnPropertyItemExited += Zone_OnItemExited;
    protected override void OnDisabled() => collectionZone.OnPropertyItemExited -= Zone_OnItemExited;

    /// <summary>While it is locked, the clerk looks out for its fruit.</summary>
    public void SetLockStateAndClerkItemOfInterest(Bot clerk, LockState targetState)
    {
        bool wasUnlocked = currentState == LockState.Unlocked;
        currentState = targetState;
        if (targetState == LockState.Unlocked)
        {
            clerk.ClearManuallyAddedItemsOfInterestFiltered(null, fruitData);
            if (!wasUnlocked) Fill();
            return;
        }
        clerk.ManuallyRegisterItemOfInterest(null, fruitData);
        foreach (var item in collectionZone.CollectionList.FindAll(i => i.WorldItem.Data == fruitData)) Destroy(item.SceneObject);
    }

    private void Fill()
    {
        foreach (var spawner in spawners) spawner.SpawnObject();
    }

    private void Zone_OnItemExited(PickupableItem item)
    {
        if (!IsActive) return;

        if (item && item.GetAbove<FruitStandBoxController>() == this) item.Transform.SetParent(this.GetTransientSceneRoot()); // the guest's now
        if (currentState == LockState.Unlocked && collectionZone.Count == 0) Fill();
    }
}
