namespace QuillfenVR;

/// <summary>Switches its object on or off on some hardware, and leaves it as it is on all other.</summary>
public class HardwareConditionalObjectState : ConditionalObject
{
    [Authored] private HardwareType[] validHardwareTypes = [];
    [Authored] private bool activeStateIfValid = true;

    public static bool CheckHardware(List<HardwareType> hardware) => hardware.Contains(FenPlatformManager.CurrentHardware);

    protected override List<Condition> SetConditions() => [Condition.Create(this, nameof(CheckHardware), [validHardwareTypes.ToList()])];
    protected override void DoObjectOperation() => SceneObject.SetActive(activeStateIfValid);
}
