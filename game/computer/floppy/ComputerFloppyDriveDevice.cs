/*
 * Stands between programs and the floppy drive, so that they deal in FloppyDiskData and needn't
 * touch the drive or disk controllers. Calls go down to Hardware, and the drive's events come back
 * up through private handlers that pass on only the data. OnConnected and OnDisconnecting tie
 * these handlers to one drive at a time. Without a drive, commands do nothing and queries answer
 * false or null.
 */
using QuillfenVR.Computer;

/// <summary>Lets programs read and write disks. They know them by what is on them.</summary>
public class ComputerFloppyDriveDevice : ComputerDevice<FloppyDriveController>
{
    public event Action<FloppyDiskData> OnDiskInserted;
    public event Action<FloppyDiskData> OnDiskEjected;

    /// <summary>With what is on the disk, and what is to be.</summary>
    public event Action<FloppyDiskData, FloppyDiskData> OnDiskWriteStarted;
    public event Action<FloppyDiskData> OnDiskWriteFinished;
    /// <summary>
    /// First what is on the disk, then what could not be written.
    /// </summary>
    public event Action<FloppyDiskData, FloppyDiskData> OnDiskWriteCanceled;

    public bool HasDisk => Hardware != null && Hardware.CurrentDisk != null;
    public FloppyDiskData CurrentDiskData => Hardware == null ? null : Hardware.CurrentDiskData;
    /// <summary>
    /// HasDisk goes first because it makes sure of both the drive and the disk that are read after
    /// it.
    /// </summary>
    public bool IsCurrentDiskBroken => HasDisk && Hardware.CurrentDisk.RepairState == FloppyDiskController.DiskRepairState.Broken;
    public bool IsWritingToDisk => Hardware != null && Hardware.IsWritingToDisk;

    public void EjectDisk()
    {
        if (Hardware != null) Hardware.EjectDisk();
    }

    /// <summary>
    /// Returns no result: programs learn how the writing went from the finished and canceled
    /// events.
    /// </summary>
    public void WriteToDisk(FloppyDiskData newData, bool ejectOnSuccess)
    {
        if (Hardware != null) Hardware.WriteToDisk(newData, ejectOnSuccess);
    }

    public void StopWritingToDisk()
    {
        if (Hardware != null) Hardware.StopWritingToDisk();
    }

    /// <summary>
    /// Each handler added here needs its counterpart in OnDisconnecting, or a drive that was
    /// disconnected would go on reporting to programs.
    /// </summary>
    protected override void OnConnected(FloppyDriveController drive)
    {
        drive.OnDiskInserted += DiskInserted;
        drive.OnDiskEjected += DiskEjected;
        drive.OnDiskWriteStarted += DiskWriteStarted;
        drive.OnDiskWriteFinished += DiskWriteFinished;
        drive.OnDiskWriteCanceled += DiskWriteCanceled;
    }

    /// <summary>
    /// Unsubscribes from the drive it is given, so it doesn't depend on what Hardware holds by
    /// then.
    /// </summary>
    protected override void OnDisconnecting(FloppyDriveController drive)
    {
        drive.OnDiskInserted -= DiskInserted;
        drive.OnDiskEjected -= DiskEjected;
        drive.OnDiskWriteStarted -= DiskWriteStarted;
        drive.OnDiskWriteFinished -= DiskWriteFinished;
        drive.OnDiskWriteCanceled -= DiskWriteCanceled;
    }

    private void DiskInserted(FloppyDriveController drive, FloppyDiskController disk) => OnDiskInserted?.Invoke(disk.DiskData);
    private void DiskEjected(FloppyDriveController drive, FloppyDiskController disk) => OnDiskEjected?.Invoke(disk.DiskData);
    private void DiskWriteStarted(FloppyDriveController drive, FloppyDiskController disk, FloppyDiskData newData) =>
        OnDiskWriteStarted?.Invoke(disk.DiskData, newData);
    /// <summary>
    /// Passes what the disk holds when the event arrives; unlike the start, it doesn't repeat the
    /// data that was asked for.
    /// </summary>
    private void DiskWriteFinished(FloppyDriveController drive, FloppyDiskController disk) => OnDiskWriteFinished?.Invoke(disk.DiskData);
    private void DiskWriteCanceled(FloppyDriveController drive, FloppyDiskController disk, FloppyDiskData failedData) =>
        OnDiskWriteCanceled?.Invoke(disk.DiskData, failedData);
}
