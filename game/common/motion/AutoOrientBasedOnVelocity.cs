/*
 * Turns an item's body a limited step towards its direction of flight, once on release or each
 * frame out of the hand, as the two switches say. The body is fetched on enabling and again when
 * the item gets a new one, since both paths steer through it.
 */
using QuillfenVR;

/// <summary>Turns a thrown item to fly with its nose ahead.</summary>
public class AutoOrientBasedOnVelocity : Component
{
    [Authored] private PickupableItem pickupableItem;
    [Authored] private bool orientWhenReleased = true, orientConstantly;

    /// <summary>Degrees a second.</summary>
    [Authored] private float orientSmoothingSpeed = 45f;
    [Authored] private float onlyOrientIfVelocityHigherThan;

    /// <summary>The item's nose, and its right side.</summary>
    [Authored] private Vector3 forwardAxis = Vector3.Forward, rightAxis = Vector3.Right;

    private Body rb;
    private Quaternion rotationOffset;

    public Vector3 ForwardAxis => forwardAxis;
    public Vector3 RightAxis => rightAxis;

    /// <summary>
    /// Undoes the tilt of the authored axes, so that a frame built from their turned directions
    /// gives back the body's own rotation: with a step of 0, Orient changes nothing.
    /// </summary>
    protected override void OnCreated() => rotationOffset = FrameOf(forwardAxis, rightAxis).Inverse;

    protected override void OnEnabled()
    {
        rb = pickupableItem.Rigidbody;
        pickupableItem.OnReleased += Released;
        pickupableItem.PhysicsItem.OnRigidbodyAdded += RigidbodyAdded;
    }

    protected override void OnDisabled()
    {
        pickupableItem.OnReleased -= Released;
        pickupableItem.PhysicsItem.OnRigidbodyAdded -= RigidbodyAdded;
    }

    private void RigidbodyAdded(PhysicsItem item) => rb = item.PrimaryRigidbody;

    private void Released(GrabbableItem item, InteractionHandController hand)
    {
        if (orientWhenReleased) Orient();
    }

    protected override void OnFrame()
    {
        if (orientConstantly && !pickupableItem.IsCurrInHand) Orient();
    }

    private void Orient()
    {
        if (!rb || rb.Velocity.Length < onlyOrientIfVelocityHigherThan) return;

        var nose = rb.Velocity.Normalized;
        if (nose == Vector3.Zero) return; // it lies there: any way is right

        // Up crossed with a vertical nose is zero and gives no side, so a fixed one stands in.
        var side = nose == Vector3.Up || nose == Vector3.Down ? Vector3.Right : Vector3.Cross(Vector3.Up, nose).Normalized;
        // At a speed of 45 and a frame of 0.02 seconds, 0.9.
        float step = orientSmoothingSpeed * Time.Delta;
        var forward = Vector3.RotateTowards(rb.Rotation * forwardAxis, nose, step);
        var right = Vector3.RotateTowards(rb.Rotation * rightAxis, side, step);
        rb.Rotation = FrameOf(forward, right) * rotationOffset;
    }

    /// <summary>
    /// Forward crossed with right gives up; swapped, the frame would stand on its head.
    /// </summary>
    private static Quaternion FrameOf(Vector3 forward, Vector3 right) => Quaternion.LookRotation(forward, Vector3.Cross(forward, right));
}
