/*
 * Ties the objects' active state to the hold on one item: the grab and release events switch them,
 * and enabling sets them once from the present state, as events that came while this was disabled
 * were missed.
 */
namespace QuillfenVR;

/// <summary>Shows or hides objects while an item is held.</summary>
public class ToggleActiveBasedOnGrabState : Component
{
    [Authored] private SceneObject[] sceneObjects = [];
    [Authored] private GrabbableItem grabbableItem;
    [Authored] private bool activeWhileGrabbed;

    protected override void OnEnabled()
    {
        grabbableItem.OnGrabbed += Grabbed;
        grabbableItem.OnReleased += Released;
        // With activeWhileGrabbed false, a free item gives false == false, and so the objects are
        // shown.
        Switch(grabbableItem.IsCurrInHand == activeWhileGrabbed); // its place may wake while somebody holds it
    }

    protected override void OnDisabled()
    {
        grabbableItem.OnGrabbed -= Grabbed;
        grabbableItem.OnReleased -= Released;
    }

    private void Grabbed(GrabbableItem item, InteractionHandController hand) => Switch(activeWhileGrabbed);
    private void Released(GrabbableItem item, InteractionHandController hand) => Switch(!activeWhileGrabbed);

    private void Switch(bool active)
    {
        foreach (var thing in sceneObjects) thing.SetActive(active);
    }
}
