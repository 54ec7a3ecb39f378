namespace QuillfenVR;

/// <summary>Switches off what is right below it for a while: out of sight, but not lost. A place remembers it all the same.</summary>
public interface IPutsAside;
