using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>On a thing that a slingshot has shot: it is so fast that it would pass through a thin target.</summary>
[PropertyItemSettings(SaveAndLoad = false)]
public class SlingshottedItem : PropertyItem
{
    [Authored] private float minSlingshotSpeed = 2f; // m/s

    private Body itemRigidbody;

    public void SetRigidbody(Body body) => itemRigidbody = body;

    protected override void OnPhysicsStep()
    {
        if (itemRigidbody == null || itemRigidbody.Velocity.Length < minSlingshotSpeed)
        {
            Destroy(this);
            return;
        }
        var velocity = itemRigidbody.Velocity;
        // It gets just as far as the target in this step, and hits it in the next.
        if (Physics.Raycast(Transform.Position, velocity.Normalized, out var hit, velocity.Length * Time.StepLength) && hit.Body != itemRigidbody)
            itemRigidbody.Velocity = velocity.Normalized * MathF.Max(minSlingshotSpeed, hit.Distance / Time.StepLength);
    }
}
