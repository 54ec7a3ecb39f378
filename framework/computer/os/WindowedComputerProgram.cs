namespace QuillfenVR.Computer;

/// <summary>Base for programs that are meant to fill only a part of the screen.</summary>
public abstract class WindowedComputerProgram : ComputerProgram;
