/*
 * Passes print orders from programs to the connected printer and its finishing event back to them,
 * without the printer as argument. Programs can stay subscribed here while printers come and go;
 * with none connected, printing returns null.
 */
using QuillfenVR;
using QuillfenVR.Computer;
using QuillfenVR.Saving;

/// <summary>Lets programs print items.</summary>
public class ComputerItemPrinterDevice : ComputerDevice<ItemPrinterController>
{
    /// <summary>
    /// Raised only when a print runs to its end. One that is broken off raises nothing, although
    /// the caller already got the item.
    /// </summary>
    public event Action<WorldItem> OnPrintingFinished;

    public bool IsPrintingItem => Hardware != null && Hardware.IsPrintingItem;

    /// <inheritdoc cref="ItemPrinterController.PrintFromPrefab"/>
    public WorldItem PrintFromPrefab(SceneObject template, Action<WorldItem> preprocessor = null) =>
        Hardware == null ? null : Hardware.PrintFromPrefab(template, preprocessor);

    /// <inheritdoc cref="ItemPrinterController.PrintFromPrefab"/>
    public WorldItem PrintFromItemState(WorldItemState state, Action<WorldItem> preprocessor = null) =>
        Hardware == null ? null : Hardware.PrintFromItemState(state, preprocessor);

    /// <summary>
    /// Undone in OnDisconnecting, or a printer connected twice would report each item twice.
    /// </summary>
    protected override void OnConnected(ItemPrinterController hardware) => hardware.OnPrintingFinished += PrintingFinished;
    protected override void OnDisconnecting(ItemPrinterController hardware) => hardware.OnPrintingFinished -= PrintingFinished;

    private void PrintingFinished(ItemPrinterController printer, WorldItem item) => OnPrintingFinished?.Invoke(item);
}
