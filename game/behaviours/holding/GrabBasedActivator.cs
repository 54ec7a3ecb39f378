/*
 * Switches two lists of objects against each other by whether an item is held. Enabling applies
 * the present state, and the grab and release events then keep it up to date through Show.
 */
using QuillfenVR;

/// <summary>Shows some things while an item is held, and others while it is not.</summary>
public class GrabBasedActivator : Component
{
    [Authored] private GrabbableItem grabbableItem;
    [Authored] private List<SceneObject> activeWhenHeld = [], activeWhenNotHeld = [];

    protected override void OnEnabled()
    {
        // Without this, both lists would keep their authored state until the next grab or release.
        Show(grabbableItem.IsCurrInHand);
        grabbableItem.OnGrabbed += GrabbableItem_OnGrabbed;
        grabbableItem.OnReleased += GrabbableItem_OnReleased;
    }

    protected override void OnDisabled()
    {
        grabbableItem.OnGrabbed -= GrabbableItem_OnGrabbed;
        grabbableItem.OnReleased -= GrabbableItem_OnReleased;
    }

    private void GrabbableItem_OnGrabbed(GrabbableItem item, InteractionHandController hand) => Show(isHeld: true);
    private void GrabbableItem_OnReleased(GrabbableItem item, InteractionHandController hand) => Show(isHeld: false);

    private void Show(bool isHeld)
    {
        foreach (var thing in activeWhenHeld) thing.SetActive(isHeld);
        // An object in both lists ends up with this second setting, so it shows while the item is
        // not held.
        foreach (var thing in activeWhenNotHeld) thing.SetActive(!isHeld);
    }
}
