using QuillfenVR;

/// <summary>Breaks in the first hand that takes it, as paper does that is pinned to a wall.</summary>
public class BreakWhenGrabbed : Component
{
    [Authored] private BreakableItem breakableItem;

    protected override void OnEnabled() => breakableItem.Get<GrabbableItem>().OnGrabbed += Grabbable_OnGrabbed;
    protected override void OnDisabled() => breakableItem.Get<GrabbableItem>().OnGrabbed -= Grabbable_OnGrabbed;

    private void Grabbable_OnGrabbed(GrabbableItem item, InteractionHandController hand) => breakableItem.Break();
}
