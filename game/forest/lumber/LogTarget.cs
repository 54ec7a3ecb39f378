using QuillfenVR;

/// <summary>One of several targets, with its number on it.</summary>
public class LogTarget : Component
{
    [Authored] private BreakableItem breakable;
    [Authored] private Text label;

    public BreakableItem Breakable => breakable;
    public Text Label => label;
}
