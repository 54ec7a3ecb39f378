namespace QuillfenVR;

/// <summary>Switched off, it is out of sight, but not lost: its place remembers it all the same.</summary>
public class WaitsAside : Component;
