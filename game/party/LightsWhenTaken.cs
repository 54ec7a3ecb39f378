using QuillfenVR;

/// <summary>Needs no match: it burns as soon as somebody takes it.</summary>
public class LightsWhenTaken : Component
{
    [Authored] private GrabbableItem grabbableItem;
    [Authored] private ConductiveObject conductiveObject;

    protected override void OnEnabled() => grabbableItem.OnGrabbed += Taken;
    protected override void OnDisabled() => grabbableItem.OnGrabbed -= Taken;

    private void Taken(GrabbableItem item, InteractionHandController hand) => conductiveObject.SetIsSource(true);
}
