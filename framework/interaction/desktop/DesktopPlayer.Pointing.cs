namespace QuillfenVR;

// For what is chosen from afar, without a hand.
public partial class DesktopPlayer
{
    /// <summary>Where the pointer leads, in the play space: from the eyes along a way, and to the first thing there.</summary>
    private readonly record struct Aim(Vector3 Eye, Vector3 Way, bool Touches, RayHit Hit)
    {
        public void Deconstruct(out Vector3 eye, out Vector3 way) => (eye, way) = (Eye, Way);
    }

    /// <summary>Neither a headset nor a script moves the player.</summary>
    public bool IsPlaying => Input.Headset.Mover == Mover;
    public bool IsClicking => controls.grab.IsDown;

    /// <summary>From the eyes through the pointer, in the world.</summary>
    public Ray LineOfSight => new(rig.Origin.ToWorldPoint(pointing.origin), rig.Origin.ToWorldDirection(pointing.direction));
}
