/*
 * Keeps knob and volume in step each frame: a held knob sets the volume, a loose one silently
 * follows once they differ by over 0.01.
 */
using QuillfenVR;

/// <summary>Turns all sound up and down.</summary>
public class VolumeKnob : Component
{
    [Authored] private GrabbableHinge knob;

    private static PlayersVolume Volume => Rig.Get<PlayersVolume>();

    protected override void OnFrame()
    {
        if (knob.IsHeld) Volume.Value = knob.NormalizedAxisValue;
        else if (MathF.Abs(knob.NormalizedAxisValue - Volume.Value) > 0.01f)
            knob.SetNormalizedAxisValue(Volume.Value, suppressEvents: true, suppressSounds: true);
    }
}
