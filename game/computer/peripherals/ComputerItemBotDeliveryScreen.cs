/*
 * Spawns an item at the delivery robot, from a template or from a saved state, and hands it over
 * with ReceiveItem. Both ways ask IsReady before they spawn, so a closed or busy tube leaves no
 * stray item behind, and both end in Deliver.
 */
using QuillfenVR;
using QuillfenVR.Computer;
using QuillfenVR.Saving;

/// <summary>Lets programs send new items down the tube of the delivery robot.</summary>
public class ComputerItemBotDeliveryScreen : ComputerDevice<DeliveryBotController>
{
    /// <summary>
    /// False without a connected robot too, so the print methods then log a warning and return
    /// null.
    /// </summary>
    private bool IsReady => Hardware != null && Hardware.CanUseTubeLens && !Hardware.TransferringItem;

    /// <summary>None while the tube is closed or busy.</summary>
    public WorldItem PrintFromPrefab(SceneObject template, Action<WorldItem> preprocessor = null)
    {
        if (IsReady) return Deliver(SpawnUtils.SpawnFromTemplate<WorldItem>(template, Hardware.Transform.Position), preprocessor);

        Log.Warning("Tried to print item from prefab but tube is disabled / has transfer in progress", this);
        return null;
    }

    /// <inheritdoc cref="PrintFromPrefab"/>
    public WorldItem PrintFromItemState(WorldItemState state, Action<WorldItem> preprocessor = null)
    {
        if (IsReady) return Deliver(state.InstantiateItemFromSerializedInfo(Hardware.Transform.Position, Quaternion.Identity), preprocessor);

        Log.Warning("Tried to print item from worldItemState but tube is disabled / has transfer in progress", this);
        return null;
    }

    protected override void OnConnected(DeliveryBotController hardware) { }
    protected override void OnDisconnecting(DeliveryBotController hardware) { }

    private WorldItem Deliver(WorldItem item, Action<WorldItem> preprocessor)
    {
        // If spawning gave nothing, neither the preprocessor nor the robot is called.
        if (item == null) return null;

        // Before the handover, so that the robot receives the item already set up.
        preprocessor?.Invoke(item);
        Hardware.ReceiveItem(item);
        return item;
    }
}
