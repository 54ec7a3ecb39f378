using System.Collections;
using QuillfenVR;

/// <summary>Its disk is broken. Any other will do.</summary>
public class DiveBoatEngineComponent_FloppySlot : DiveBoatEngineComponentController
{
    [Authored] private FloppyDriveController floppyDrive;
    [Authored] private SceneObject brokenDiskPrefab, patchedDiskPrefab;
    [Authored] private SoundClip errorClip;

    protected override void OnEnabled() => floppyDrive.OnDiskInserted += FloppyDrive_OnDiskInserted;
    protected override void OnDisabled() => floppyDrive.OnDiskInserted -= FloppyDrive_OnDiskInserted;

    /// <summary>Only once: the guest may be having the broken disk mended, and would find another one in the way on each visit.</summary>
    protected override void OnStarted() => Start(FillNewDrive());

    private IEnumerator FillNewDrive()
    {
        yield return null; // the drive has to wake first

        if (!floppyDrive.Get<AttachItem>().IsRestored)
            floppyDrive.ForceAttachDisk(SpawnUtils.SpawnFromTemplate<FloppyDiskController>(IsComplete ? patchedDiskPrefab : brokenDiskPrefab), accept: IsComplete);
    }

    private void FloppyDrive_OnDiskInserted(FloppyDriveController drive, FloppyDiskController disk)
    {
        if (disk.RepairState != FloppyDiskController.DiskRepairState.Broken)
        {
            CompleteComponent();
            return;
        }
        Answer(errorClip);
        drive.EjectDisk();
    }
}
