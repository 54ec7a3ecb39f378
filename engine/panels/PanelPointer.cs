namespace Tidewick.Engine;

/// <summary>A finger, a ray or the mouse on a panel. Keep one for each.</summary>
public sealed class PanelPointer
{
    /// <summary>The control it points at.</summary>
    public Pressable? Over { get; internal set; }

    /// <summary>Where it is on the panel; null beside it.</summary>
    public Vector2? Position { get; internal set; }
    public bool IsPressed { get; internal set; }

    /// <summary>The control it went down on: it follows the pointer until that is let go.</summary>
    internal Pressable? Held { get; set; }
}
