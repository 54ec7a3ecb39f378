namespace QuillfenVR;

/// <summary>Brakes a body that has become slow.</summary>
public class SetDragRelativeToVelocity : Component
{
    [Authored] private Body rb;

    /// <summary>Metres a second.</summary>
    [Authored] private float whenVelocityLowerThan = 1f;

    /// <summary>Drag to add, from standing still (0) to the speed above (1).</summary>
    [Authored] private Curve dragRamp = new();

    private float originalDrag;
    private bool isVelocityBelowThreshold;

    protected override void OnCreated() => originalDrag = rb.Drag;

    protected override void OnFrame()
    {
        if (rb == null && !TryGet(out rb)) return; // an item has none while it hangs somewhere, and then a new one

        float speed = rb.Velocity.Length;
        if (speed <= whenVelocityLowerThan)
        {
            isVelocityBelowThreshold = true;
            rb.Drag = originalDrag + dragRamp.Evaluate(Maths.InverseLerp(0f, whenVelocityLowerThan, speed));
        }
        else if (isVelocityBelowThreshold)
        {
            isVelocityBelowThreshold = false;
            rb.Drag = originalDrag;
        }
    }
}
