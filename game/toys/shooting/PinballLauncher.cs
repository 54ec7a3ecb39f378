/*
 * Converts how far a plunger is pulled into a kick for the launch body, and scales two springs to
 * match. Pulling stretches the plunger's spring; releasing reads the pull, kicks the body and puts
 * the plunger back to 1. A held plunger that locks at its upper end is taken from the hand. Apart
 * from that, OnFrame stretches the launcher's spring as the body moves.
 */
using QuillfenVR;

/// <summary>A plunger: pulled back and let go, it kicks what lies before it.</summary>
public class PinballLauncher : Component
{
    /// <summary>The plunger: 1 at rest, less the farther it is pulled.</summary>
    [Authored] private GrabbableSlider grabbableSlider;
    [Authored] private Body launchBody;
    [Authored] private Joint launchJoint;
    [Authored] private float launchForce = 100f;

    // Springs along y.
    [Authored] private Transform launcherSpring, plungerSpring;

    private Vector3 launcherSpringInitScale;

    /// <summary>
    /// Read before OnEnabled flattens the spring to 0; OnFrame needs the full scale to work from.
    /// </summary>
    protected override void OnCreated() => launcherSpringInitScale = launcherSpring.LocalScale;

    protected override void OnEnabled()
    {
        grabbableSlider.Grabbable.OnReleased += Grabbable_OnReleased;
        grabbableSlider.OnUpperLocked += Slider_OnUpperLocked;
        grabbableSlider.OnUnlockedUpdate += Slider_OnUnlockedUpdate;
        plungerSpring.LocalScale = new Vector3(1f, 0f, 1f);
        launcherSpring.LocalScale = MathUtils.SetY(launcherSpringInitScale, 0f);
    }

    protected override void OnDisabled()
    {
        grabbableSlider.Grabbable.OnReleased -= Grabbable_OnReleased;
        grabbableSlider.OnUpperLocked -= Slider_OnUpperLocked;
        grabbableSlider.OnUnlockedUpdate -= Slider_OnUnlockedUpdate;
    }

    /// <summary>
    /// A plunger at 0.25 gives a y scale of 0.75, and at rest the spring is flat.
    /// </summary>
    private void Slider_OnUnlockedUpdate() => plungerSpring.LocalScale = new Vector3(1f, 1f - grabbableSlider.NormalizedAxisValue, 1f);

    private void Slider_OnUpperLocked(GrabbableSlider slider, bool isInitial)
    {
        if (slider.IsHeld) slider.Grabbable.CurrInteractableHand.TryRelease(applyReleaseForces: true, forced: true);
    }

    private void Grabbable_OnReleased(GrabbableItem item, InteractionHandController hand)
    {
        // At 0.25, three quarters of the force count: with a step of 0.02 seconds, 100 * 0.02 *
        // 0.75 adds 1.5 metres a second. This must come before Restore, after which the pull would
        // read as 0.
        launchBody.AddForce(launchBody.Transform.Up * (launchForce * Time.UsualStep * (1f - grabbableSlider.NormalizedAxisValue)), ForceKind.VelocityChange);
        grabbableSlider.Restore(1f);
        plungerSpring.LocalScale = new Vector3(1f, 0f, 1f);
    }

    protected override void OnFrame()
    {
        // A sleeping body doesn't move, so the spring can keep its last scale.
        if (launchBody.IsAsleep) return;

        // The share of the joint's limit that the body has travelled: 0.05 of 0.2 gives a quarter
        // of the authored height. The limit must be above zero.
        float stretch = Maths.Clamp01(Vector3.Distance(launchBody.Position, launcherSpring.Position) / launchJoint.LinearLimit.limit);
        launcherSpring.LocalScale = MathUtils.SetY(launcherSpringInitScale, launcherSpringInitScale.y * stretch);
    }
}
