using QuillfenVR;

/// <summary>A device of which there are many kinds, broken or not.</summary>
public class RepairableElectronicDeviceController : Component
{
    [Authored] private WorldItem worldItem;
    [Authored] private RepairableItem repairableItem;

    /// <summary>What is null stays as it is in the template.</summary>
    public void Setup(WorldItemData kind, Material normalMaterial, Material brokenMaterial, RepairableItem.States startingState, bool applyState)
    {
        if (kind) worldItem.ManualSetData(kind);
        if (normalMaterial) repairableItem.SetMaterialForState(RepairableItem.States.Repaired, normalMaterial);
        if (brokenMaterial) repairableItem.SetMaterialForState(RepairableItem.States.Broken, brokenMaterial);
        if (applyState) repairableItem.SetState(startingState);
    }
}
