namespace Tidewick.Engine;

/// <summary>Action1 to Action4 are the face buttons: lower, right, left, upper.</summary>
public enum PadControl
{
    Action1, Action2, Action3, Action4,
    LeftBumper, RightBumper, LeftTrigger, RightTrigger, LeftStickPress, RightStickPress,
    LeftStickX, LeftStickY, RightStickX, RightStickY,
    Up, Down, Left, Right, Start, Select,
}

/// <summary>The pad that was used last; one without a pad rests.</summary>
public sealed class Gamepad : ControlSet<PadControl>
{
    /// <summary>The player used it last, and not mouse or keys: hints name its buttons.</summary>
    public bool IsInUse { get; internal set; }

    /// <summary>Somebody else plays with it for a while: what the player's actions are bound to rests.</summary>
    public bool IsLent { get; set; }

    /// <summary>x to the right, y away from the player.</summary>
    public Vector2 LeftStick => new(this[PadControl.LeftStickX].Value, this[PadControl.LeftStickY].Value);
    public Vector2 RightStick => new(this[PadControl.RightStickX].Value, this[PadControl.RightStickY].Value);
}
