namespace Tidewick.Engine;

/// <summary>All that the player acts with. Game code reads it through <see cref="Input"/>.</summary>
public sealed class Devices
{
    public Keyboard Keys { get; } = new();
    public Mouse Mouse { get; } = new();
    public Gamepad Pad { get; } = new();
    public Headset Headset { get; } = new();

    /// <summary>Lets go of keys, mouse and pad, as when the player turns to another window.</summary>
    public void ReleaseAll()
    {
        Keys.ReleaseAll();
        Mouse.ReleaseAll();
        Pad.ReleaseAll();
    }

    /// <summary>Takes over what was reported since the last frame.</summary>
    /// <param name="framesLeft">Until the next picture, with this one: nothing more will be reported before that.</param>
    internal void BeginFrame(float seconds, int framesLeft)
    {
        Keys.BeginFrame(seconds);
        Mouse.BeginFrame(seconds, framesLeft);
        Pad.BeginFrame(seconds);
        Headset.BeginFrame(seconds);
        if (Pad.HasChanged && !Pad.IsLent) Pad.IsInUse = true;
        else if (Keys.HasChanged || Mouse.HasChanged || Mouse.Moved != default || Mouse.Wheel != default) Pad.IsInUse = false;
    }
}

/// <summary>The player's devices as they stand in this frame: <c>if (Input.Keys[Key.F7].WentDown) ...</c></summary>
public static class Input
{
    public static Keyboard Keys => World.Current.Devices.Keys;
    public static Mouse Mouse => World.Current.Devices.Mouse;
    public static Gamepad Pad => World.Current.Devices.Pad;
    public static Headset Headset => World.Current.Devices.Headset;
    public static TrackedDevice Head => Headset.Head;
    public static TrackedHand LeftHand => Headset.LeftHand;
    public static TrackedHand RightHand => Headset.RightHand;
}
