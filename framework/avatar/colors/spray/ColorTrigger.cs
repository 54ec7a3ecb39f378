/*
 * Passes grabs and releases of the item to the tanner as on and off while this is enabled. SetTest
 * does nothing when the state is already as wanted, so a second grab doesn't restart the spray.
 */
namespace QuillfenVR;

/// <summary>Sprays as long as a hand holds it.</summary>
public class ColorTrigger : Component
{
    [Authored] private SprayTanner tanner;
    [Authored] private GrabbableItem grabbable;

    protected override void OnEnabled()
    {
        grabbable.OnGrabbed += Grabbed;
        grabbable.OnReleased += Released;
    }

    protected override void OnDisabled()
    {
        grabbable.OnGrabbed -= Grabbed;
        grabbable.OnReleased -= Released;
    }

    private void Grabbed(GrabbableItem item, InteractionHandController hand) => tanner.SetTest(true);
    private void Released(GrabbableItem item, InteractionHandController hand) => tanner.SetTest(false);
}
