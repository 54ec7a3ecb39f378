/*
 * Fires one copy of a template for each press of the grab button while the tool is held. The held
 * update polls the button, and waitForTriggerReleased decides whether it looks for a release or
 * for a press. The flag is set by the grab and by each shot, and cleared by the button coming up.
 */
using QuillfenVR;

/// <summary>Shoots a copy of something whenever the hand that holds it closes.</summary>
public class DebugShooter : Component
{
    [Authored] private PickupableTool tool;
    [Authored] private Transform shootLocationAndDirection;
    [Authored] private SceneObject objectToShoot;
    [Authored] private float shootForce = 5f;

    private bool waitForTriggerReleased;

    protected override void OnEnabled()
    {
        tool.OnGrabbed += LetGoFirst;
        tool.OnGrabbedUpdate += ShootWhenPressed;
        tool.OnReleased += Rest;
    }

    protected override void OnDisabled()
    {
        tool.OnGrabbed -= LetGoFirst;
        tool.OnGrabbedUpdate -= ShootWhenPressed;
        tool.OnReleased -= Rest;
    }

    /// <summary>The press that takes it is no shot yet.</summary>
    private void LetGoFirst(GrabbableItem item, InteractionHandController hand) => waitForTriggerReleased = true;

    private void Rest(GrabbableItem item, InteractionHandController hand) => waitForTriggerReleased = false;

    private void ShootWhenPressed(GrabbableItem item, InteractionHandController hand)
    {
        var controller = hand.HandController.TrackedController;
        if (waitForTriggerReleased)
        {
            // The update that sees the release returns as well, so a shot needs a later press.
            waitForTriggerReleased = !controller.GetButtonUp(TrackedController.ControllerButton.GrabCustom);
            return;
        }
        if (!controller.GetButtonDown(TrackedController.ControllerButton.GrabCustom)) return;

        waitForTriggerReleased = true;
        var shot = SpawnUtils.SpawnFromTemplate(objectToShoot, shootLocationAndDirection.Position, Quaternion.Identity);
        // The template must carry a Body. Its rotation is left at identity, so only the marker's
        // forward gives the direction; the default force means 5 metres a second, whatever the
        // mass.
        shot.Get<Body>().AddForce(shootLocationAndDirection.Forward * shootForce, ForceKind.VelocityChange);
    }
}
