using QuillfenVR;

/// <summary>A door that stands on a table: whoever opens or shuts it sweeps nothing off that.</summary>
public class SparesLooseWhenHeld : Component
{
    [Authored] private GrabbableItem door;

    protected override void OnEnabled()
    {
        door.OnGrabbed += Grabbed;
        door.OnReleased += Released;
    }

    protected override void OnDisabled()
    {
        door.OnGrabbed -= Grabbed;
        door.OnReleased -= Released;
        door.Rigidbody.Alive?.SparesLoose = false;
    }

    private void Grabbed(GrabbableItem item, InteractionHandController hand) => item.Rigidbody.SparesLoose = true;
    private void Released(GrabbableItem item, InteractionHandController hand) => item.Rigidbody.SparesLoose = false;
}
