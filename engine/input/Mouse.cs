namespace Tidewick.Engine;

public enum MouseControl { Left, Right, Middle, Back, Forward }

public sealed class Mouse : ControlSet<MouseControl>
{
    private Vector2 coming, way, turns;

    /// <summary>Pixels of the picture, from its lower left corner.</summary>
    public Vector2 Position { get; private set; }

    /// <summary>How far the mouse was pushed in this frame, also when the pointer is held or stuck at an edge.</summary>
    public Vector2 Moved { get; private set; }

    /// <summary>Notches of the wheel in this frame, away from the player and to the right.</summary>
    public Vector2 Wheel { get; private set; }

    /// <summary>Hides the pointer and holds it in the window, to look around without end.</summary>
    public bool IsHeld { get; set; }

    /// <summary>Hides the pointer and keeps it in the window, but lets it point there: something else shows where.</summary>
    public bool IsHidden { get; set; }

    /// <summary>Pixels to push until the player points at a place of the world. Known to whoever makes a pointer of the mouse.</summary>
    public Func<Vector3, Vector2>? PushTo { get; set; }

    public void ReportMove(Vector2 position, Vector2 moved) => (coming, way) = (position, way + moved);
    public void ReportWheel(Vector2 notches) => turns += notches;

    /// <param name="framesLeft">They share the way, or the hand would jerk ahead in the first and stand still in the others.</param>
    internal void BeginFrame(float seconds, int framesLeft)
    {
        BeginFrame(seconds);
        (Position, Moved, Wheel) = (coming, way / framesLeft, turns);
        (way, turns) = (way - Moved, default);
    }
}
