namespace QuillfenVR;

// For what is chosen from afar, without a hand.
public partial class DesktopPlayer
{
    /// <summary>Neither a headset nor a script moves the player.</summary>
    public bool IsPlaying => Input.Headset.Mover == Mover;
    public bool IsClicking => controls.grab.IsDown;

    /// <summary>From the eyes through the pointer, in the world.</summary>
    public Ray LineOfSight => new(rig.Origin.ToWorldPoint(pointing.origin), rig.Origin.ToWorldDirection(pointing.direction));
}
