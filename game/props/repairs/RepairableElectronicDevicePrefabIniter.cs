/*
 * Hands its overrides to Setup of the copy given to Init, so one template can yield different
 * devices.
 */
using QuillfenVR;

/// <summary>One template for many kinds of devices.</summary>
public class RepairableElectronicDevicePrefabIniter : ComponentTemplateIniter<RepairableElectronicDeviceController>
{
    [Authored] private WorldItemData worldItemDataOverride;
    [Authored] private Material normalMaterialOverride, brokenMaterialOverride;
    /// <summary>
    /// Unless this is set, startingState is ignored and the copy keeps the template's state.
    /// </summary>
    [Authored] private bool applyStateOnSetup;
    [Authored] private RepairableItem.States startingState;

    protected override void Init(RepairableElectronicDeviceController copy) =>
        copy.Setup(worldItemDataOverride, normalMaterialOverride, brokenMaterialOverride, startingState, applyStateOnSetup);
}
