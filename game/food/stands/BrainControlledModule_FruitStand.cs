/*
 * Links the clerk's inventory to the fruit crates. An item added to it goes through
 * Clerk_OnItemAdded to DataRecieved, which unlocks the crates of that kind and raises unlockCount.
 * That count in turn triggers the smoothie table and the report about the fruits. OnStarted must
 * have found the clerk and the table before any of this works.
 */
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>A clerk opens a crate for each new fruit that a guest brings. Some fruits later there is a table for smoothies, too.</summary>
public class BrainControlledModule_FruitStand : BrainControlledModule
{
    [Authored] private WorldItem worldItem;

    /// <summary>Its name is what is reported once nearly all crates are open.</summary>
    [Authored] private WorldEventData allFruitsUnlockedEvent;
    [Authored] private BaseTemplateSpawner fruitStandBotSpawner;
    [Authored] private FruitStandBoxController[] fruitStandBoxes = [];
    [Authored] private UniqueObjectData smoothieTableData;
    [Authored] private int unlocksTillSmoothie = 3;
    [Authored] private bool unlockAllAtStart = true;

    private readonly HashSet<WorldItem> received = [];
    private Bot clerk;
    private SmoothieTableController smoothieTable;
    private int unlockCount;
    private bool allFruitUnlocked;

    protected override void OnStarted()
    {
        clerk = fruitStandBotSpawner.LastSpawnedObject.Get<Bot>();
        // Crates unlocked here bypass DataRecieved, so they don't add to unlockCount.
        foreach (var box in fruitStandBoxes) box.SetLockStateAndClerkItemOfInterest(clerk, unlockAllAtStart ? LockState.Unlocked : box.InitialState);
        clerk.InventoryController.OnItemAdded += Clerk_OnItemAdded;
        smoothieTable = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<SmoothieTableController>(smoothieTableData);
        if (smoothieTable == null) Log.Error("UniqueObjectManager Could Not Find The Smoothie Table's Data!", this);
    }

    protected override void OnEnabled()
    {
        // On the first enabling the clerk is still null and OnStarted subscribes instead; later
        // enablings subscribe here, so the handler isn't attached twice.
        if (clerk != null) clerk.InventoryController.OnItemAdded += Clerk_OnItemAdded;
    }

    protected override void OnDisabled()
    {
        if (clerk != null) clerk.InventoryController.OnItemAdded -= Clerk_OnItemAdded;
    }

    /// <summary>A clerk who begins anew hears again of what he still has.</summary>
    private void Clerk_OnItemAdded(WorldItem item)
    {
        if (received.Add(item)) DataRecieved(item.Data);
    }

    public void DataRecieved(WorldItemData fruit)
    {
        foreach (var box in fruitStandBoxes)
        {
            if (box.FruitData != fruit) continue;

            box.SetLockStateAndClerkItemOfInterest(clerk, LockState.Unlocked);
            unlockCount++;
            if (unlockCount == unlocksTillSmoothie) UnlockSmoothies();
            // With six crates the report comes when the count reaches 5. The flag keeps it from
            // being sent again.
            if (allFruitUnlocked || unlockCount != fruitStandBoxes.Length - 1) continue;

            allFruitUnlocked = true;
            if (allFruitsUnlockedEvent != null) worldItem.Report(allFruitsUnlockedEvent.Name);
        }
    }

    public void UnlockAllFruit()
    {
        foreach (var box in fruitStandBoxes) DataRecieved(box.FruitData);
        // The loop may have reached unlocksTillSmoothie already, or the count may have passed it
        // earlier. Calling again does no harm, since the table ignores repeated calls.
        UnlockSmoothies();
    }

    private void UnlockSmoothies()
    {
        if (smoothieTable != null) smoothieTable.UnlockSmootieComponents();
    }
}
