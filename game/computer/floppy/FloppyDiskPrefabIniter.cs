/*
 * Gives a copy of the shared disk template its authored data and repair state through the disk's
 * own setters, so that its looks follow at once.
 */
using QuillfenVR;

/// <summary>One template for many kinds of disks.</summary>
public class FloppyDiskPrefabIniter : ComponentTemplateIniter<FloppyDiskController>
{
    [Authored] private FloppyDiskData diskData;
    [Authored] private FloppyDiskController.DiskRepairState repairState;

    public FloppyDiskData DiskData => diskData;

    protected override void Init(FloppyDiskController copy)
    {
        copy.SetDiskData(diskData);
        copy.SetRepairState(repairState);
    }
}
