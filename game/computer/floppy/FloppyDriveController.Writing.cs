/*
 * Writes new data onto the drive's current disk over a short time, blinking the status light and
 * looping a sound meanwhile. WriteToDisk raises the start event and starts the Write routine,
 * whose handle lets IsWritingToDisk refuse a second write. The disk changes after the wait, so a
 * write that ends early leaves it as it was and raises the cancel event. Ejecting the disk or
 * disabling the drive stops the write.
 */
using System.Collections;
using QuillfenVR.Audio;

/// <summary>Writes on the disk inside, which also mends a broken one.</summary>
public partial class FloppyDriveController
{
    private const float BlinkTime = 0.1f;

    // Set in the template.
    [Authored] private float writeDuration = 0.5f;
    [Authored] private Renderer statusLightRenderer;
    [Authored] private Material statusLightWriteMaterial;
    [Authored] private SoundClip writeClip;

    private Material statusLightOffMat;
    private Routine writing;

    /// <summary>With what is to be on the disk.</summary>
    public event Action<FloppyDriveController, FloppyDiskController, FloppyDiskData> OnDiskWriteStarted;
    public event Action<FloppyDriveController, FloppyDiskController> OnDiskWriteFinished;

    /// <summary>With what would have been on the disk.</summary>
    public event Action<FloppyDriveController, FloppyDiskController, FloppyDiskData> OnDiskWriteCanceled;

    public bool IsWritingToDisk => writing is { IsRunning: true };

    public void WriteToDisk(FloppyDiskData newData, bool ejectOnSuccess)
    {
        if (CurrentDisk == null) Log.Warning("Attempted to write to floppy disk, but no disk detected.", this);
        else if (IsWritingToDisk) Log.Warning("Attempted to write to floppy disk while another write operation in progress.", this);
        else
        {
            OnDiskWriteStarted?.Invoke(this, CurrentDisk, newData);
            writing = Start(Write(CurrentDisk, newData, ejectOnSuccess));
        }
    }

    /// <summary>The disk keeps what was on it.</summary>
    public void StopWritingToDisk() => Stop(writing);

    private IEnumerator Write(FloppyDiskController disk, FloppyDiskData newData, bool ejectOnSuccess)
    {
        bool isDone = false;
        var sound = writeClip == null ? null : AudioManager.Instance.PlayLooping(writeClip, audioPoint);
        try
        {
            float sinceBlink = 0f;
            for (float time = 0f; time < writeDuration; time += Time.Delta)
            {
                yield return null;
                sinceBlink += Time.Delta;
                // With frames of 0.04 s the sum goes 0.04, 0.08, 0.12, so the light switches on
                // every third frame.
                if (sinceBlink <= BlinkTime || statusLightRenderer == null) continue;

                sinceBlink = 0f;
                statusLightRenderer.SharedMaterial = statusLightRenderer.SharedMaterial == statusLightOffMat ? statusLightWriteMaterial : statusLightOffMat;
            }
            // Stays false when the routine is ended during the wait, which is how the finally
            // block tells a cancelled write from a finished one.
            isDone = true;
        }
        finally
        {
            if (sound) sound.Stop();
            if (statusLightRenderer) statusLightRenderer.SharedMaterial = statusLightOffMat;
            if (!isDone) OnDiskWriteCanceled?.Invoke(this, disk, newData);
        }
        disk.SetDiskData(newData);
        // An intact disk stays intact, and a patched one stays patched.
        if (disk.RepairState == FloppyDiskController.DiskRepairState.Broken) disk.SetRepairState(FloppyDiskController.DiskRepairState.Patched);
        OnDiskWriteFinished?.Invoke(this, disk);
        // Eject calls StopWritingToDisk, but the finally block above has already run, so no
        // cancellation follows a finished write.
        if (ejectOnSuccess) EjectDisk();
    }
}
