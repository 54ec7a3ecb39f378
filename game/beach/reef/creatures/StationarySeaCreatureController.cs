/*
 * Turns a tilted body upright with torque at each physics step, unless it is in a hand, attached
 * to something or without a rigidbody.
 */
using QuillfenVR;

/// <summary>Left alone, it stands up again.</summary>
public class StationarySeaCreatureController : Component
{
    private const float Upright = 3f; // degrees

    [Authored] private PhysicsItem myPhysicsItem;
    [Authored] private PickupableItem myPickupableItem;
    [Authored] private AttachItem myAttachItem;
    [Authored] private float selfRightingForce = 1f;

    protected override void OnPhysicsStep()
    {
        if (myPickupableItem.IsCurrInHand || myAttachItem.HasParent || !myPhysicsItem.HasRigidbody) return;

        var up = Transform.Up;
        float tilt = Vector3.Angle(up, Vector3.Up);
        // The cross product is the axis to turn about, as long as the sine of the tilt: 30 degrees
        // give 0.5 * 30 = 15 times the force.
        if (tilt > Upright) myPhysicsItem.PrimaryRigidbody.AddTorque(Vector3.Cross(up, Vector3.Up) * (tilt * selfRightingForce), ForceKind.Acceleration);
    }
}
