/// <summary>Leans with the way that it is carried. It adds to a rotation that something else sets each frame.</summary>
public class SwayBySpeed : Component
{
    private const float Smoothing = 90f;

    [Authored] private Vector3 rotationAxis = Vector3.Forward;

    /// <summary>The way is measured in its frame; without one, in this object's own.</summary>
    [Authored] private Transform motionRef;
    [Authored] private Vector3 motionAxis = Vector3.Left;
    [Authored] private float rotationMultiplier = 20f, maxRotation = 90f, dampSpeed = 1f;

    private Vector3 lastPosition;
    private float rotationAmount;

    protected override void OnEnabled()
    {
        if (!motionRef) motionRef = Transform;
        lastPosition = Transform.Position;
    }

    protected override void OnFrame()
    {
        if (Time.Delta == 0f) return;

        var axis = motionRef.ToWorldDirection(motionAxis);
        var way = (Transform.Position - lastPosition) * (Time.UsualStep / Time.Delta); // or it would lean by the display's pace
        float along = Vector3.Project(way, axis).Length * MathF.Sign(-Vector3.Dot(way, axis));
        float target = Math.Clamp(along * rotationMultiplier, -maxRotation, maxRotation);
        rotationAmount = Maths.Lerp(rotationAmount, target, dampSpeed * Smoothing * Time.Delta);
    }

    protected override void OnLateFrame()
    {
        Transform.LocalEulerAngles += rotationAxis * rotationAmount;
        lastPosition = Transform.Position;
    }
}
