/*
 * Passes scan orders from programs to the connected scanner and hands its two results back as
 * events, without the scanner as argument.
 */
using QuillfenVR.Computer;
using QuillfenVR.Saving;

/// <summary>Lets programs scan items.</summary>
public class ComputerItemScannerDevice : ComputerDevice<ItemScannerController>
{
    public event Action<WorldItemState> OnItemScanned;
    public event Action OnItemScanFailed;

    public bool IsScanningItem => Hardware != null && Hardware.IsScanningItem;

    public void ScanItem()
    {
        // Without a scanner nothing starts and neither event follows, so a caller must not count
        // on an answer.
        if (Hardware != null) Hardware.ScanItem();
    }

    protected override void OnConnected(ItemScannerController hardware)
    {
        // Both handlers are taken off again in OnDisconnecting, so a disconnected scanner no
        // longer reports here.
        hardware.OnItemScanned += ItemScanned;
        hardware.OnItemScanFailed += ItemScanFailed;
    }

    protected override void OnDisconnecting(ItemScannerController hardware)
    {
        hardware.OnItemScanned -= ItemScanned;
        hardware.OnItemScanFailed -= ItemScanFailed;
    }

    private void ItemScanned(ItemScannerController scanner, WorldItemState state) => OnItemScanned?.Invoke(state);
    private void ItemScanFailed(ItemScannerController scanner) => OnItemScanFailed?.Invoke();
}
