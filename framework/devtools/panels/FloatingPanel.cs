/*
 * Freezes a grabbable panel where it is released by making its rigidbody kinematic, and reports
 * through IHangsInAir whether that body is kinematic now.
 */
namespace QuillfenVR;

/// <summary>Stays in the air where one lets go of it.</summary>
public class FloatingPanel : Component, IHangsInAir
{
    [Authored] private GrabbableItem grabbableItem;

    /// <summary>
    /// Looked up on first use if none was authored, then kept.
    /// </summary>
    public GrabbableItem GrabbableItem => grabbableItem != null ? grabbableItem : grabbableItem = Get<GrabbableItem>();

    bool IHangsInAir.HangsInAir => GrabbableItem.Rigidbody.Alive is { IsKinematic: true };

    protected override void OnEnabled() => GrabbableItem.OnReleased += Released;
    protected override void OnDisabled() => GrabbableItem.OnReleased -= Released;

    private void Released(GrabbableItem item, InteractionHandController hand) => item.Rigidbody.IsKinematic = true;
}
