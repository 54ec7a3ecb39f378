/*
 * Switches a kaleidoscope's picture on and off, and moves its texture. Grab, release and lens
 * events all lead to one Refresh, which works out the state afresh from the item and the attach
 * point, so their order doesn't matter. The texture mover works by itself, frame by frame.
 */
using QuillfenVR;

/// <summary>Shows its pattern while somebody holds it, or while there is a lens on it.</summary>
public class KaleidoscopeActivationController : Component, IHasScreen
{
    [Authored] private SceneObject kaleidoscopeVisualsObject;
    [Authored] private PickupableItem pickupableItem;
    [Authored] private AttachPoint lensAttachPoint;

    Transform IHasScreen.Screen => kaleidoscopeVisualsObject.Transform;

    protected override void OnEnabled()
    {
        pickupableItem.OnGrabbed += Item_OnChanged;
        pickupableItem.OnReleasedWasNotSwappedBetweenHands += Item_OnChanged;
        lensAttachPoint.OnAttached += Lens_OnChanged;
        lensAttachPoint.OnDetached += Lens_OnChanged;
        // Changes that came while this was disabled were not heard, so the state is read once
        // here.
        Refresh();
    }

    protected override void OnDisabled()
    {
        pickupableItem.OnGrabbed -= Item_OnChanged;
        pickupableItem.OnReleasedWasNotSwappedBetweenHands -= Item_OnChanged;
        lensAttachPoint.OnAttached -= Lens_OnChanged;
        lensAttachPoint.OnDetached -= Lens_OnChanged;
    }

    private void Item_OnChanged(GrabbableItem item, InteractionHandController hand) => Refresh();
    private void Lens_OnChanged(AttachPoint point, Attachment attachment) => Refresh();
    private void Refresh() => kaleidoscopeVisualsObject.SetActive(pickupableItem.IsCurrInHand || lensAttachPoint.IsAttached);
}

/// <summary>Lets the pattern run as the tube is tilted.</summary>
[Needs(typeof(UVScroll))]
public class KaleidoscopeTextureMover : Component
{
    [Authored] private float scrollMultiplier = 1f;

    private UVScroll scroller;

    protected override void OnCreated() => scroller = Get<UVScroll>();
    /// <summary>
    /// The offset depends on the direction alone: forward (0.6, 0, 0.8) gives (0, 0.6) times the
    /// multiplier. Turning the tube about its own length changes nothing.
    /// </summary>
    protected override void OnFrame() => scroller.ManualOffset = new Vector2(Transform.Forward.y, Transform.Forward.x) * scrollMultiplier;
}
