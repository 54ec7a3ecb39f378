using QuillfenVR.Computer;
using QuillfenVR.Saving;

/// <summary>Lets a saved game find the computer as it was left: what is switched on, and the open programs.</summary>
public class ComputerMemory : ChangesUnnoticed
{
    // Set in the template.
    [Authored] private ComputerController computer;
    [Authored] private ComputerDisplay display;
    [Authored] private ComputerOS system;

    [SaveAndLoad] private bool IsOn { get => computer.Enabled; set => computer.Enabled = value; }
    [SaveAndLoad] private bool IsDisplayOn { get => display.Enabled; set => display.Enabled = value; }
    [SaveAndLoad] private ComputerOS.OpenProgram[] OpenPrograms { get => system.OpenPrograms; set => system.OpenPrograms = value; }
}
