/*
 * Passes a saved item state from programs to the connected tube and reports the finished delivery
 * back. The order itself returns nothing: the new item is seen only by the preprocessor and in
 * OnItemDelivered.
 */
using QuillfenVR;
using QuillfenVR.Computer;
using QuillfenVR.Saving;

/// <summary>Lets programs send items down the tube.</summary>
public class ComputerRoomServiceTubeDevice : ComputerDevice<RoomServiceTubeController>
{
    public event Action<WorldItem> OnItemDelivered;

    public bool IsDeliveringItem => Hardware != null && Hardware.IsDeliveringItem;

    /// <inheritdoc cref="RoomServiceTubeController.DeliverItem"/>
    public void PrintFromItemState(WorldItemState state, Action<WorldItem> preprocessor = null)
    {
        // Without a tube the preprocessor is not called either, and no event follows.
        if (Hardware != null) Hardware.DeliverItem(state, preprocessor);
    }

    protected override void OnConnected(RoomServiceTubeController hardware) => hardware.OnItemDelivered += ItemDelivered;
    protected override void OnDisconnecting(RoomServiceTubeController hardware) => hardware.OnItemDelivered -= ItemDelivered;

    private void ItemDelivered(RoomServiceTubeController tube, WorldItem item) => OnItemDelivered?.Invoke(item);
}
