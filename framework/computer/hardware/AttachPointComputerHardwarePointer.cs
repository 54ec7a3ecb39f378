namespace QuillfenVR.Computer;

/// <summary>Sits on a plug and tells whose plug it is.</summary>
[Needs(typeof(AttachPoint))]
public class AttachPointComputerHardwarePointer : Component
{
    [Authored] private ComputerHardwareComponent hardware;

    public ComputerHardwareComponent Hardware => hardware;
}
