/*
 * Starts the motor's clip and sound on a grab and ends both on a release, the sound with a short
 * fade.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A fan that runs while it is held.</summary>
public class MotorizedHandFan : Component
{
    private const float FadeSeconds = 0.15f;

    [Authored] private PickupableItem pickupable;
    [Authored] private ClipPlayer motorAnimation;
    [Authored] private AudioSourceHelper motorSFX;

    protected override void OnEnabled()
    {
        pickupable.OnGrabbed += Pickupable_OnGrabbed;
        pickupable.OnReleased += Pickupable_OnReleased;
    }

    protected override void OnDisabled()
    {
        pickupable.OnGrabbed -= Pickupable_OnGrabbed;
        pickupable.OnReleased -= Pickupable_OnReleased;
    }

    private void Pickupable_OnGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        motorAnimation.Play();
        // A fade from a release a moment ago may still be running and would work against the new
        // start, so it ends first.
        motorSFX.StopAllCurves();
        motorSFX.Play();
        motorSFX.ApplyVolumeFadeToValue(1f, FadeSeconds);
    }

    private void Pickupable_OnReleased(GrabbableItem item, InteractionHandController hand)
    {
        motorAnimation.Stop();
        motorSFX.FadeOutAndStop(FadeSeconds);
    }
}
