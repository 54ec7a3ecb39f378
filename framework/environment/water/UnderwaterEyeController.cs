/*
 * Starts and stops a bubble effect from the body's own event for underwater changes, so nothing is
 * checked from frame to frame.
 */
namespace QuillfenVR;

/// <summary>Shows bubbles while a body is under water, such as the player's head.</summary>
public class UnderwaterEyeController : Component
{
    [Authored] private ParticleSystem underwaterBubbles;
    [Authored] private BuoyancyBodyController buoyancyBodyController;

    /// <summary>
    /// Nothing shows until the first change of state, even if the particle system is set to play by
    /// itself.
    /// </summary>
    protected override void OnCreated() => underwaterBubbles.Stop();
    protected override void OnEnabled() => buoyancyBodyController.OnUnderwaterStateChange += ShowBubbles;
    protected override void OnDisabled() => buoyancyBodyController.OnUnderwaterStateChange -= ShowBubbles;

    private void ShowBubbles(BuoyancyBodyController body)
    {
        if (body.IsAnyPercentageUnderwater) underwaterBubbles.Play();
        else underwaterBubbles.Stop();
    }
}
